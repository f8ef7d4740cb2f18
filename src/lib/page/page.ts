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
  /** A page in the menu takes its title, icon and crumbs from there by default. */
  title?: Title
  icon?: string
  description?: Title
  /** The crumbs before the page's own. */
  crumbs?: Crumb[]
  /** The last crumb, if it is shorter than the title. */
  crumb?: Title
  /** Buttons at the right end of the page's header. */
  actions?: (visit: Visit) => TemplateResult
  view?: (visit: Visit) => TemplateResult
  tabs?: Tab[]
  /** Runs when the page was rendered; whatever it starts ends with the visit. */
  enter?: (visit: Visit, page: HTMLElement) => unknown
}

const region = () => document.querySelector<HTMLElement>('.main-content .page-content')!

/** By this time the script of a deployment's own page has drawn its content, whose marks need their set-up too. */
const drawingTime = 250

/** Replaces the page on screen. */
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

/** Removes the page from the screen, and returns the function that shows it again. */
export function putPageAside(): () => void {
  const content = [...region().childNodes]
  region().replaceChildren()
  return () => region().replaceChildren(...content)
}

/** Takes the focus from a field of the page, so that its change event is raised. */
export function finishTyping(): void {
  const field = document.activeElement
  if (field instanceof HTMLElement && region().contains(field)) field.blur()
}

export function pageDestroy(): void {
  finishTyping()
  region().replaceChildren()
}
