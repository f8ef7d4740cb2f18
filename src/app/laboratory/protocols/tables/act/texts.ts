import type { Hint } from '../../document/requirements.ts'

/** Marks a missing value in prepared texts, and replaces a placeholder whose prompt was cancelled. */
const blankMarker = 'ХХХ'

const tooShort = 3

export const normalised = (text: string) => text.replace(/\s+/g, ' ').trim()

export const emptyProblem = (text: string, label: string): string | undefined =>
  text.length > tooShort ? undefined : `Поле "${label}" не может быть пустым`

export function textProblem(text: string, label: string): string | undefined {
  const hasBlank = text.includes(blankMarker) || text.includes('XXX')
  const blankProblem = hasBlank ? `В поле "${label}" нужно заменить ХХХ на корректное значение` : undefined
  return emptyProblem(text, label) ?? blankProblem
}

/** The days to fix as they are stored; undefined for an invalid text. */
export function storedDays(typed: string, mayBeZero: boolean): string | 0 | undefined {
  if (!/^\d*$/.test(typed)) return
  if (Number(typed) > 0) return typed
  return mayBeZero ? 0 : undefined
}

/** A hint's name in a list, with its clause where that is short. */
export function hintLabel({ title, nlink }: Hint): string {
  const [clause] = (nlink ?? '').split(' ГОСТ')
  return clause && clause.length < 15 ? `${title} (${clause})` : title
}

export interface Placeholder {
  title: string
  /** Only a numeric one has them; an empty one is no limit. */
  limits?: { min?: string; max?: string; step?: string }
}

const placeholder = /\{([^}\n]*)\}/

/** Replaces each `{Title:min:max:step}` by the answer to it, one after another. */
export async function completed(
  text: string,
  ask: (placeholder: Placeholder) => Promise<string | undefined>,
): Promise<string> {
  const inside = placeholder.exec(text)?.[1]
  if (inside === undefined) return text
  const value = (await ask(parsed(inside))) ?? blankMarker
  return completed(
    text.replace(placeholder, () => value),
    ask,
  )
}

function parsed(inside: string): Placeholder {
  const [title = '', ...parts] = inside.split(':')
  const end = parts.findIndex((part) => Number.isNaN(Number(part)))
  const numbers = end < 0 ? parts : parts.slice(0, end)
  const [min, max, step] = numbers.map((part) => part.trim() || undefined)
  return numbers.length ? { title, limits: { min, max, step } } : { title }
}
