/*
 * Defines the list of acts with the dialogs that add, edit and form them. The list's buttons and
 * rows open the dialogs, and a save hands rows back to the list or reloads it. Downloads and the
 * actions on selected rows take their paths from `act`, which the dialogs share.
 */
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import type { List } from '#lib/grid/screen.ts'
import { flagColumn, yesOrNo } from '../flags.ts'
import { documentDialogs } from './dialogs/editor.ts'
import { quickFormation } from './dialogs/formation.ts'
import { itemsTable, protocolsTable } from './dialogs/lines.ts'
import { act, type BillingRow, downloadItems } from './documents.ts'
import { invoices } from './invoices.ts'
import { documentList, listAction } from './list.ts'

const dialogs = documentDialogs({
  kind: act,
  // A function, because `acts` is declared below and reading it here directly would throw.
  list: () => acts,
  add: { id: 'FormRequestActManCreate', title: 'Новый акт', action: 'create' },
  edit: { id: 'FormRequestActEdit', title: 'Акт выполненных работ' },
  fields: [
    field.hidden('tp'),
    field.text('a_num', 'Номер', { width: 3 }),
    field.date('a_date', 'Дата', { width: 3, value: field.today }),
    field.text('comment', 'Комментарий', { width: 6 }),
    field.tick('add_invoce', 'Выставить счет вместе с актом', { only: 'new', sends: 'true' }),
  ],
  // A laboratory's act has its protocols in `list`, any other act its lines in `items`. If the
  // expected one is absent, the table starts empty.
  lines: ({ tp, list, items }) =>
    tp === 'laboratory' ? protocolsTable(list || []) : itemsTable(async () => items || []),
})

export const acts: List<BillingRow> = documentList({
  kind: act,
  id: 'TTabActs',
  noun: 'Акт',
  number: 'a_num',
  date: 'a_date',
  firstColumns: [
    flagColumn('signed', 'Подписан', { edit: column.oneOf(yesOrNo) }),
    flagColumn('ufiles', 'Скан', { width: 60 }),
  ],
  lastColumns: [column.date('p_start', 'Период с'), column.date('p_end', 'Период по')],
  // Opens the act by its id; the two buttons below pass 0, as no act exists yet.
  open: (id) => dialogs.edit.open(id),
  buttons: [
    {
      name: 'Быстрое формирование новых актов',
      icon: 'fas fa-wand-magic-sparkles',
      access: `${act.path}/add`,
      // Acts are formed on the server here, so the whole list is reloaded after the save.
      action: (list) => quickFormation.open(0, { onSaved: list.reload }),
    },
    {
      name: 'Сформировать новые акты',
      icon: 'fas fa-plus',
      look: 'primary',
      access: `${act.path}/add`,
      // The server may issue an invoice with the act.
      action: () => dialogs.add.open(0, { onSaved: invoices.reload }),
    },
  ],
  selectionFrom: 2,
  // The first format loses its ending: "Скачать в Word" and "Скачать в PDF" become "Скачать" and
  // "Скачать в PDF". The action is unchanged, so the plain name still downloads Word.
  selectionDownloads: (ids) =>
    downloadItems(act, ids, 'Скачать').map((item, index) => (index ? item : { ...item, name: 'Скачать' })),
  remake: listAction(
    `${act.path}/remake`,
    'Пересчитать',
    'fas fa-calculator',
    'Вы действительно хотите пересчитать акты?',
  ),
  remove: listAction(
    `${act.path}/delete`,
    'Удалить',
    'fas fa-trash',
    'Вы действительно хотите удалить акты?',
  ),
})
