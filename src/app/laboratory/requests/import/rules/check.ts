import type { ImportKey } from './fields.ts'
import type { Mapping } from './mapping.ts'

/** What the server has found in a mapping. */
export interface Check {
  title?: string
  /** Problems that the user may accept. */
  errors?: string[]
  /** Problems that stop the import. */
  crit?: string[]
  /** The id of the procedure to start. */
  rid: number | string
  /** How many lifts the import will read. */
  count: number
}

export function verdictOf({ crit, errors }: Pick<Check, 'crit' | 'errors'>): 'blocked' | 'ask' | 'passed' {
  if (crit?.length) return 'blocked'
  return errors?.length ? 'ask' : 'passed'
}

/** A field in the preview: three rows as they will be read, and one that stands for the rest. */
export function previewOf(mapping: Mapping, key: ImportKey): string[] {
  if (mapping.isListed(key)) return Array<string>(4).fill(mapping.chosen(key)?.title ?? '')
  const [first = '', second = first, third = second] = mapping.samples(
    key,
    key === 'plandat' || key === 'ystart',
  )
  return [first, second, third, '...']
}
