/*
 * Keeps the dated changes of a counterparty's details: a history list and one dialog that both
 * adds and corrects entries. `changesedit` is the way in for the list and for the card. An entry
 * id of 0 means a new entry, filled from what the server returns for the counterparty, and any
 * other id loads a stored one. `loadEntry` shapes the reply for the form, and a save is announced
 * through `changeSaved`.
 */
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import type { List } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import { datedEntries, givenDate } from '../dated-entries.ts'
import {
  addressInput,
  companyInput,
  emptyParts,
  fullNameInput,
  fullNameOf,
  namePartInputs,
  offerSuggestions,
} from '../suggestions/fields.ts'
import { changeFields } from '../suggestions/mappings.ts'
import { codeLabels } from './counterparty.ts'

const path = 'customers/changes'

type Entry = {
  cname?: string
  inn?: string
  dchange?: string
  /** The head: the id of an employee, or a name. */
  ceo?: number | string
  ceo_txt?: string
  gender?: number | string
}

/**
 * Finds the head's name in a reply where `ceo` may be an id or a name. `ceo_txt` wins if filled. A
 * `ceo` of digits only, such as 15, or an empty one is no name, so the name is put together from
 * its parts; anything else is taken as the name itself.
 */
const headName = (entry: Entry) =>
  entry.ceo_txt || (/^\d*$/.test(String(entry.ceo ?? '')) ? fullNameOf(entry) : entry.ceo)

/**
 * `cname` and `ceo` each appear in two forms. A new entry takes the company and the head as typed
 * text, while a stored one has a plain name and picks the head from the employees, so `ceo` holds
 * a name in one case and an id in the other.
 */
const editor = dialogForm<Entry>({
  area: 'system/customers',
  id: 'FormCustomerChang',
  title: { add: 'Новые данные контрагента', edit: 'Редактирование изменений' },
  size: 'lg',
  path,
  fields: [
    field.section('ChangedCompany', {
      only: 'new',
      parts: [
        ...companyInput(changeFields, 'Если оставить здесь ИНН, название не изменится'),
        field.hidden('id', 0),
      ],
    }),
    field.text('cname', 'Название', { only: 'stored', required: true, focus: true }),
    field.text('fullcname', 'Полное название'),
    field.date('dchange', 'Дата', { width: 3 }),
    field.text('inn', 'ИНН', { width: 3, only: 'new' }),
    field.text('kpp', 'КПП', { width: 3 }),
    field.text('ogrn', 'ОГРН', { width: 3, only: 'new' }),
    field.section('ChangedCodes', {
      parts: Object.entries(codeLabels).map(([name, label]) => field.text(name, label, { width: 2 })),
    }),
    fullNameInput('Руководитель', { width: 6, only: 'new' }),
    field.lookup('ceo', 'Руководитель', {
      width: 6,
      only: 'stored',
      id: 'ceo_sel',
      input: 'users',
      by: { id: 'cid' },
    }),
    field.text('funct', 'Должность', { width: 6 }),
    ...namePartInputs,
    addressInput('address', 'Юр.Адрес'),
    field.phone('phone', 'Телефон', { width: 3 }),
    field.text('email', 'Email', { width: 3 }),
    field.text('comment', 'Комментарий', { width: 6 }),
  ],
  // In a stored entry the name parts belong to the head chosen before, so they are emptied when
  // another is picked.
  ready: (dialog) => (dialog.isNew ? searchByInn(dialog) : dialog.on('ceo', () => emptyParts(dialog))),
  saved: { onlyWithId: true, rows: () => history },
})

/** Puts the INN into the name's input to find the firm's present data, but never saves it as the name. */
function searchByInn(dialog: Dialog<Entry>): void {
  const { inn, cname = '' } = dialog.record ?? {}
  // With no INN there is nothing to search by, and the name stays as loaded.
  if (!inn) return
  dialog.set('cname', inn)
  offerSuggestions(dialog, 'cname')
  dialog.visit.on<'formdata'>(dialog.element, 'formdata', ({ formData }) => {
    // Applies only while the input still holds the INN. Then the loaded name is sent in its place,
    // or an empty one if there was none; a name picked or typed meanwhile goes out unchanged.
    if (dialog.text('cname').trim() === String(inn)) formData.set('cname', cname)
  })
}

/**
 * Without `res` the form gets an empty entry instead of failing.
 */
async function loadEntry(cid: number, id: number): Promise<Entry> {
  const { res } = await post<{ res?: Entry }>(`${path}/info`, { cid, id })
  if (!res) return {}
  const entry = { ...res, id, dchange: givenDate(res.dchange) }
  // The lookup needs an id, so a missing, zero or non-numeric `ceo` becomes an empty choice.
  if (id) return { ...entry, ceo: Number(res.ceo) || '' }
  // A new entry falls back to today's date, and to '0' for a missing gender.
  return {
    ...entry,
    dchange: entry.dchange || field.today(),
    ceo: headName(res),
    gender: String(res.gender ?? 0),
  }
}

/**
 * Created after `editor`, which therefore refers to it through a function. `changesedit` can be
 * named here already because function declarations are hoisted.
 */
export const history: List = datedEntries({
  id: 'TTabChanges',
  path,
  columns: [
    column.text('cname', 'Название Компании', { width: 200 }),
    column.group('Руководитель', [column.text('funct', 'Должность'), column.text('fname', 'ФИО')]),
    column.group('Контакты', [
      column.text('address', 'Юр.Адрес', { width: 200 }),
      column.text('phone', 'Телефон', { width: 150 }),
      column.text('email', 'Email', { width: 200 }),
    ]),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  open: changesedit,
})

/** An entry was saved: the server has applied it to the counterparty. */
export const changeSaved = signal()

/**
 * `cid` is passed as locked because no field of the form holds the counterparty's id.
 */
export function changesedit(cid: number, id = 0) {
  return editor.open(id, {
    loads: () => loadEntry(cid, id),
    locked: { cid },
    onSaved: () => changeSaved.tell(),
  })
}
