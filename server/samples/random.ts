/** Chance that falls the same way at every start. */
export interface Random {
  whole(from: number, to: number): number
  pick<T>(choices: readonly T[]): T
  /** True in so many cases of a hundred. */
  chance(percent: number): boolean
  /** A date between the first days of two years, `2024-03-05`. */
  day(fromYear: number, toYear: number): string
}

export function seeded(seed: number): Random {
  let state = Math.imul(seed, 0x9e3779b1) >>> 0
  const next = () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 0x100000000
  }
  const whole = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))
  return {
    whole,
    pick: (choices) => choices[whole(0, choices.length - 1)]!,
    chance: (percent) => next() * 100 < percent,
    day: (fromYear, toYear) => {
      const [month, day] = [whole(1, 12), whole(1, 28)]
      return `${whole(fromYear, toYear - 1)}-${twoDigits(month)}-${twoDigits(day)}`
    },
  }
}

const twoDigits = (number: number) => String(number).padStart(2, '0')

export const seedOf = (text: string): number =>
  [...text].reduce((seed, letter) => Math.imul(seed ^ letter.charCodeAt(0), 0x01000193) >>> 0, 0x811c9dc5)
