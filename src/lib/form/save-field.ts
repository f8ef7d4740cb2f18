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
  /** The field's name travels as `name` and its value as `val`, in place of name → value. */
  rev?: boolean
  funcBefore?: (event: Event) => void
}

const newest = new WeakMap<Control, object>()
const underWay = new WeakMap<Control, Promise<void>>()

/** Saves every field of a place by itself. What was changed last is saved also when its page is left at once. */
export function saveEachField(place: HTMLElement, saving: FieldSaving): void {
  place.addEventListener('change', (event) => changeVal(event, saving))
}

/** Saves the field that an event tells of. One save of a field at a time: what it holds at the end goes last. */
export async function changeVal(event: Event, saving: FieldSaving): Promise<void> {
  const control = event.target as Control
  if (!saving.url || !control.name) return
  saving.funcBefore?.(event)
  const turn = {}
  newest.set(control, turn)
  await underWay.get(control)
  if (newest.get(control) !== turn) return
  underWay.set(control, save(control, saving))
}

async function save(control: Control, { url, data, rev }: FieldSaving): Promise<void> {
  const held = heldBy(control)
  const val = Array.isArray(held) && held.length === 0 ? emptied : held
  const mark = markOf(control)
  mark('pending')
  try {
    const reply = await send<SavedField>(url, {
      ...data,
      ...(rev ? { name: control.name, val } : { [control.name]: val }),
    })
    if (!reply.ok) throw new RequestFailure(200, '', reply)
    mark('saved')
    showHints(reply.hint)
  } catch (failure) {
    mark('failed', failureText(failure, 'Ошибка записи!'))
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
