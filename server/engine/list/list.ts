/*
 * Answers list requests for stored tables and for tables computed from other records; `tableOf` is
 * the only difference between them. A request passes through scope, filters and then grouping or
 * sorting, and the steps exchange places in the table, so rows are built for the requested block
 * alone. The steps share the firm's cache, with keys made of the step, the entity, the user id of
 * the call and the request fields the step depends on. A step that starts to read another field
 * needs it in its key.
 */
import { listOf, numberOf, recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Call, Endpoint, Entity, Row } from '../definition/definitions.ts'
import type { Firm } from '../firm.ts'
import { samplesOf } from '../records/samples.ts'
import { shownRow } from '../records/shown.ts'
import { Table } from '../records/table.ts'
import { columnOf, inDictionary } from './columns.ts'
import { filterTest, type Test } from './filters.ts'
import { type GroupRow, groupRows, groupTests, openedGroups } from './groups.ts'
import { inOrder } from './order.ts'
import { unknownInList } from './unknown.ts'

/** Answers a block of a list, the whole list when no block is requested, or the group rows of one level. */
export const list = (entity: Entity, tableOf = (firm: Firm) => firm.table(entity.path)): Endpoint => ({
  handle(call) {
    const table = tableOf(call.firm)
    // Without the block bounds, the rest of the request is the same for all blocks of a list, and
    // so are the cache keys made from it.
    const { startRow, endRow, ...request } = call.fields
    const { rows, records, recordsFiltered } = answer(table, request, call)
    // Without `endRow` the block runs to the last row found, which gives the whole list if
    // `startRow` is missing too.
    const page = rows(numberOf(startRow), endRow === undefined ? recordsFiltered : numberOf(endRow))
    const reply = { rows: page, records, recordsFiltered, count: recordsFiltered }
    const shape = entity.actions.list
    // A function as the shape receives the finished reply with its counts and decides alone what
    // is sent.
    if (typeof shape === 'function') return shape(reply, call)
    if (shape === 'byId') return Object.fromEntries(page.map((row) => [row.id, row]))
    return shape === 'bare' ? page : reply
  },
  // Asks the same table as `handle`, so a computed list is checked against its own columns.
  unknown: ({ fields, firm }) => unknownInList(tableOf(firm), fields),
})

/** A list whose rows are computed from other records; its entity only describes the columns. */
export const derivedList = (entity: Entity, rowsOf: (firm: Firm) => Row[]): Endpoint =>
  list(entity, (firm) =>
    firm.cached(
      `derived ${entity.path}`,
      () => new Table(entity, samplesOf({ ...entity, samples: rowsOf(firm) }, firm), firm),
    ),
  )

type ShownRow = Row | GroupRow

interface Answer {
  rows(from: number, to: number): ShownRow[]
  records: number
  recordsFiltered: number
}

function answer(table: Table, request: SentRecord, call: Call): Answer {
  const { filterModel, _GlobalSearch, sortModel, ...scope } = request
  const groups = openedGroups(request)
  // The user id is part of the key because scope rules receive the call and may answer differently
  // for another user.
  const cached = <T>(part: string, asked: object, answer: () => T) =>
    table.firm.cached(`${part} ${table.entity.path} ${call.uid} ${JSON.stringify(asked)}`, answer)

  const inScope = cached('scope', scope, () =>
    places(table, [...scopeTests(table, scope, call), ...groupTests(table, request)]),
  )
  // The scope is repeated in the key, since the same filters over another scope find other places.
  const filtered = cached('filtered', { scope, filterModel, _GlobalSearch }, () =>
    places(table, filterTests(table, request), inScope),
  )

  // While a group column is still unopened, the rows are groups and both counts are numbers of
  // groups; after the last one the records follow.
  if (groups.next) {
    // Cached by scope alone: a changed filter or sort does not alter how many groups there are
    // before filtering.
    const all = cached('groups', scope, () => groupRows(table, request, inScope))
    const found = cached('found groups', request, () => groupRows(table, request, filtered))
    return {
      rows: (from, to) => found.slice(from, to),
      records: all.length,
      recordsFiltered: found.length,
    }
  }

  const sorted = cached('sorted', request, () => inOrder(table, request, filtered))
  return {
    // Cuts the block out of the sorted places before any row is built, so the cost of `shownRow`
    // depends on the block and not on the list.
    rows: (from, to) => Array.from(sorted.subarray(from, to), (place) => shownRow(table.at(place)!, table)),
    records: inScope.length,
    recordsFiltered: sorted.length,
  }
}

/**
 * Returns the places that are taken and pass all tests, in the order they were scanned. The result
 * is a view of a buffer as long as the input, cut to the number found.
 */
function places(table: Table, tests: Test[], within?: Uint32Array): Uint32Array {
  // Hands the same array on, so the scope and filter steps may share it in the cache; changing one
  // in place would change the other.
  if (within && tests.length === 0) return within
  const size = within?.length ?? table.places
  const found = new Uint32Array(size)
  let count = 0
  for (let index = 0; index < size; index++) {
    const place = within?.[index] ?? index
    // Free places are skipped first, which makes the `!` on `table.at` valid. Without tests the
    // records are not read at all.
    if (!table.isTaken(place)) continue
    if (tests.length === 0 || passes(table.at(place)!, tests)) found[count++] = place
  }
  return found.subarray(0, count)
}

const passes = (record: Row, tests: Test[]) => tests.every((test) => test(record))

/** A sent field of the record limits the list to records with this value. */
function scopeTests(table: Table, sent: SentRecord, call: Call): Test[] {
  const { scopes = {}, fields } = table.entity
  // The rules of the entity run even if their name was not sent, and then get an empty text, so a
  // rule has to decide what that means. A rule such as `tab !== 'heavy' || …` lets all records
  // pass in that case.
  const rules = Object.entries(scopes).map(
    ([name, rule]): Test =>
      (record) =>
        rule(record, sent[name] ?? '', call),
  )
  // A field that also has a rule is left to the rule, so it is not compared by value as well.
  const named = Object.keys(sent).filter((name) => fields[name] && !scopes[name])
  const values = named.flatMap((name): Test[] => {
    const wanted = listOf(sent[name])
    if (wanted.length === 0) return []
    // Both sides are compared as strings, and for a list of ids one match is enough: crews [1, 12]
    // are found by "12".
    return [(record) => [record[name]].flat().some((value) => wanted.includes(String(value)))]
  })
  return [...rules, ...values]
}

function filterTests(table: Table, { filterModel, _GlobalSearch }: SentRecord): Test[] {
  const filters = Object.entries(recordOf(filterModel)).map(([name, filter]) =>
    filterTest(columnOf(table, name), filter),
  )
  // Splitting an empty search leaves one empty word, which `filter(Boolean)` drops, so no search
  // test is added.
  const words = inDictionary(textOf(_GlobalSearch)).split(/\s+/).filter(Boolean)
  if (words.length === 0) return filters
  const columns = searchedFields(table.entity).map((name) => columnOf(table, name))
  // The words may be spread over several columns, in any order, but all have to occur in the same
  // record.
  const isFound: Test = (record) => {
    const text = inDictionary(columns.map((column) => column.text(record)).join('\n'))
    return words.every((word) => text.includes(word))
  }
  return [...filters, isFound]
}

/**
 * Without a `search` of its own an entity is searched in its text and reference fields; numbers,
 * dates and lists of ids are left out.
 */
const searchedFields = ({ search, fields }: Entity): string[] =>
  search ?? Object.keys(fields).filter((name) => ['text', 'reference'].includes(fields[name]!.kind))
