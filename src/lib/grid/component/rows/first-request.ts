import type { ColDef, ColGroupDef } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import type { ListRequest } from '../../source.ts'
import { type JTab, TabJSSave } from '../../tab.ts'

type Definition = ColDef<Row> | ColGroupDef<Row>

const columnsOf = (definitions: Definition[]): ColDef<Row>[] =>
  definitions.flatMap((entry) => ('children' in entry ? columnsOf(entry.children) : [entry]))

/** The first request of a list without remembered filters or columns: just its default sort order. */
export function firstRequest({ tab }: JTab): ListRequest {
  const sorted = columnsOf(tab.columnDefs ?? []).filter(({ sort }) => sort)
  sorted.sort((one, other) => (one.sortIndex ?? 0) - (other.sortIndex ?? 0))
  return {
    rowGroupCols: [],
    valueCols: [],
    pivotCols: [],
    pivotMode: false,
    filterModel: {},
    sortModel: sorted.map(({ colId, field, sort }) => ({ colId: colId ?? field ?? '', sort: String(sort) })),
  }
}

/** Such a list sends its first request while ag-grid is still being set up. */
export const isAskedAtOnce = ({ stateName, groups, askedFilter, firstFilter }: JTab): boolean =>
  !groups.columns.length &&
  !askedFilter &&
  !firstFilter &&
  !TabJSSave[stateName] &&
  localStorage.getItem(`saveFilter_${stateName}`) === null
