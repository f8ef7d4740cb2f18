/*
 * Moves a protocol forward by one status. `steps` describes each move as data, and `nextstep` runs
 * whichever belongs to the record's present status: checks, question, further checks, request,
 * then the work that follows the change. Any false, or a declined question, ends the run there, so
 * nothing after it happens. The status in the record changes only once the server's reply has been
 * accepted. Where the server refuses certain header fields instead, they are marked on the page
 * and the first one is opened.
 */
import { html } from 'lit-html'
import { copyText } from '#lib/device/clipboard.ts'
import { toast } from '#lib/dialog/notice.ts'
import { tell } from '#lib/dialog/question.ts'
import { askFields, type FormQuestion } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post, RequestFailure } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { Status } from '../../../codes.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import { contradictionsIn, contradictionsList } from '../../tables/act/contradictions.ts'
import { approvalDate } from '../header/dates.ts'
import { editField, isEditable } from '../header/editing.ts'
import type { EditReply } from '../header/editors.ts'
import { isHeaderField } from '../header/fields.ts'
import { fieldOf } from '../header/values.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import {
  hasKind,
  hasLists,
  hasProtectionDevice,
  isHeaderComplete,
  isNumbered,
  saveFirst,
  saveSilently,
  waitsForLists,
} from './checks.ts'

/** False stops the step, after the check has told the user why. */
type Check = (page: ProtocolPage) => boolean | Promise<boolean>

/**
 * One move to the status `to`. Both lists of checks run in their order and end at the first false.
 */
interface Step {
  label: string
  to: number
  /**
   * Run before the question, so that the user isn't asked about a step that can't be taken, and so
   * that the question can rely on what they load.
   */
  beforeAsking?: Check[]
  /** Its fields are sent with the request. */
  question(record: ProtocolRecord): FormQuestion
  /**
   * Run once the user has agreed, but before the request is sent.
   */
  afterAsking?: Check[]
  /** The question names what contradicts the act's conclusion. */
  concludes?: boolean
  /** The server may reply with another status, which the page then takes. */
  acceptsAny?: boolean
  /** Saves the tables that the new status has brought. */
  after?: Check
}

/**
 * The limit itself is refused, too: 10000 fails and 10001 passes.
 */
const lastRefusedId = 10_000

/** The forward steps, by the status that they start from. */
export const steps: Record<number, Step | undefined> = {
  [Status.new]: {
    label: 'В черновик',
    to: Status.draft,
    // The header is checked only after the user has agreed. Unsaved changes are saved after the
    // status has changed, not before.
    question: () => ({
      icon: 'warning',
      title: 'Сохранить как черновик?',
      text: 'После смены статуса изменить основную информацию будет не возможно!',
      yes: 'Сохранить',
      no: 'Отмена',
    }),
    afterAsking: [isHeaderComplete],
    after: saveFirst,
  },
  [Status.draft]: {
    label: 'В работу',
    to: Status.inWork,
    beforeAsking: [hasKind],
    // `hasKind` comes first because `test()` belongs to the kind; without one, `?? false` ends the
    // step. The silent save runs before the test, and again after the change of status.
    question: () => ({
      title: 'Готовы к работе?',
      text: 'После подтверждения, информацию о лифте корректировать нельзя!',
      no: 'Отмена',
    }),
    afterAsking: [saveSilently, ({ protocol }) => protocol.kind?.test() ?? false],
    after: saveSilently,
  },
  [Status.inWork]: {
    label: 'На утверждение',
    to: Status.onApproval,
    beforeAsking: [saveFirst, hasLists, hasProtectionDevice],
    // With `acceptsAny`, a reply that names another numeric status than `onApproval` still counts
    // as success, and the page takes that status.
    question: ({ pdate }) => ({
      title: 'Протокол проверен?',
      text: html`Дата утверждения: <b>${fromDB(pdate) || 'будет назначена руководителем'}</b>`,
    }),
    concludes: true,
    acceptsAny: true,
  },
  [Status.onApproval]: {
    label: 'Утвердить',
    to: Status.approved,
    beforeAsking: [saveFirst, waitsForLists],
    concludes: true,
    // A date that is already there is shown and sent along as a hidden field; otherwise the form
    // asks for one. Spreading an empty `pdate` adds nothing, so the question then has no text.
    question: ({ pdate }) => ({
      title: 'Утверждаем?',
      ...(pdate && { text: html`Дата утверждения протокола: <h3>${fromDB(pdate)}</h3>` }),
      fields: [pdate ? field.hidden('pdate') : approvalDate()],
      // A stored date passes at once; only the date that the form asks for can be missing.
      check: (form) => (pdate || form.text('pdate') ? undefined : 'Укажите дату'),
    }),
  },
  [Status.approved]: {
    label: 'Отправлен во ФГИС',
    to: Status.sent,
    beforeAsking: [saveFirst, isNumbered],
    // The values are buttons that copy themselves, for filling in the registry by hand. The
    // answer's `fgisid` goes out with the new status.
    question: ({ address_txt, prnum, pdate, tdate, fgisid }) => ({
      title: 'Протокол опубликован во ФГИС (как черновик)?',
      text: html`<div>${copyable(address_txt)}</div>
        <div>№ Протокола: ${copyable(prnum)}</div>
        <div>От: ${copyable(fromDB(pdate))}</div>
        <div>Дата испытаний: ${copyable(fromDB(tdate))}</div>`,
      fields: [field.text('fgisid', 'ID во ФГИС', { value: fgisid || '', focus: true })],
      // This only suggests a numeric keyboard; what may be entered is decided by `check`.
      ready: (form) => form.field('fgisid')?.setAttribute('inputmode', 'numeric'),
      check: (form) => (isRegistryId(form.text('fgisid')) ? undefined : 'Не корректный ID во ФГИС'),
    }),
  },
  [Status.sent]: {
    label: 'Опубликован',
    to: Status.published,
    beforeAsking: [saveFirst],
    question: () => ({ title: 'Протокол отравлен во ФГИС и имеет статус "Действует"?' }),
  },
}

