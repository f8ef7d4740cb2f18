/*
 * Answers a list request in stages: scope tests choose records, filters narrow them, and the
 * result becomes either group rows or sorted records. The stages hand on places in the table as a
 * `Uint32Array`, and records turn into shown rows only for the block that was asked for. A stage
 * goes through `firm.remembered` under a key that must contain all request fields the stage reads,
 * or two different requests would share one answer.
 */
import { listOf, numberOf, recordOf, type SentRecord, textOf } from '../http/fields.ts'
import { columnOf, inDictionary, sortKey } from './columns.ts'
import type { Call, Entity, Handler, Row } from './definitions.ts'
import { filterTest, type Test } from './filters.ts'
import { type GroupRow, groupRows, groupTests, openedGroups } from './groups.ts'
import { shownRow } from './shown.ts'
import type { Table } from './table.ts'

/** A block of a list, all of it when no block is asked for, or the group rows of one level. */
export const list =
  (entity: Entity): Handler =>
  (call) => {
    const table = call.firm.table(entity.path)
    // The block bounds are taken out first, so that requests for different blocks of one list lead
    // to the same keys further on.
    const { startRow, endRow, ...question } = call.fields
    const { rows, records, recordsFiltered } = answer(table, question, call)
    const page = rows(numberOf(startRow), endRow === undefined ? recordsFiltered : numberOf(endRow))
    if (entity.listShape === 'bare') return page
    // Integer-like keys of an object are enumerated in ascending order, so this shape does not
    // carry the sort order.
    if (entity.listShape === 'byId') return Object.fromEntries(page.map((row) => [row.id, row]))
    return { rows: page, records, recordsFiltered, count: recordsFiltered }
  }

type ShownRow = Row | GroupRow

interface Answer {
  rows(from: number, to: number): ShownRow[]
  records: number
  recordsFiltered: number
}

function answer(table: Table, question: SentRecord, call: Call): Answer {
  const { firm } = call
  // What remains in `scope` includes the group columns and the opened keys, which `groupTests`
  // reads from the question. They must stay in it, because the key of the first stage is built
  // from `scope` alone.
  const { filterModel, _GlobalSearch, sortModel, ...scope } = question
  const groups = openedGroups(question)
  const remembered = <T>(part: string, asked: object, answer: () => T) =>
    firm.remembered(`${part} ${table.entity.path} ${call.uid} ${JSON.stringify(asked)}`, answer)

  const inScope = remembered('scope', scope, () =>
    places(table, [...scopeTests(table, scope, call), ...groupTests(table, firm, question)]),
  )
  // Starts from `inScope`, so the scope belongs to this key as well as the filters.
  const filtered = remembered('filtered', { scope, filterModel, _GlobalSearch }, () =>
    places(table, filterTests(table, question, call), inScope),
  )

  // There is a next column until the opened keys cover all group columns: with two columns and one
  // key the second column is grouped, with two keys the records themselves follow.
  if (groups.next) {
    // Only the number of these groups is used, so the key can do without the sort order.
    const all = remembered('groups', scope, () => groupRows(table, firm, question, inScope))
    const found = remembered('found groups', question, () => groupRows(table, firm, question, filtered))
    return {
      rows: (from, to) => found.slice(from, to),
      records: all.length,
      recordsFiltered: found.length,
    }
  }

  const sorted = remembered('sorted', question, () => inOrder(table, question, call, filtered))
  return {
    rows: (from, to) =>
      Array.from(sorted.subarray(from, to), (place) => shownRow(table.at(place)!, table, firm)),
    records: inScope.length,
    recordsFiltered: sorted.length,
  }
}

/**
 * Scans `within`, or the whole table without it, and keeps the order it finds. The buffer has room
 * for the case that everything passes and is cut to `count` at the end. Without tests the caller
 * gets `within` itself back, so a result must not be changed in place.
 */
function places(table: Table, tests: Test[], within?: Uint32Array): Uint32Array {
  if (within && tests.length === 0) return within
  const size = within?.length ?? table.places
  const found = new Uint32Array(size)
  let count = 0
  for (let index = 0; index < size; index++) {
    const place = within?.[index] ?? index
    const record = table.at(place)
    if (record && tests.every((test) => test(record))) found[count++] = place
  }
  return found.subarray(0, count)
}

/** A sent name that is a field of the record narrows the list to the records that have this value. */
function scopeTests(table: Table, scope: SentRecord, call: Call): Test[] {
  const { scopes = {}, fields } = table.entity
  // A rule of the entity goes before a field of the same name; a name that is neither adds no
  // test.
  return Object.entries(scope).flatMap(([name, sent]): Test[] => {
    const rule = scopes[name]
    if (rule) return [(record) => rule(record, sent, call)]
    const wanted = listOf(sent)
    if (!fields[name] || wanted.length === 0) return []
    // `flat` treats a single value and a list of ids alike, and the comparison is between strings:
    // 2 is found by "2", and [1, 12] by "12".
    return [(record) => [record[name]].flat().some((value) => wanted.includes(String(value)))]
  })
}

function filterTests(table: Table, { filterModel, _GlobalSearch }: SentRecord, { firm }: Call): Test[] {
  const filters = Object.entries(recordOf(filterModel)).map(([name, filter]) =>
    filterTest(columnOf(table, firm, name), filter),
  )
  const words = inDictionary(textOf(_GlobalSearch)).split(/\s+/).filter(Boolean)
  if (words.length === 0) return filters
  const columns = searchedFields(table.entity).map((name) => columnOf(table, firm, name))
  const isFound: Test = (record) => {
    // The words contain no white space, so the line break keeps a word from matching across the
    // border of two columns.
    const text = inDictionary(columns.map((column) => column.text(record)).join('\n'))
    return words.every((word) => text.includes(word))
  }
  return [...filters, isFound]
}

export const searchedFields = ({ search, fields }: Entity): string[] =>
  search ?? Object.keys(fields).filter((name) => ['text', 'reference'].includes(fields[name]!.kind))

/**
 * Sorts indexes into `found`, not the places, because `keys[i]` belongs to `found[i]`. The keys
 * are computed once per record instead of at each comparison. With `found` [0, 2, 3] and keys "б",
 * "а", "б" the order is [1, 0, 2], which gives the places [2, 0, 3].
 */
function inOrder(table: Table, { sortModel }: SentRecord, { firm }: Call, found: Uint32Array): Uint32Array {
  const sorts = Object.values(recordOf(sortModel)).map((sent) => {
    const { colId, sort } = recordOf(sent)
    const column = columnOf(table, firm, textOf(colId))
    const keys = Array.from(found, (place) => sortKey(column, table.at(place)!))
    return { keys, direction: sort === 'desc' ? -1 : 1 }
  })
  if (sorts.length === 0) return found
  const order = Uint32Array.from(found.keys()).sort((one, other) => {
    for (const { keys, direction } of sorts) {
      if (keys[one]! < keys[other]!) return -direction
      if (keys[one]! > keys[other]!) return direction
    }
    // Records with equal keys stay in the order of `found`, in either direction.
    return one - other
  })
  return order.map((index) => found[index]!)
}
