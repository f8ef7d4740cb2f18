import { html } from 'lit-html'
import type { CallerDetails } from '#layout/module-actions.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { boxOf } from '#lib/widgets/select/select-box.ts'
import { drawIn, lines } from '../look.ts'
import { PlacePicker } from './picker.ts'
import type { Level, Picks, Place, Verdict } from './place.ts'
import { requestsBlock } from './requests-block.ts'

const pickers = new WeakMap<Form, PlacePicker>()

/** The picker of a form that has `placeFields`. */
export const pickerOf = (form: Form) => pickers.get(form)!

const requestVisits = new WeakMap<Form, Visit>()

/** What is asked for a request ends with it: its late answers must not reach the next one in the same form. */
export const requestVisit = (form: Form) => requestVisits.get(form) ?? startRequest(form)

export function startRequest(form: Form): Visit {
  requestVisits.get(form)?.end()
  const visit = form.visit.inner()
  requestVisits.set(form, visit)
  return visit
}

/** Requests whose place the dispatcher has chosen himself, if only in part. */
const placedByHand = new WeakSet<Visit>()

/** For a place that the dispatcher has entered in another way than field by field. */
export function placeByHand(form: Form, picks: Picks): void {
  placedByHand.add(requestVisit(form))
  pickerOf(form).choose(picks)
}

/** Requests in the house of the last one from the same number. What is chosen below it says nothing of the house. */
const guessedHouses = new WeakSet<Visit>()

export function guessPlace(form: Form, picks: Picks): void {
  guessedHouses.add(requestVisit(form))
  pickerOf(form).choose(picks)
  offerNextLevel(form)
}

/** Empties a place that was only taken from what is known of the caller, unless the call now names the same one. */
export async function dropGuess(form: Form, { elevator, address, front }: CallerDetails): Promise<void> {
  await untilSearched(form)
  const [request, picker] = [requestVisit(form), pickerOf(form)]
  // An entrance alone names no other house.
  const isSame =
    !address || [address, front].every((value, level) => !value || String(value) === picker.at(level)?.value)
  if (placedByHand.has(request) || (isSame && !elevator)) return
  guessedHouses.delete(request)
  picker.choose([])
}

interface PlaceOptions {
  /** Opens one of the requests that the place already has. */
  openCard(id: number): unknown
  /** The field with the caller's number, by which the server may order the addresses. */
  phone?: string
  /** The field to go on with once the place is whole. */
  next: string
  /** Further fields of a level's check. */
  checkFields?(onAgree: string, form: Form): Fields
}

/** The selects of a place, the lines that say why it is not served, and the requests that it already has. */
export function placeFields(place: Place, options: PlaceOptions): { selects: field.Parts; requests: Part } {
  const { helper: path, levels } = place
  const { phone } = options
  const select = ({ name, label, check: _check, ...lookup }: Level, level: number) =>
    field.lookup(name, label, { path, ...(level === 0 && phone && { by: { phone } }), ...lookup })
  const statusLines: Part = {
    draw: () =>
      html`${linesOf(place).map((line) => html`<div class="col-12 place-status ${line}" id=${line} role="status" hidden></div>`)}`,
  }
  return {
    selects: [...levels.map(select), statusLines],
    requests: {
      draw: () => html`<div class="col-12 activeRequests" id="activeRequests" hidden></div>`,
      start: (form) => connect(form, place, options),
    },
  }
}

const linesOf = ({ levels }: Place) => [...new Set(levels.flatMap(({ check }) => check?.line ?? []))]

