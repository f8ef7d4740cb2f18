import { type Picks, pick } from '#app/desks/place/place.ts'

/** Sets words, numbers and punctuation apart, as the server's parser expects them. */
export const normalised = (message: string): string =>
  message
    .replaceAll('"', "'")
    .replace(/[><&\r\n\t%~^`\-:()]/g, ' ')
    .replace(/[.,!?/\\]|\d+/g, ' $& ')
    .replace(/\s+/g, ' ')

const levels = ['address', 'front', 'elevator'] as const

type ByLevel = Partial<Record<(typeof levels)[number], number | string>>

export interface Parsed {
  info?: ByLevel & { problem?: string }
  /** The texts of the ids in `info`. */
  more?: ByLevel
}

/** The place down to the first level that was not found. */
export function foundPlace({ info, more }: Parsed): Picks {
  const picks = levels.map((level) =>
    Number(info?.[level]) > 0 && more?.[level] ? pick(info?.[level], more[level]) : undefined,
  )
  return picks.includes(undefined) ? picks.slice(0, picks.indexOf(undefined)) : picks
}
