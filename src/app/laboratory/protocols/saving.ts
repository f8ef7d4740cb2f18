import type { Visit } from '#lib/visit.ts'

export type SaveState = 'saved' | 'unsaved' | 'counting' | 'busy' | 'done' | 'failed'

export interface SavingOptions {
  /** The document as it would be sent now. */
  text(): string
  /** Rejects unless the server has confirmed the save. */
  send(text: string): Promise<void>
  /** Another page may change the server's copy too. */
  isShared(): boolean
  /**
   * Brings what others have saved into the document, and gives the text that the server holds, or nothing where that
   * can't be learnt and need not be. It gets the texts that others may have gone on from, and the overtaken ones, which
   * a late or crossing save may have brought back.
   */
  catchUp(known: string[], overtaken: string[]): Promise<string | undefined>
  savesByItself(): boolean
  /** The state has changed. */
  changed(): void
  /** An automatic save has failed. */
  failed(failure: unknown): unknown
  /** Whether a failure says nothing but that the server can't be reached: then it is worth trying again unasked. */
  mayPass(failure: unknown): boolean
}

/** Seconds from the last change to the automatic save. */
export const autoSaveTimeOut = 1

const retryAfter = 10_000
const doneShownFor = 1500

/**
 * When a shared document is looked at after a save, because a save of another page may have crossed it: soon, and again
 * when even the slowest such save has ended.
 */
const looksAfter = [3000, 30_000]

/** How long a save of another page may be on its way, and then put back what it started from. */
const crossesWithin = 20_000

/** How long a save of this page may be on its way after nobody waits for its answer any more. */
const arrivesWithin = 40_000

/** How long a line that was slow once may be so for others, too. */
const slowFor = 120_000

/** What comes back more often is no such save: two pages would go on correcting each other. */
const mostReturns = 3

/** A text that the server may hold again, although a later one has replaced it. */
interface Overtaken {
  text: string
  until: number
  returns: number
}

/** Keeps the server's copy of the test document up to date: one save at a time, the newest text last. */
export class Saving {
  /** Why the last save failed, until one succeeds. */
  failure: unknown
  #lastdata: string
  #differs = false
  #isSending = false
  #isJustDone = false
  /** Sent without an answer since it was last known what the server holds: others may have gone on from each. */
  #unanswered: string[] = []
  #overtaken: Overtaken[] = []
  /** When the server's copy was last asked for and came. */
  #readAt = 0
  /** When a save last took long, or nothing was answered. */
  #slowAt = 0
  #stopLooking = () => {}
  #queue: Promise<unknown> = Promise.resolve()
  /** Waits for the one under way, and takes along whatever is typed until then. */
  #next: Promise<void> | undefined
  /** The user or a step wants it; an automatic one may have become unwanted while it waited. */
  #isNextAsked = false
  #stopCountdown = () => {}
  #stopShowingDone = () => {}
  readonly #options: SavingOptions
  readonly #visit: Pick<Visit, 'after'>

  constructor(options: SavingOptions, visit: Pick<Visit, 'after'>) {
    this.#options = options
    this.#visit = visit
    this.#lastdata = options.text()
  }

  /** The text that the server holds. */
  get lastdata(): string {
    return this.#lastdata
  }

  /** A save that is under way or has failed may have reached the server, so going back to the old text is a change. */
  get isUnsaved(): boolean {
    return this.#differs || this.#isSending || this.failure !== undefined
  }

  get state(): SaveState {
    if (this.#isSending) return 'busy'
    if (this.failure !== undefined) return 'failed'
    if (this.#differs) return this.#options.savesByItself() ? 'counting' : 'unsaved'
    return this.#isJustDone ? 'done' : 'saved'
  }

  /** Compares the document with what is saved, and starts the countdown to an automatic save anew. */
  waschange(): void {
    this.#differs = this.#options.text() !== this.#lastdata
    this.#saveAfter(autoSaveTimeOut * 1000)
    this.#options.changed()
  }

  /** Takes the document as it stands for the saved one. */
  accept(): void {
    this.#lastdata = this.#options.text()
    this.waschange()
  }

  /** Resolves once the server holds the document as it is now; rejects when that fails. `send` may go to another path. */
  savedata(send = this.#options.send, isAsked = true): Promise<void> {
    const isUsual = send === this.#options.send
    if (isUsual) this.#isNextAsked ||= isAsked
    if (isUsual && this.#next) return this.#next
    const save = this.#queue.then(async () => {
      if (isUsual) {
        const isWanted = this.#isNextAsked || this.#options.savesByItself()
        this.#next = undefined
        this.#isNextAsked = false
        if (!isWanted) return
      }
      await this.#send(send)
    })
    if (isUsual) this.#next = save
    this.#queue = save.catch(() => {})
    return save
  }

  /** Resolves once no save is under way or about to start by itself; `waschange` lets them start again. */
  async settled(): Promise<void> {
    if (this.#options.savesByItself()) this.savedata().catch(() => {})
    await this.#queue
    this.#stopCountdown()
    this.#stopLooking()
  }

  /** Asks what the server holds, though nothing may be left to save. */
  look(): Promise<void> {
    return this.#saveByItself()
  }

  #saveAfter(milliseconds: number): void {
    this.#stopCountdown()
    if (!this.isUnsaved) return
    this.#stopCountdown = this.#visit.after(milliseconds, () => this.#saveByItself())
  }

  async #saveByItself(): Promise<void> {
    if (!this.#options.savesByItself()) return
    try {
      await this.savedata(this.#options.send, false)
    } catch (failure) {
      this.#options.failed(failure)
      if (this.#options.mayPass(failure)) this.#saveAfter(retryAfter)
    }
  }

  #lookAfter([wait, ...later]: number[]): void {
    this.#stopLooking()
    if (!wait) return
    this.#stopLooking = this.#visit.after(wait, async () => {
      this.#lookAfter(later)
      await this.#saveByItself()
    })
  }

