import './labels.ts'
import './today.ts'
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { pageInit } from '../marked.ts'
import '../session/marks.ts'
import type { Visit } from '../visit.ts'
import { type Crumb, drawHeader, type Header, type Title } from './header.ts'
import { showFirstTab, type Tab, tabStrip } from './tabs.ts'

/** A page of the client. Its code is loaded when it is first visited. */
export interface Page {
  /** A page that stands in the menu has its title, icon and crumbs from there unless it names its own. */
  title?: Title
  icon?: string
  description?: Title
  /** The links before the page's own crumb. */
  crumbs?: Crumb[]
  /** The last crumb, where it is shorter than the title. */
  crumb?: Title
  /** Buttons at the right end of the page's header. */
  actions?: (visit: Visit) => TemplateResult
  view?: (visit: Visit) => TemplateResult
  tabs?: Tab[]
  /** Runs once the page is drawn; everything it starts belongs to the visit. */
  enter?: (visit: Visit, page: HTMLElement) => unknown
}

const region = () => document.querySelector<HTMLElement>('.main-content .page-content')!

/** By then a deployment's script has drawn its page, whose marks are set up too. */
const drawingTime = 250

/** Puts a page in place of the one before it. */
export function drawPage(page: Page, visit: Visit, usual: Header = {}): void {
  const { title = usual.t, icon = usual.icon, crumbs = usual.p, tabs } = page
  const place = document.createElement('div')
  place.className = 'page'
  render(
    html`${title === undefined ? nothing : html`<div class="header"></div>`}
      ${page.view?.(visit)} ${tabs ? tabStrip(tabs, visit) : nothing}`,
    place,
  )
  region().replaceChildren(place)
  drawHeader(visit, {
    t: title,
    icon,
    a: page.crumb,
    d: page.description,
    p: crumbs,
    actions: page.actions?.(visit),
  })
  pageInit(place)
  page.enter?.(visit, place)
  showFirstTab(place, visit)
  visit.after(drawingTime, () => pageInit(place))
}

/** Takes the page off the screen as it stands; gives the function that puts it back. */
export function putPageAside(): () => void {
  const content = [...region().childNodes]
  region().replaceChildren()
  return () => region().replaceChildren(...content)
}

/** A field of the page that is being typed into counts as changed. */
export function finishTyping(): void {
  const field = document.activeElement
  if (field instanceof HTMLElement && region().contains(field)) field.blur()
}

/** Leaves nothing of a page behind. */
export function pageDestroy(): void {
  finishTyping()
  region().replaceChildren()
}
