/*
 * Keeps the list of organisations to invite, edits their contact details and sends invitations to
 * the chosen rows. The dialog opens from a double click, the row menu or the add button; with an
 * id it edits, without one it adds. Picking an organisation in its first field fills the hidden
 * `inn`, `ogrn` and `addr` and, where known, the head's name and the laboratory. The dialog
 * reaches the list through a function, as the list is declared after it.
 */
import { html } from 'lit-html'
import { codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { post } from '#lib/server/request.ts'
import { organisationField } from './organisation.ts'

const path = 'LicenseView/invitation'

/**
 * One table serves both the select in the dialog and the icons of the list, so a code added here
 * appears in both. The codes have gaps, so they are explicit keys and not positions in an array.
 */
const contactStatuses = codeTable({
  0: { label: 'Новый', icon: 'fas fa-plus', color: 'text-danger' },
  1: { label: 'Отправлено', icon: 'fas fa-paper-plane', color: 'text-info' },
  5: { label: 'Заинтересовало', icon: 'fas fa-hand-fist', color: 'text-warning' },
  19: { label: 'Присоединились', icon: 'fas fa-check', color: 'text-success' },
  99: { label: 'Не беспокоить', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * The names here are a contract with `organisationField`, which sets `inn`, `ogrn`, `addr`, `fio`
 * and the laboratory's fields by name and draws a summary into `#compinfo`. Renaming one here
 * alone breaks that filling.
 */
const editor = dialogForm({
  area: 'LicenseView',
  id: 'AddLaboratory',
  title: { add: 'Отправка приглашения', edit: 'Редактирование контакта' },
  size: 'lg',
  path,
  fields: [
    organisationField,
    field.select('status', 'Статус', contactStatuses, { width: 4, value: 0 }),
    field.hidden('inn'),
    field.hidden('ogrn'),
    field.hidden('addr'),
    html`<div id="compinfo" role="status"></div>`,
    field.text('nral', 'Номер записи в РАЛ', { width: 4 }),
    field.text('fio', 'ФИО руководителя', { width: 8 }),
    field.phone('phone', 'Телефон', { width: 4 }),
    field.email('email', 'Email', { width: 4 }),
    field.text('site', 'Сайт', { width: 4 }),
    field.section('LaboratoryHead', {
      title: 'Руководитель лаборатории:',
      parts: [field.text('headpost', 'Должность', { width: 4 }), field.text('headmen', 'ФИО', { width: 8 })],
    }),
    field.area('comments', 'Комментарий', { maxLength: 255 }),
  ],
  reads: (invitation) => (invitation.id ? invitation : undefined),
  saved: { reload: () => invitations },
  more: { name: 'addmore', label: 'Добавить еще' },
})

const send = rowsAction({
  name: 'Отправить приглашение',
  icon: 'fas fa-envelope',
  none: 'Не выбраны организации',
  ask: (rows) => ({
    title: `Отправить приглашения? (${rows.length} шт)`,
    yes: html`<i class="fas fa-paper-plane" aria-hidden="true"></i> Отправить`,
  }),
  lastFirst: true,
  // Posts nothing but the row's id, so contact details changed in the dialog have to be saved
  // before they can count for the invitation.
  each: ({ id }) => post(`${path}/fn/sendInfo`, { id }, { isChange: true }),
  rowName: ({ orgname }) => String(orgname),
})

const invitations: List = gridScreen({
  id: 'LicenseViewInvitationList',
  path: `${path}/list`,
  select: 'many',
  columns: [
    column.tickBox(),
    column.coded('status', 'Статус', contactStatuses, { show: 'icon', width: 80, otherwise: '' }),
    column.group('Организация', [
      column.text('orgname', 'Компания', { width: 250, grows: true }),
      column.text('inn', 'ИНН', { width: 150, whenOpen: true }),
      column.text('ogrn', 'ОГРН', { width: 150, whenOpen: true }),
      column.text('addr', 'Юр.Адрес', { width: 150, whenOpen: true }),
    ]),
    column.group('Лаборатория', [
      column.text('nral', 'ФСА №', { width: 120 }),
      column.text('headpost', 'Руководитель', { width: 150 }),
      column.text('headmen', 'ФИО', { width: 150 }),
    ]),
    column.group('Контакты', [
      column.text('phone', 'Телефон', { width: 120 }),
      column.text('email', 'Email', { width: 150 }),
      column.text('site', 'Сайт', { width: 150 }),
    ]),
    column.text('comments', 'Комментарий', { width: 110 }),
  ],
  open: ({ id }) => editor.open(id),
  byDoubleClick: true,
  groupEdit: true,
  add: { hint: 'Добавить', open: () => editor.open() },
  buttons: [{ name: 'Меню', place: 'right', subMenu: [send] }],
  // Called without a row, it gives an empty menu, since there is no id to open the dialog with.
  menu: (row) =>
    row
      ? [{ name: 'Редактировать', icon: 'fas fa-pen', action: () => editor.open(row.id) }, 'separator']
      : [],
})

export default {
  title: 'Список приглашений',
  crumb: 'Приглашения',
  description: 'Журнал направленных приглашений',
  view: invitations.view,
  enter: invitations.enter,
} satisfies Page
