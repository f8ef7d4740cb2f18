/*
 * Keeps the recipient part of the complaint form in step with the chosen lift. A change of place
 * forgets the former customer, finds the new one, stores its contacts in the hidden fields,
 * suggests an e-mail address and then adds its employees to the select. A change of the source or
 * the recipient only works out the address again. Replies go through `visit.latest`, and an
 * address typed in the meantime is kept.
 */
import { html } from 'lit-html'
import { counterpartyPage } from '#app/system/customers/public.ts'
import type { Form } from '#lib/form/form.ts'
import { holdForLookUp } from '#lib/form/sending/pending.ts'
import { firstRows } from '#lib/grid/source.ts'
import { isSessionEnd, post, quietly, RequestFailure } from '#lib/server/request.ts'
import { drawIn } from '../../look.ts'
import { Source } from '../complaint.ts'

interface Customer {
  id?: number
  cname?: string
  phone?: string
  email?: string
}

interface Employee {
  id: number
  fullname?: string
  /** Set for a dismissed one. */
  status?: number | string
}

const maxEmployees = 200

/** The answer goes to the organisation; greater values of the select are its employees. */
export const toOrganisation = 2

/** Looks up the customer of the chosen lift, and suggests the e-mail address for the answer. */
export function followCustomer(form: Form, helper: string): void {
  const { visit } = form
  const recipients = form.field<HTMLSelectElement>('tocont')!
  /** The address that was last suggested; a typed one is left alone. */
  let suggested = ''

  // An address that was found replaces the present one, but an empty result clears the field only
  // if it still holds the last suggestion.
  function suggest(email = ''): void {
    if (email || form.text('email') === suggested) form.set('email', email)
    suggested = email
  }

  // Called with an empty object it clears all three hidden fields.
  function hold({ id, phone = '', email = '' }: Customer): void {
    form.set('ClientID', id ?? '')
    form.set('ClientPhone', phone ?? '')
    form.set('ClientEmail', email ?? '')
  }

  /** Keeps an address that is typed during the request. */
  async function addressAnswer(before = form.text('email')): Promise<void> {
    const id = Number(form.text('tocont'))
    const isCustomer = form.text('agtp') === Source.customer
    // Only an employee's address needs a request. The organisation's is already in `ClientEmail`,
    // and for other sources there is nothing to suggest.
    const asked =
      isCustomer && id > toOrganisation
        ? post<{ res?: Customer }>('customers/users/info', { id }).then((reply) => reply?.res?.email)
        : Promise.resolve(isCustomer ? form.text('ClientEmail') : '')
    const email = await visit.latest('recipient', asked)
    // The field has changed since `before` was taken, so the user has typed an address and it
    // stays.
    if (form.text('email') !== before) return
    // An empty result may clear the old suggestion, except for an online complaint or a chosen
    // employee without an address, where the field is left as it is.
    if (email || (form.text('agtp') !== Source.online && !(isCustomer && id > toOrganisation))) suggest(email)
  }

  function forget(): void {
    hold({})
    suggest()
    // Cuts the select down to its first option, the organisation, and so drops the employees of
    // the former customer.
    recipients.length = 1
    form.set('tocont', toOrganisation)
    drawIn(form, 'elClientName', '')
    addressAnswer()
  }

  // Without a lift there is neither a customer nor a problem, so the form shows no message.
  async function find(id: string): Promise<{ customer?: Customer; problem?: string }> {
    if (!id) return {}
    try {
      const customer = await post<Customer>(helper, { type: 'whoClient', id })
      return customer?.id ? { customer } : { problem: notFound }
    } catch (failure) {
      // Only a refusal by the server becomes a message beside the field. The end of the session
      // and unexpected errors are passed on.
      if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
      return { problem: failure.reply?.title || notFound }
    }
  }

  async function lookUp(): Promise<void> {
    forget()
    // Read after `forget` has cleared the suggestion and before the request, so that anything
    // typed while the customer is being looked up counts as a change.
    const email = form.text('email')
    const { customer, problem } = await visit.latest('customer', find(form.text('lift')))
    if (!customer) return drawIn(form, 'elClientName', html`<span class="text-danger">${problem}</span>`)
    hold(customer)
    drawIn(
      form,
      'elClientName',
      html`<a href=${counterpartyPage(customer.id)} target="_blank">${customer.cname}</a>`,
    )
    addressAnswer(email)
    offerStaff(customer)
  }

  async function offerStaff({ id: cid }: Customer): Promise<void> {
    const asked = post<{ rows?: Employee[] }>('customers/users/list', {
      cid,
      ...firstRows(maxEmployees, { fullname: 'asc' }),
    })
    // Uses the same key as the look-up of the customer, so the staff belong to that chain.
    // `quietly` wraps the request because the list is an extra: without rows the organisation
    // remains as a recipient.
    const staff = await visit.latest('customer', quietly(asked))
    // Ids up to 2 would clash with the select's own values and are left out, as are the dismissed.
    // An employee without a name appears as "ID 57".
    for (const { id, fullname, status } of staff?.rows ?? [])
      if (Number(id) > toOrganisation && !Number(status))
        recipients.add(new Option(fullname || `ID ${id}`, String(id)))
  }

  // The sending of the form is tied to the look-up, since the hidden customer fields are filled
  // only when it ends.
  form.on(['address_id', 'front', 'lift'], () => holdForLookUp(form.element, lookUp()))
  form.on(['agtp', 'tocont'], () => holdForLookUp(form.element, addressAnswer()))
}

const notFound = 'Заказчик не найден'
