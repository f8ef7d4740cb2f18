/*
 * Builds the dialog that adds a served address or edits a stored one. Two variants of the address
 * field share one definition, one for new records and one for stored ones. Where the desk asks for
 * it, the stored variant starts disabled, and a click on its label or pen button enables it.
 */
import { html } from 'lit-html'
import type { AfterSave } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'
import type { DeskName } from '../desk.ts'
import type { AddressCard } from './record.ts'

interface AddressForm {
  desk: DeskName
  id: string
  hasChief?: boolean
  /** A stored address is sent only after the user has unlocked it. */
  locksAddress?: boolean
  saved: AfterSave<object>
}

/**
 * The options come last, so a form can override the defaults, for instance to make the address
 * optional.
 */
export const addressInput = (label: string, options: field.AddressOptions) =>
  field.address('address', label, { required: true, count: 10, ...options })

const unlockButton = html`<button
  type="button"
  class="btn btn-secondary address-unlock"
  title="Изменить адрес"
  aria-label="Изменить адрес"
>${icon('fas fa-pen')}</button>`

export function addressForm({ desk, id, hasChief, locksAddress, saved }: AddressForm) {
  // Holds what both variants share. Since the field takes the focus and names the next one, a
  // locked form has to move the focus on by itself.
  const address = (options: field.AddressOptions) =>
    addressInput('Обслуживаемый адрес:', {
      placeholder: 'Адрес установки',
      focus: true,
      next: 'front',
      ...options,
    })
  // Widths add up to rows of 12. With a chief, 4 + 8 makes the first row and 4 + 4 + 4 the three
  // people; without one, both rows are 6 + 6.
  const width = hasChief ? 4 : 6

  return dialogForm<Omit<AddressCard, 'address'> & { address?: string }>({
    area: desk,
    id,
    title: { add: 'Добавление обслуживаемого адреса', edit: 'Редактировать адрес' },
    size: 'lg',
    path: `${desk}/address`,
    helper: `${desk}/helper`,
    // The input works on text, so the readable address takes the place of the card's own address
    // value. A card without an id gives undefined, which stands for a record that wasn't found.
    reads: (card) => (card.id ? { ...card, address: card.address_txt } : undefined),
    missing: 'Адрес не найден',
    fields: [
      address({ only: 'new' }),
      address({ only: 'stored', after: locksAddress ? unlockButton : undefined }),
      field.number('front', 'Подъездов:', { min: 0, width }),
      field.lookup('ids', 'ОДС', { width: 12 - width }),
      ...(hasChief ? [field.lookup('chief', 'Начальник участка', { width })] : []),
      field.lookup('foreman', 'Прораб', { width, tip: 'Производитель работ' }),
      field.lookup('mechanic', 'Механик', { width, tip: 'Закрепленный электромеханик' }),
      field.text('comment', 'Комментарий:', { maxLength: 255 }),
      field.text('dop1', 'Доп. 1:', { maxLength: 255, width: 4 }),
      field.text('dop2', 'Доп. 2:', { maxLength: 255, width: 4 }),
      field.text('dopn', 'Доп. номер:', { maxLength: 255, width: 4 }),
    ],
    // A new record has no stored address to protect, so it is never locked.
    ready: (dialog) => locksAddress && !dialog.isNew && lockAddress(dialog),
    more: { name: 'add_more', staysTicked: true },
    saved,
  })
}

/**
 * Runs after the fields are drawn, because it looks up their elements. Listening through the
 * form's visit ties the handlers to it.
 */
function lockAddress(form: Form): void {
  form.enable('address', false)
  form.focus('front')
  // The label counts as a key too, as a click on it shows that the user wants to reach the
  // disabled input.
  for (const key of form.element.querySelectorAll('[data-part=address] :is(label, .address-unlock)'))
    form.visit.on(key, 'click', () => {
      // Enabling comes first, since a disabled input can't take the focus.
      form.enable('address')
      form.focus('address')
    })
}
