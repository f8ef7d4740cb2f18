import type { Level, Picked, Picks, RequestsAtPlace, Verdict } from './place.ts'

interface Chosen extends Picked {
  /** Chosen by the dispatcher, not taken from a call or a look-up. */
  isOwn: boolean
  /** Missing until the check has replied. */
  verdict?: Verdict
  /** Of the last level. */
  requests?: RequestsAtPlace
}

interface PickerOptions {
  check(onAgree: string, id: string): Promise<Verdict>
  requestsAt(id: string): Promise<RequestsAtPlace>
  changed(): void
  /** The dispatcher is searching for a place, which must not change while he types. */
  isSearching(): boolean
}

/** The place of a request, level by level. Replies about an earlier choice are dropped. */
export class PlacePicker {
  readonly #levels: Level[]
  readonly #options: PickerOptions
  #chosen: (Chosen | undefined)[] = []
  /** The caller has named his place, also where it isn't known here: then none is guessed. */
  isNamed = false

  constructor(levels: Level[], options: PickerOptions) {
    this.#levels = levels
    this.#options = options
  }

  at(level: number): Readonly<Chosen> | undefined {
    return this.#chosen[level]
  }

  /** The level below the last chosen one; none when the place is whole. */
  get next(): Level | undefined {
    return this.#levels[this.#chosen.findLastIndex(Boolean) + 1]
  }

  get requests(): RequestsAtPlace {
    return this.at(this.#levels.length - 1)?.requests ?? {}
  }

  /** What a status line says: why its levels are not served, or a level's comment in place of that. */
  status(line: string): string[] {
    return this.#levels.flatMap(({ check }, level) => {
      const { verdict, requests } = this.at(level) ?? {}
      const text = requests?.comment || (verdict && !verdict.ok && verdict.mess)
      return check?.line === line && text ? [text] : []
    })
  }

  /** Takes the place that the caller has named, unless the dispatcher has chosen a house himself. */
  take(picks: Picks, checksAddress = true): void {
    const agrees = picks[0] && picks.every((one, level) => !one || one.value === this.at(level)?.value)
    if (agrees || this.at(0)?.isOwn || this.#options.isSearching()) return
    this.choose(picks, { checksAddress, isOwn: false })
  }

  /** Proposes the caller's last place, unless one was named or chosen. Returns whether there is one. */
  guess(picks: Picks): boolean {
    const isKnown = this.isNamed || this.#chosen.some((one) => one?.isOwn)
    if (isKnown || this.#options.isSearching()) return false
    this.choose(picks, { isOwn: false })
    return Boolean(picks[0])
  }

  /** Replaces the levels from `from` on; those without a pick are emptied. */
  async choose(picks: Picks, { from = 0, checksAddress = true, isOwn = true } = {}): Promise<void> {
    const fresh = picks.map((one): Chosen | undefined => one && { ...one, isOwn })
    this.#chosen = [...Array.from({ length: from }, (_, level) => this.#chosen[level]), ...fresh]
    this.#options.changed()
    await Promise.all(
      fresh.map((chosen, place) => chosen && this.#learnAbout(chosen, from + place, checksAddress)),
    )
  }

  #learnAbout(chosen: Chosen, level: number, checksAddress: boolean): Promise<unknown> {
    const { check, requestsAt, changed } = this.#options
    const onAgree = (level > 0 || checksAddress) && this.#levels[level]?.check?.onAgree
    const note = (news: Partial<Chosen>) => {
      Object.assign(chosen, news)
      if (this.#chosen[level] === chosen) changed()
    }
    return Promise.all([
      onAgree && check(onAgree, chosen.value).then((verdict) => note({ verdict })),
      level === this.#levels.length - 1 && requestsAt(chosen.value).then((requests) => note({ requests })),
    ])
  }
}
