import type { Content } from '../../dialog/question.ts'
import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import type { Columns } from '../columns/column.ts'
import type { Sorts } from '../columns/compile.ts'
import type { FilterModel } from '../interface.ts'
import type { Tool } from '../tab.ts'
import type { ListFace } from './face.ts'
import type { ListButton, ListEntry } from './items.ts'

/** The definition of a list. Everything but its id, its rows and its columns has a default. */
// The functions are written as methods, so that a list with its own type of row can be used as a `GridScreen`.
export interface GridScreen<R extends Row = Row> {
  /** The id of the list's element, under which filters and views are stored. */
  id: string
  /** The path of the rows, which are loaded in blocks. Without a path the page holds the rows itself. */
  path?: string
  /** Fixed fields, which are sent with every request. */
  data?(visit: Visit): Fields
  /** Loads the rows of a list that the page holds, at the start and at each reload. */
  rows?(visit: Visit): R[] | Promise<R[]>
  columns: Columns<R> | ((visit: Visit) => Columns<R>)
  /** The default sort order, by fields that have a column; the first counts most. */
  sort?: Sorts
  /** The filters at the first visit. Later the user's own are remembered. */
  filter?(visit: Visit): FilterModel | undefined
  /** Filters that override all remembered ones, such as those in the page's address. */
  askedFilter?(visit: Visit): FilterModel | undefined
  /** Runs when the first rows for the present filters are on screen. */
  loaded?(list: ListFace<R>, visit: Visit): void
  /** The name under which its filters and columns are remembered; the id by default. */
  stateName?: string

  /** The page that a click on a row opens: its address, with the row's id or without it. */
  link?: string | ((row: R) => string | undefined)
  /** Runs when a row is clicked, instead of opening a page. */
  open?(row: R, visit: Visit): void
  /** `open` needs a double click, and then works in table mode too. */
  byDoubleClick?: boolean
  /** `open` works in table mode too. */
  opensInTableMode?: boolean
  /** The fields of the cells on which a click opens the row; by default all. */
  opensFrom?: string[]

  /** The green button that adds a record, first in the toolbar. */
  add?: AddButton
  /**
   * Further buttons and drop-down menus of the toolbar. A function is called again by `drawTools()` and when the
   * filters change.
   */
  buttons?: ListButton<R>[] | ((visit: Visit) => ListButton<R>[])
  /** Other controls: first and last among the tools, and at the right end. */
  tools?: { first?(visit: Visit): Content; last?(visit: Visit): Content; right?(visit: Visit): Content }
  without?: Tool[]

  /**
   * The first items of a row's menu, before those that all lists have. Groups and the empty space below the rows have
   * no `row`.
   */
  menu?(row: R | undefined, visit: Visit, list: ListFace<R>): ListEntry<R>[]
  /** Right clicks below the rows open no menu. */
  menuOnlyOnRows?: boolean

  /** The path for edited cells. Without it an edit only changes the row in the page. */
  edit?: string
  /** Runs after an edit, for example to compute another cell of the row. */
  edited?(row: R, field: string, list: ListFace<R>): void
  /** Adds the switch that applies a typed value to all selected rows. */
  groupEdit?: boolean

  /** How users select rows; with `toggle` each click adds or removes a row, with `add` it only adds. */
  select?: 'one' | 'many' | 'toggle' | 'add'
  selectable?(row: R): boolean

  groups?: string[]
  groupColumn?: { heading?: string; width?: number; leaf?(row: R): string }
  /** The groups of the first level are open at first. */
  groupsOpen?: boolean

  /**
   * Push commands with a row of this list. A new row is put on top, a known one is updated, or removed if it is
   * `gone`. The list reloads after a loss of the push channel.
   */
  live?: { add?: string; edit?: string; gone?(row: R): boolean }

  /** Runs when the list is on the page, before it has rows. */
  started?(list: ListFace<R>, visit: Visit): void

  /** Class name → whether a row has it. */
  rowClasses?: Record<string, (row: R) => boolean>
  height?: number
  rowHeight?: number | ((row: R) => number)
}

export interface AddButton {
  label?: string
  hint: string
  icon?: string
  /** Access key. */
  access?: string
  /** Only administrators see it. */
  adminOnly?: boolean
  open(visit: Visit): void
}
