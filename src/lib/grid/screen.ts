import { html, type TemplateResult } from 'lit-html'
import type { Part } from '../form/fields/part.ts'
import type { Tab } from '../page/tabs.ts'
import type { Row } from '../server/request.ts'
import type { Visit } from '../visit.ts'
import type { GridScreen } from './list/definition.ts'
import { type Embedding, embedded } from './list/embedded.ts'
import { faceOf, type ListFace } from './list/face.ts'
import { start } from './list/start.ts'

export type { AddButton, GridScreen } from './list/definition.ts'
export type { Embedding } from './list/embedded.ts'
export { anyOf, type ListFace } from './list/face.ts'
export type { ListButton, ListEntry, ListItem } from './list/items.ts'

/** A defined list: a page as it stands, the content of a tab or a part of a dialog. */
export interface List<R extends Row = Row> extends ListFace<R> {
  view(): TemplateResult
  enter(visit: Visit): void
  /** The same list inside another page or a dialog. Unless it gets an id of its own, this list's calls reach it too. */
  within(embedding: Embedding<R>): List<R>
}

/** Defines a list; `export default gridScreen(…)` is a page of its own. */
export function gridScreen<R extends Row>(screen: GridScreen<R>): List<R> {
  const list: List<R> = {
    ...faceOf(screen),
    view: () => html`<div class="list"><div id=${screen.id}></div></div>`,
    enter: (visit) => start(screen, list, visit),
    within: (embedding) => gridScreen(embedded(screen, embedding)),
  }
  return list
}

type Placed = Pick<List, 'id' | 'view' | 'enter'>

/** A list as a tab of a page. It is loaded when the tab is first shown. */
export const listTab = (
  title: Tab['title'],
  list: Placed,
  tab: Partial<Pick<Tab, 'id' | 'icon' | 'access'>> = {},
): Tab => ({ id: `list-${list.id}`, title, view: list.view, show: list.enter, ...tab })

/** A list among the fields of a form. It sends nothing by itself: the form's `carries` reads `list.rows()`. */
export const listPart = (list: Placed): Part => ({
  draw: () => html`<div class="col-12 form-group">${list.view()}</div>`,
  start: (form) => list.enter(form.visit),
})
