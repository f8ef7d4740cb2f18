import { data, isOn } from '#lib/data/settings.ts'
import { ajaxError } from '#lib/server/failure.ts'
import { header, isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import type { Visit } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import { blockOf, changeWith, type OlderKeys, type TestDocument, takeOlderKey } from './document/document.ts'
import { noteDefaults } from './document/merging.ts'
import { OtherPages } from './other-page.ts'
import { merged, type ProtocolRecord, protocols, struct } from './record.ts'
import type { RunningKind } from './running-kind.ts'
import { Saving } from './saving.ts'

/** The protocol of one visit to its page. Every timer and request that belongs to it ends with that visit. */
export class OpenProtocol {
  readonly visit: Visit
  readonly id: number
  /** Read it freely; change it only inside `change` or `adapt`. */
  readonly document: TestDocument
  /** The blocks of tables that the document lacks, until the user fills them. */
  readonly #others: TestDocument = {}
  /** The default values that the tables have written by themselves. */
  readonly defaults: TestDocument = {}
  readonly saving: Saving
  /** The page has to be rendered again. */
  readonly changed = signal()
  /** The server has changed so much that the protocol has to be opened again. */
  readonly outdated = signal()
  /** Replaced by `take`, never changed in place. */
  record: ProtocolRecord
  /** Missing while the protocol is new or its kind is on its way, and when that couldn't be loaded. */
  kind: RunningKind | undefined
  /** The id of the open tab's pane. */
  tab = 'list-main'
  /** The page is behind the lock screen, or the user is leaving it without saving. */
  isLeft = () => false
  #isRedrawDue = false
  readonly #otherPages = new OtherPages(this)
  readonly #user = header.uid
  olderKeys: OlderKeys = {}

  constructor(sent: Partial<ProtocolRecord>, visit: Visit) {
    this.visit = visit
    // An empty document may come as an empty list.
    this.document = sent.pdata && !Array.isArray(sent.pdata) ? sent.pdata : {}
    this.record = merged(struct, { ...sent, pdata: this.document })
    this.id = this.record.id
    this.saving = new Saving(
      {
        text: () => JSON.stringify(this.document),
        pull: (base, quiet) => this.#otherPages.pull(base, quiet, this.#ofSaving),
        send: (text) => this.#send(text),
        savesByItself: () => this.#savesByItself(),
        changed: this.redraw,
        failed: reportSessionEnd,
        isWorthRetrying,
      },
      visit,
    )
  }

  /** Whether the lift's data may still be changed. The tables may at every status. */
  get isLiftEditable(): boolean {
    return this.record.status === Status.new || this.record.status === Status.draft
  }

  /** A finished protocol is shown exactly as it is stored, and saved only when the user asks for it. */
  get isFinished(): boolean {
    return this.record.status >= Status.onApproval
  }

  /** The block under a key. One that the document lacks is empty, and added to it by the user's first change. */
  blockOf<Key extends string>(key: Key): NonNullable<TestDocument[Key]> {
    return blockOf(this.document, this.#others, key)
  }

  /** Changes the document as the user says, and starts the countdown to the automatic save. */
  change(edit: (document: TestDocument) => unknown): void {
    changeWith(this.document, this.#others, edit)
    this.saving.waschange()
  }

  /** Changes that tables make by themselves, such as default values. A finished protocol ignores them. */
  adapt(edit: (document: TestDocument) => unknown): void {
    if (this.isFinished) return
    const before = structuredClone(this.document)
    edit(this.document)
    noteDefaults(this.defaults, before, this.document)
    this.saving.waschange()
  }

  /** Moves blocks of an older document to their present keys, which doesn't make a finished one unsaved. */
  takeOlderKeys(olderKeys: OlderKeys): void {
    const wasSaved = !this.saving.isUnsaved
    this.olderKeys = olderKeys
    for (const [key, older] of Object.entries(olderKeys)) takeOlderKey(this.document, key, older)
    if (this.isFinished && wasSaved) this.saving.accept()
    else this.saving.waschange()
  }

  /**
   * Takes fields that the server has changed. With `adapts` the tables change the document accordingly, which another page
   * may already have done.
   */
  take(upd: Partial<ProtocolRecord>, { adapts = true } = {}): void {
    const before = this.record
    this.record = merged(before, { ...upd, id: this.id, pdata: this.document })
    this.kind?.onChange(before, adapts)
    this.redraw()
  }

  showTab(id: string): void {
    this.tab = id
    this.redraw()
  }

  /** Renders the page once after the running code, however often it was called there. */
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
    return !this.isFinished && !isTurnedOff && !this.isLeft()
  }

  async #send(pdata: string): Promise<void> {
    const confirming = { needsOk: true, refused: 'Сервер не подтвердил запись.' }
    await post(`${protocols}/edit`, { id: this.id, pdata }, { ...this.#ofSaving, ...confirming })
  }

  get #ofSaving() {
    return { visit: this.visit, by: this.#user, limit: saveTimeout }
  }
}

/** Milliseconds after which a save without a reply has failed, so that the next one can follow. */
const saveTimeout = 30_000

/** The page shows a failed automatic save; only the end of the session also needs a message. */
function reportSessionEnd(failure: unknown): void {
  if (failure instanceof RequestFailure && isSessionEnd(failure)) ajaxError(failure)
}

const tooSlow = [408, 429]

/** A lost connection or a broken server may recover; a refusal won't. A reply that isn't JSON is no refusal. */
function isWorthRetrying(failure: unknown): boolean {
  if (!(failure instanceof RequestFailure)) return false
  const { status, reply } = failure
  return !isSessionEnd(failure) && (!reply || status >= 500 || tooSlow.includes(status))
}
