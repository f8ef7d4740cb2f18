import type { Visit } from '#lib/visit.ts'

export type SaveState = 'saved' | 'unsaved' | 'counting' | 'busy' | 'done' | 'failed'

export interface SavingOptions {
  /** The document as it would be sent now. */
  text(): string
  /**
   * Brings into the document what has been saved elsewhere since the server held `known`, and gives the text that it holds
   * now; nothing where that isn't looked at.
   */
  bringIn(known: string, quiet: boolean): Promise<string | undefined>
  /** Rejects unless the server has confirmed the save. */
  send(text: string): Promise<void>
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

/** Another page may have read the document before a save of this one, and sent it after. Soon that can be seen. */
const looksAfter = 5000

/**
 * Keeps the server's copy of the test document up to date: one save at a time, the newest text last. Before each, what has
 * been saved elsewhere comes in. Two saves may cross even so; hence one more look some seconds later, which sends again
 * what the other one has taken.
 */
export class Saving {
  /** Why the last save failed, until one succeeds. */
  failure: unknown
  /** The text that the server held when this page last knew. */
  lastdata: string
  /** A save without an answer may have arrived or not. */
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

  /** Compares the document with what is saved, and starts the countdown to an automatic save anew. */
  waschange(): void {
    if (this.isUnsaved) this.#saveAfter(autoSaveTimeOut * 1000)
    this.#options.changed()
  }

  /** Takes the document as it stands for the saved one. */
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
    // Every change during a slow save would else be followed by an attempt of its own.
    if (this.#isSending) return this.#saveAfter(autoSaveTimeOut * 1000)
    const { savesByItself, send, failed, mayPass } = this.#options
    try {
      await this.#inTurn(async () => {
        if (savesByItself()) await this.#save(true, send)
      })
    } catch (failure) {
      failed(failure)
      if (mayPass(failure)) this.#saveAfter(retryAfter)
    }
  }

  async #save(quiet: boolean, send: SavingOptions['send']): Promise<void> {
    const isLook = !this.isUnsaved
    this.#show(!isLook)
    try {
      const stored = await this.#options.bringIn(this.lastdata, quiet)
      if (stored !== undefined) this.#hold(stored)
      if (this.isUnsaved) await this.#send(send)
      this.failure = undefined
      if (!isLook) this.#showDone()
    } catch (failure) {
      if (this.isUnsaved) this.failure = failure
      throw failure
    } finally {
      this.#show(false)
    }
  }

  async #send(send: SavingOptions['send']): Promise<void> {
    const sent = this.#options.text()
    this.#isInDoubt = true
    this.#show(true)
    await send(sent)
    this.#hold(sent)
    // What was changed meanwhile has its own countdown.
    if (!this.isUnsaved) this.#saveAfter(looksAfter)
  }

  #hold(text: string): void {
    this.lastdata = text
    this.#isInDoubt = false
  }

  #show(isSending: boolean): void {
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
