/*
 * Lists a customer's bank details by date and edits them in a dialog. Choosing a bank from the
 * suggestions fills in its fields, and the BIK and both accounts are checked as they are typed.
 * The list opens the editor and the editor reloads the list, so each refers to the other inside a
 * function that runs after both exist.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import * as column from '#lib/grid/columns.ts'
import type { List } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { datedEntries, givenDate } from '../dated-entries.ts'
import { type Bank, bankFields } from '../suggestions/mappings.ts'
import { validateBik, validateKs, validateRs } from './account-checks.ts'

const path = 'customers/banks_details'

/**
 * Two fields share the name `bik`: a new entry gets the one with suggestions, a stored entry the
 * plain text. Code that asks for `bik` therefore works for both.
 */
const editor = dialogForm({
  area: 'system/customers',
  id: 'FormCustomerBankDetails',
  title: { add: 'Новые банковские реквизиты', edit: 'Банковские реквизиты' },
  size: 'lg',
  path,
  fields: [
    field.suggested<Bank>('bik', 'БИК', {
      only: 'new',
      kind: 'bank',
      width: 8,
      required: true,
      placeholder: 'БИК или название банка',
      // Fills the form before checking it, so that the marks describe the chosen bank and not the
      // values it replaced.
      picked(form, { data }) {
        form.fill(bankFields(data))
        validData(form)
        form.focus('rc')
      },
    }),
    field.text('bik', 'БИК', { only: 'stored', width: 8, required: true }),
    field.date('dchange', 'Дата', { width: 4, value: field.today }),
    field.text('bank', 'Название банка', { width: 8 }),
    field.text('ks', 'К/С', { width: 4 }),
    field.text('address', 'Адрес банка', { width: 8 }),
    field.text('city', 'Город', { width: 4 }),
    field.text('rc', 'Расчетный счет', { width: 4 }),
    field.text('kz', 'Казначейский счет', { width: 4 }),
    field.text('ls', 'Лицевой счет', { width: 4 }),
    field.text('comment', 'Комментарий'),
  ],
  // The verdicts on both accounts depend on the BIK, so input in any of the three fields checks
  // them all again.
  ready(dialog) {
    for (const name of ['bik', 'ks', 'rc'])
      dialog.visit.on(dialog.field(name)!, 'input', () => validData(dialog))
    // A new form is left unmarked at first; otherwise its empty BIK would be shown as an error
    // straight away.
    if (!dialog.isNew) validData(dialog)
  },
  saved: { onlyWithId: true, reload: () => bankDetails },
})

/** The marks only warn: whatever they show can be saved. */
function validData(form: Form): void {
  const bik = form.text('bik')
  // With an invalid BIK neither account gets a verdict. `validateRs` would return a failure in
  // that case, so it is not asked; the mark then stands at the BIK alone.
  const verdicts = {
    bik: validateBik(bik),
    ks: validateKs(form.text('ks'), bik),
    rc: validateBik(bik).isValid ? validateRs(form.text('rc'), bik) : undefined,
  }
  // An undefined verdict is passed on too, as an undefined mark and message, so no account is
  // skipped.
  for (const [name, verdict] of Object.entries(verdicts))
    form.sign(name, verdict && (verdict.isValid ? 'good' : 'bad'), verdict?.message)
}

/**
 * A reply without `res` gives an empty object, which adds no values to the form.
 */
async function loadEntry(cid: number, id: number): Promise<object> {
  const { res } = await post<{ res?: { dchange?: string } }>(`${path}/info`, { cid, id })
  return res ? { ...res, dchange: givenDate(res.dchange) } : {}
}

export const bankDetails: List = datedEntries({
  id: 'TTabBankDetails',
  path,
  columns: [
    column.group('Банк', [
      column.text('bank', 'Название', { width: 180 }),
      column.text('bik', 'БИК'),
      column.text('ks', 'К/С', { whenOpen: true }),
      column.text('city', 'Город', { whenOpen: true }),
      column.text('address', 'Адрес банка', { whenOpen: true, width: 200 }),
    ]),
    column.text('rc', 'Расчетный счет', { width: 200 }),
    column.text('kz', 'Казначейский счет', { hidden: true, width: 200 }),
    column.text('ls', 'Лицевой счет', { width: 200 }),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  // An `id` of 0 is a new entry and has nothing to load.
  open: (cid, id) => editor.open(id, { locked: { cid }, loads: id ? () => loadEntry(cid, id) : undefined }),
})
