/*
 * Holds the values of the system settings pane, which the company module registers and the backup
 * handlers read through `settingsOf`.
 */
import type { SettingsPane } from '#server/authoring.ts'

/**
 * `sysbackup` and `sysftpbackup` are also spelled out in `unshared` and in the backup handlers, so
 * a rename must reach all three places.
 */
export const systemPane: SettingsPane = {
  shared: 'system',
  unshared: ['sysbackup', 'sysftpbackup'],
  values: {
    personal: { title: 'Korvim', h1: 'KOR', h2: 'VIM', h3: 'Лифты' },
    SystemCity: 'г. Москва',
    SystemCityLat: '55.75396',
    SystemCityLon: '37.620393',
    DASHBOARD_MESSAGE: '',
    ya_content: { org: '1', org_txt: 'ООО «Лифт-Эксперт»', domain: 'lift-expert.example' },
    notifications: { smtp: '1', robot: '0' },
    sysbackup: { yandex: '' },
    sysftpbackup: { ip: 'backup.lift-expert.example', port: '21', login: 'korvim', pwd: '', dir: '/korvim' },
  },
}
