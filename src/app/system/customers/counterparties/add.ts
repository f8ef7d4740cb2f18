/*
 * Holds the dialog that creates a counterparty. A saved reply with an id normally leads to the new
 * card. When the user goes on adding, the register is reloaded and the same dialog definition is
 * opened afresh, so several counterparties can be entered in a row.
 */
import type { Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { counterpartyPage } from '../links.ts'
import { addressInput, companyInput, fullNameInput, namePartInputs } from '../suggestions/fields.ts'
import { newCounterpartyFields } from '../suggestions/mappings.ts'
import { roleTicks } from './counterparty.ts'
import { counterparties } from './register.ts'

const adder = dialogForm({
  area: 'system/customers',
  id: 'FormCustomerAdder',
  title: 'Новый контрагент',
  icon: 'fas fa-plus',
  size: 'lg',
  add: 'customers/add',
  carries: () => ({}),
  fields: [
    ...companyInput(newCounterpartyFields),
    ...roleTicks(3),
    field.text('fullcname', 'Полное название'),
    field.text('inn', 'ИНН', { width: 4 }),
    field.text('kpp', 'КПП', { width: 4 }),
    field.text('ogrn', 'ОГРН', { width: 4 }),
    fullNameInput('Руководитель', { width: 6 }),
    field.text('funct', 'Должность', { width: 6 }),
    ...namePartInputs,
    addressInput('address', 'Юр.Адрес', { width: 6 }),
    addressInput('faddress', 'Фактический адрес', { width: 6 }),
    field.phone('phone', 'Телефон', { width: 3 }),
    field.text('email', 'Email', { width: 3 }),
    field.text('comment', 'Комментарий', { width: 6 }),
  ],
  saved: { onlyWithId: true, goes: ({ id }) => counterpartyPage(id) },
  more: { clears: addAnother },
})

/** The next dialog opens without the opener's options. */
async function addAnother(): Promise<void> {
  // This path does not go to the new card, so the register is refreshed here to take in what was
  // just saved.
  counterparties.reload()
  const next = await adder.open()
  // Needs the dialog that `open` resolves to, hence the await above. The new dialog starts with
  // the mark set, so the user need not set it again for each counterparty of a series.
  next.set('addmore', 1)
}

/** Opens the new counterparty's card, unless the opener takes the reply with `onSaved`. */
export const add = (opening?: Opening) => adder.open(0, opening)
