/*
 * Builds the dialog that takes a new request and, for a stored one, changes its address. A new
 * request starts from what a call tells: the form is opened and focused, the call's texts are
 * filled in without touching typed ones, and the look-up of the place is awaited last. A stored
 * request loads its place first and hands it to the picker. A new request can also be handed over
 * to another desk's form, which takes along the caller, the place and the complaint.
 */
import { html } from 'lit-html'
import type { CallerDetails } from '#layout/module-actions.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { holdForLookUp } from '#lib/form/sending/pending.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import { formPerCall } from '../call-forms.ts'
import { Caller, statedCaller } from '../codes.ts'
import { type DeskDefinition, deskRoute, requestsPath } from '../desk.ts'
import { pickerOf, placeFields } from '../place/fields.ts'
import type { Picks } from '../place/place.ts'
import { callerFields, lookUpCaller } from './caller.ts'
import { fillIn } from './fill-in.ts'

/**
 * Drops null, undefined and empty strings but keeps 0 and false: { flat: 0, rrname: '', rphone:
 * null } becomes { flat: 0 }. Code below relies on a dropped value having no key at all.
 */
export const withoutEmpty = (values: Fields): Fields =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => (value ?? '') !== ''))

/** The dialog that takes a new request, or gives an open one another address. */
export function requestIntake(
  desk: DeskDefinition,
  openCard: (id: number | string) => unknown,
  refreshLists: () => void,
) {
  const { title, screensCaller, details = [], afterPlace, phrases, tools, handOff, locate } = desk.intake
  const place = placeFields(desk.place, {
    openCard,
    phone: screensCaller ? 'rphone' : undefined,
    after: afterPlace,
  })

  const form = dialogForm<{ picks: Picks }>({
    area: deskRoute(desk.name),
    id: 'FormAddDispRequest',
    title: { add: title, edit: 'Изменить адрес' },
    size: 'lg',
    add: requestsPath(desk, 'add'),
    edit: requestsPath(desk, 'add'),
    idName: 'edit',
    missing: 'Заявка не найдена или уже закрыта',
    fields: [
      callerFields(desk),
      ...place.selects,
      ...details,
      field.dateTime('begindat', 'Поступила:', { only: 'new', width: 4, value: field.now }),
      place.requests,
      field.section('rmEdd', {
        only: 'new',
        parts: [field.area('complaint', 'Содержание заявки:', { rows: 3 }), ...(phrases ? [phrases] : [])],
      }),
    ],
    ready(dialog) {
      // A stored request brings the picks that loadPlace made, and its caller is already known.
      // Only a new one ties the phone field to the caller look-up.
      if (dialog.record) pickerOf(dialog).choose(dialog.record.picks)
      else dialog.on('rphone', () => lookUpCaller(desk, dialog))
    },
    buttons: (dialog) =>
      dialog.isNew
        ? html`${tools?.(dialog)}
            <button type="button" class="btn btn-white" title=${handOff.label} @click=${() => handOver(desk, dialog)}>
              ${icon(handOff.icon)} ${handOff.label}
            </button>`
        : html``,
    submit: { add: html`${icon('fas fa-plus')} Добавить`, edit: 'Сохранить' },
    more: { name: 'add_more', clears: clearForNext },
    saved: {
      // The lists are refreshed even when the request turns out to have been taken already, since
      // they may not show it yet.
      after({ was }) {
        refreshLists()
        if (was) tell('info', 'Обратите внимание!', 'Данная заявка уже была принята другим диспетчером!')
      },
      // A reply without a usable id turns into NaN or 0, fails the comparison and opens no card.
      goes: ({ id }) => Number(id) > 0 && openCard(Number(id)),
    },
  })

  /** Opens a new request at the first field that is still to be filled in. */
  async function begin(known: CallerDetails) {
    // A call, a named place or a single known text is enough to count as work; a form opened with
    // no details at all doesn't count.
    const isWork = Boolean(known.call) || namesPlace(known) || Object.keys(textsOf(known)).length > 0
    const dialog = await form.open(0, { isWork })
    // The first level of the place that is still to be chosen. The assertion relies on a newly
    // opened form having one.
    const { name } = pickerOf(dialog).next!
    // A call that names its lift leaves the complaint to be typed. With a phone or a place known,
    // the next place field only gets the focus, while without either it is opened at once.
    if (known.elevator) dialog.focus('complaint')
    else if (known.rphone || namesPlace(known)) dialog.focus(name)
    else dialog.open(name)
    // Not awaited, so the form can be used while the server is asked. The phone is passed in
    // because the field is filled only later, in add.
    if (known.rphone && screensCaller) lookUpCaller(desk, dialog, known.rphone)
    return dialog
  }

  const formOf = formPerCall(begin)

  async function add(known: CallerDetails = {}): Promise<void> {
    const dialog = await formOf(known)
    // The source "call" lets these texts replace what an earlier call or look-up has filled in; a
    // differing text typed by the dispatcher stays.
    fillIn(dialog, 'call', textsOf(known))
    // Once the place has been named it stays so: a later call without a place doesn't reset the
    // mark.
    pickerOf(dialog).isNamed ||= namesPlace(known)
    await holdForLookUp(dialog.element, locate(dialog, known))
  }

  /** The place for the picker, and the values of the other fields by their names. */
  async function loadPlace(id: number | string): Promise<object> {
    const reply = await post(desk.place.helper, { type: 'selectRequest', id })
    if (!reply?.id) return {}
    const { rtype, rrname, rphone, flat, cod } = reply
    return { rtype, rrname, rphone, flat, cod, picks: desk.place.picksIn(reply) }
  }

  return { add, readdress: (id: number | string) => form.open(id, { loads: () => loadPlace(id) }) }
}

