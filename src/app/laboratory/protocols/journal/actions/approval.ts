/*
 * Approves protocols in a group, in two steps. First review reads each protocol, collects what
 * speaks against its conclusion, and asks the user whether to go on with all or only with the
 * rest. Its result then reaches approveGroup as the prepared part of the run: this saves missing
 * deadlines, sends one request for the remaining protocols, and takes back the deadlines of those
 * that were not approved. Ids are compared as strings throughout, since they may come as numbers
 * or as texts.
 */
import { html } from 'lit-html'
import { sessionVisit } from '#lib/data/session-data.ts'
import { progressNotice } from '#lib/dialog/notice.ts'
import { ask } from '#lib/dialog/question.ts'
import type { Run } from '#lib/grid/rows-action.ts'
import { failureText } from '#lib/server/failure.ts'
import { isSessionEnd, longWork, post, RequestFailure } from '#lib/server/request.ts'
import { plainText } from '#lib/text/sanitised.ts'
import { Visit } from '#lib/visit.ts'
import { Status } from '../../../codes.ts'
import { contradicted } from '../../document/conclusion.ts'
import { linesOf } from '../../document/contradictions.ts'
import { loadCatalogue } from '../../kinds/engine.ts'
import { OpenProtocol } from '../../open-protocol.ts'
import { lacksProtectionDevice } from '../../page/lifecycle/checks.ts'
import { lacksDeadline, saveDeadline, takeDeadlineBack } from '../../page/lifecycle/deadline.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import { type JournalRow, nameOf, protocolPage } from '../row.ts'

/** What was found out about the protocols before their status changes; all by their ids. */
export interface Reviewed {
  /** Those that the user has left out, with the reason. */
  leftOut: Map<string, string>
  /** Those whose act may still lack its deadline. */
  undated: Set<string>
}

interface Doubtful {
  row: JournalRow
  text: string
}

/** Each protocol is read whole, so a few at a time. */
const readAtOnce = 4

/** Whoever takes the step stands for the conclusions: what contradicts them is named, as on the protocol's own page. */
export async function review(rows: JournalRow[], verb: string): Promise<Reviewed | undefined> {
  // Ending this visit is the one signal for everything here: it closes the notice and settles
  // isStopped, whether the user stops the check or it runs to its end.
  const visit = sessionVisit().inner()
  const notice = progressNotice('Проверка протоколов', { stop: () => visit.end() })
  visit.onEnd(notice.close)
  const isStopped = new Promise<true>((resolve) => visit.onEnd(() => resolve(true)))
  const doubtful: Doubtful[] = []
  const undated = new Set<string>()
  // A copy, because the readers empty it, while the length of rows is still needed for the counts.
  const waiting = [...rows]

  async function readNext(): Promise<void> {
    // Taken before the first await, so no two readers get the same row.
    const row = waiting.shift()
    if (!row) return
    const { lines, isUndated } = await read(row, visit)
    if (lines.length) doubtful.push({ row, text: lines.join('; ') })
    if (isUndated) undated.add(String(row.id))
    notice.counted(rows.length - waiting.length, rows.length)
    return readNext()
  }

  try {
    const reading = Promise.all(Array.from({ length: readAtOnce }, readNext))
    // The finished reading gives an array, so true can only mean that the user has stopped it.
    if ((await Promise.race([reading, isStopped])) === true) return
  } finally {
    visit.end()
  }
  // Asked only after the finally has closed the progress notice. With nothing doubtful there is no
  // question.
  const answer = doubtful.length ? await askAbout(doubtful, rows.length, verb) : 'all'
  // Filled only for the answer 'rest'; after 'all' the doubtful protocols go on like the others.
  const leftOut = new Map(
    doubtful.flatMap(({ row, text }) => (answer === 'rest' ? [[String(row.id), text]] : [])),
  )
  // Undefined when the user has cancelled, just as after a stop.
  return answer && { leftOut, undated }
}

async function read(
  { id, mname }: JournalRow,
  visit: Visit,
): Promise<{ lines: string[]; isUndated: boolean }> {
  try {
    const protocol = await opened(id, visit)
    const catalogue = await loadCatalogue(protocol)
    const found = contradicted(protocol.document, protocol.record, catalogue)
    const isLacking = protocol.record.status === Status.inWork && lacksProtectionDevice(protocol)
    return {
      lines: [...(isLacking ? ['Не указан силовой автомат'] : []), ...linesOf(found)],
      isUndated: lacksDeadline(protocol),
    }
  } catch (failure) {
    // A protocol that could not be read becomes a doubt of its own instead of ending the check.
    // Whether it lacks a deadline is then judged by the row alone; approveGroup opens it again and
    // looks properly, so a wrong yes costs one more reading.
    return { lines: [`не удалось проверить. ${reasonOf(failure)}`], isUndated: !mname || mname === 'chast1' }
  }
}

