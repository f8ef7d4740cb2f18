import { plainNumber } from '#lib/widgets/number-input.ts'

/** The number in a text, as in any other input for numbers; undefined for an empty text or any other. */
export function numberIn(typed: string): number | undefined {
  const text = plainNumber(typed)
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** Older documents hold texts and nulls among their numbers. */
export const storedNumber = (stored: unknown): number =>
  Number.isFinite(Number(stored)) ? Number(stored) : 0

export const withComma = (value: number | string) => String(value).replace('.', ',')
