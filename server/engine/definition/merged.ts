import type { Values } from './field-kinds.ts'
import { isRecord } from './field-kinds.ts'

/** Records laid over one another; what two of them name as a record is itself put together. */
export const merged = (records: Values[]): Values =>
  records.reduce<Values>((whole, part) => {
    for (const [name, value] of Object.entries(part)) {
      const before = whole[name]
      whole[name] = isRecord(before) && isRecord(value) ? merged([before, value]) : value
    }
    return whole
  }, {})
