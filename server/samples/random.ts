/** Random numbers that are the same at every start. */
export class Random {
  private state: number

  constructor(seed: number) {
    this.state = Math.imul(seed, 0x9e3779b1) >>> 0
  }

  whole(from: number, to: number): number {
    return from + Math.floor(this.next() * (to - from + 1))
  }

  pick<T>(choices: readonly T[]): T {
    return choices[this.whole(0, choices.length - 1)]!
  }

  /** True with this probability, in per cent. */
  chance(percent: number): boolean {
    return this.next() * 100 < percent
  }

  /** A date between the first days of two years: `2024-03-05`. */
  day(fromYear: number, toYear: number): string {
    return `${this.whole(fromYear, toYear - 1)}-${twoDigits[this.whole(1, 12)]}-${twoDigits[this.whole(1, 28)]}`
  }

  private next(): number {
    this.state = (this.state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), this.state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 0x100000000
  }
}

const twoDigits = Array.from({ length: 60 }, (_, number) => String(number).padStart(2, '0'))

export const seedOf = (text: string): number =>
  [...text].reduce((seed, letter) => Math.imul(seed ^ letter.charCodeAt(0), 0x01000193) >>> 0, 0x811c9dc5)
