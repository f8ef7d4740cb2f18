/*
 * Puts the instrument lists and their settings side by side as the tabs of one page. Each list is
 * defined in its own module and gets only its label and access path here, while the settings tab
 * is copied with atEnd added. Entering the page sets a short title for the visit.
 */
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { issueJournal } from './issues/journal.ts'
import { measuring } from './record.ts'
import { register } from './register.ts'
import { instrumentSettings } from './settings-tab.ts'
import { maintenanceJournal } from './upkeep/log.ts'
import { repairs } from './upkeep/repairs.ts'
import { verifications } from './verifications/verifications.ts'

export default {
  title: 'Средства измерений',
  description: 'Управление и контроль Средств Измерений',
  tabs: [
    register.tab('Средства измерения', { access: `${measuring}/list` }),
    verifications.tab('Поверка', { access: `${measuring}/verif/list` }),
    issueJournal.tab('Журнал выдачи', { access: `${measuring}/replace/list` }),
    maintenanceJournal.tab('Журнал ТО', { access: `${measuring}/maintenance/list` }),
    repairs.tab('Журнал ремонта', { access: `${measuring}/repair/list` }),
    { ...instrumentSettings, atEnd: true },
  ],
  enter: (visit) => ChangeTitle({ a: 'СИ' }, visit),
} satisfies Page
