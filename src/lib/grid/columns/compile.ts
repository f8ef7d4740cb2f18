/*
 * Turns column definitions into the objects that ag-grid takes; a group becomes a heading with its
 * columns as children. Each column gets properties only for the options it has, then its filter
 * and its editor settings are merged in. The display callbacks share one guard, so that a
 * definition's functions don't run for a row that isn't there or for a group row that is blank in
 * that column. The definition itself travels along as `context`, where the cell helpers read it
 * back.
 */
import type {
  CellClassParams,
  ColDef,
  ColGroupDef,
  ICellEditorParams,
  ICellRendererParams,
} from 'ag-grid-community'
import { html } from 'lit-html'
import type { Content } from '../../dialog/question.ts'
import type { Row } from '../../server/request.ts'
import { choiceFilter } from './choice-filter.ts'
import { type Column, type Columns, type Editor, isGroup } from './column.ts'
import { drawn } from './drawn.ts'
import { isBlankIn } from './group-rows.ts'

export type Sorts = Record<string, 'asc' | 'desc'>

/** Up to this width a column's heading does without its margins. */
const narrowColumn = 50

/**
 * Being a type predicate, it also lets the callbacks pass `data` on as a `Row` without another
 * check.
 */
const isShownIn = (column: Column, row: Row | undefined): row is Row =>
  row !== undefined && !isBlankIn(row, column.field)

/** The columns as ag-grid takes them. */
export function compiled(columns: Columns, sorts: Sorts = {}): (ColDef<Row> | ColGroupDef<Row>)[] {
  return columns.map((entry) =>
    isGroup(entry)
      ? {
          headerName: entry.heading,
          openByDefault: entry.open,
          children: entry.columns.map((column) => compile(column, sorts)),
        }
      : compile(entry, sorts),
  )
}

function compile(column: Column, sorts: Sorts): ColDef<Row> {
  const { field, heading, width, grows, hidden, whenOpen, text, cell, tip, color, className } = column
  // The order of the keys in `sorts` is the sort priority: with `{ city: 'asc', num: 'desc' }`,
  // `num` gets index 1. Columns with an empty field, such as tick boxes, are never matched.
  const sortIndex = Object.keys(sorts).indexOf(field)
  const isSorted = field !== '' && sortIndex >= 0
  // A falsy condition spreads nothing, so an unset option leaves no key behind. Later spreads
  // override earlier ones.
  return {
    context: column,
    headerName: heading,
    ...(field && { field }),
    ...(width && { width }),
    ...(width && width <= narrowColumn && { headerClass: 'grid-narrow' }),
    ...(grows && { flex: 1, minWidth: width ?? 120 }),
    ...(hidden && { hide: true }),
    ...(whenOpen && { columnGroupShow: 'open' }),
    ...(isSorted && { sort: sorts[field], sortIndex }),
    ...(column.role === 'tick box' && { type: 'checkbox', cellRenderer: 'tickBox' }),
    ...(column.role === 'position' && { type: 'position' }),
    ...(text && { valueFormatter: ({ data }) => (isShownIn(column, data) ? text.call(column, data) : '') }),
    ...((cell || column.href) && {
      cellRenderer: ({ data }: ICellRendererParams<Row>) =>
        drawn(isShownIn(column, data) ? look(column, data) : ''),
    }),
    ...(tip && {
      tooltipValueGetter: ({ data }) => (isShownIn(column, data) ? tip.call(column, data) : undefined),
    }),
    ...(color && {
      cellStyle: ({ data }: CellClassParams<Row>) => {
        // An empty colour clears the background that an earlier value may have left on the
        // element.
        const background = isShownIn(column, data) && color.call(column, data)
        return { backgroundColor: background || '' }
      },
    }),
    ...(className && { cellClass: className }),
    ...(column.sortable === false && { sortable: false }),
    ...filterOf(column),
    ...(column.edit && editing(column.edit)),
  }
}

function look(column: Column, row: Row): Content {
  // `cell` wins over `text`. Empty content stays without a link, as there would be nothing to
  // click.
  const content = (column.cell ? column.cell(row) : column.text?.(row)) ?? ''
  const address = column.href?.(row)
  return address && content ? html`<a href=${address}>${content}</a>` : content
}

const filters = {
  text: {},
  number: {
    filter: 'agNumberColumnFilter',
    filterParams: {
      filterOptions: [
        'equals',
        'notEqual',
        'lessThan',
        'lessThanOrEqual',
        'greaterThan',
        'greaterThanOrEqual',
        'inRange',
      ],
      defaultOption: 'equals',
    },
  },
  date: {
    filter: 'agDateColumnFilter',
    filterParams: {
      filterOptions: ['equals', 'notEqual', 'lessThan', 'greaterThan', 'inRange'],
      defaultOption: 'equals',
    },
  },
}

/**
 * Without a `filter` option the text entry applies, which adds no properties. A list of choices,
 * or a function that returns one, is handed on as it is.
 */
function filterOf({ filter = 'text', filterAll }: Column): ColDef<Row> {
  if (filter === 'none') return { filter: false, floatingFilter: false }
  if (typeof filter === 'string') return filters[filter]
  return { ...choiceFilter, filterParams: { choices: filter, all: filterAll } }
}

function editing(editor: Editor): ColDef<Row> {
  if ('type' in editor) {
    if (editor.type === 'plain') return { editable: true }
    // What remains after `type` and `startsFrom` are the limits: `{ type: 'number', min: 0 }`
    // gives `attr` as `{ min: 0 }`.
    const { type, startsFrom, ...attr } = editor
    return { editable: true, cellEditor: 'setInpType', cellEditorParams: { type, ifnull: startsFrom, attr } }
  }
  if ('choices' in editor)
    return { editable: true, cellEditor: 'setTabColSel', cellEditorParams: { list: editor.choices } }
  const { path, params, button, refuses } = editor
  return {
    editable: true,
    cellEditor: 'setTabColSel',
    // A function, because the parameters and the refusal depend on the row being edited. `call`
    // keeps `this` for methods that were taken out of the editor.
    cellEditorParams: ({ data }: ICellEditorParams<Row>) => ({
      helper: path,
      dsel: params?.call(editor, data),
      btn: button && { title: button.title, onclick: () => button.act(data) },
      refusal: refuses?.call(editor, data),
    }),
  }
}
