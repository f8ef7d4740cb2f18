import { data, isOn } from '../../../lib/data/settings.ts'
import { ajaxError } from '../../../lib/server/failure.ts'
import { header, isSessionEnd, post, RequestFailure } from '../../../lib/server/request.ts'
import { signal } from '../../../lib/signal.ts'
import type { Visit } from '../../../lib/visit.ts'
import { Status } from '../codes.ts'
import type { TestDocument } from './document/document.ts'
import { merged, type ProtocolRecord, protocols, struct } from './record.ts'
import type { RunningKind } from './running-kind.ts'
import { Saving } from './saving.ts'

/** What stands in an input of a table, where that may differ from what the document holds. */
export interface Typed {
  text: string
  /** Why it can't be stored. */
  problem?: string
  /** The pane of its table. */
  tab: string
}

/** The protocol of one visit to its page. Every timer and request that belongs to it ends with that visit. */
export class OpenProtocol {
  readonly visit: Visit
  readonly id: number
  /** Read it freely; change it only inside `change` or `writeDefaults`. */
  readonly document: TestDocument
  readonly saving: Saving
  /** The page is to be drawn again. */
  readonly changed = signal()
  /** The server has changed so much that the protocol is to be opened anew. */
  readonly outdated = signal()
  /** By the name of the input. */
  readonly typed = new Map<string, Typed>()
  /** Replaced by `take`, never changed in place. */
  record: ProtocolRecord
  /** Missing while the protocol is new, and when its kind couldn't be loaded. */
  kind: RunningKind | undefined
  /** The id of the open tab's pane. */
  tab = 'list-main'
  /** False while the page waits behind the lock screen. */
  isOnScreen = () => true
  #isRedrawDue = false
  readonly #user = header.uid

  constructor(sent: Partial<ProtocolRecord>, visit: Visit) {
    this.visit = visit
    // An empty document may come as an empty list.
    this.document = sent.pdata && !Array.isArray(sent.pdata) ? sent.pdata : {}
    this.record = merged(struct, { ...sent, pdata: this.document })
    this.id = this.record.id
    this.saving = new Saving(
      {
        text: () => JSON.stringify(this.document),
        send: (text) => this.#send(text),
        savesByItself: () => this.#savesByItself(),
        changed: this.redraw,
        failed: isWorthRetrying,
      },
      visit,
    )
  }

  /** Whether the lift's data may still be changed. The tables may at every status. */
  get isLiftEditable(): boolean {
    return this.record.status === Status.new || this.record.status === Status.draft
  }

  /** The first entry that could not be stored. */
  get unstored(): Typed | undefined {
    return [...this.typed.values()].find(({ problem }) => problem)
  }

  /** A change of the document by the user: it is drawn, and saved by itself or by the button. */
  change(edit: (document: TestDocument) => unknown): void {
    edit(this.document)
    this.saving.waschange()
  }

  /** What a table writes unasked, such as a fresh block. Once the work is over it leaves nothing to be saved. */
  writeDefaults(edit: (document: TestDocument) => unknown): void {
    const { status } = this.record
    const isWorkOver = status >= Status.onApproval || status === Status.cancelled
    const wasSaved = !this.saving.isUnsaved
    edit(this.document)
    if (isWorkOver && wasSaved) this.saving.accept()
    else this.saving.waschange()
  }

  /** Takes fields that the server has changed, and lets the kind react. The document stays the page's own. */
  take(upd: Partial<ProtocolRecord>): void {
    const before = this.record
    this.record = merged(before, { ...upd, id: this.id, pdata: this.document })
    this.redraw()
    this.kind?.onChange(upd, before)
  }

  showTab(id: string): void {
    this.tab = id
    this.redraw()
  }

  /** Draws the page once the running code is through, however often it is called until then. */
  redraw = (): void => {
    if (this.#isRedrawDue) return
    this.#isRedrawDue = true
    queueMicrotask(() => {
      this.#isRedrawDue = false
      if (this.visit.alive) this.changed.tell()
    })
  }

  #savesByItself(): boolean {
    const isTurnedOff = isOn(data.sets.user?.autosaveProt)
    return this.record.status < Status.onApproval && !isTurnedOff && this.isOnScreen()
  }

  async #send(pdata: string): Promise<void> {
    const confirming = { needsOk: true, refused: 'Сервер не подтвердил запись.' }
    await post(
      `${protocols}/edit`,
      { id: this.id, pdata },
      { visit: this.visit, by: this.#user, limit: longestSave, ...confirming },
    )
  }
}

/** Autosave follows autosave, so that a lost one must not hold up the next for long. */
const longestSave = 30_000

/** A lost connection or a server that is down may come back; a refusal stays one. */
function isWorthRetrying(failure: unknown): boolean {
  if (!(failure instanceof RequestFailure)) return false
  const { status } = failure
  if (isSessionEnd(failure)) ajaxError(failure)
  return status === 0 || status >= 500
}
