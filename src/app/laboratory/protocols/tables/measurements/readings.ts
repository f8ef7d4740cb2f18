/** Which numbers a field can store. */
export interface NumberRule {
  /** 0 may be typed. Elsewhere the stored 0 says "not measured", and a typed one would vanish. */
  takesZero?: boolean
  isWhole?: boolean
}

/** A typed text as it is stored: its number, nothing for an empty one, or why it can't be stored. */
export interface Reading {
  value?: number
  problem?: string
}

const limit = 1_000_000

export function readNumber(typed: string, { takesZero, isWhole }: NumberRule = {}): Reading {
  const text = typed.trim().replace(',', '.')
  if (!text) return {}
  if (!/^-?(\d+\.?\d*|\.\d+)$/.test(text)) return { problem: 'Введите число' }
  const value = Number(text)
  if (text.startsWith('-')) return { problem: 'Не может быть меньше 0' }
  if (value === 0 && !takesZero) return { problem: 'Должно быть больше 0' }
  if (value >= limit) return { problem: 'Должно быть меньше 1 000 000' }
  return isWhole && !Number.isInteger(value) ? { problem: 'Введите целое число' } : { value }
}

/** The beginning of a number below 1, which is no fault while it is being typed. */
export const isUnfinished = (typed: string) => /^0?[.,]?0*$/.test(typed.trim())

/** Older documents hold texts and nulls among their numbers. */
export const storedNumber = (stored: unknown): number =>
  Number.isFinite(Number(stored)) ? Number(stored) : 0

export const withComma = (value: number) => String(value).replace('.', ',')
