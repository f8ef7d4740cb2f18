import { data, isOn } from '#lib/data/settings.ts'
import { ajaxError } from '#lib/server/failure.ts'
import { header, isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import type { Visit } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import { blockOf, changeWith, type OlderKeys, type TestDocument, takeOlderKey } from './document/document.ts'
import { noteFresh } from './document/merging.ts'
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
  /** What the tables show for the blocks that the document lacks. */
  readonly #others: TestDocument = {}
  /** What the tables have written where the document had nothing. */
  readonly fresh: TestDocument = {}
  readonly saving: Saving
  /** The page is to be drawn again. */
  readonly changed = signal()
  /** The server has changed so much that the protocol is to be opened anew. */
  readonly outdated = signal()
  /** Replaced by `take`, never changed in place. */
  record: ProtocolRecord
  /** Missing while the protocol is new or its kind is on its way, and when that couldn't be loaded. */
  kind: RunningKind | undefined
  /** The id of the open tab's pane. */
  tab = 'list-main'
  /** The page waits behind the lock screen, or its user is leaving and has let go what isn't saved. */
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
        bringIn: (known, quiet) => this.#bringIn(known, quiet),
        send: (text) => this.#send(text),
        savesByItself: () => this.#savesByItself(),
        changed: this.redraw,
        failed: reportSessionEnd,
        mayPass: isWorthRetrying,
      },
      visit,
    )
  }

  /** Whether the lift's data may still be changed. The tables may at every status. */
  get isLiftEditable(): boolean {
    return this.record.status === Status.new || this.record.status === Status.draft
  }

  /** From then on the tables show what is stored and nothing else, and nothing is saved unasked. */
  get isFinished(): boolean {
    return this.record.status >= Status.onApproval
  }

  /** The block under a key. One that the document lacks is empty, and enters it with the user's first change. */
  blockOf<Key extends string>(key: Key): NonNullable<TestDocument[Key]> {
    return blockOf(this.document, this.#others, key)
  }

  /** A change of the document by the user: it is drawn, and saved by itself or by the button. */
  change(edit: (document: TestDocument) => unknown): void {
    changeWith(this.document, this.#others, edit)
    this.saving.waschange()
  }

  /** What the tables write unasked: what they lack, and what follows from the header. A finished document takes none of it. */
  adapt(edit: (document: TestDocument) => unknown): void {
    if (this.isFinished) return
    const before = structuredClone(this.document)
    edit(this.document)
    noteFresh(this.fresh, before, this.document)
    this.saving.waschange()
  }

  /** An older document has some blocks under other keys. That alone leaves nothing to be saved in a finished one. */
  takeOlderKeys(olderKeys: OlderKeys): void {
    const wasSaved = !this.saving.isUnsaved
    this.olderKeys = olderKeys
    for (const [key, older] of Object.entries(olderKeys)) takeOlderKey(this.document, key, older)
    if (this.isFinished && wasSaved) this.saving.accept()
    else this.saving.waschange()
  }

  /**
   * Takes fields that the server has changed, and lets the kind react. The document follows them, unless another page has
   * seen to that.
   */
  take(upd: Partial<ProtocolRecord>, { follows = true } = {}): void {
    const before = this.record
    this.record = merged(before, { ...upd, id: this.id, pdata: this.document })
    this.kind?.onChange(before, follows)
    this.redraw()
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
    return !this.isFinished && !isTurnedOff && !this.isLeft()
  }

  async #bringIn(known: string, quiet: boolean): Promise<string | undefined> {
    if (!this.isFinished) return this.#otherPages.bringIn(known, quiet, this.#ofSaving)
  }

  async #send(pdata: string): Promise<void> {
    const confirming = { needsOk: true, refused: 'Сервер не подтвердил запись.' }
    await post(`${protocols}/edit`, { id: this.id, pdata }, { ...this.#ofSaving, ...confirming })
  }

  get #ofSaving() {
    return { visit: this.visit, by: this.#user, limit: longestSave }
  }
}

/** Autosave follows autosave, so that a lost one must not hold up the next for long. */
const longestSave = 30_000

/** Of what goes wrong unasked the user hears this alone. */
function reportSessionEnd(failure: unknown): void {
  if (failure instanceof RequestFailure && isSessionEnd(failure)) ajaxError(failure)
}

const tooSlow = [408, 429]

/** A lost connection or a server that is down may come back; a refusal stays one. What isn't JSON came from elsewhere. */
function isWorthRetrying(failure: unknown): boolean {
  if (!(failure instanceof RequestFailure)) return false
  const { status, reply } = failure
  return !isSessionEnd(failure) && (!reply || status >= 500 || tooSlow.includes(status))
}
