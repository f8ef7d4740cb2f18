import '../../assets/styles/save-mark.css'
import { failureText } from '../server/failure.ts'
import { emptied, type Fields } from '../server/fields.ts'
import { type Reply, RequestFailure, send } from '../server/request.ts'
import { boxOf } from '../widgets/select/select-box.ts'
import { type Control, heldBy } from './values.ts'

/** How a field is saved by itself as soon as it has changed. */
export interface FieldSaving {
  url: string
  /** Sent with every save, such as the record's id. */
  data?: Fields
  /** The field's name is sent as `name` and its value as `val`, in place of name → value. */
  rev?: boolean
  funcBefore?: (event: Event) => void
}

const newest = new WeakMap<Control, object>()
const underWay = new WeakMap<Control, Promise<void>>()
const unsaved = new Set<Control>()

/** Radio buttons of one name are one field. */
const fieldOf = (control: Control): Control =>
  (control.type === 'radio' &&
    control
      .closest('fieldset, form, .tab-pane')
      ?.querySelector<HTMLInputElement>(`[type=radio][name="${CSS.escape(control.name)}"]`)) ||
  control

/** Closing the window counts as leaving the field; what is not saved by then is worth a question. */
window.addEventListener('beforeunload', (event) => {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  if ([...unsaved].some((control) => control.isConnected)) event.preventDefault()
})

/** Saves every field of a place by itself. What was changed last is saved also when its page is left at once. */
export function saveEachField(place: HTMLElement, saving: FieldSaving): void {
  place.addEventListener('change', (event) => changeVal(event, saving))
}

/** Saves the field that an event tells of. One save of a field at a time: what it holds at the end goes last. */
export async function changeVal(event: Event, saving: FieldSaving): Promise<void> {
  const control = event.target as Control
  if (!saving.url || !control.name) return
  saving.funcBefore?.(event)
  const field = fieldOf(control)
  const turn = {}
  newest.set(field, turn)
  unsaved.add(field)
  await underWay.get(field)
  if (newest.get(field) !== turn) return
  const saved = save(control, saving)
  underWay.set(
    field,
    saved.then((isSaved) => void (isSaved && newest.get(field) === turn && unsaved.delete(field))),
  )
}

/** True once the server has the value. */
async function save(control: Control, { url, data, rev }: FieldSaving): Promise<boolean> {
  const held = heldBy(control)
  const val = Array.isArray(held) && held.length === 0 ? emptied : held
  const mark = markOf(control)
  mark('pending')
  try {
    if (!control.checkValidity()) throw new Error(control.validationMessage)
    const reply = await send<SavedField>(url, {
      ...data,
      ...(rev ? { name: control.name, val } : { [control.name]: val }),
    })
    if (!reply.ok) throw new RequestFailure(200, '', reply)
    mark('saved')
    showHints(reply.hint)
    return true
  } catch (failure) {
    mark('failed', failureText(failure, 'Ошибка записи!'))
    return false
  }
}

interface SavedField extends Reply {
  ok?: boolean
  /** Element id → its new text. */
  hint?: Record<string, string>
}

function showHints(hints: SavedField['hint'] = {}): void {
  for (const [id, text] of Object.entries(hints)) {
    const element = document.getElementById(id)
    if (element) element.textContent = text
  }
}

const savedShownFor = 3000

const looks = {
  pending: { icon: 'fa-spinner fa-spin text-warning', colour: 'has-warning' },
  saved: { icon: 'fa-check text-success', colour: 'has-success' },
  failed: { icon: 'fa-xmark text-danger', colour: 'has-error' },
}

const marks = new WeakMap<Control, HTMLElement>()

/** The little mark before a field, and the field's colour, that tell how its save is going. */
function markOf(control: Control): (state: keyof typeof looks, message?: string) => void {
  const drawn = boxOf(control)?.element ?? control
  marks.get(control)?.remove()
  const mark = document.createElement('i')
  marks.set(control, mark)
  control.before(mark)
  const colours = Object.values(looks).map(({ colour }) => colour)
  const clear = () => {
    if (marks.get(control) !== mark) return
    mark.remove()
    drawn.classList.remove(...colours)
  }
  return (state, message = state === 'saved' ? 'Записано' : '') => {
    mark.className = `valch fas ${looks[state].icon}`
    mark.title = message
    if (message) mark.setAttribute('aria-label', message)
    mark.setAttribute('role', state === 'failed' ? 'alert' : 'status')
    drawn.classList.remove(...colours)
    drawn.classList.add(looks[state].colour)
    if (state === 'saved') setTimeout(clear, savedShownFor)
  }
}
