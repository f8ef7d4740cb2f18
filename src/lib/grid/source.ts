import type { Fields } from '../server/fields.ts'
import { post, type Row } from '../server/request.ts'
import type { Visit } from '../visit.ts'
import type { FilterModel } from './interface.ts'

export type ColumnRequest = {
  id: string
  displayName: string
  field: string
  aggFunc: string
}

/** What a grid wants to know; the block it needs joins it. */
export interface ListRequest {
  rowGroupCols: ColumnRequest[]
  valueCols: ColumnRequest[]
  pivotCols: ColumnRequest[]
  pivotMode: boolean
  filterModel: FilterModel
  sortModel: { colId: string; sort: string }[]
}

export interface BlockRequest extends ListRequest {
  startRow: number
  endRow: number
  groupKeys: string[]
}

export interface BlockReply {
  rows?: Row[]
  /** Records without the user's filters. */
  records?: number | string
  /** Records that pass them. */
  recordsFiltered?: number | string
}

export interface RowSource {
  ask: (request: BlockRequest, more: Fields, visit: Visit) => Promise<BlockReply>
  /** The fixed filter as it is now. */
  data?: () => Fields
}

/** A list of the server. Its data is read anew for each block, so a changed field holds from the next reload. */
export function stable(path: string, options: { data?: Fields | (() => Fields) } = {}): RowSource {
  const data = () => (typeof options.data === 'function' ? options.data() : (options.data ?? {}))
  return {
    ask: (request, more, visit) =>
      post<BlockReply>(path, { ...sentFields(request), ...data(), ...more }, { visit }),
    data,
  }
}

/** Two conditions of one column also are sent by their older names. */
function sentFields({ filterModel, ...request }: BlockRequest): Fields {
  const filters = Object.entries(filterModel).map(([column, { conditions, ...filter }]) => [
    column,
    conditions ? { ...filter, condition1: conditions[0], condition2: conditions[1], conditions } : filter,
  ])
  return { ...request, filterModel: Object.fromEntries(filters) }
}

/** What a grid would send for the first rows of its list. */
export const firstRows = (count: number, sort: Record<string, 'asc' | 'desc'> = {}) => ({
  startRow: 0,
  endRow: count,
  pivotMode: false,
  sortModel: Object.entries(sort).map(([colId, sort]) => ({ sort, colId })),
})
