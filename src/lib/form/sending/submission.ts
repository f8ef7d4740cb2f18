import { toast } from '../../dialog/notice.ts'
import { blockUI, waitProgress } from '../../dialog/overlay.ts'
import { tell } from '../../dialog/question.ts'
import { handlerNamed } from '../../registry.ts'
import { ajaxError } from '../../server/failure.ts'
import { markField } from '../../server/field-mark.ts'
import { noFile } from '../../server/files/download.ts'
import { isRefusal, isSessionEnd, longWork, type Reply, RequestFailure, send } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'
import { clearFields } from '../clear.ts'
import { addedFields, bodyOf } from './body.ts'
import { isHeld, untilFree } from './pending.ts'

declare global {
  interface HTMLElementEventMap {
    /** The server has taken a form's fields; the detail is its reply. */
    saved: CustomEvent<Reply>
  }
}

const handler = (form: HTMLFormElement, step: 'before' | 'success' | 'error') =>
  handlerNamed(form.getAttribute(step)) as ((outcome?: unknown) => void) | undefined

/** What the user is told in place of the usual words. */
interface Outcomes {
  done: { title: string; mess: string }
  /** For a refusal in which the server names no error. */
  refused: { title: string; mess: string }
}

/** How a form is sent, where that is not the usual way. */
export interface SendingRules {
  /** A reply without `ok` is a refusal. */
  needsOk?: boolean
  /** The server is to make a file: a reply without any of these members, which name it, is a refusal. */
  fileIn?: string[]
  /** The server answers only when the work is done, as with an import or a document: the form waits as long as that takes. */
  isLongWork?: boolean
  /** What it sends changes nothing, as with a report: after a lost answer it may simply be sent again. */
  onlyAsks?: boolean
  outcomes?: Outcomes
  saved?: {
    /** A reply that names no record saved nothing: the form stays as it is, and no success is announced. */
    onlyWithId?: boolean
    /** The same for a reply without `rows`. */
    onlyWithRows?: boolean
  }
}

const ownRules = new WeakMap<HTMLFormElement, SendingRules>()

export const sendBy = (form: HTMLFormElement, rules: SendingRules) => ownRules.set(form, rules)

const rulesOf = (form: HTMLFormElement) => ownRules.get(form) ?? {}

/** Sends a form to its `action` and tells the outcome. */
export async function submitForm(form: HTMLFormElement): Promise<void> {
  const { needsOk, fileIn, onlyAsks, outcomes, saved } = rulesOf(form)
  try {
    const reply = await exchange(form)
    if (reply === undefined) return
    if (isRefusal(reply) || (needsOk && !reply.ok))
      refused({ ...reply, ...(!reply.error && outcomes?.refused) })
    else if (fileIn && !fileIn.some((name) => reply[name])) refused(noFile)
    else if (hasSaved(reply, saved)) taken(form, reply)
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure
    failure.form = form
    failure.isChange ??= !onlyAsks
    // As if it had just been typed: so it comes back after the sign-in, and doesn't look sent.
    if (isSessionEnd(failure)) form.dispatchEvent(new Event('input'))
    const report = handler(form, 'error') ?? ajaxError
    report(failure)
  }
}

const hasSaved = ({ id, rows }: Reply, { onlyWithId, onlyWithRows }: SendingRules['saved'] = {}) =>
  (Number(id) > 0 || !onlyWithId) && (rows || !onlyWithRows)

const beingSent = new WeakSet<HTMLFormElement>()

/** One sending of a form at a time, however it was asked for; nothing when the form may not be sent. */
async function exchange(form: HTMLFormElement): Promise<Reply | undefined> {
  if (form.classList.contains('disabled') || beingSent.has(form)) return
  beingSent.add(form)
  for (const mark of form.querySelectorAll('.tmp-error')) mark.remove()
  const unblock = blockUI(form)
  waitProgress(form, isHeld(form) ? 'Загрузка данных' : '')
  try {
    await untilFree(form)
    waitProgress(form, '')
    handler(form, 'before')?.()
    const body = bodyOf(form, await addedFields(form))
    const options = rulesOf(form).isLongWork ? longWork : undefined
    return (await send<Reply | null>(form.getAttribute('action') ?? '', body, options)) ?? {}
  } finally {
    unblock()
    beingSent.delete(form)
  }
}

function taken(form: HTMLFormElement, reply: Reply): void {
  const { mess } = reply
  const title = reply.title || 'Выполнено'
  const done = rulesOf(form).outcomes?.done
  if (done) tell('success', done.title, done.mess)
  else if (form.classList.contains('messon')) tell('success', title, sanitised(mess))
  else toast('success', title, mess ? sanitised(mess) : undefined)
  handler(form, 'success')?.(reply)
  form.dispatchEvent(new CustomEvent('saved', { detail: reply }))
  if (form.dataset.clear) clearFields(form)
}

function refused({ title, mess, item }: Reply): void {
  const field = item?.id ? document.getElementById(item.id) : undefined
  if (field) {
    markField(field, item?.mess ? sanitised(item.mess) : undefined)
    field.focus()
  }
  tell(
    'error',
    title || 'Ошибка',
    mess ? sanitised(mess) : 'Сервер не принял данные. Всё введённое осталось в форме',
  )
}
