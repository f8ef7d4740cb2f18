/*
 * Keeps the repair records of instruments, shown as a journal and, narrowed to one instrument, on
 * its card. Both views share the columns and differ in how they identify the instrument. Only the
 * card's view defines an add action here, and it passes its instrument's id to the form as pid.
 */
import { codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { area, withId } from '../../settings/common.ts'
import { inventoryColumn, namingColumns, readOnlyWithout } from '../common.ts'
import { measuring } from '../record.ts'

const path = `${measuring}/repair`

/**
 * Names the code once for its two uses, as a key of the status table and as the status a new
 * repair starts with.
 */
const underRepair = 5

const statuses = codeTable({
  0: { label: 'Исправно', icon: 'fas fa-check', color: 'text-success' },
  [underRepair]: { label: 'В ремонте', icon: 'fas fa-screwdriver-wrench', color: 'text-warning' },
  9: { label: 'Не ремонтопригодно', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * Serves adding and editing alike. pid is a hidden field that the user cannot choose, so a new
 * repair depends on the preset given when the form is opened.
 */
const repairForm = dialogForm({
  area,
  id: 'FormMaintenanceRepairSI',
  title: { add: 'Новый ремонт', edit: 'Редактирование записи о ремонте СИ' },
  path,
  reads: withId,
  fields: [
    field.hidden('pid'),
    field.date('s_date', 'Дата сдачи', { width: 6, value: field.today }),
    field.select('status', 'Статус', statuses, { width: 6, value: underRepair }),
    field.area('info', 'Неисправность', { required: 'checked', focus: true }),
    field.lookup('cid', 'Организация', {
      path: 'customers/helper',
      input: 'list',
      d: { tp_sp: 1 },
      clearable: true,
    }),
    field.date('e_date', 'Дата возврата', { width: 6 }),
    field.text('who', 'Ответственный', { width: 6 }),
    field.area('work', 'Проведенные работы'),
    field.text('comment', 'Комментарий'),
  ],
  ready: (form) => readOnlyWithout(form, `${path}/edit`),
  saved: { rows: () => repairs },
})

/**
 * Puts the given column after the status and leaves the others the same for both views. The
 * journal passes a group with the inventory number and the naming columns, the card just the
 * inventory number.
 */
const columnsWith = (instrument: column.Columns[number]): column.Columns => [
  column.position(),
  column.id(),
  column.coded('status', 'Статус', statuses, { show: 'icon' }),
  instrument,
  column.date('s_date', 'Дата сдачи'),
  column.text('info', 'Неисправность', { width: 200, grows: true }),
  column.reference('cid', 'Организация', { hidden: true }),
  column.date('e_date', 'Дата возврата'),
  column.text('work', 'Проведенные работы', { hidden: true }),
  column.text('who', 'Ответственный', { width: 140 }),
  column.text('comment', 'Комментарий'),
]

export const repairs: List = gridScreen({
  id: 'TTabSIRepair',
  path: `${path}/list`,
  columns: columnsWith(column.group('Оборудование', [inventoryColumn(), ...namingColumns()])),
  open: ({ id }) => repairForm.open(id),
  // The menu has no items; a row is edited by opening it.
  menu: () => [],
})

export const repairsOnCard = repairs.within({
  // The id from the card's route both narrows the list and presets pid in a new repair, so a
  // repair added here belongs to the list it was added from.
  data: ({ params }) => ({ pid: params.id }),
  columns: columnsWith(inventoryColumn()),
  height: 400,
  add: {
    hint: 'Новый ремонт',
    access: `${path}/add`,
    // An id of 0 opens the form for a new record.
    open: ({ params }) => repairForm.open(0, { presets: { pid: params.id } }),
  },
})
