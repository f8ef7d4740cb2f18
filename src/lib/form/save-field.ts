import '../../assets/styles/forms/save-mark.css'
import { tellLost } from '../dialog/lost.ts'
import { currentVisit } from '../routes.ts'
import { ajaxError, failureText } from '../server/failure.ts'
import { emptied, type Fields, type FieldValue } from '../server/fields.ts'
import { header, isRefusal, isSessionEnd, type Reply, RequestFailure, send } from '../server/request.ts'
import { sanitised } from '../text/sanitised.ts'
import { holds, holdWindow } from '../unsaved.ts'
import type { Visit } from '../visit.ts'
import { boxOf } from '../widgets/select/select-box.ts'
import type { Form } from './form.ts'
import { hasParts } from './stored-text.ts'
import { type Control, controlsOf, heldBy, isMarkable, type Values } from './values.ts'

/** How a field is saved as soon as it has changed. */
export interface FieldSaving {
  path: string
  /** Sent with every save, such as the record's id. */
  data?: Fields | (() => Fields)
  /** The fields of the request; by default the field's name → its value. */
  as?(name: string, value: FieldValue): Fields
  /** A tick box sends its value or 0 instead of true or false. */
  ticksAsNumbers?: boolean
  /** Handles replies like any other request: `ok` isn't needed, and a failure is also reported by the common dialog. */
  reportsFailure?: boolean
  saved?(control: Control, reply: Reply): unknown
  failed?(control: Control, reply?: Reply): unknown
}

/** The form that settings paths expect; an empty list is sent as null. */
export const asNameAndVal = (name: string, val: FieldValue): Fields => ({
  name,
  val: Array.isArray(val) && val.join('') === '' ? null : val,
})

/** The state of a field's saving. */
interface Progress {
  /** The field's label, which can't be looked up after the page was left. */
  name?: string | null
  /** Identifies the latest change. Results of earlier ones are ignored. */
  turn?: object
  /** Resolves when the latest change was saved or refused. */
  change?: Promise<void>
  /** The last request, which never rejects. */
  request?: Promise<unknown>
  /** Ends when the server has the latest change. */
  unsaved?: Visit
  savedAt?: number
  removeMark?: () => void
}

const progresses = new WeakMap<Control, Progress>()

function progressOf(field: Control): Progress {
  const progress = progresses.get(field) ?? {}
  progresses.set(field, progress)
  return progress
}

const beingTyped = new WeakSet<EventTarget>()

/** Radio buttons of one name are one field. */
const fieldOf = (control: Control): Control =>
  (control.type === 'radio' &&
    control
      .closest('fieldset, form, .saved-fields, .tab-pane')
      ?.querySelector<HTMLInputElement>(`[type=radio][name="${CSS.escape(control.name)}"]`)) ||
  control

const isUnsaved = (field: Control) => Boolean(progresses.get(field)?.unsaved?.alive)

/** Saves each field of an element when it changes. The last change is also saved when the page is left at once. */
export function saveEachField(element: HTMLElement, saving: FieldSaving, visit = currentVisit()): void {
  // An editor has no name: its text area tells what isn't saved yet.
  element.addEventListener('input', ({ target }) => (target as Control).name && beingTyped.add(target!))
  element.addEventListener('focusout', ({ target }) => target && beingTyped.delete(target))
  element.addEventListener('change', (event) => changeVal(event, saving, visit))
  holds(visit, () => beingTyped.has(document.activeElement ?? element), 'work')
}

/** Saves the field of a change event. A field has one request at a time; the last one sends its latest value. */
export async function changeVal(event: Event, saving: FieldSaving, visit = currentVisit()): Promise<void> {
  const control = event.target as Control
  if (!control.name) return
  const change = saveChange(control, saving, visit)
  progressOf(fieldOf(control)).change = change
  holdWindow(change)
  await change
}

/** Waits until the fields of an element are saved; false when one of them could not be. */
export async function fieldsSaved(element: HTMLElement): Promise<boolean> {
  const own = () => controlsOf(element).filter(isUnsaved)
  await Promise.allSettled(own().map((field) => progressOf(field).change))
  return own().length === 0
}

async function saveChange(
  control: Control,
  saving: FieldSaving,
  visit: Visit,
  isRepeated = false,
): Promise<void> {
  beingTyped.delete(control)
  const field = fieldOf(control)
  const progress = progressOf(field)
  const turn = {}
  progress.turn = turn
  progress.name = control.labels?.[0]?.textContent?.trim() || control.ariaLabel || progress.name
  const isNewest = () => progress.turn === turn
  settle(field)
  progress.unsaved = visit.inner()
  // A request under way goes on without its page. Without a session the page has to be kept.
  holds(progress.unsaved, () => Boolean(field.ariaInvalid) || !header.uid)
  const mark = markOf(control)
  mark('pending')
  const { uid } = header
  await progress.request
  if (!isNewest()) return
  if (control instanceof HTMLInputElement) await typedOut(control)
  if (!isNewest()) return

  const request = Promise.allSettled([save(control, saving, uid)])
  progress.request = request
  const [outcome] = await request
  if (!isNewest()) return
  if (outcome.status === 'rejected') {
    if (!isSessionEnd(outcome.reason) || isRepeated) return refused(control, saving, mark, outcome.reason)
    // Sent once more when the user has signed in again.
    const again = saveChange(control, saving, visit, true)
    ajaxError(outcome.reason)
    return again
  }
  settle(field)
  progress.savedAt = performance.now()
  mark('saved')
  if (!control.isConnected) return
  showHints(outcome.value.hint)
  saving.saved?.(control, outcome.value)
}

