/** The number in a text, with a decimal point or comma; undefined for an empty text or any other. */
export function numberIn(typed: string): number | undefined {
  const text = typed.trim().replace(',', '.')
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** Older documents hold texts and nulls among their numbers. */
export const storedNumber = (stored: unknown): number =>
  Number.isFinite(Number(stored)) ? Number(stored) : 0

export const withComma = (value: number | string) => String(value).replace('.', ',')