function connect(form: Form, place: Place, { openCard, next, checkFields }: PlaceOptions): void {
  const { visit } = form
  const drawRequests = requestsBlock(form.element.querySelector('.activeRequests')!, place, openCard)
  const picker = new PlacePicker(place.levels, {
    check: (onAgree, id) =>
      post<Verdict>(place.helper, { onAgree, id, ...checkFields?.(onAgree, form) }, { visit, readsOk: true }),
    requestsAt: (id) => post(place.helper, { type: place.requests.type, id }, { visit }),
    changed() {
      drawLevels(form, place, picker)
      drawRequests(picker.requests)
    },
  })
  pickers.set(form, picker)

  for (const [level, { name }] of place.levels.entries())
    form.on(name, () => {
      const request = requestVisit(form)
      if (level === 0) guessedHouses.delete(request)
      if (!guessedHouses.has(request)) placedByHand.add(request)
      // An entrance may have the number 0.
      const value = form.text(name)
      picker.choose([value ? { value, label: chosenLabel(form, name) } : undefined], { from: level })
      if (picker.next) form.open(picker.next.name)
      else form.focus(next)
    })
}

export const chosenLabel = (form: Form, name: string) =>
  form.text(name) ? (form.field<HTMLSelectElement>(name)?.selectedOptions[0]?.text.trim() ?? '') : ''

function drawLevels(form: Form, place: Place, picker: PlacePicker): void {
  let isElsewhere = false
  for (const [level, { name }] of place.levels.entries()) {
    const { value = '', label, verdict } = picker.at(level) ?? {}
    const isOther = form.text(name) !== value
    // An open list below it still offers what belongs to the place before.
    isElsewhere ||= isOther
    if (isElsewhere) boxOf(form.field(name)!)?.close()
    if (isOther) form.set(name, value, label)
    mark(form, name, verdict)
  }
  for (const line of linesOf(place)) {
    const texts = picker.status(line)
    form.element.querySelector(`.${line}`)!.toggleAttribute('hidden', !texts.length)
    drawIn(form, line, lines(...texts))
  }
}

function mark(form: Form, name: string, verdict?: Verdict): void {
  const part = form.element.querySelector(`[data-part="${name}"]`)!
  part.classList.toggle('is-served', Boolean(verdict?.ok))
  part.classList.toggle('is-unserved', Boolean(verdict && !verdict.ok))
  if (!verdict) form.sign(name)
  else if (verdict.ok) form.sign(name, 'good', 'Обслуживается')
  else form.sign(name, 'bad', 'Не обслуживается')
}

/** The field of the form in which the dispatcher has typed something, and still stands. */
function fieldInUse({ element }: Form): Element | undefined {
  const focused = document.activeElement
  const isField = focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement
  return isField && focused.value !== '' && element.contains(focused) ? focused : undefined
}

/** Also on a level that holds a place already: its list is open then. */
const isSearching = (form: Form) =>
  pickerOf(form).levels.some(({ name }) =>
    fieldInUse(form)?.matches(`[data-part="${name}"] [aria-expanded="true"]`),
  )

async function untilSearched(form: Form): Promise<void> {
  while (isSearching(form))
    await new Promise<unknown>((goOn) => form.element.addEventListener('focusout', goOn, { once: true }))
}

/** Whether the user may be about to write anywhere: what comes up by itself must not take his keys. */
export const isTyping = () => Boolean(document.activeElement?.matches('input, textarea'))

/** An address is chosen or being searched for; a late guess must not put its own in that place. */
export const isPlaceBegun = (form: Form) => Boolean(pickerOf(form).at(0)) || isSearching(form)

/**
 * Whether the place of a call may go into the form, as the dispatcher has chosen none. While he searches, that is open:
 * he may give it up, and nobody else knows the place.
 */
export async function isPlaceFree(form: Form): Promise<boolean> {
  await untilSearched(form)
  return !pickerOf(form).at(0)
}

/**
 * Opens a list after a reply, unless another dialog has taken the form's place or the dispatcher stands in a text, though
 * it may still be empty: the list would take what he types next.
 */
export function offerList(form: Form, name: string): void {
  const isInText = isTyping() && document.activeElement?.role !== 'combobox'
  if (form.element.isConnected && !isInText) form.open(name)
}

export function offerNextLevel(form: Form): void {
  const { next } = pickerOf(form)
  if (next) offerList(form, next.name)
}
