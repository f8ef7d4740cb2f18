import { html } from 'lit-html'
import type { CallerDetails } from '#layout/module-actions.ts'
import { returnTo } from '#lib/dialog/container.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { confirmed, isUserAway, tell, untilBack } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { holdForLookUp } from '#lib/form/sending/pending.ts'
import { ajaxError } from '#lib/server/failure.ts'
import type { Fields } from '#lib/server/fields.ts'
import { isSessionEnd, post, type Reply, RequestFailure } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import type { Visit } from '#lib/visit.ts'
import { callerTypes, statedCaller } from '../codes.ts'
import { type DeskDefinition, deskRoute, requestsPath } from '../desk.ts'
import {
  dropGuess,
  isPlaceFree,
  isTyping,
  pickerOf,
  placeFields,
  requestVisit,
  startRequest,
} from '../place/fields.ts'
import type { Picks } from '../place/place.ts'
import { callerFields, lookUpCaller } from './caller.ts'

/** Only the values that are there. */
export const given = (values: Fields): Fields =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => (value ?? '') !== ''))

/** Requests whose place the server is still to tell: sent before that, they would name none. */
const placings = new WeakMap<Visit, Promise<boolean>>()

/** A call may have told its place anew meanwhile. */
async function placed(form: Form): Promise<boolean> {
  const isPlaced = (await placings.get(requestVisit(form))) ?? true
  return placings.has(requestVisit(form)) ? placed(form) : isPlaced
}

/** Requests whose caller has named their place. The last one from his number may have come from another. */
const placedByCaller = new WeakSet<Visit>()

/** The dialog that takes a new request, or gives an open one another address. */
export function requestIntake(desk: DeskDefinition, openCard: (id: number | string) => unknown) {
  const { title, screensCaller, details = [], afterPlace, phrases, tools, handOff, prefill } = desk.intake
  const place = placeFields(desk.place, {
    openCard,
    phone: screensCaller ? 'rphone' : undefined,
    next: afterPlace,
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
      if (dialog.record) pickerOf(dialog).choose(dialog.record.picks)
      else dialog.on('rphone', () => placed(dialog).then(() => lookUp(dialog)))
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
      after({ was }) {
        if (was) tell('info', 'Обратите внимание!', 'Данная заявка уже была принята другим диспетчером!')
      },
      goes: ({ id }) => Number(id) > 0 && openCard(Number(id)),
    },
  })

  const lookUp = (dialog: Form) => lookUpCaller(desk, dialog, () => !placedByCaller.has(requestVisit(dialog)))

  const oneForACaller = oncePerCaller()

  async function add(known: CallerDetails = {}): Promise<void> {
    const { rtype, rrname, rphone, complaint } = known
    const presets = given({ rtype: callerTypes.get(rtype) && rtype, rrname, rphone, complaint })
    const dialog = await oneForACaller(known, (isWork) => form.open(0, { presets, isWork }))
    if (!dialog) return
    const request = requestVisit(dialog)
    locate(dialog, known)
    let before = known
    known.follow?.((now) => {
      takeTexts(dialog, before, now)
      const isNews = JSON.stringify(placeIn(before)) !== JSON.stringify(placeIn(now))
      before = now
      if (isNews) locate(dialog, placeIn(now), true)
    }, request)
  }

  async function locate(dialog: Dialog<object>, known: CallerDetails, isLate = false): Promise<void> {
    const request = requestVisit(dialog)
    if (known.isPlaceNamed || namesPlace(known)) placedByCaller.add(request)
    const earlier = placings.get(request)
    const placing = (async () => {
      await earlier
      if (isLate) await dropGuess(dialog, known)
      return takeUp(dialog, known, isLate)
    })().finally(() => placings.get(request) === placing && placings.delete(request))
    placings.set(request, placing)
    await holdForLookUp(dialog.element, placing)
  }

  /**
   * Only the call knows its lift: where the server doesn't say which place that is, the dispatcher may ask again. Tells
   * whether nothing is left to him.
   */
  async function takeUp(dialog: Dialog<object>, known: CallerDetails, isLate: boolean): Promise<boolean> {
    try {
      await prefill(dialog, known, isLate)
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure
      if (isSessionEnd(failure)) ajaxError(failure)
    }
    const isPlaced = !namesPlace(known) || !(await isPlaceFree(dialog))
    if (!isPlaced && (await asksAgain(dialog))) return takeUp(dialog, known, isLate)
    if (known.rphone && screensCaller) lookUp(dialog)
    return isPlaced
  }

  /** The place goes to the picker; the rest of the reply fills the fields of its names. */
  async function loadPlace(id: number | string): Promise<object> {
    const reply = await post(desk.place.helper, { type: 'selectRequest', id })
    if (!reply?.id) return {}
    const { rtype, rrname, rphone, flat, cod } = reply
    return { rtype, rrname, rphone, flat, cod, picks: desk.place.picksIn(reply) }
  }

  return { add, readdress: (id: number | string) => form.open(id, { loads: () => loadPlace(id) }) }
}

