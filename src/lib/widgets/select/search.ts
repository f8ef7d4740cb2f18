import type { Choice } from '../choice-list.ts'

/** One entry that a select offers. */
export interface Entry {
  value: string
  title: string
  look?: Choice['look']
  group?: string
  disabled?: boolean
  /** What its pick does besides choosing. */
  picked?: () => void
}

export interface Found {
  entries: Entry[]
  /** A further page can be asked for. */
  more?: boolean
}

/** Where a select's entries come from. */
export interface Source {
  /** Milliseconds after the last letter before the request is sent. */
  pause?: number
  /** Letters that must be typed before anything is asked. */
  minimum?: number
  /** Why there is nothing to choose from at present, such as an empty field that the list depends on. */
  refusal?: () => string | undefined
  find: (text: string, page: number) => Found | Promise<Found>
}

/** What has been asked of a source and what it has answered so far. A new request drops the one before it. */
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

  /** The entries at hand don't answer what was typed last. */
  get isBehind(): boolean {
    return this.#pause !== undefined || (this.state === 'asking' && this.page === 1)
  }

  /** The one entry that the typed text can mean: the only one found, or the only one that reads just so. */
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
