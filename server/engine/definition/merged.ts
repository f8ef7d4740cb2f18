/*
 * Folds the records from left to right into a new object, descending only where both sides hold a
 * record, so arrays are replaced whole.
 */
import type { Values } from './field-kinds.ts'
import { isRecord } from './field-kinds.ts'

/** Merges records deeply; later values replace earlier ones. */
export const merged = (records: Values[]): Values =>
  records.reduce<Values>((whole, part) => {
    for (const [name, value] of Object.entries(part)) {
      const before = whole[name]
      whole[name] = isRecord(before) && isRecord(value) ? merged([before, value]) : value
    }
    return whole
  }, {})
