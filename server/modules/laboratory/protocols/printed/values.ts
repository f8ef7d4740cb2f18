import { isRecord, type Value, type Values } from '#server/authoring.ts'

export const fieldsOf = (value: Value | undefined): Values => (isRecord(value) ? value : {})

/** The records of a stored list, which may be a list or a map. */
export const entriesOf = (list: Value | undefined): Values[] =>
  (Array.isArray(list) ? list : Object.values(fieldsOf(list))).filter(isRecord)

export const written = (value: Value | undefined) => String(value ?? '').trim()

const notMeasured = '—'

/** A reading as it was typed. A value that isn't above `none` means "not measured". */
export function reading(value: Value | undefined, none = 0): string {
  const isMeasured = written(value) !== '' && Number(value) > none
  return isMeasured ? written(value).replace('.', ',') : notMeasured
}

export const hasReadings = (cells: string[]) => cells.some((cell) => cell !== notMeasured)