async function opened(id: JournalRow['id'], visit: Visit): Promise<OpenProtocol> {
  const { res } = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, { visit })
  // Thrown as a RequestFailure, so that reasonOf turns it into a text for this protocol and
  // doesn't throw it on.
  if (!res?.id) throw new RequestFailure(200, '', { mess: 'Сервер не нашёл протокол' })
  const protocol = new OpenProtocol(res, visit.inner())
  // Nothing is saved for having been read.
  protocol.isOnScreen = () => false
  return protocol
}

/** The end of the session and faults of our own are reported as everywhere. */
function reasonOf(failure: unknown): string {
  if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
  return plainText(failureText(failure, ''))
}

async function askAbout(
  doubtful: Doubtful[],
  count: number,
  verb: string,
): Promise<'rest' | 'all' | undefined> {
  // With 3 doubtful of 10, the button for the rest shows 7; with 10 of 10 it is 0 and the button
  // is left out.
  const rest = count - doubtful.length
  const answer = await ask({
    icon: 'warning',
    title: `Вывод расходится с протоколом: ${doubtful.length} из ${count}`,
    text: html`<ul class="list-failures" tabindex="0">
      ${doubtful.map(
        ({ row, text }) =>
          html`<li><a href=${protocolPage(row)} target="_blank">${nameOf(row)}</a>: ${text}</li>`,
      )}
    </ul>`,
    buttons: [
      { id: 'cancel', label: 'Отмена', look: 'secondary' },
      ...(rest ? [{ id: 'rest', label: `${verb} остальные (${rest})`, look: 'primary' } as const] : []),
      { id: 'all', label: `${verb} все`, look: 'danger' },
    ],
    outside: false,
  })
  // Cancelling and closing without a button both give undefined.
  return answer?.button === 'rest' || answer?.button === 'all' ? answer.button : undefined
}

interface Approved {
  rows?: JournalRow[]
  /** The ids of the protocols that were not approved. */
  errors?: (number | string)[]
}

/** One request approves them all. The deadlines in their acts are saved just before. */
export async function approveGroup(chosen: JournalRow[], run: Run<JournalRow, Reviewed>): Promise<void> {
  const { list, answer, prepared, refuse } = run
  for (const [id, doubt] of prepared.leftOut) refuse(id, doubt)
  // The protocols still to be approved. A failed deadline removes its id below, so the request
  // never includes it.
  const going = new Set(chosen.map(({ id }) => String(id)).filter((id) => !prepared.leftOut.has(id)))
  const approved = new Set<string>()
  const dated: OpenProtocol[] = []
  const visit = new Visit()
  try {
    for (const id of prepared.undated) {
      if (!going.has(id)) continue
      try {
        const protocol = await opened(id, visit)
        if (!lacksDeadline(protocol)) continue
        // Noted before saving, so that a save that fails halfway is taken back too. The protocol's
        // own pdate goes before the one from the dialog.
        dated.push(protocol)
        await saveDeadline(protocol, protocol.record.pdate || answer.pdate)
      } catch (failure) {
        // When the session has ended, reasonOf throws again: the loop stops, nothing is approved,
        // and the finally still goes through the dated protocols.
        refuse(id, reasonOf(failure))
        going.delete(id)
      }
    }
    if (!going.size) return
    const fields = { groupApproved: [...going], status: Status.approved, pdate: answer.pdate }
    const reply = await post<Approved>(`${protocols}/edit`, fields, longWork)
    const rows = reply.rows ?? []
    list.take(rows.map((row) => ({ ...row, isRefused: false })))
    const errors = Object.values(reply.errors ?? []).map(String)
    // An id named among the errors is not approved, even if its row came back as well.
    for (const { id } of rows) if (!errors.includes(String(id))) approved.add(String(id))
    for (const id of going) {
      if (approved.has(id)) continue
      // Has to follow list.take, which has just set isRefused to false for the returned rows.
      list.patch(id, { isRefused: true })
      refuse(id, 'Не удалось утвердить')
    }
  } finally {
    // Also reached when the request itself fails: approved is still empty then, so each deadline
    // noted here is taken back. The visit ends only afterwards, as these protocols were opened
    // within it.
    for (const protocol of dated) if (!approved.has(String(protocol.id))) await takeDeadlineBack(protocol)
    visit.end()
  }
}
