/*
 * Keeps the register of SMTP servers and lets the user send a test mail through one of them. The
 * test starts from a row's menu or from a button in the edit dialog, and both ways end in
 * sendTestMail. Loading the register also refreshes the names in data.sets.smtpList.
 */
import { html } from 'lit-html'
import { data } from '#lib/data/settings.ts'
import { tell } from '#lib/dialog/question.ts'
import { askAndSend } from '#lib/form/ask.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { longWork, post, type Row } from '#lib/server/request.ts'
import { hasEdits } from '#lib/unsaved.ts'
import { heldRegister, namesByKey, secretField } from './held-register.ts'

/**
 * Base for the register's own paths and for the test request.
 */
const path = 'system/sys/smtp'

/**
 * Needs only the id and name of a server, so it takes a grid row as well as the pair that
 * tryStored builds from the dialog.
 */
async function sendTestMail({ id, name }: Row): Promise<void> {
  const sent = await askAndSend({
    title: `Отправка тестового письма ${name}`,
    fields: [field.email('email', 'Введите Email получателя:')],
    yes: 'Отправить',
    // Returning undefined lets the form through; a text is the reason for refusing it.
    check: (form) => (form.text('email') ? undefined : 'Укажите адрес'),
    // Sends the recipient and the server's id but none of its settings, so values typed in the
    // edit dialog can't take part in the test.
    send: ({ email }) => post(`${path}/test`, { email, id }, { ...longWork, isChange: true }),
  })
  // A falsy result from askAndSend ends the matter here without a success message.
  if (sent) tell('success', 'Письмо успешно отправлено', 'Проверьте пришло ли Вам тестовое письмо')
}

/** The server tests the stored settings, not what was just typed. */
function tryStored(dialog: AnyDialog): unknown {
  // A new server has no stored record to test, and with unsaved edits the result would describe
  // other settings than those on screen.
  if (dialog.isNew || hasEdits(dialog.visit))
    return tell('warning', 'Сначала сохраните настройки', 'Письмо отправляется с сохранёнными настройками')
  return sendTestMail({ id: dialog.id, name: dialog.text('name') })
}

/**
 * The form starts with ssl and port 465, which belong together; a change to one of these defaults
 * usually calls for a look at the other.
 */
const connections = [
  { value: 'ssl', label: 'SSL' },
  { value: 'tls', label: 'TLS' },
  { value: '', label: 'Без шифрования' },
]

export const mailServers = heldRegister({
  id: 'MySMTPList',
  path,
  columns: [
    column.text('name', 'Вн.Название', { width: 170, grows: true }),
    column.group('Сервер', [
      column.text('server', 'Адрес', { width: 150 }),
      column.text('secure', 'Тип', { width: 70 }),
      column.text('port', 'Порт', { width: 75 }),
      column.text('from', 'Отправитель', { width: 140 }),
      column.text('login', 'Логин', { width: 100 }),
    ]),
    column.text('sender', 'Имя отправителя', { width: 140 }),
    column.text('copy', 'Скрытая копия', { width: 130 }),
    column.text('comment', 'Комментарий', { width: 130 }),
  ],
  add: { label: 'Сервер', hint: 'Добавить сервер' },
  // Replaces the empty menu that heldRegister sets, because it spreads these options last. The
  // menu may be asked for without a row and then has no entries.
  menu: (row) =>
    row ? [{ name: 'Проверить', icon: 'fas fa-paper-plane', action: () => sendTestMail(row) }] : [],
  // Builds a new map on each call, so a server missing from the latest reply disappears from it. A
  // reply of { 4: { name: 'Main' } } gives { 4: 'Main' }, and a null name becomes an empty text.
  share(records) {
    data.sets.smtpList = namesByKey(records)
  },
  form: {
    id: 'MyServerSMTP',
    title: { add: 'Добавление SMTP сервера', edit: 'Редактирование SMTP сервера' },
    size: 'lg',
    fields: [
      field.text('name', 'Внутреннее название', { required: true }),
      field.text('server', 'Адрес сервера', { width: 6, required: true }),
      field.select('secure', 'Тип соединения', connections, { width: 3, value: 'ssl' }),
      field.number('port', 'Порт', { width: 3, min: 0, max: 65_535, value: 465 }),
      field.text('login', 'Логин', { width: 6 }),
      secretField('pwd', 'Пароль', { width: 6 }),
      field.email('from', 'Адрес отправителя', { width: 6 }),
      field.text('sender', 'Имя отправителя', { width: 6 }),
      field.text('copy', 'Скрытая копия'),
      field.area('comment', 'Комментарий'),
    ],
    // The dialog is examined at the click, not when the button is drawn, so edits made in between
    // are noticed.
    buttons: (dialog) => html`<button
      type="button"
      class="btn btn-secondary me-auto"
      @click=${() => tryStored(dialog)}
    ><i class="fas fa-paper-plane" aria-hidden="true"></i> Проверить</button>`,
  },
})