/**
 * Spaces around the digits are allowed, so ' 10001 ' passes. The pattern keeps out what `Number`
 * alone would accept, such as '2e4', which is 20000.
 */
const isRegistryId = (text: string) => /^\s*\d+\s*$/.test(text) && Number(text) > lastRefusedId

/**
 * A null value shows an empty button and copies an empty text. `type="button"` matters, since a
 * plain button would submit the form around it.
 */
function copyable(text: string | null) {
  const copy = async () =>
    (await copyText(text ?? ''))
      ? toast('success', 'Скопировано')
      : toast('error', 'Браузер не дал скопировать')
  return html`<button type="button" class="btn btn-link p-0 align-baseline" title="Скопировать" @click=${copy}>${text}</button>`
}

export async function nextstep(page: ProtocolPage): Promise<void> {
  const { protocol } = page
  // A status without an entry, such as `Status.published`, has no step, and the call does nothing.
  const step = steps[protocol.record.status]
  if (!step || !(await passes(page, step.beforeAsking))) return
  // The question is built only now, because the checks before it may have loaded lists that help
  // to name the contradictions.
  const answer = await protocol.visit.keep(askFields(questionOf(protocol, step)))
  if (!answer || !(await passes(page, step.afterAsking))) return
  if (!(await send(page, step, answer))) return
  // The record has its new status by now, so the kind is loaded again before `after` saves its
  // tables. What `after` returns is ignored: the status has already changed.
  await page.loadKind()
  await step.after?.(page)
}

/**
 * The step's own words win over the defaults: a draft keeps the icon 'question' and the answer
 * 'Да', while a new protocol brings 'warning' and 'Сохранить'.
 */
function questionOf(protocol: OpenProtocol, { question, concludes }: Step): FormQuestion {
  const asked: FormQuestion = { icon: 'question', yes: 'Да', no: 'Нет', ...question(protocol.record) }
  const found = concludes ? contradictionsIn(protocol) : []
  if (!found.length) return asked
  // The list is added below the question's own text. Where that text is undefined, lit renders
  // nothing for it and the list stands alone.
  return { ...asked, icon: 'warning', danger: true, text: html`${asked.text}${contradictionsList(found)}` }
}

/**
 * One check at a time, since a check may open a dialog or depend on what the one before has loaded
 * or saved. A step without a list passes.
 */
async function passes(page: ProtocolPage, checks: Check[] = []): Promise<boolean> {
  for (const check of checks) if (!(await check(page))) return false
  return true
}

const notChanged = 'Статус не был изменен'

/**
 * Gives true only when the record has taken the new status. The answer is spread last into the
 * request, so a question must not name a field `id` or `status`: it would replace the step's own.
 */
async function send(page: ProtocolPage, { to, acceptsAny }: Step, answer: Fields): Promise<boolean> {
  const { protocol } = page
  const { id, visit } = protocol
  // Marks from an earlier refusal go before the new attempt, which may bring others.
  page.refused.clear()
  const options = { visit, isChange: true, refused: notChanged }
  try {
    const reply = await page.whileBlocked(
      post<EditReply>(`${protocols}/edit`, { id, status: to, ...answer }, options),
    )
    const upd = reply?.upd ?? {}
    // A missing status must not pass. `Number(null)` is 0, which is finite, so null is turned into
    // NaN first. Without `acceptsAny` the status has to equal `to`, whether it comes as a number
    // or as digits.
    const isAccepted = acceptsAny
      ? Number.isFinite(Number(upd.status ?? Number.NaN))
      : Number(upd.status) === to
    // The approver's name arrives as `psucc_txt`, while the list of signers reads `appr_txt`, so
    // it is written under both.
    if (isAccepted) protocol.take({ ...upd, ...(upd.psucc_txt && { appr_txt: upd.psucc_txt }) })
    else tell('error', 'Ошибка', notChanged)
    return isAccepted
  } catch (failure) {
    // A refusal is settled here only when its field could be opened for editing; any other failure
    // goes on to the caller.
    if (!opensRefusedField(page, failure)) throw failure
    return false
  }
}

/** Marks the fields for which the server has refused the step, and opens the first where it can be edited. */
function opensRefusedField(page: ProtocolPage, failure: unknown): boolean {
  // Anything but a `RequestFailure` with `fields` gives an empty list, and names that aren't
  // header fields are dropped. If none is left, nothing is marked.
  const fields = failure instanceof RequestFailure && failure.reply?.fields
  const names = Object.values(fields || {})
    .map(String)
    .map(fieldOf)
    .filter(isHeaderField)
  const [first] = names
  if (!first) return false
  for (const name of names) {
    page.refused.add(name)
    page.revealed.add(name)
  }
  // The tab comes first, so that the editor opens in view.
  page.protocol.showTab('list-main')
  if (isEditable(page, first)) editField(page, first)
  // If the first field can't be edited, the marks stay but false goes back, and `send` throws the
  // failure on.
  return isEditable(page, first)
}
