/*
 * Builds the form of a new complaint and returns the function that opens it, prefilled from a call
 * when there is one. The source in `agtp` rules the form: it decides which complainant fields are
 * shown, and a change of it also resets the portal tick and the state of the e-mail field. The
 * place selects come from the desk's levels, while `followCustomer` fills the customer, the
 * recipients and the address from the chosen lift. The deadline follows the date of receipt.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { formPerCall } from '../../call-forms.ts'
import { pickerOf, placeFields } from '../../place/fields.ts'
import { liftLevels } from '../../place/place.ts'
import { withoutEmpty } from '../../requests/intake.ts'
import {
  type ComplaintDesk,
  ComplaintType,
  complaintsPath,
  complaintTypes,
  formsArea,
  Source,
  sources,
} from '../complaint.ts'
import { answerDeadline } from '../rules.ts'
import { followCustomer, toOrganisation } from './customer.ts'

/**
 * Makes the `shown` test of a field: `from('3', '4')` shows it while `agtp` holds one of these
 * values.
 */
const from =
  (...shownFor: string[]) =>
  (form: Form) =>
    shownFor.includes(form.text('agtp'))

const maxLength = 255
const ofCustomer = { shown: from(Source.customer), width: 4 }
const ofResident = { shown: from(Source.online, Source.phone), width: 4, maxLength }
/**
 * Depends on the tick alone and not on the source, which is why `changeSource` must clear the
 * tick.
 */
const ofPortal = { shown: (form: Form) => form.isTicked('protal'), width: 4 }

/**
 * The name and the phone exist twice, once for a customer and once for a resident, and the source
 * shows one pair. The recipient select starts with the organisation only; `followCustomer` adds
 * employees and writes the customer's name into the hint.
 */
const complainant: field.Parts = [
  field.select('agtp', 'Жалоба поступила', sources, { width: 4, value: Source.customer }),
  field.text('agname_o', 'ФИО заявителя', { ...ofCustomer, maxLength }),
  field.phone('phone_o', 'Телефон заявителя', { ...ofCustomer, maxLength }),
  field.select(
    'tocont',
    'Ответ направить',
    [{ value: String(toOrganisation), label: 'На почту организации' }],
    {
      ...ofCustomer,
      width: 8,
      value: toOrganisation,
      hint: html`<span class="elClientName" id="elClientName" role="status"></span>`,
    },
  ),
  field.text('agname', 'Имя', ofResident),
  field.phone('phone', 'Телефон', ofResident),
  field.email('email', 'Email', {
    shown: from(Source.customer, Source.online, Source.phone),
    width: 4,
    maxLength,
  }),
  field.tick('protal', 'Портальная', { shown: ofCustomer.shown }),
  field.text('pr_number', 'Номер обращения', { ...ofPortal, maxLength }),
  field.date('pr_date', 'От', ofPortal),
  field.select('portalAgane', 'Предыдущий номер', [{ value: '0', label: 'Первичное' }], {
    ...ofPortal,
    value: 0,
    hint: 'Заполняется, если обращение повторное',
  }),
]

/** Returns the function that opens the form of a new complaint. */
export function complaintIntake(desk: ComplaintDesk, reloadLists: () => void) {
  // The desk's last level must have a check, as the assertions demand; the new levels take over
  // what it does on agreement.
  const levels = liftLevels(desk.place.levels.at(-1)!.check!.onAgree)
  const place = placeFields(
    { ...desk.place, levels },
    {
      openCard: desk.openRequest,
      after: 'agtp',
      // The check of the address also asks about complaints and sends the entrance; other checks
      // get no extra fields.
      checkFields: (onAgree, form) =>
        onAgree === 'address' ? { complaints: true, front: form.text('front') } : {},
    },
  )
  // On the full desk a request for a certificate needs no text, so the field is hidden for it.
  const hasText = (form: Form) =>
    !desk.isFull || Number(form.text('typecomplaint')) !== ComplaintType.certificate

  const intake = dialogForm({
    area: formsArea(desk),
    id: 'FormAddComplaint',
    title: 'Добавление жалобы',
    icon: 'fas fa-plus',
    size: 'lg',
    add: complaintsPath(desk, 'add'),
    fields: [
      field.hidden('ClientEmail'),
      field.hidden('ClientPhone'),
      field.hidden('ClientID'),
      ...place.selects.slice(0, levels.length),
      field.date('begindat', 'Дата поступления жалобы', { width: 4, value: field.today }),
      ...place.selects.slice(levels.length),
      place.requests,
      ...complainant,
      field.area('complaint', 'Содержание жалобы:', { rows: 3, shown: hasText }),
      field.section('complaintKind', {
        parts: [
          field.select('typecomplaint', 'Тип проблемы', complaintTypes, {
            width: 8,
            value: ComplaintType.other,
          }),
          field.date('resptime', 'Срок ответа на жалобу', {
            width: 4,
            // Computed when the form is opened, from the same day that the date of receipt starts
            // with.
            value: () => answerDeadline(field.today()),
          }),
        ],
      }),
    ],
    ready(form) {
      // Choosing the first two levels again repeats the check, this time with the entrance that
      // `checkFields` reads from the form.
      const picker = pickerOf(form)
      // The address is checked again with its entrance.
      form.on('front', () => picker.choose([picker.at(0), picker.at(1)]))
      // A new date of receipt replaces the deadline, even one that was set by hand.
      form.on('begindat', () => form.set('resptime', answerDeadline(form.text('begindat'))))
      form.on('agtp', () => changeSource(form))
      followCustomer(form, desk.place.helper)
      // Comes last, so that the handlers above are in place before the user picks an address.
      form.open('address_id')
    },
    more: { name: 'add_more', staysTicked: true },
    saved: { after: reloadLists, goes: ({ id }) => Number(id) > 0 && `#/${formsArea(desk)}/${id}` },
  })

  return formPerCall(({ typecomplaint, rrname, rphone }) => {
    // The caller's name and phone go into both pairs of fields, so they are there whichever source
    // is chosen.
    const caller = withoutEmpty({ agname_o: rrname, agname: rrname, phone_o: rphone, phone: rphone })
    // An empty type is left out, otherwise it would override the default `other`.
    const presets = { ...caller, ...(typecomplaint ? { typecomplaint } : {}) }
    // Only the caller's details count as work; a preset type alone doesn't.
    return intake.open(0, { presets, isWork: Object.keys(caller).length > 0 })
  })
}

function changeSource(form: Form): void {
  // Otherwise the portal fields would stay on show for a source that doesn't have them.
  if (form.text('agtp') !== Source.customer) form.set('protal', '')
  // A hidden, half-typed address would fail the form's validation; a read-only one isn't validated.
  form.field<HTMLInputElement>('email')!.readOnly = form.text('agtp') === Source.portal
}
