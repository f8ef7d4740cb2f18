import type {
  ColDef,
  ColGroupDef,
  Column,
  GridOptions,
  ICellEditorParams,
  ICellRendererParams,
  IFilterOptionDef,
} from 'ag-grid-community'
import type { Row } from '../../server/request.ts'
import { comparable } from '../../text/comparable.ts'
import { readDate } from '../../text/dates.ts'
import { readNumber } from '../../text/numbers.ts'
import { oneLine } from '../../text/one-line.ts'
import { choiceFilter } from '../columns/choice-filter.ts'
import { drawn } from '../columns/drawn.ts'
import { groupRows } from '../columns/group-rows.ts'
import { setTabColSel } from './editors/choice-editor.ts'
import { setInpType } from './editors/typed-input.ts'
import { SetFilter } from './filters/set-filter.ts'
import { SetFloatingFilter } from './filters/set-floating-filter.ts'
import type { Grid } from './grid.ts'
import { HeldRows } from './rows/held-rows.ts'
import { componentBlocks } from './rows/server-rows.ts'
import { texts } from './texts.ts'
import { Heading } from './tools/column-menu.ts'

/** What a finger taps is 40 px high; the styles of the list do the same for its tools. */
const isForFingers = matchMedia('(pointer: coarse)').matches
const rowHeight = isForFingers ? 40 : 28
const headerHeight = 27
/** The longest delay of a timer. It keeps ag-grid's own hints from appearing beside ours. */
const never = 2 ** 31 - 1

/** Shown texts are compared as the numbers or dates that they stand for. */
function compared(...texts: [string, string]): number {
  const [one, other] = texts.map((text) => readNumber(text) ?? readDate(text) ?? text)
  return typeof one === 'number' && typeof other === 'number'
    ? one - other
    : String(one).localeCompare(String(other))
}

/** Text filters that ag-grid lacks. They are only needed for rows that the page holds; otherwise the server filters. */
const comparison = (displayKey: string, fits: (difference: number) => boolean): IFilterOptionDef => ({
  displayKey,
  displayName: texts[displayKey]!,
  predicate: ([typed], value) => fits(compared(String(value ?? ''), String(typed))),
  numberOfInputs: 1,
})

const textFilter: ColDef<Row> = {
  filter: 'agTextColumnFilter',
  // Like the quick search it looks in the texts that the cells show. The filters of other kinds compare values.
  filterValueGetter: ({ api, node, column, colDef, getValue }) =>
    colDef.filter === textFilter.filter
      ? (api.getCellValue({ rowNode: node!, colKey: column, useFormatter: true }) ?? '')
      : getValue(column),
  filterParams: {
    textFormatter: (text: unknown) => comparable(String(text)),
    filterOptions: [
      'equals',
      'notEqual',
      'contains',
      'notContains',
      'startsWith',
      'endsWith',
      comparison('lessThan', (difference) => difference < 0),
      comparison('lessThanOrEqual', (difference) => difference <= 0),
      comparison('greaterThan', (difference) => difference > 0),
      comparison('greaterThanOrEqual', (difference) => difference >= 0),
    ],
    defaultOption: 'contains',
  },
}

/** The row's place in the list. */
const position: ColDef<Row> = {
  valueGetter: ({ node }) => (node?.rowIndex ?? 0) + 1,
  sortable: false,
}

const isInnerKey = ({ data, colDef }: ICellRendererParams<Row>) =>
  colDef?.field === 'id' && data !== undefined && groupRows.has(data)

type ColumnDefinition = ColDef<Row> | ColGroupDef<Row>

/** Deployments may name ag-grid's own set filter and tick boxes, which are replaced by ours. */
function ourOwn(definition: ColumnDefinition): ColumnDefinition {
  if ('children' in definition) return { ...definition, children: definition.children.map(ourOwn) }
  const { checkboxSelection, filter, ...rest } = definition
  return {
    ...rest,
    ...(filter === 'agSetColumnFilter' ? choiceFilter : filter !== undefined && { filter }),
    ...(rest.editable === true && { editable: ({ data }) => data !== undefined && !groupRows.has(data) }),
    ...(checkboxSelection && { cellRenderer: 'tickBox' }),
  }
}

