/*
 * Describes the register of discrepancies from discovery to the check of the result. One table of
 * states serves both the list column and the form's select, and the shared `register` turns the
 * description into a grid with a dialog. Columns and fields refer to the same record by name.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { asSign, register } from './register.ts'

/**
 * The keys are the stored values of `status`: 0 is in progress and 1 is done. The list shows them
 * by `asSign`, the form as choices.
 */
const states = codeTable({
  0: { label: 'В работе', icon: 'fas fa-hourglass-half', color: 'text-danger' },
  1: { label: 'Выполнен', icon: 'fas fa-check', color: 'text-success' },
})

/**
 * The closing fields `status`, `enddate`, `sidverif` and `numb` stand in a section for stored
 * records, so a new entry is made without them and they are filled in on a later edit. `sidverif`
 * names `respon` as its lookup input, since its own field name differs from the one used for the
 * person responsible. The group in the list gathers the planned remedy: measures, person and due
 * date. The actual date of completion is kept apart from it.
 */
export default register({
  path: 'registers/discrepancy',
  list: {
    id: 'DiscrepancyList',
    columns: [
      column.coded('status', 'Статус', states, asSign),
      column.date('dindf', 'Дата выявления', { width: 130 }),
      column.text('pindf', 'ФИО выявшего', { width: 150 }),
      column.text('descrt', 'Описание', { width: 250 }),
      column.text('reason', 'Причина', { width: 250 }),
      column.text('significance', 'Оценка значимости. Уровень риска'),
      column.group('Устранение', [
        column.text('events', 'Мероприятия', { width: 250 }),
        column.reference('respon', 'Ответственный', { width: 150 }),
        column.date('startdate', 'Срок'),
      ]),
      column.date('enddate', 'Дата выполнения', { width: 135 }),
      column.text('numb', 'Оценка результативности КД'),
      column.reference('sidverif', 'Ответственный за проверку', { width: 150 }),
      column.text('comments', 'Комментарий', { width: 200 }),
    ],
  },
  entry: {
    id: 'FormRegDiscrepancyEdit',
    title: { add: 'Новое несоответствие', edit: 'Редактирование документа СМК' },
    icon: { add: 'fas fa-plus', edit: 'fas fa-pen-to-square' },
    size: 'lg',
    fields: [
      field.date('dindf', 'Дата выявления', { width: 4 }),
      field.text('pindf', 'ФИО выявшего', { width: 8 }),
      field.area('descrt', 'Описание'),
      field.area('reason', 'Причина'),
      field.text('significance', 'Оценка значимости. Уровень риска'),
      field.area('events', 'Мероприятия'),
      field.lookup('respon', 'Ответственный', { width: 8 }),
      field.date('startdate', 'Срок', { width: 4 }),
      field.section('DiscrepancyFinish', {
        title: 'Выполнение',
        only: 'stored',
        parts: [
          field.select('status', 'Статус', states, { width: 4 }),
          field.date('enddate', 'Дата выполнения', { width: 4 }),
          field.lookup('sidverif', 'Ответственный за проверку', { width: 4, input: 'respon' }),
          field.text('numb', 'Оценка результативности КД'),
        ],
      }),
      field.text('comments', 'Комментарий'),
    ],
  },
  add: { hint: 'Добавить документ' },
  opensBy: ['menu'],
})
