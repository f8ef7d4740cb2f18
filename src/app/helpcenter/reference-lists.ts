/*
 * Makes the page of reference lists: two grids, each under its own tab. The grid of devices and
 * its form work as a pair. The grid opens the form, empty for a new device or with the id of a
 * row, and after a save the form hands the record from the reply back to the grid. The grid of
 * certificates has no form here.
 */
import { html } from 'lit-html'
import { type CodeTable, codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { type Row, recordOf } from '#lib/server/request.ts'
import { onlyStored } from './fields.ts'

/**
 * Serves both as the path of the form and as the beginning of the path of the list, so a change
 * moves the two together.
 */
const devicesPath = 'helpcenter/lists/pd'

const reviews = codeTable({
  0: { label: 'Проверенный', icon: 'fas fa-check', color: 'text-success' },
  1: { label: 'Новый', icon: 'fas fa-folder-plus', color: 'text-danger' },
  2: { label: 'Есть изменения', icon: 'fas fa-circle-plus', color: 'text-warning' },
})

/**
 * Takes over what the spread copies from reviews and replaces get: where reviews has nothing for a
 * code, the entry for 0 is used. So get(1) gives 'Новый', while a code missing from the table
 * gives 'Проверенный' and not undefined.
 */
const statuses: CodeTable = { ...reviews, get: (code) => reviews.get(code) ?? reviews.get(0) }

/**
 * Its saved callback mentions devices, which is declared further down. That works because the
 * callback runs after a save, when the whole module has been evaluated; reading devices directly
 * in this initializer would throw. The grid is updated only if the reply has a res.
 */
const deviceForm = dialogForm({
  area: 'helpcenter/lists',
  id: 'FormHelpCenterListPD',
  title: { add: 'Добавить автомат', edit: 'Редактирование автомата' },
  size: 'lg',
  path: devicesPath,
  reads: onlyStored,
  fields: [
    field.text('pname', 'Название автомата:', { maxLength: 255, focus: true }),
    field.number('nt', 'Номинальный ток:', { width: 4 }),
    field.number('sinn', 'Номинальный ток:', { width: 4, hint: 'Установка Iн' }),
    field.number('ts', 'Время срабатывания:', { width: 4, step: 0.001 }),
    field.text('tp', 'Тип распределителя:', { width: 6, maxLength: 255 }),
    field.text('tr', 'Ток распределителя:', { width: 6, maxLength: 255 }),
    field.text('n_tp', 'Новые типы распределителя:', { width: 6, maxLength: 255 }),
    field.text('n_tr', 'Новые токи распределителя:', { width: 6, maxLength: 255 }),
  ],
  buttons: () => html`<label class="form-check me-auto">
    <input class="form-check-input" type="checkbox" name="status" value="1" /> Скрыт
  </label>`,
  saved: { after: (reply) => reply.res && devices.update(recordOf<Row>(reply)) },
})

/**
 * The List annotation is needed: this initializer mentions deviceForm and that one mentions
 * devices, so without a declared type TypeScript would have to infer each from the other.
 */
const devices: List = gridScreen({
  id: 'ProtectionDevicesList',
  path: `${devicesPath}/list`,
  select: 'many',
  sort: { status: 'desc' },
  menu: () => [],
  columns: [
    column.id(),
    column.coded('status', 'Статус', statuses, { show: 'icon', width: 90 }),
    column.text('pname', 'Название', { width: 170, grows: true }),
    column.number('nt', 'Ном.ток', { width: 90 }),
    column.text('tp', 'Тип расцепителя', { width: 140 }),
    column.text('tr', 'Ток распределителя', { width: 165 }),
    column.group('Новые', [
      column.text('n_tp', 'Тип расцепителя', { width: 140 }),
      column.text('n_tr', 'Ток распределителя', { width: 165 }),
    ]),
    column.number('sinn', 'Установка Iн', { width: 100 }),
    column.number('ts', 'Время срабатывания', { width: 165 }),
    column.text('drange', 'Диапазон срабатывания', { width: 185 }),
  ],
  add: { label: 'Автомат', hint: 'Добавить автомат', open: () => deviceForm.open() },
  // The same form serves both cases: with an id it edits that row, and the add button above calls
  // it without one.
  open: ({ id }) => deviceForm.open(id),
})

/**
 * Neither add nor open is given, unlike in the grid of devices, so this definition leads to no
 * form.
 */
const certificates = gridScreen({
  id: 'CertFSALists',
  path: 'helpcenter/lists/certs/list',
  select: 'many',
  menu: () => [],
  columns: [
    column.id(),
    column.text('dnumber', 'Название', { width: 260 }),
    column.date('xdate', 'Начало', { width: 110 }),
    column.date('endDate', 'Окончание', { width: 110 }),
    column.text('manufacterName', 'Завод', { width: 220 }),
    column.text('productIdentificationName', 'Продукт', { width: 260, grows: true }),
  ],
})

export default {
  description: 'Справочники',
  tabs: [
    devices.tab('Аппараты защиты', { id: 'list-ProtectionDevices' }),
    certificates.tab('Сертификаты соответствия', { id: 'list-CertFSALists' }),
  ],
} satisfies Page