  /** The page has something that the server may lack. */
  #isDue(): boolean {
    return this.#options.text() !== this.#lastdata || this.failure !== undefined
  }

  async #send(send: SavingOptions['send']): Promise<void> {
    const { text, isShared } = this.#options
    const isMereLook = !this.#isDue()
    if (isMereLook && !isShared()) return
    this.#setSending(!isMereLook)
    try {
      if (isShared()) await this.#catchUp()
      if (this.#isDue()) await this.#post(send)
      if (!isMereLook) this.#showDone()
    } catch (failure) {
      if (this.#options.mayPass(failure)) this.#slowAt = Date.now()
      // A look without an answer leaves nothing unsaved, whoever has asked for it.
      if (isMereLook && !this.#isDue() && this.#options.mayPass(failure))
        this.#lookAfter([retryAfter, ...looksAfter.slice(1)])
      else this.failure = failure
      throw failure
    } finally {
      this.#differs = text() !== this.#lastdata
      this.#setSending(false)
    }
  }

  #setSending(isSending: boolean): void {
    this.#isSending = isSending
    this.#options.changed()
  }

  async #catchUp(): Promise<void> {
    const known = [this.#lastdata, ...this.#unanswered]
    const askedAt = Date.now()
    // On a slow line a save may still bring something back when that is over, and nobody has seen it until it is read.
    const isSlow = askedAt - this.#slowAt < slowFor
    this.#overtaken = this.#overtaken.filter(({ until }) => (isSlow ? this.#readAt : askedAt) < until)
    const mayReturn = this.#overtaken.filter(({ returns }) => returns < mostReturns)
    const held = await this.#options.catchUp(
      known,
      mayReturn.map(({ text }) => text),
    )
    this.#readAt = askedAt
    if (held === undefined) return
    if (held !== this.#lastdata) for (const one of this.#overtaken) if (one.text === held) one.returns++
    // What was sent without an answer may have arrived, or be still on its way.
    if (this.#unanswered.length) this.#confirm(held)
    else this.#settle(held)
  }

  #confirm(held: string): void {
    if (this.#options.isShared()) {
      this.#overtake(this.#lastdata, crossesWithin)
      this.#lookAfter(looksAfter)
    }
    this.#settle(held)
  }

  #settle(held: string): void {
    this.#lastdata = held
    this.#unanswered = []
    this.failure = undefined
  }

  #overtake(text: string, returnsWithin: number): void {
    const earlier = this.#overtaken.find((one) => one.text === text)
    const until = Math.max(earlier?.until ?? 0, Date.now() + returnsWithin)
    const others = this.#overtaken.filter((one) => one !== earlier)
    this.#overtaken = [...others, { text, until, returns: earlier?.returns ?? 0 }]
  }

  async #post(send: SavingOptions['send']): Promise<void> {
    const sent = this.#options.text()
    const sentAt = Date.now()
    this.#setSending(true)
    try {
      await send(sent)
      if (Date.now() - sentAt > looksAfter[0]!) this.#slowAt = Date.now()
    } catch (failure) {
      this.#unanswered = [...new Set([...this.#unanswered, sent])]
      this.#overtake(sent, arrivesWithin)
      throw failure
    }
    this.#confirm(sent)
  }

  #showDone(): void {
    this.#isJustDone = true
    this.#stopShowingDone()
    this.#stopShowingDone = this.#visit.after(doneShownFor, () => {
      this.#isJustDone = false
      this.#options.changed()
    })
  }
}
