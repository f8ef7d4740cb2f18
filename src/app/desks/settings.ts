/*
 * Describes the settings tab that the desks share: mail server, report readers and dispatch rules.
 * The caller gives the desk, whose name is also the path, its title and the report fields. Once
 * the form is ready, selected fields that are still empty receive defaults.
 */
import { html } from 'lit-html'
import { mailServers, robots } from '#lib/data/settings.ts'
import * as field from '#lib/form/fields.ts'
import { settingsTab } from '#lib/form/settings.ts'
import type { Tab } from '#lib/page/tabs.ts'
import type { DeskName } from './desk.ts'

interface DeskSettings {
  desk: DeskName
  /** The module's name in the heading. */
  name: string
  /** Who receives reports. */
  reports: field.Parts
  hasViber?: boolean
}

/**
 * Not an empty text, so a field that holds it counts as filled when the defaults are applied.
 */
const none = '-1'

/**
 * The keys must match the names of the fields below, and '1' must stay one of the values in
 * `afterHours`.
 */
const defaults = { smtpServer: none, dispatcher_robotTG: none, dispatcher_robotVI: none, TG_dayOff_prm: '1' }

const afterHours = [
  { value: '1', label: 'Обычно' },
  { value: '5', label: 'Без звука' },
  { value: '0', label: 'Не отправлять' },
]

export const reportReaders = (label: string) =>
  field.staff('sendAllReportTo', label, { multiple: true, entries: 'system/users/list' })

/**
 * The options are given as a function, so the robots are asked for when the field needs them and
 * not when the tab is described.
 */
const robot = (name: string, label: string, type: 'tg' | 'vi', id: string) =>
  field.select(name, label, () => robots(type, 'Не отправлять'), { id, width: 6 })

export const deskSettings = ({ desk, name, reports, hasViber }: DeskSettings): Tab => ({
  id: 'list-tSettings',
  title: 'Настройки',
  access: 'OnlyAdmin',
  ...settingsTab({
    path: desk,
    parts: [
      html`<p class="m-0">Настройки модуля <b>${name}</b></p>`,
      field.select('smtpServer', 'SMTP Сервер:', mailServers, { id: 'lab_smtp_conf', width: 6 }),
      ...reports,
      field.section('dispatchRules', {
        title: 'Диспетчерская',
        parts: [
          robot('dispatcher_robotTG', 'Телеграм:', 'tg', 'dispatcherRobotTG'),
          field.text('dispatcher_TG_group', 'ID общей группы:', { width: 6 }),
          ...(hasViber ? [robot('dispatcher_robotVI', 'Viber:', 'vi', 'dispatcherRobotVI')] : []),
          field.tick('TG_sendRqAfterAdd', 'Автоматически направлять заявки в общую группу'),
          field.time('mechStart', 'Режим работы линейного монтера', { width: 6, placeholder: 'Начиает с' }),
          field.time('mechEnd', 'Заканчивает в', { width: 6, placeholder: 'Заканчивает в' }),
          field.radios('TG_dayOff_prm', 'Вне рабочее время направлять заявки:', afterHours, { inRow: true }),
        ],
      }),
    ],
    ready(form) {
      // Only empty fields are filled, so a stored choice survives. With `TG_dayOff_prm` empty the
      // form gets '1', which selects 'Обычно'; a stored '5' is left as it is.
      for (const [key, value] of Object.entries(defaults)) if (!form.text(key)) form.set(key, value)
    },
  }),
})