function refused(control: Control, saving: FieldSaving, mark: Mark, failure: unknown): void {
  const field = fieldOf(control)
  field.ariaInvalid = 'true'
  mark('failed', failureText(failure, 'Ошибка записи!'))
  // The page was left, so nobody would see the mark.
  if (!control.isConnected && !isSessionEnd(failure))
    return void tellFieldLost(control, failureText(failure, ''))
  if (!(failure instanceof RequestFailure)) return
  const before = String(heldBy(control))
  saving.failed?.(control, failure.reply)
  // `failed` has put the stored value back: there is nothing left to save.
  if (String(heldBy(control)) !== before) settle(field)
  if (saving.reportsFailure || !control.isConnected) throw failure
}

function tellFieldLost(control: Control, reason: string): void {
  const isShown = !isMarkable(control) && control.type !== 'password'
  const held = control instanceof HTMLSelectElement ? control.selectedOptions[0]?.text : control.value
  tellLost(progressOf(fieldOf(control)).name ?? '', (isShown && held) || '', reason)
}

function settle(field: Control): void {
  progressOf(field).unsaved?.end()
  field.ariaInvalid = null
}

let lastPress = ''
for (const type of ['keydown', 'pointerdown'])
  window.addEventListener(
    type,
    () => {
      lastPress = type
    },
    { capture: true },
  )

/**
 * While a date is typed, each digit is a change (the year 2024 begins as 0002). The save waits for Enter or the next
 * field.
 */
async function typedOut(control: HTMLInputElement): Promise<void> {
  if (!hasParts(control) || lastPress !== 'keydown') return
  // While the focus moves within the field, the browser has no focused element.
  await new Promise((resolve) => setTimeout(resolve))
  if (document.activeElement !== control) return
  const listening = new AbortController()
  const { signal } = listening
  await new Promise<unknown>((resolve) => {
    control.addEventListener('blur', resolve, { signal })
    control.addEventListener('keydown', (event) => event.key === 'Enter' && resolve(event), { signal })
  })
  listening.abort()
}

async function save(control: Control, saving: FieldSaving, by?: string): Promise<SavedField> {
  const { path, data, as = (name, value) => ({ [name]: value }), reportsFailure } = saving
  if (!control.checkValidity()) throw new Error(control.validationMessage)
  const fields = {
    ...(typeof data === 'function' ? data() : data),
    ...as(control.name, valueToSend(control, saving)),
  }
  const reply = (await send<SavedField | null>(path, fields, { by })) ?? {}
  if (isRefusal(reply) || !(reply.ok ?? reportsFailure)) throw new RequestFailure(200, '', reply)
  return reply
}

function valueToSend(control: Control, { ticksAsNumbers }: FieldSaving): FieldValue {
  const held = heldBy(control)
  if (typeof held === 'boolean' && ticksAsNumbers) return held ? control.value : 0
  return Array.isArray(held) && held.length === 0 ? emptied : held
}

/**
 * Shows a record in the fields, including its empty values and zeros. A field that was changed since the record was
 * requested keeps its value.
 */
export function refill(form: Form, record: object, requestedAt = 0): void {
  const values: Values = { ...record }
  const controls = controlsOf(form.element)
  for (const control of controls) {
    const field = fieldOf(control)
    if (beingTyped.has(control) || isUnsaved(field) || (progressOf(field).savedAt ?? 0) > requestedAt)
      delete values[control.name]
  }
  for (const control of controls) {
    const value = values[control.name]
    if (value || value === undefined || control instanceof HTMLSelectElement) continue
    if (isMarkable(control)) control.checked = false
    else control.value = value === 0 ? '0' : ''
  }
  form.fill(values)
}

interface SavedField extends Reply {
  ok?: boolean
  /** Element id → its new content. */
  hint?: Record<string, string>
}

function showHints(hints: SavedField['hint']): void {
  for (const [id, markup] of Object.entries(hints ?? {}))
    document.getElementById(id)?.replaceChildren(sanitised(markup))
}

const savedShownFor = 3000

const looks = {
  pending: { icon: 'fa-spinner fa-spin text-warning', colour: 'has-warning' },
  saved: { icon: 'fa-check text-success', colour: 'has-success' },
  failed: { icon: 'fa-xmark text-danger', colour: 'has-error' },
}

type Mark = (state: keyof typeof looks, message?: string) => void

/** The mark beside a field, and its colour, that show the state of its saving. */
function markOf(control: Control): Mark {
  const progress = progressOf(fieldOf(control))
  const drawn = boxOf(control)?.element ?? control
  const colours = Object.values(looks).map(({ colour }) => colour)
  const mark = Object.assign(document.createElement('i'), { role: 'status' })
  // On a touch screen a tap shows the message.
  mark.dataset.trigger = 'hover click'
  const remove = () => {
    if (progress.removeMark !== remove) return
    mark.remove()
    drawn.classList.remove(...colours)
  }
  progress.removeMark?.()
  progress.removeMark = remove
  const anchor = control.closest('.input-group') ?? control
  anchor.before(mark)
  return (state, message = state === 'saved' ? 'Записано' : '') => {
    mark.className = `valch ttt fas ${looks[state].icon}`
    mark.title = message
    mark.ariaLabel = message || null
    drawn.classList.remove(...colours)
    drawn.classList.add(looks[state].colour)
    if (state === 'saved') setTimeout(remove, savedShownFor)
  }
}
