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
    /** The server has saved a form; the detail is its reply. */
    saved: CustomEvent<Reply>
  }
}

const handler = (form: HTMLFormElement, step: 'before' | 'success' | 'error') =>
  handlerNamed(form.getAttribute(step)) as ((outcome?: unknown) => void) | undefined

/** Messages instead of the usual ones. */
interface Outcomes {
  done: { title: string; mess: string }
  /** For a refusal without a message. */
  refused: { title: string; mess: string }
}

/** What is special about sending a form. */
export interface SendingRules {
  /** A reply without `ok` is a refusal. */
  needsOk?: boolean
  /** The server is asked for a file: a reply without any of these members, which name it, is a refusal. */
  fileIn?: string[]
  /** The answer comes only when long work is done, such as an import or a document: the form waits without a limit. */
  isLongWork?: boolean
  /** The form changes nothing, such as a report's: if the answer is lost, it may simply be sent again. */
  onlyAsks?: boolean
  outcomes?: Outcomes
  saved?: {
    /** A reply without an id saved nothing: the form stays as it is, and no success is reported. */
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
    // Counts as a new edit, so that the form is kept for the time after the sign-in and doesn't look saved.
    if (isSessionEnd(failure)) form.dispatchEvent(new Event('input'))
    const report = handler(form, 'error') ?? ajaxError
    report(failure)
  }
}

const hasSaved = ({ id, rows }: Reply, { onlyWithId, onlyWithRows }: SendingRules['saved'] = {}) =>
  (Number(id) > 0 || !onlyWithId) && (rows || !onlyWithRows)

const beingSent = new WeakSet<HTMLFormElement>()

/** Sends a form, unless it is disabled or being sent already. */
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
