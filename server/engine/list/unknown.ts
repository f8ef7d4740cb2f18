/*
 * Turns names in a list request that the entity doesn't declare into messages saying where to
 * declare them. Parameters are compared with the grid's own fields and the entity's fields, scopes
 * and extra names. Columns used to sort, filter, group or sum are compared with the first record
 * as a list shows it, so joined columns count as known.
 */
import { recordOf, type Sent, type SentRecord, textOf } from '../../http/fields.ts'
import { namesBesides } from '../definition/takes.ts'
import { shownRow } from '../records/shown.ts'
import type { Table } from '../records/table.ts'

/** What a grid sends with every request. */
const gridFields = [
  'startRow',
  'endRow',
  'rowGroupCols',
  'valueCols',
  'pivotCols',
  'pivotMode',
  'groupKeys',
  'filterModel',
  'sortModel',
  '_GlobalSearch',
]

/** The parameters and columns of a list request that the entity doesn't declare. */
export function unknownInList(table: Table, request: SentRecord): string[] {
  const { path, fields, scopes = {}, alsoTakes = [] } = table.entity
  const known = [...gridFields, ...Object.keys(fields), ...Object.keys(scopes), ...alsoTakes]
  const unknownScopes = namesBesides(known, request).map(
    (name) => `scope "${name}": name it in scopes (or alsoTakes) of the entity ${path}`,
  )
  // Joined columns are only known from an actual row.
  const [first] = table
  // An empty table has no row to compare with, so its column names go unreported.
  if (!first) return unknownScopes
  const row = shownRow(first, table)
  const unknownColumns = Object.entries(columnsAsked(request)).flatMap(([use, names]) =>
    names
      .filter((name) => !(name in row))
      .map((name) => `${use} column "${name}": name it in fields or joins of the entity ${path}`),
  )
  return [...unknownScopes, ...unknownColumns]
}

const columnsAsked = ({ sortModel, filterModel, rowGroupCols, valueCols }: SentRecord) => ({
  sort: columnsIn(sortModel),
  filter: Object.keys(recordOf(filterModel)),
  group: columnsIn(rowGroupCols),
  sum: columnsIn(valueCols),
})

/**
 * The first non-empty of the three names counts, so sort entries and group columns are read alike.
 */
const columnsIn = (sent: Sent | undefined) =>
  Object.values(recordOf(sent))
    .map(recordOf)
    .map(({ colId, field, id }) => textOf(colId) || textOf(field) || textOf(id))
