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

/** A defined list, which can be a page, a tab or a part of a dialog. */
export interface List<R extends Row = Row> extends ListFace<R> {
  view(): TemplateResult
  enter(visit: Visit): void
  /** The same list within another page or a dialog. If it keeps the id, calls of this list reach it too. */
  within(embedding: Embedding<R>): List<R>
  /** A tab of a plain page, loaded when it is first shown. Record pages have `listTab`. */
  tab(title: Tab['title'], options?: Partial<Omit<Tab, 'view' | 'show'>>): Tab
  /** A part of a form. Its rows are not sent with the form, unless its `carries` reads `rows()`. */
  part(): Part
}

/** Defines a list. `export default gridScreen(…)` makes it a page of its own. */
export function gridScreen<R extends Row>(screen: GridScreen<R>): List<R> {
  const list: List<R> = {
    ...faceOf(screen),
    view: () => html`<div class="list"><div id=${screen.id}></div></div>`,
    enter: (visit) => start(screen, list, visit),
    within: (embedding) => gridScreen(embedded(screen, embedding)),
    tab: (title, options) => ({
      id: `tab-${screen.id}`,
      title,
      view: list.view,
      show: list.enter,
      ...options,
    }),
    part: () => formPart(list),
  }
  return list
}

/** Searching and filtering don't count as changes of the form; editing, adding or removing rows does. */
function formPart({ view, enter }: Pick<List, 'view' | 'enter'>): Part {
  const stop = (event: Event) => event.stopPropagation()
  const markChanged = ({ currentTarget }: Event) =>
    (currentTarget as Element).parentElement?.dispatchEvent(new Event('input', { bubbles: true }))
  return {
    draw: () =>
      html`<div class="col-12 form-group" @input=${stop} @change=${stop} @rows-changed=${markChanged}>${view()}</div>`,
    start: (form) => enter(form.visit),
  }
}
