/*
 * Sets up the list of invoices: its columns, its dialogs for creating and editing, the import of
 * bank statements and the actions on selected rows. The list and the dialogs need each other: a
 * row or the create button opens a dialog, and the dialogs hold a function that returns the list.
 * Whatever the list shares with other billing documents comes from `documentList`.
 */
import { type CodeTable, codeIcon, codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import type { List } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { documentDialogs, type StoredDocument } from './dialogs/editor.ts'
import { itemsTable } from './dialogs/lines.ts'
import { type BillingRow, downloadItems, invoice } from './documents.ts'
import { documentList, downloadMenu, listAction } from './list.ts'
import { paymentDate } from './rules.ts'
import { importButton, takeStatements } from './statements/import.ts'

const purposes = codeTable({
  0: { label: 'Предоплата', icon: 'fas fa-basket-shopping', color: 'text-success' },
  1: { label: 'Окончательный расчет', icon: 'fas fa-receipt', color: 'text-warning' },
})

/**
 * Folds a row's code to 0 or 1, so that the lookup finds an entry: '2' counts as 1, while an
 * empty, null or non-numeric code counts as 0.
 */
const anyPurpose: CodeTable = { ...purposes, get: (code) => purposes.get(Number(code) ? 1 : 0) }

const unpaid = { label: 'Счет не оплачен', icon: 'fas fa-minus', color: 'text-danger' }

const paidOn = ({ paid }: BillingRow) => fromDB(paymentDate(paid))

const dialogs = documentDialogs({
  kind: invoice,
  // A function, because `invoices` is declared below and reading it here at once would throw.
  list: () => invoices,
  add: { id: 'FormRequestInvoiceCreate', title: 'Новый счет', action: 'add' },
  edit: { id: 'FormRequestInvoiceEdit', title: 'Счет' },
  fields: [
    field.text('i_num', 'Номер', { width: 3 }),
    field.date('i_date', 'Дата', { width: 3, value: field.today }),
    field.text('comment', 'Комментарий', { width: 6 }),
    field.radios(
      'tp',
      '',
      purposes.codes.map((value) => ({ value, label: purposes.get(value)!.label })),
      { inRow: true, value: '0' },
    ),
  ],
  // The lines are asked for by the invoice's id; a reply without a list gives an empty table.
  lines: (_record, { id, visit }) =>
    itemsTable(
      async () => (await post<StoredDocument>(`${invoice.path}/info`, { id }, { visit })).list || [],
    ),
})

export const invoices: List<BillingRow> = documentList({
  kind: invoice,
  id: 'TTabInvoices',
  noun: 'Счет',
  number: 'i_num',
  date: 'i_date',
  firstColumns: [
    column.coded('tp', 'Тип', anyPurpose, { show: 'icon', width: 60 }),
    column.date('paid', 'Оплачен', {
      width: 115,
      text: paidOn,
      // An empty date text gives way to the icon for an unpaid invoice.
      cell: (row) => paidOn(row) || codeIcon(unpaid),
      edit: column.typed('date'),
    }),
  ],
  opensFrom: ['tp'],
  open: (id) => dialogs.edit.open(id),
  buttons: [
    {
      name: 'Создать счет',
      icon: 'fas fa-plus',
      look: 'primary',
      access: `${invoice.path}/add`,
      action: () => dialogs.add.open(),
    },
    importButton,
  ],
  started: takeStatements,
  selectionFrom: 1,
  selectionDownloads: (ids) => [downloadMenu(downloadItems(invoice, ids, 'Счета'))],
  remove: listAction(
    `${invoice.path}/delete`,
    'Удалить',
    'fas fa-trash',
    'Вы действительно хотите удалить счета?',
  ),
})
