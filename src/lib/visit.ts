export type PageParameters = Record<string, unknown> & { id?: number }

/**
 * One visit to a page or a dialog. Timers, listeners and promises belong to the visit that has started them and end
 * with it, so that late results never reach the next page.
 */
export class Visit {
  readonly params: PageParameters
  readonly #ending = new AbortController()
  readonly #latest = new Map<string, object>()
  #outer?: Visit

  constructor(params: PageParameters = {}) {
    this.params = params
  }

  get alive(): boolean {
    return !this.#ending.signal.aborted
  }

  /** Aborted when the visit ends. */
  get signal(): AbortSignal {
    return this.#ending.signal
  }

  end(): void {
    this.#ending.abort()
  }

  onEnd(act: () => void): void {
    if (this.alive) this.signal.addEventListener('abort', act, { once: true })
    else act()
  }

  /** A visit within this one, such as a dialog of the page. It ends with this one at the latest. */
  inner(params: PageParameters = this.params): Visit {
    const visit = new Visit(params)
    visit.#outer = this
    this.onEnd(() => visit.end())
    return visit
  }

  isWithin(other: Visit): boolean {
    return this === other || Boolean(this.#outer?.isWithin(other))
  }

  after(milliseconds: number, act: () => void): () => void {
    if (!this.alive) return () => {}
    const stop = () => {
      clearTimeout(timer)
      this.signal.removeEventListener('abort', stop)
    }
    const timer = setTimeout(() => {
      stop()
      act()
    }, milliseconds)
    this.onEnd(stop)
    return stop
  }

  every(milliseconds: number, act: () => void): () => void {
    if (!this.alive) return () => {}
    const timer = setInterval(act, milliseconds)
    const stop = () => clearInterval(timer)
    this.onEnd(stop)
    return stop
  }

  on<K extends keyof HTMLElementEventMap>(
    target: EventTarget,
    type: K | (string & {}),
    act: (event: HTMLElementEventMap[K]) => void,
  ): void {
    target.addEventListener(type, act as EventListener, { signal: this.signal })
  }

  /** The promise's result. After the end of the visit it never settles. */
  keep<T>(work: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      work.then(
        (value) => this.alive && resolve(value),
        (failure) => this.alive && reject(failure),
      )
    })
  }

  /** For repeated work, such as loading a list: only the latest promise for a place settles. */
  latest<T>(place: string, work: Promise<T>): Promise<T> {
    const turn = {}
    this.#latest.set(place, turn)
    const isLatest = () => this.#latest.get(place) === turn
    return new Promise((resolve, reject) => {
      this.keep(work).then(
        (value) => isLatest() && resolve(value),
        (failure) => isLatest() && reject(failure),
      )
    })
  }

  /** Resolves as soon as exactly one element matches. */
  element<T extends HTMLElement = HTMLElement>(selector: string, visible = false): Promise<T> {
    const found = () => {
      const matches = document.querySelectorAll<T>(selector)
      const match = matches.length === 1 ? matches[0] : undefined
      return match && (!visible || match.checkVisibility()) ? match : undefined
    }
    return new Promise((resolve) => {
      const look = () => {
        const match = this.alive && found()
        if (!match) return false
        resolve(match)
        return true
      }
      if (!this.alive || look()) return
      const watch = new MutationObserver(() => look() && watch.disconnect())
      watch.observe(document, { childList: true, subtree: true, attributes: visible })
      this.onEnd(() => watch.disconnect())
    })
  }
}
