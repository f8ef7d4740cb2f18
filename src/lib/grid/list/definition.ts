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

/** One list of the client. Everything but its name, where its rows come from and its columns has a default. */
// The functions are written as methods, so that a list with its own kind of row still counts as a list.
export interface GridScreen<R extends Row = Row> {
  /** The id of the list's element, by which stored filters and saved views know it. */
  id: string
  /** The path that gives the rows block by block. Without one the page holds the rows itself. */
  path?: string
  /** The fixed filter; it is sent with every block. */
  data?(visit: Visit): Fields
  /** Loads the rows of a list that the page holds: at the start and at each reload. */
  rows?(visit: Visit): R[] | Promise<R[]>
  columns: Columns<R> | ((visit: Visit) => Columns<R>)
  /** Default sort order; of several columns the first one goes first. */
  sort?: Sorts
  /** The filters it starts with, unless the user has left it with others. */
  filter?(visit: Visit): FilterModel | undefined
  /** Filters that go before all remembered ones, such as those that the page's address asks for. */
  askedFilter?(visit: Visit): FilterModel | undefined
  /** The server's first rows for the present filters are on screen. */
  loaded?(list: ListFace<R>, visit: Visit): void
  /** The name under which its filters and columns are remembered; the id by default. */
  stateName?: string

  /** The page of a row: its address, or the address that the row's id ends. */
  link?: string | ((row: R) => string | undefined)
  /** What a click on a row does instead. */
  open?(row: R, visit: Visit): void
  /** It takes a double click, and happens in table mode too. */
  byDoubleClick?: boolean
  /** A single click opens in table mode too. */
  opensInTableMode?: boolean
  /** The fields of the cells that open; all of them by default. */
  opensFrom?: string[]

  /** The button that adds a record, first in the toolbar. */
  add?: AddButton
  /** Further buttons and drop-down menus of the toolbar; a function is called again by `drawTools()` and when the filters change. */
  buttons?: ListButton<R>[] | ((visit: Visit) => ListButton<R>[])
  /** Controls that are no buttons: first and last among the tools, and at the right end. */
  tools?: { first?(visit: Visit): Content; last?(visit: Visit): Content; right?(visit: Visit): Content }
  without?: Tool[]

  /** What a row's menu has before copy, copy with headings, fit and full screen. Groups and the empty place below have no row. */
  menu?(row: R | undefined, visit: Visit, list: ListFace<R>): ListEntry<R>[]
  /** The empty place below the rows has no menu at all. */
  menuOnlyOnRows?: boolean

  /** The path that takes edited cells. Without one an edit changes the row in the page only. */
  edit?: string
  /** Follows an edit of a cell, such as by working out another cell of the row. */
  edited?(row: R, field: string, list: ListFace<R>): void
  /** Offers to give an edited value to all selected rows. */
  groupEdit?: boolean

  /** How many rows a user selects; with `toggle` each click adds one or takes it out, with `add` it only adds. */
  select?: 'one' | 'many' | 'toggle' | 'add'
  selectable?(row: R): boolean

  groups?: string[]
  groupColumn?: { heading?: string; width?: number; leaf?(row: R): string }
  /** The groups of the first level are open from the start. */
  groupsOpen?: boolean

  /**
   * Pushes that bring a row: put on top, or changed where it is shown and taken out when it no longer belongs.
   * Such a list reloads when the push channel is back after a loss.
   */
  live?: { add?: string; edit?: string; gone?(row: R): boolean }

  /** Runs once the list stands on the page, before it has rows. */
  started?(list: ListFace<R>, visit: Visit): void

  /** The classes that a row may have, each with its test. */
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