const namesPlace = ({ elevator, address, front, intercom, isPlaceNamed }: CallerDetails) =>
  Boolean(elevator || address || front || intercom || isPlaceNamed)

/** What a call tells about the caller and the fault. One that names its lift comes from a resident in the cabin. */
const textsOf = ({ elevator, rtype, rrname, rphone, complaint }: CallerDetails) =>
  withoutEmpty({
    rtype: elevator ? Caller.resident : statedCaller(rtype) && rtype,
    rrname,
    rphone,
    complaint,
  })

/** Keeps the caller, who may report several lifts, and drops a place that is still being looked up. */
function clearForNext(form: Form): void {
  // The settled promise takes the "place" slot, so that a late answer about the previous request
  // can't fill the picker emptied below.
  form.visit.latest('place', Promise.resolve())
  const picker = pickerOf(form)
  picker.choose([])
  form.set('complaint', '')
  // Without this the next request would carry the time at which the previous one came in.
  form.set('begindat', field.now())
  form.focus(picker.next!.name)
}

async function handOver(desk: DeskDefinition, dialog: Dialog<object>): Promise<void> {
  const { loads, type, entrance } = desk.intake.handOff
  const picker = pickerOf(dialog)
  // The caller is read before the wait, so the other desk's reply and its form get the same
  // values.
  const caller = withoutEmpty({
    rtype: dialog.text('rtype'),
    rphone: dialog.text('rphone'),
    rrname: dialog.text('rrname'),
  })
  const here = withoutEmpty({ address: picker.at(0)?.value, front: picker.at(1)?.value })
  // This form closes only once the other one is ready to take over its values.
  const ready = Promise.all([
    loads(),
    post<Reply & Fields>(desk.place.helper, { type, id: 1, ...here, ...caller }),
  ])
  // blockUI runs at once and returns the function that lifts the block; finally calls it on
  // success and on failure alike, so a failed request doesn't leave the form blocked.
  const [open, reply] = await dialog.visit.keep(ready.finally(blockUI(dialog.element)))
  // The entrance is copied under the name that the hand-off gives, and only together with an
  // address, since an entrance means nothing without its house.
  const there = reply?.address ? withoutEmpty({ address: reply.address, [entrance]: reply[entrance] }) : {}
  dialog.close()
  // As empty values have no key, "address" in here is true only when an address was chosen in this
  // form. The place thus counts as named even if the reply didn't find it at the other desk.
  open({
    ...caller,
    ...there,
    complaint: dialog.text('complaint'),
    isPlaceNamed: picker.isNamed || 'address' in here,
  })
}
