import { recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Table } from '../records/table.ts'
import { columnOf, sortKey } from './columns.ts'

/** The row indexes of a list in the requested order, or else in the entity's default order. */
export function inOrder(table: Table, request: SentRecord, places: Uint32Array): Uint32Array {
  const sorts = sortsOf(table, request).map(({ name, direction }) => {
    const column = columnOf(table, name)
    const ranks = ranksOf(Array.from(places, (place) => sortKey(column, table.at(place)!)))
    return { ranks, sign: direction === 'desc' ? -1 : 1 }
  })
  if (sorts.length === 0) return places
  const order = Uint32Array.from(places.keys()).sort((one, other) => {
    for (const { ranks, sign } of sorts) {
      if (ranks[one] !== ranks[other]) return (ranks[one]! - ranks[other]!) * sign
    }
    return one - other
  })
  return order.map((index) => places[index]!)
}

function sortsOf({ entity }: Table, { sortModel }: SentRecord): { name: string; direction?: string }[] {
  const asked = Object.values(recordOf(sortModel)).map(recordOf)
  if (asked.length > 0)
    return asked.map(({ colId, sort }) => ({ name: textOf(colId), direction: textOf(sort) }))
  const [name, direction] = entity.order?.split(' ') ?? []
  return name ? [{ name, direction }] : []
}

/** Values repeat in long lists, so it is faster to sort the distinct values once and then compare numbers. */
function ranksOf(keys: (string | number)[]): Uint32Array {
  const ordered = [...new Set(keys)].sort((one, other) => (one < other ? -1 : 1))
  const ranks = new Map(ordered.map((key, rank) => [key, rank]))
  return Uint32Array.from(keys, (key) => ranks.get(key)!)
}
