export type PageParameters = Record<string, unknown> & { id?: number }

/**
 * One visit to a page or a dialog. Whatever is asynchronous belongs to the visit that started it and ends
 * with it: timers stop, listeners go, and a promise that was kept never settles, so that late work never
 * writes into the next page.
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

  /** A visit inside this one, such as a dialog of the page; it ends with this one at the latest. */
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

  /** The promise's outcome while the visit lives; afterwards it never settles. */
  keep<T>(work: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      work.then(
        (value) => this.alive && resolve(value),
        (failure) => this.alive && reject(failure),
      )
    })
  }

  /** Of several pieces of work for one place only the latest settles; the earlier ones are forgotten. */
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

  /** The one element that matches, as soon as exactly one does. */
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
