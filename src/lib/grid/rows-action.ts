import { html, nothing } from 'lit-html'
import { sessionVisit } from '../data/session-data.ts'
import { progressNotice, toast } from '../dialog/notice.ts'
import { blockUI } from '../dialog/overlay.ts'
import { tell, untilBack } from '../dialog/question.ts'
import type { FormQuestion } from '../form/ask.ts'
import { ajaxError, failureText } from '../server/failure.ts'
import type { Fields } from '../server/fields.ts'
import { isSessionEnd, ofChange, RequestFailure, type Row } from '../server/request.ts'
import { plainText } from '../text/sanitised.ts'
import { holds } from '../unsaved.ts'
import type { Visit } from '../visit.ts'
import type { ListFace } from './list/face.ts'
import type { ListItem } from './list/items.ts'

interface Selecting<R extends Row> extends Pick<ListItem, 'name' | 'icon' | 'access' | 'tooltip'> {
  /** Whether a row qualifies. Others are left out. */
  takes?(row: R): boolean
  /** The message when none does; a plain string gets the title "Ошибка". */
  none?: string | { title: string; text: string }
}

interface Changing<R extends Row> extends Selecting<R> {
  /** The question before the start. `run.answer` has the values of its fields. */
  ask?(rows: R[]): FormQuestion
  /** The title of the progress notice; by default the action's name. */
  progress?: string
  /** The name of a failed row in the report; by default its id. */
  rowName?(row: R): string
  /** `false` leaves out the reload at the end. */
  reload?: boolean
  /** Deselects all rows at the end. By default those that failed or didn't qualify stay selected. */
  clearsSelection?: boolean
}

/** What the requests of one run share. */
interface Run<R extends Row> {
  list: ListFace<R>
  answer: Fields
  /** Counts a row as failed even though its request succeeded. */
  refuse(id: R['id'], reason?: string): void
}

/** Sends a request for each row, one after another. Failed rows are reported at the end. */
interface RowByRow<R extends Row> extends Changing<R> {
  /** Don't pass a visit to its requests: they go on when the page is left. */
  each(row: R, run: Run<R>): Promise<unknown>
  lastFirst?: boolean
}

/** Sends one request for all rows. */
interface AllAtOnce<R extends Row> extends Changing<R> {
  all(rows: R[], run: Run<R>): Promise<unknown>
}

/** Shows or downloads something, without progress, count or reload. */
interface Showing<R extends Row> extends Selecting<R> {
  open(rows: R[], list: ListFace<R>): void
}

type Batch<R extends Row> = RowByRow<R> | AllAtOnce<R>

/** An item for a toolbar or a menu that acts on the selected rows. */
export interface RowsAction<R extends Row> extends ListItem<R> {
  /** The same action for a single row; disabled if there is none or it doesn't qualify. */
  on(row: R | undefined, name?: string): ListItem<R>
  /** Starts the action from code, by default for the selected rows. */
  run(list: ListFace<R>, rows?: R[]): Promise<void>
}

/** The ids of the lists whose actions are running. */
const busy = new Set<string>()

export function rowsAction<R extends Row>(definition: Batch<R> | Showing<R>): RowsAction<R> {
  const { name, icon, access, tooltip, takes = () => true, none = 'Не выбраны записи' } = definition

  async function run(list: ListFace<R>, candidates = list.selected()): Promise<void> {
    if (busy.has(list.id)) return void toast('info', 'Дождитесь окончания начатого действия')
    busy.add(list.id)
    const rows = (await list.stored(candidates).finally(() => busy.delete(list.id))).filter(takes)
    const { title, text } = typeof none === 'string' ? { title: 'Ошибка', text: none } : none
    if (!rows.length) return void tell('error', title, text)
    if ('open' in definition) return definition.open(rows, list)
    busy.add(list.id)
    await runBatch(definition, rows, list).finally(() => busy.delete(list.id))
  }

  return {
    name,
    icon,
    access,
    tooltip,
    action: (list) => run(list),
    on: (row, ownName = name) => ({
      name: ownName,
      icon,
      access,
      disabled: !row || !takes(row),
      action: (list) => row && run(list, [row]),
    }),
    run,
  }
}

async function runBatch<R extends Row>(batch: Batch<R>, rows: R[], list: ListFace<R>) {
  const answer = batch.ask ? await (await import('../form/ask.ts')).askFields(batch.ask(rows)) : {}
  if (!answer) return
  const signIn = sessionVisit()

  const reasons = new Map<string, string>()
  const refuse = (id: R['id'], reason = '') => void reasons.set(String(id), reason)
  const run = { list, answer, refuse }
  const unblock = blockUI(document.getElementById(list.id)?.closest('.list'))
  let tried = rows
  try {
    if ('each' in batch) tried = await rowByRow(batch, rows, run, signIn)
    else await batch.all(rows, run)
  } catch (failure) {
    endWithSession(ofChange(failure))
    tried = []
  } finally {
    unblock()
  }

  const isRefused = ({ id }: R) => reasons.has(String(id))
  const done = tried.filter((row) => !isRefused(row))
  const failures = tried.filter(isRefused).map((row) => ({
    name: batch.rowName?.(row) ?? `ID ${row.id}`,
    reason: reasons.get(String(row.id)),
  }))
  await untilBack()
  list.deselect(batch.clearsSelection ? undefined : done.map(({ id }) => id))
  if (batch.reload !== false) list.reload()
  report(batch.name, { done: done.length, untried: rows.length - tried.length, failures })
}

/**
 * Returns the rows that were tried. It goes on when the page is left, and ends when the user stops it or his session
 * ends.
 */
async function rowByRow<R extends Row>(
  batch: RowByRow<R>,
  rows: R[],
  run: Run<R>,
  signIn: Visit,
): Promise<R[]> {
  const running = signIn.inner()
  const notice = progressNotice(batch.progress ?? batch.name, { stop: () => running.end() })
  holds(running, () => true, 'work')
  const tried: R[] = []
  for (const row of batch.lastFirst ? [...rows].reverse() : rows) {
    if (!running.alive) break
    notice.counted(tried.length, rows.length)
    tried.push(row)
    try {
      await batch.each(row, run)
    } catch (failure) {
      if (!isSessionEnd(failure)) {
        run.refuse(row.id, reasonOf(failure))
        continue
      }
      tried.pop()
      endWithSession(failure)
      break
    }
  }
  running.end()
  notice.close()
  return tried
}

/** The end of a session is reported at once; the remaining rows when the user is back. */
function endWithSession(failure: unknown): void {
  if (!(failure instanceof RequestFailure && isSessionEnd(failure))) throw failure
  ajaxError(failure)
}

function reasonOf(failure: unknown): string {
  if (!(failure instanceof RequestFailure)) console.error(failure)
  return plainText(failureText(ofChange(failure), ''))
}

interface Outcome {
  done: number
  untried: number
  failures: { name: string; reason?: string }[]
}

function report(name: string, { done, untried, failures }: Outcome): void {
  const total = done + untried + failures.length
  const count = `Выполнено ${done} из ${total}`
  if (done === total) return void toast('success', count, name)
  tell(
    done || !failures.length ? 'warning' : 'error',
    count,
    html`<p>${name}${untried ? `: прервано, осталось ${untried}` : nothing}</p>
      <ul class="list-failures" tabindex="0">
        ${failures.map(({ name, reason }) => html`<li><b>${name}</b>: ${reason || 'не выполнено'}</li>`)}
      </ul>`,
  )
}
