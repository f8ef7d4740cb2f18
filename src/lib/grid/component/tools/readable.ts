import { isRecord } from '../../../form/values.ts'
import type { ColumnState, FilterModel } from '../../interface.ts'

// Remembered state may come from another version. One invalid part would leave the list empty.

const isFilter = (value: unknown) => isRecord(value) && Array.isArray(value.values ?? [])

export const readableFilters = (kept: unknown): FilterModel | undefined =>
  isRecord(kept) && Object.values(kept).every(isFilter) ? (kept as FilterModel) : undefined

export const readableColumns = (kept: unknown): ColumnState[] | undefined =>
  Array.isArray(kept) && kept.every((state) => isRecord(state) && typeof state.colId === 'string')
    ? kept
    : undefined
