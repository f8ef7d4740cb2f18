/*
 * Builds the group rows of one level and the tests that limit a list to the opened groups. The
 * request names the group columns from the outside in and the keys opened so far; their number
 * decides the level. Records are gathered by the value of the next column while totals run along,
 * then the groups are turned into rows and sorted. The sent keys have to match the text that
 * `keyOf` makes of a value, or the shown text for fields that group by it.
 */
import { recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Row } from '../definition/definitions.ts'
import type { Value } from '../definition/field-kinds.ts'
import type { Table } from '../records/table.ts'
import { type Column, columnOf, sortKey } from './columns.ts'
import type { Test } from './filters.ts'

/** The columns that the list is grouped by, the keys of the opened groups, and the next column to group by. */
export function openedGroups({ rowGroupCols, groupKeys }: SentRecord) {
  const names = Object.values(recordOf(rowGroupCols)).map((column) => {
    const { field, id } = recordOf(column)
    return textOf(field) || textOf(id)
  })
  const keys = Object.values(recordOf(groupKeys)).map(textOf)
  // The number of keys is the index of the next column: with two columns and one key it is
  // `names[1]`. Once the keys cover all columns it is undefined, and the list shows records.
  return { names, keys, next: names[keys.length] }
}

const keyOf = (column: Column, record: Row) => {
  const value = column.value(record)
  // Null becomes an empty key, so records without a value form a group that can be opened with an
  // empty key.
  return value === null ? '' : String(value)
}

/** Groups are requested by their value, or by their text if the field says so. */
export function groupTests(table: Table, request: SentRecord): Test[] {
  const { names, keys } = openedGroups(request)
  // The key at a level belongs to the group column at the same level, and a record has to match
  // all of them.
  return keys.map((key, level) => {
    const column = columnOf(table, names[level] ?? '')
    const isByText = table.entity.fields[names[level] ?? '']?.groupsByText
    return (record) => (isByText ? column.text(record) : keyOf(column, record)) === key
  })
}

/**
 * `first` stands for the whole group: its value, text and sort key are taken from that record.
 */
interface Group {
  first: Row
  childCount: number
  totals: Total[]
}

/** One row for each value of the next group column, with the number of its records and the requested sums. */
export function groupRows(table: Table, request: SentRecord, places: Uint32Array): GroupRow[] {
  const { names, keys, next = '' } = openedGroups(request)
  const column = columnOf(table, next)
  const sums = sumsOf(table, request)
  const groups = new Map<string, Group>()
  // The map keeps the order of insertion, so before sorting the groups stand in the order of their
  // first records.
  for (const place of places) {
    const record = table.at(place)!
    const key = keyOf(column, record)
    const group = groups.get(key) ?? { first: record, childCount: 0, totals: sums.map(emptyTotal) }
    groups.set(key, group)
    group.childCount++
    // `Number(null)` is 0, so a record without a value adds nothing to the sum but still counts
    // for the average and the minimum.
    for (const [index, sum] of sums.entries()) count(group.totals[index]!, Number(sum.column.value(record)))
  }
  // The sums are spread first, so that a group column of the same name keeps its own value. The id
  // joins the columns and keys down to this level: the group 630 under "Жилищник" gets
  // `firm_txt-capacity.Жилищник.630`.
  const shown = [...groups].map(([key, { first, childCount, totals }]) => ({
    row: {
      ...Object.fromEntries(sums.map((sum, index) => [sum.name, outcome(sum.how, totals[index]!)])),
      [next]: column.value(first),
      [`${next}_txt`]: column.text(first),
      id: `${names.slice(0, keys.length + 1).join('-')}.${[...keys, key].join('.')}`,
      childCount,
    },
    order: sortKey(column, first),
  }))
  return inGroupOrder(shown, request, next)
}

interface Sum {
  name: string
  how: string
  column: Column
}

const sumsOf = (table: Table, { valueCols }: SentRecord): Sum[] =>
  Object.values(recordOf(valueCols)).map((sent) => {
    const { field, id, aggFunc } = recordOf(sent)
    const name = textOf(field) || textOf(id)
    return { name, how: textOf(aggFunc), column: columnOf(table, name) }
  })

interface Total {
  sum: number
  count: number
  min: number
  max: number
}

/**
 * The infinite bounds give way to the first value, whatever it is.
 */
const emptyTotal = (): Total => ({ sum: 0, count: 0, min: Infinity, max: -Infinity })

function count(total: Total, value: number) {
  total.sum += value
  total.count++
  total.min = Math.min(total.min, value)
  total.max = Math.max(total.max, value)
}

function outcome(how: string, { sum, count, min, max }: Total): Value {
  // Anything but these four names yields the sum. For 400 and 630 the sum is 1030, the count 2 and
  // the average 515.
  return { count, min, max, avg: sum / count }[how] ?? sum
}

export type GroupRow = { id: string; childCount: number; [column: string]: Value }
type Ordered = { row: GroupRow; order: string | number }

/** Groups are sorted by their own column, unless the user sorts by a sum. */
function inGroupOrder(groups: Ordered[], { sortModel }: SentRecord, own: string): GroupRow[] {
  // Only the first sort column is considered for groups.
  const [first] = Object.values(recordOf(sortModel)).map(recordOf)
  const sum = textOf(first?.colId)
  const direction = textOf(first?.sort) === 'desc' ? -1 : 1
  // A column sorts the groups only if their rows hold a number under its name, which includes
  // `childCount`. The group column itself goes by `order`, so that a reference sorts by its text.
  const key = ({ row, order }: Ordered) => (sum !== own && typeof row[sum] === 'number' ? row[sum] : order)
  return groups
    .sort((one, other) => (key(one) < key(other) ? -direction : key(one) > key(other) ? direction : 0))
    .map(({ row }) => row)
}
