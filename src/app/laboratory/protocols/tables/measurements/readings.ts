/** Older documents hold texts and nulls among their numbers. */
export const storedNumber = (stored: unknown): number =>
  Number.isFinite(Number(stored)) ? Number(stored) : 0

export const withComma = (value: number | string) => String(value).replace('.', ',')
