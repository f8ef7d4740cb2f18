/*
 * Asks which of a contract's requests an advance invoice should cover, and creates it through the
 * invoices' own path. The form is built anew for each call, because its checkboxes come from the
 * contract. Its date starts as the contract's `dsing`.
 */
import { html } from 'lit-html'
import { assessments } from '#app/laboratory/public.ts'
import { tell } from '#lib/dialog/question.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { shownDate } from '../../contracts/card/wording.ts'
import type { Contract } from '../../contracts/contract.ts'
import { invoice } from '../documents.ts'

/**
 * All boxes share one name and start ticked, so the user unticks what to leave out. A type that
 * `assessments` doesn't know is shown by its bare code.
 */
const requestBox = ({ id, date, sum, tp }: NonNullable<Contract['requests']>[number]) =>
  html`<label class="form-check d-block">
    <input class="form-check-input" type="checkbox" name="requestN[]" value=${id} checked />
    №${id} от ${shownDate(date)} - ${sum} шт. (${assessments.get(tp)?.label ?? tp})
  </label>`

/** The invoice for the advance on a contract's requests. */
export function askPrepayment({ id, dsing, requests }: Contract, onSaved: () => unknown): unknown {
  // With no requests, missing or empty, there is nothing to tick, so a message takes the place of
  // the form.
  if (!requests?.length) return tell('error', 'Ошибка!', 'Нет созданных заявок')
  return openFor(
    {
      area: 'system/customers',
      id: 'FormClientPreInvoice',
      title: 'Счет на предоплату',
      icon: 'fas fa-file-invoice-dollar',
      add: `${invoice.path}/add`,
      submit: 'Создать счет',
      fields: [
        // Here `cid` is the contract.
        field.hidden('cid', id),
        field.date('from', 'Дата счета', { width: 6 }),
        html`<fieldset class="requestList"><legend class="form-label">Заявки</legend>${requests.map(requestBox)}</fieldset>`,
      ],
    },
    0,
    { presets: { from: dsing }, onSaved },
  )
}