/** The options of every grid; those of a screen override them. */
export function optionsOf(grid: Grid): GridOptions<Row> {
  const {
    api: _api,
    columnTypes,
    columnDefs,
    defaultColDef,
    localeText,
    rowSelection: _rowSelection,
    rowMultiSelectWithClick: _rowMultiSelectWithClick,
    suppressRowDeselection: _suppressRowDeselection,
    isRowSelectable: _isRowSelectable,
    onRowClicked: _onRowClicked,
    onRowDoubleClicked: _onRowDoubleClicked,
    onCellMouseDown: _onCellMouseDown,
    onCellValueChanged,
    getContextMenuItems: _getContextMenuItems,
    ...own
  } = grid.tab.tab
  const marks = grid.marks
  return {
    theme: 'legacy',
    rowHeight,
    headerHeight,
    groupHeaderHeight: headerHeight,
    floatingFiltersHeight: isForFingers ? rowHeight : headerHeight,
    // This would also animate the table's height, so that a long list could not be scrolled to its old place.
    animateRows: grid.rows instanceof HeldRows,
    suppressFieldDotNotation: true,
    suppressDragLeaveHidesColumns: true,
    suppressAutoSize: true,
    enterNavigatesVerticallyAfterEdit: true,
    stopEditingWhenCellsLoseFocus: true,
    // Tab leads from the headings to the rows, Shift+Tab back to them and out of the list. The arrows lead along the
    // headings and to the filters.
    tabToNextHeader: ({ backwards }) =>
      !backwards && { headerRowIndex: -1, column: grid.api.getAllDisplayedColumns()[0]! },
    tabToNextCell: ({ backwards, editing, previousCellPosition: { column }, nextCellPosition }) =>
      backwards && !editing ? { rowIndex: -1, rowPinned: null, column } : (nextCellPosition ?? false),
    ...componentBlocks,
    ...(grid.rows instanceof HeldRows && {
      postSortRows: grid.rows.arrange,
      isExternalFilterPresent: () => grid.toolbar.search.trim() !== '',
      doesExternalFilterPass: grid.rows.isFound,
      alwaysPassFilter: ({ data }) => data !== undefined && grid.groups.isGroup(data),
    }),
    rowBuffer: 0,
    suppressAnimationFrame: true,
    // A row that is still loading is one element, not a line of cells that would be rendered twice. The first one says so.
    isFullWidthRow: ({ rowNode }) => !rowNode.data,
    fullWidthCellRenderer: ({ node }: ICellRendererParams<Row>) =>
      Object.assign(document.createElement('div'), {
        role: 'gridcell',
        className: 'grid-loading-row',
        textContent: node.rowIndex ? '' : texts.loadingOoo,
      }),
    getRowId: ({ data }) => grid.rows.keyOf(data),
    ...own,
    rowClassRules: {
      'ag-row-selected': ({ data }) => data !== undefined && grid.selection.has(data),
      'grid-group-row': ({ data }) => data !== undefined && grid.groups.isGroup(data),
      ...own.rowClassRules,
    },
    tooltipShowDelay: never,
    columnDefs: [grid.groups.definition(), ...(columnDefs ?? []).map(ourOwn)],
    columnTypes: { ...columnTypes, position },
    // A deployment's column may have its own setter.
    onCellValueChanged: (cell) => cell.colDef.valueSetter !== grid.edits.take && onCellValueChanged?.(cell),
    localeText: { ...texts, ...localeText },
    components: {
      setInpType: setInpType(),
      setTabColSel: setTabColSel(),
      setFilter: SetFilter,
      setFloatingFilter: SetFloatingFilter,
      tickBox: grid.selection.tickBox,
    },
    defaultColDef: {
      width: 120,
      resizable: true,
      sortable: true,
      floatingFilter: true,
      valueSetter: grid.edits.take,
      ...textFilter,
      // For ag-grid's plain editor. Ours call this themselves.
      cellEditorParams({ column, value }: ICellEditorParams<Row>) {
        grid.groupEdit.noteRange(column.getColId())
        return { value: oneLine(value) }
      },
      // The plain editor removes line breaks, which must not count as an edit.
      valueParser: ({ oldValue, newValue }) =>
        typeof oldValue === 'string' && newValue === oldValue.replace(/[\r\n]/g, '') ? oldValue : newValue,
      cellClassRules: {
        'ag-cell-range-selected': ({ rowIndex, column }) =>
          grid.ranges.has(rowIndex, (column as Column).getColId()),
        ...marks.classRules,
      },
      cellRendererSelector: (cell) =>
        isInnerKey(cell) ? { component: () => drawn('') } : marks.renderer(cell),
      headerComponentParams: { innerHeaderComponent: Heading },
      ...defaultColDef,
    },
  }
}
