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

/** Not so an empty list: keys that are written into it would not be saved. */
export const isRecord = <T>(block: T): block is T & object =>
  isFilled(block) || (typeof block === 'object' && block !== null && !Array.isArray(block))

/** The keys whose block is missing, or can't be written into. */
const lackingIn = (document: TestDocument, keys: string[]) => keys.filter((key) => !isRecord(document[key]))

/** A table's block. One that the document lacks is kept among `others`, and starts empty. */
export function blockOf<Key extends string>(
  document: TestDocument,
  others: TestDocument,
  key: Key,
): NonNullable<TestDocument[Key]> {
  if (!lackingIn(document, [key]).length) return document[key]!
  if (!others[key]) Object.assign(others, { [key]: {} })
  return others[key]!
}

/** Changes a document as if it had those other blocks too. Those that stay empty are taken out again. */
export function changeWith(
  document: TestDocument,
  others: TestDocument,
  edit: (document: TestDocument) => unknown,
): void {
  const lacking = lackingIn(document, Object.keys(others)).map((key) => ({
    key,
    before: Object.getOwnPropertyDescriptor(document, key),
  }))
  for (const { key } of lacking) document[key] = others[key]
  edit(document)
  for (const { key, before } of lacking) {
    if (isFilled(document[key])) continue
    if (before) Object.defineProperty(document, key, before)
    else delete document[key]
  }
}

/** Key of a table → the key under which older documents hold it. */
export type OlderKeys = Record<string, string>

/** Where a document has a table under an older key, that block counts, and both keys are saved with it from now on. */
export function takeOlderKey(document: TestDocument, key: string, older: string): void {
  if (!(older in document)) return
  const block = document[older]
  if (isFilled(block)) document[key] = block
  Object.defineProperty(document, older, {
    enumerable: true,
    get: () => document[key] ?? block,
    set(now) {
      document[key] = now
    },
  })
}

/** The document that a text holds, under its present keys. */
export function parsed(text: string, olderKeys: OlderKeys): TestDocument {
  const document = JSON.parse(text)
  for (const [key, older] of Object.entries(olderKeys)) takeOlderKey(document, key, older)
  return document
}
