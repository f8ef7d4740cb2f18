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

/** The filters, order and groups of a request; the block's bounds are added to them. */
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
  /** The number of records without the user's filters. */
  records?: number | string
  /** The number that passes them. */
  recordsFiltered?: number | string
}

export interface RowSource {
  ask: (request: BlockRequest, more: Fields, visit: Visit) => Promise<BlockReply>
  /** The fixed filter as it is now. */
  data?: () => Fields
}

/** The rows of a list path. `data` is called for each request, so a changed value is used from the next reload on. */
export function stable(path: string, options: { data?: Fields | (() => Fields) } = {}): RowSource {
  const data = () => (typeof options.data === 'function' ? options.data() : (options.data ?? {}))
  return {
    ask: (request, more, visit) =>
      post<BlockReply>(path, { ...sentFields(request), ...data(), ...more }, { visit }),
    data,
  }
}

/** Two conditions for one column are also sent under their older names. */
function sentFields({ filterModel, ...request }: BlockRequest): Fields {
  const filters = Object.entries(filterModel).map(([column, { conditions, ...filter }]) => [
    column,
    conditions ? { ...filter, condition1: conditions[0], condition2: conditions[1], conditions } : filter,
  ])
  return { ...request, filterModel: Object.fromEntries(filters) }
}

/** The fields that a grid would send for the first rows. */
export const firstRows = (count: number, sort: Record<string, 'asc' | 'desc'> = {}) => ({
  startRow: 0,
  endRow: count,
  pivotMode: false,
  sortModel: Object.entries(sort).map(([colId, sort]) => ({ sort, colId })),
})
