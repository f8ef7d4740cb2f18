import type { CodeTable } from '../../data/codes.ts'
import type { Row } from '../../server/request.ts'
import type { ListEditor, ServerEditor, TypedEditor } from './column.ts'
import { codeChoices } from './kinds.ts'

// How a cell is edited: `edit: typed('number', { min: 0 })`.

/** Free text, which may also be empty. */
export const plain: TypedEditor = { type: 'plain' }

/** An input of a type, with limits. If it is left empty, the value stays. */
export const typed = (type: TypedEditor['type'], bounds: Omit<TypedEditor, 'type'> = {}): TypedEditor => ({
  type,
  ...bounds,
})

/** A select whose entries come from the server. */
export const serverSelect = <R extends Row>(
  path: string,
  options: Omit<ServerEditor<R>, 'path'> = {},
): ServerEditor<R> => ({ path, ...options })

/** A list of codes, or some of them. */
export const oneOf = (table: CodeTable, codes?: (string | number)[]): ListEditor => ({
  choices: codeChoices(table, codes),
})
