import type { Act, Note } from './act/act.ts'
import type { Entries } from './entries.ts'
import type { MainParameters } from './main-parameters.ts'
import type { Marks } from './marks.ts'

/** Every table, reading and the act of a protocol, each under its own key. Keys that nobody knows are kept. */
export interface TestDocument {
  /** The requirements of a periodic or a partial inspection. */
  tab2?: Marks
  act?: Act
  /** The notes of a periodic inspection's act. */
  zmt?: Entries<Note>
  /** The visual check of the electrical equipment: item → it conforms. */
  visualelka?: Record<string, boolean>
  /** Every instrument that was ever offered: id → it was used. */
  pribors?: Record<string, boolean>
  main?: MainParameters
  /** The requirements for a lift that carries disabled persons. */
  sedentary?: Marks
  /** The requirements for a lift that carries firefighters. */
  fire?: Marks
  [key: string]: unknown
}

/** The server may send an empty block as null or as an empty list. */
export const isFilled = <T>(block: T): block is T & object =>
  typeof block === 'object' && block !== null && Object.keys(block).length > 0

/** Where a document has a table under an older key, that block counts, and both keys are saved with it from now on. */
export function takeOlderKey(document: TestDocument, key: string, older: string): void {
  if (!(older in document)) return
  if (isFilled(document[older])) document[key] = document[older]
  Object.defineProperty(document, older, { enumerable: true, get: () => document[key] })
}
