/*
 * Defines two dialogs for the staff list: one edits the telephony account of a single employee,
 * the other sends a Telegram message to several at once.
 */
import { html } from 'lit-html'
import { robots } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { users } from '../employee.ts'

/** An employee's account at the exchange. Before the first save nothing is stored. */
export const telephonyForm = dialogForm({
  area: users,
  id: 'ParamsATS',
  title: 'Виртуальная АТС',
  icon: 'fas fa-headset',
  load: `${users}/ats`,
  // The same address serves reading and saving; `action` tells them apart, 'info' here and 'save'
  // from the hidden field.
  params: (id) => ({ id, action: 'info' }),
  // Leaves the id out of the form values. The 0 for `enabled` is a default that a value from the
  // server overrides, as the account is spread after it.
  reads: ({ id: _ownId, ...account }) => ({ enabled: 0, ...account }),
  edit: `${users}/ats`,
  fields: [
    field.hidden('action', 'save'),
    field.tick('enabled', 'Принимать звонки в браузере', {
      hint: 'Начнёт действовать, когда сотрудник обновит страницу',
    }),
    field.text('phone', 'Внутренний номер', { width: 6 }),
    field.password('secret', 'Пароль SIP', { width: 6, hint: 'Пустое поле сохраняет прежний' }),
  ],
})

const messageForm = dialogForm({
  area: users,
  id: 'FormSendMessToUser',
  title: 'Сообщение в Telegram',
  icon: 'fab fa-telegram',
  add: `${users}/sendMess`,
  submit: 'Отправить',
  // Counts the ids in the joined string that `sendMess` locks into the form: '4,8,15' shows 3.
  view: ({ opening }) =>
    html`<p>Выбрано сотрудников: <b class="counts">${String(opening.locked?.users).split(',').length}</b></p>`,
  fields: [
    field.select('RobotTG', 'От имени робота', () => robots('tg'), { id: 'RobotTG', value: 0 }),
    field.area('text', 'Сообщение', { rows: 5, required: true, focus: true }),
  ],
})

/**
 * Opens with id 0, as the message belongs to no single record; the recipients travel in the locked
 * `users` value.
 */
export const sendMess = (ids: number[]) => messageForm.open(0, { locked: { users: ids.join(',') } })