const namesPlace = ({ elevator, address, intercom }: CallerDetails) =>
  Boolean(elevator || address || intercom)

const placeIn = ({ elevator, address, front, intercom }: CallerDetails): CallerDetails => ({
  elevator,
  address,
  front,
  intercom,
})

/** What a call tells while its form is open. What the dispatcher has typed himself stays. */
function takeTexts(form: Form, before: CallerDetails, now: CallerDetails): void {
  for (const name of ['rrname', 'complaint'] as const)
    if (now[name] && form.text(name) === (before[name] ?? '')) form.set(name, now[name])
  if (statedCaller(now.rtype) && !statedCaller(form.text('rtype'))) form.set('rtype', String(now.rtype))
}

/** A question that the lock screen took away is no answer. */
async function asksAgain({ visit }: Dialog<object>): Promise<boolean> {
  const answer = confirmed({
    title: 'Сервер не сообщил, откуда вызов',
    yes: 'Повторить',
    no: 'Указать вручную',
    focus: isTyping() ? false : undefined,
    visit,
  })
  const isWanted = (await visit.keep(answer)) || isUserAway()
  await untilBack()
  return isWanted
}

/** What a call tells of the caller, his trouble and its place. A type that nobody has stated tells nothing. */
const told = ({ rtype, ...known }: CallerDetails): Fields => {
  const { rrname, rphone, complaint, elevator, address, front, intercom } = known as Fields
  return given({
    rtype: statedCaller(rtype) && rtype,
    ...{ rrname, rphone, complaint, elevator, address, front, intercom },
  })
}

/**
 * Opens a form for a call or for what is known of a caller, which is unsaved work from the start. A second click on the
 * same call goes back to its form; another cabin may call from the same number.
 */
export function oncePerCaller() {
  const openings = new Map<unknown, Promise<Dialog<object>>>()
  return async <D extends Dialog<object>>(
    known: CallerDetails,
    open: (isWork: boolean) => Promise<D>,
  ): Promise<D | undefined> => {
    const details = told(known)
    const call = known.follow ?? JSON.stringify(details)
    const isWork = Boolean(known.follow) || Object.keys(details).length > 0
    const earlier = openings.get(call)
    if (isWork && earlier) {
      const { element } = await earlier
      if (known.follow ? returnTo(element) : element.isConnected) return undefined
    }
    const opening = open(isWork)
    openings.set(call, opening)
    const dialog = await opening
    const forget = () => openings.get(call) === opening && openings.delete(call)
    // Saved, it may stay for another request.
    dialog.element.addEventListener('saved', forget)
    dialog.visit.onEnd(forget)
    return dialog
  }
}

/** The caller stays: the same office often reports several lifts. */
function clearForNext(form: Form): void {
  const picker = pickerOf(form)
  startRequest(form)
  picker.choose([])
  form.set('complaint', '')
  form.set('begindat', field.now())
  form.focus(picker.next!.name)
}

async function handOver(desk: DeskDefinition, dialog: Dialog<object>): Promise<void> {
  const { loads, type, entrance } = desk.intake.handOff
  await dialog.visit.keep(placed(dialog).finally(blockUI(dialog.element)))
  const picker = pickerOf(dialog)
  const caller = given({
    rtype: dialog.text('rtype'),
    rphone: dialog.text('rphone'),
    rrname: dialog.text('rrname'),
  })
  const here = given({ address: picker.at(0)?.value, front: picker.at(1)?.value })
  // This form goes only when the other one can take over what it holds.
  const ready = Promise.all([
    loads(),
    post<Reply & Fields>(desk.place.helper, { type, id: 1, ...here, ...caller }),
  ])
  const [open, reply] = await dialog.visit.keep(ready.finally(blockUI(dialog.element)))
  const there = reply?.address ? given({ address: reply.address, [entrance]: reply[entrance] }) : {}
  dialog.close()
  open({ ...caller, ...there, complaint: dialog.text('complaint'), isPlaceNamed: 'address' in here })
}
