import { data, isOn } from '#lib/data/settings.ts'
import { ajaxError } from '#lib/server/failure.ts'
import { header, isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import type { Visit } from '#lib/visit.ts'
import { Status } from '../codes.ts'
import { byContent, type Place } from './document/by-content.ts'
import { noteCompleted, noteFollowed } from './document/changes.ts'
import {
  blockOf,
  changeWith,
  type OlderKeys,
  parsed,
  type TestDocument,
  takeOlderKey,
} from './document/document.ts'
import { merged, type ProtocolRecord, protocols, struct } from './record.ts'
import type { RunningKind } from './running-kind.ts'
import { Saving } from './saving.ts'
import { bringIn, Stopped, Undecided } from './second-tester.ts'

/** The protocol of one visit to its page. Every timer and request that belongs to it ends with that visit. */
export class OpenProtocol {
  readonly visit: Visit
  readonly id: number
  /** Read it freely; change it only inside `change` or `adapt`. */
  readonly document: TestDocument
  /** What the tables show for the blocks that the document lacks. */
  readonly #others: TestDocument = {}
  readonly saving: Saving
  /** The page is to be drawn again. */
  readonly changed = signal()
  /** The server has changed so much that the protocol is to be opened anew. */
  readonly outdated = signal()
  /** Replaced by `take`, never changed in place. */
  record: ProtocolRecord
  /** Missing while the protocol is new or its kind is on its way, and when that couldn't be loaded. */
  kind: RunningKind | undefined
  /** The record as the kind knows it. */
  #known: ProtocolRecord
  /** What this page has sent of the header; the server's copy may show it before the answer comes, or without one. */
  readonly sent: Partial<ProtocolRecord> = {}
  /** The id of the open tab's pane. */
  tab = 'list-main'
  /** False while the page waits behind the lock screen. */
  isOnScreen = () => true
  /** The user is leaving the page, and has let go what isn't saved. */
  isLetGo = () => false
  #isRedrawDue = false
  readonly #user = header.uid
  /** What another page has saved has come in place of what stood here. */
  readonly replaced = signal<Place[]>()
  /** When the user last typed or changed anything. */
  #activeAt = 0
  olderKeys: OlderKeys = {}
  /** The document by content, without what the user has changed on this page; missing until he has. */
  before: TestDocument | undefined
  /** What has followed from the header on this page: the user has changed that, but it isn't what he has entered. */
  readonly followed: TestDocument = {}

  constructor(sent: Partial<ProtocolRecord>, visit: Visit) {
    this.visit = visit
    // An empty document may come as an empty list.
    this.document = sent.pdata && !Array.isArray(sent.pdata) ? sent.pdata : {}
    this.record = merged(struct, { ...sent, pdata: this.document })
    this.#known = this.record
    this.id = this.record.id
    this.saving = new Saving(
      {
        text: () => JSON.stringify(this.document),
        send: (text) => this.#send(text),
        isShared: () => this.isShared,
        catchUp: (known, overtaken) => this.#catchUp(known, overtaken),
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

  /** From then on the tables show what is stored and nothing else. */
  get isFinished(): boolean {
    return this.record.status >= Status.onApproval
  }

  /** It may be open on other pages, also that of a second tester who was named after this one was opened. */
  get isShared(): boolean {
    return this.record.status !== Status.new
  }

  /** Somebody else is filling it at the same time. */
  get hasSecondTester(): boolean {
    return !this.isFinished && Number(this.record.sip2) > 0
  }

  /** The block under a key. One that the document lacks is empty, and enters it with the user's first change. */
  blockOf<Key extends string>(key: Key): NonNullable<TestDocument[Key]> {
    return blockOf(this.document, this.#others, key)
  }

  /** A change of the document by the user: it is drawn, and saved by itself or by the button. */
  change(edit: (document: TestDocument) => unknown): void {
    this.noteActivity()
    this.#keepBefore()
    changeWith(this.document, this.#others, edit)
    this.saving.waschange()
  }

  /** What is typed into a dialog changes the document only later. */
  noteActivity = (): void => {
    this.#activeAt = Date.now()
  }

  /** Resolves once the user has paused, at once when he has; tells whether that took time. */
  async paused(): Promise<boolean> {
    const rest = this.#activeAt + pause - Date.now()
    if (rest <= 0) return false
    await new Promise<void>((resolve) => this.visit.after(rest, resolve))
    await this.paused()
    return true
  }

  #keepBefore(): void {
    this.before ??= byContent(parsed(JSON.stringify(this.document), this.olderKeys))
  }

  /** A save that the user wants. False when he has put off the choice that it needs; any other failure is reported to him. */
  async save(): Promise<boolean> {
    try {
      await this.saving.savedata()
      return true
    } catch (failure) {
      if (failure instanceof Undecided) return false
      throw failure
    }
  }

  /** What the tables write unasked: fresh blocks, and what follows from the header. A finished document takes none of it. */
  adapt(edit: (document: TestDocument) => unknown): void {
    if (this.isFinished) return
    edit(this.document)
    this.saving.waschange()
  }

  /** Lets a table follow the header. */
  follow(edit: (document: TestDocument) => unknown): void {
    this.adapt((document) => {
      const earlier = structuredClone(document)
      edit(document)
      noteFollowed(this.followed, earlier, document)
    })
  }

  /** Lets a table add what it lacks. That is nobody's change, though the user may have begun before its list came. */
  complete(edit: (document: TestDocument) => unknown): void {
    this.adapt((document) => {
      const lacking = this.before && structuredClone(document)
      edit(document)
      if (this.before && lacking) noteCompleted(this.before, lacking, document)
    })
  }

  /** An older document has some blocks under other keys. That alone leaves nothing to be saved in a finished one. */
  takeOlderKeys(olderKeys: OlderKeys): void {
    const wasSaved = !this.saving.isUnsaved
    this.olderKeys = olderKeys
    for (const document of [this.document, this.before ?? {}])
      for (const [key, older] of Object.entries(olderKeys)) takeOlderKey(document, key, older)
    if (this.isFinished && wasSaved) this.saving.accept()
    else this.saving.waschange()
  }

  /**
   * Takes fields that the server has changed, and lets the kind react; the document follows them unless it is to stay.
   */
  take(upd: Partial<ProtocolRecord>, { follows = true } = {}): void {
    const { status } = this.record
    const was = Object.fromEntries(Object.keys(upd).map((name) => [name, Reflect.get(this.#known, name)]))
    this.#keepBefore()
    if (follows) for (const name of Object.keys(upd)) Reflect.deleteProperty(this.sent, name)
    this.record = merged(this.record, { ...upd, id: this.id, pdata: this.document })
    // A new protocol has no tables that could follow, and those that are on their way are made for this record.
    const isNews = status !== Status.new && (follows || this.kind)
    this.#known = isNews ? merged(this.#known, was) : this.record
    this.#tellKind(follows)
    this.redraw()
  }

  /** Whatever the server has changed while the kind was on its way, the kind hears of now. */
  useKind(kind: RunningKind, { follows = true } = {}): void {
    this.kind = kind
    if (!follows) this.#known = this.record
    this.#tellKind()
  }

  #tellKind(follows = true): void {
    if (!this.kind) return
    const before = this.#known
    this.#known = this.record
    this.kind.onChange(before, follows)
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
    const isPutOff = this.saving.failure instanceof Undecided
    return !this.isFinished && !isTurnedOff && !isPutOff && this.isOnScreen() && !this.isLetGo()
  }

  async #send(pdata: string): Promise<void> {
    this.#stopIfLetGo()
    const confirming = { needsOk: true, refused: 'Сервер не подтвердил запись.' }
    await post(`${protocols}/edit`, { id: this.id, pdata }, { ...this.#ofSaving, ...confirming })
  }

  async #catchUp(known: string[], overtaken: string[]): Promise<string | undefined> {
    this.#stopIfLetGo()
    try {
      return await bringIn(this, this.document, known, this.#ofSaving, overtaken)
    } catch (failure) {
      if (this.hasSecondTester || !isUnreadable(failure)) throw failure
    }
  }

  /** Saves wait for each other, so one may come up only after the user's decision. */
  #stopIfLetGo(): void {
    if (this.isLetGo()) throw new Stopped('Вы покидаете страницу.')
  }

  get #ofSaving() {
    return { visit: this.visit, by: this.#user, limit: longestSave }
  }
}

/** How long somebody who is typing may need for the next digit. */
const pause = 2000

/** Autosave follows autosave, so that a lost one must not hold up the next for long. */
const longestSave = 30_000

/** The server answers, but not with the protocol. Where nobody else is known to fill it, that says nothing against a save. */
const isUnreadable = (failure: unknown) =>
  failure instanceof RequestFailure &&
  !(failure instanceof Stopped) &&
  !isSessionEnd(failure) &&
  failure.status > 0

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
