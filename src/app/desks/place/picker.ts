import type { Level, Picked, Picks, RequestsAtPlace, Verdict } from './place.ts'

interface Chosen extends Picked {
  /** Unknown until its check has answered. */
  verdict?: Verdict
  /** Of the last level. */
  requests?: RequestsAtPlace
}

interface PickerSurroundings {
  check(onAgree: string, id: string): Promise<Verdict>
  requestsAt(id: string): Promise<RequestsAtPlace>
  changed(): void
}

/** The place of a request, level by level. A reply belongs to the choice that asked for it, and goes with it. */
export class PlacePicker {
  readonly levels: Level[]
  readonly #surroundings: PickerSurroundings
  #chosen: (Chosen | undefined)[] = []

  constructor(levels: Level[], surroundings: PickerSurroundings) {
    this.levels = levels
    this.#surroundings = surroundings
  }

  at(level: number): Readonly<Chosen> | undefined {
    return this.#chosen[level]
  }

  /** The level below the last chosen one; none when the place is whole. */
  get next(): Level | undefined {
    return this.levels[this.#chosen.findLastIndex(Boolean) + 1]
  }

  get requests(): RequestsAtPlace {
    return this.at(this.levels.length - 1)?.requests ?? {}
  }

  /** What a status line says: why its levels are not served, or a level's comment in place of that. */
  status(line: string): string[] {
    return this.levels.flatMap(({ check }, level) => {
      const { verdict, requests } = this.at(level) ?? {}
      const text = requests?.comment || (verdict && !verdict.ok && verdict.mess)
      return check?.line === line && text ? [text] : []
    })
  }

  /** Replaces the levels from `from` down with the picks; levels that they don't reach are emptied. */
  async choose(picks: Picks, { from = 0, checksAddress = true } = {}): Promise<void> {
    const fresh = picks.map((one): Chosen | undefined => one && { ...one })
    this.#chosen = [...Array.from({ length: from }, (_, level) => this.#chosen[level]), ...fresh]
    this.#surroundings.changed()
    await Promise.all(
      fresh.map((chosen, place) => chosen && this.#learnAbout(chosen, from + place, checksAddress)),
    )
  }

  #learnAbout(chosen: Chosen, level: number, checksAddress: boolean): Promise<unknown> {
    const { check, requestsAt, changed } = this.#surroundings
    const onAgree = (level > 0 || checksAddress) && this.levels[level]?.check?.onAgree
    const note = (news: Partial<Chosen>) => {
      Object.assign(chosen, news)
      if (this.#chosen[level] === chosen) changed()
    }
    return Promise.all([
      onAgree && check(onAgree, chosen.value).then((verdict) => note({ verdict })),
      level === this.levels.length - 1 && requestsAt(chosen.value).then((requests) => note({ requests })),
    ])
  }
}
