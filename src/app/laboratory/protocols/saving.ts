import type { Visit } from '#lib/visit.ts'

export type SaveState = 'saved' | 'unsaved' | 'counting' | 'busy' | 'done' | 'failed'

interface SavingOptions {
  /** The document as it would be sent now. */
  text(): string
  /** Takes over what other pages have saved since the server held `base`. Returns the text that it holds now. */
  pull(base: string, quiet: boolean): Promise<string>
  /** Rejects unless the server has confirmed the save. */
  send(text: string): Promise<void>
  savesByItself(): boolean
  /** The state has changed. */
  changed(): void
  /** An automatic save has failed. */
  failed(failure: unknown): unknown
  /** Whether an automatic save that failed so is repeated. */
  isWorthRetrying(failure: unknown): boolean
}

/** Seconds from the last change to the automatic save. */
export const autoSaveTimeOut = 1

const retryAfter = 10_000
const doneShownFor = 1500

/** Milliseconds after a save until the check whether another page, which had read the document before, has undone it. */
const checkDelay = 5000

/**
 * Keeps the server's copy of the test document up to date, one save at a time. Before each save, the changes of other
 * pages are taken over. Two pages may still save at the same moment: a check some seconds later sends again what was
 * lost.
 */
export class Saving {
  /** Why the last save failed, until one succeeds. */
  failure: unknown
  /** The last known text on the server. */
  lastdata: string
  /** The last save got no reply, so it may or may not have arrived. */
  #isInDoubt = false
  #isSending = false
  #isJustDone = false
  #queue: Promise<unknown> = Promise.resolve()
  #stopCountdown = () => {}
  #stopShowingDone = () => {}
  readonly #options: SavingOptions
  readonly #visit: Pick<Visit, 'after'>

  constructor(options: SavingOptions, visit: Pick<Visit, 'after'>) {
    this.#options = options
    this.#visit = visit
    this.lastdata = options.text()
  }

  get isUnsaved(): boolean {
    return this.#isInDoubt || this.#options.text() !== this.lastdata
  }

  get state(): SaveState {
    if (this.#isSending) return 'busy'
    if (this.failure !== undefined) return 'failed'
    if (this.isUnsaved) return this.#options.savesByItself() ? 'counting' : 'unsaved'
    return this.#isJustDone ? 'done' : 'saved'
  }

  /** Compares the document with the saved one, and restarts the countdown to the automatic save. */
  waschange(): void {
    if (this.isUnsaved) this.#saveAfter(autoSaveTimeOut * 1000)
    this.#options.changed()
  }

  /** Treats the present document as saved. */
  accept(): void {
    this.lastdata = this.#options.text()
    this.waschange()
  }

  /**
   * Resolves once the server holds the document as it is now. Where another page has changed the same value the user is
   * asked; a quiet save fails there. `send` may go to another path.
   */
  async savedata(quiet = false, send = this.#options.send): Promise<void> {
    await this.#inTurn(async () => {
      if (this.isUnsaved) await this.#save(quiet, send)
    })
  }

  #inTurn(work: () => Promise<void>): Promise<void> {
    const turn = this.#queue.then(work)
    this.#queue = turn.catch(() => {})
    return turn
  }

  #saveAfter(milliseconds: number): void {
    this.#stopCountdown()
    this.#stopCountdown = this.#visit.after(milliseconds, () => this.#saveByItself())
  }

  async #saveByItself(): Promise<void> {
    // Otherwise every change during a slow save would queue another one.
    if (this.#isSending) return this.#saveAfter(autoSaveTimeOut * 1000)
    const { savesByItself, send, failed, isWorthRetrying } = this.#options
    try {
      await this.#inTurn(async () => {
        if (savesByItself()) await this.#save(true, send)
      })
    } catch (failure) {
      failed(failure)
      if (isWorthRetrying(failure)) this.#saveAfter(retryAfter)
    }
  }

  async #save(quiet: boolean, send: SavingOptions['send']): Promise<void> {
    const isCheck = !this.isUnsaved
    this.#setSending(!isCheck)
    try {
      this.#serverHolds(await this.#options.pull(this.lastdata, quiet))
      if (this.isUnsaved) await this.#send(send)
      this.failure = undefined
      if (!isCheck) this.#showDone()
    } catch (failure) {
      if (this.isUnsaved) this.failure = failure
      throw failure
    } finally {
      this.#setSending(false)
    }
  }

  async #send(send: SavingOptions['send']): Promise<void> {
    const sent = this.#options.text()
    this.#isInDoubt = true
    this.#setSending(true)
    await send(sent)
    this.#serverHolds(sent)
    // A change that was made during the save has started its own countdown.
    if (!this.isUnsaved) this.#saveAfter(checkDelay)
  }

  #serverHolds(text: string): void {
    this.lastdata = text
    this.#isInDoubt = false
  }

  #setSending(isSending: boolean): void {
    this.#isSending = isSending
    this.#options.changed()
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
