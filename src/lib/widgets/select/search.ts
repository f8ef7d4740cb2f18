import type { Choice } from '../choice-list.ts'

/** One entry that a select offers. */
export interface Entry {
  value: string
  title: string
  look?: Choice['look']
  group?: string
  disabled?: boolean
  /** Runs when the entry is chosen. */
  picked?: () => void
}

export interface Found {
  entries: Entry[]
  /** Whether there is a further page. */
  more?: boolean
}

/** The source of a select's entries. */
export interface Source {
  /** Milliseconds without typing before a request is sent. */
  pause?: number
  /** The number of letters that a request needs. */
  minimum?: number
  /** Why there are no entries at present, for example because a field must be filled first. */
  refusal?: () => string | undefined
  find: (text: string, page: number) => Found | Promise<Found>
}

/** The requests to a source and its entries so far. A new request cancels the one before. */
export class Search {
  text = ''
  page = 0
  entries: Entry[] = []
  state: 'refused' | 'too short' | 'asking' | 'failed' | 'answered' = 'answered'
  refusal: string | undefined
  #hasMore = false
  #turn = {}
  #pause: ReturnType<typeof setTimeout> | undefined
  readonly #source: Source
  readonly #changed: () => void

  constructor(source: Source, changed: () => void) {
    this.#source = source
    this.#changed = changed
  }

  /** Whether the entries belong to an earlier text. */
  get isBehind(): boolean {
    return this.#pause !== undefined || (this.state === 'asking' && this.page === 1)
  }

  /** The only entry that the typed text can mean: the only one found, or the only one with exactly this text. */
  get onlyMatch(): Entry | undefined {
    const exact = this.entries.filter(({ title }) => title.toLowerCase() === this.text.toLowerCase())
    return [this.entries, exact].find(({ length }) => length === 1)?.[0]
  }

  type(text: string): void {
    this.stop()
    this.#pause = setTimeout(() => this.ask(text), this.#source.pause ?? 0)
  }

  ask(text: string): void {
    this.text = text
    this.refusal = this.#source.refusal?.()
    if (!this.refusal && text.length >= (this.#source.minimum ?? 0)) return void this.#find(1)
    this.stop()
    this.entries = []
    this.state = this.refusal ? 'refused' : 'too short'
    this.#changed()
  }

  askMore(): void {
    if (this.#hasMore && this.state === 'answered') this.#find(this.page + 1)
  }

  stop(): void {
    clearTimeout(this.#pause)
    this.#pause = undefined
    this.#turn = {}
  }

  async #find(page: number): Promise<void> {
    this.stop()
    const turn = this.#turn
    this.page = page
    this.state = 'asking'
    if (page === 1) this.entries = []
    const answer = this.#source.find(this.text, page)
    if (answer instanceof Promise) this.#changed()
    const found = await Promise.resolve(answer).catch(() => undefined)
    if (turn !== this.#turn) return
    this.state = found ? 'answered' : 'failed'
    this.entries = [...this.entries, ...(found?.entries ?? [])]
    this.#hasMore = found?.more ?? false
    this.#changed()
  }
}
