import { html, nothing, type TemplateResult } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { remember } from '../preference.ts'
import { handlerNamed } from '../registry.ts'
import type { Visit } from '../visit.ts'

export interface Tab {
  id: string
  title: string | TemplateResult
  icon?: string
  /** Access key. */
  access?: string
  /** The value of `?page=` or `?tab=` that opens the tab; by default its id. */
  param?: string
  /** Stands at the right end of the strip. */
  atEnd?: boolean
  view?: (visit: Visit) => TemplateResult
  /** Runs each time the tab is shown, or with `once` only the first time. */
  show?: (visit: Visit, pane: HTMLElement) => unknown
  once?: boolean
  tip?: string
  /** Runs when the user clicks the tab, but not when a remembered tab is shown. */
  clicked?: () => unknown
  hovered?: (event: Event) => unknown
}

const remembered = () => `ul_nav_tab_${location.hash}`

/** The tab that was last chosen at this address. */
export const rememberedTab = () => sessionStorage.getItem(remembered())

export const rememberTab = (id: string) => remember(sessionStorage, remembered(), id)

const seen = new WeakSet<Element>()

/** A strip of tabs with their panes; `showFirstTab` opens one. Rendering it again keeps the open tab and the panes. */
export function tabStrip(tabs: Tab[], visit: Visit): TemplateResult {
  const show = (tab: Tab) => (event: Event) => {
    const pane = event.currentTarget as HTMLElement
    if (!tab.show || (tab.once && seen.has(pane))) return
    seen.add(pane)
    tab.show(visit, pane)
  }
  const link = ({ id, title, icon, access, param, atEnd, tip, clicked, hovered }: Tab) =>
    html`<li class=${atEnd ? 'at-end' : ''} role="presentation">
      <a
        href="#"
        role="tab"
        gac=${access ?? nothing}
        data-id=${id}
        data-param=${param ?? id}
        aria-selected="false"
        title=${tip ?? nothing}
        @click=${clicked}
        @pointerenter=${hovered}
      >
        ${icon ? html`<i class=${icon} aria-hidden="true"></i> ` : nothing}${title}
      </a>
    </li>`
  const pane = (tab: Tab) =>
    html`<div class="tab-pane" role="tabpanel" id=${tab.id} @tab-shown=${show(tab)}>${tab.view?.(visit)}</div>`
  const idOf = ({ id }: Tab) => id
  return html`<ul class="nav nav-tabs" role="tablist">${repeat(tabs, idOf, link)}</ul>
    <div class="tab-content">${repeat(tabs, idOf, pane)}</div>`
}

const paneOf = (link: HTMLElement) => document.getElementById(link.dataset.id ?? '')

/** Shows a tab's pane, and runs what belongs to it. */
export function showTab(link: HTMLElement): void {
  const strip = link.closest('.nav-tabs')
  for (const item of strip?.querySelectorAll('li') ?? []) {
    const chosen = item.contains(link)
    item.classList.toggle('active', chosen)
    item.querySelector('a')?.setAttribute('aria-selected', String(chosen))
  }
  const pane = paneOf(link)
  for (const other of pane?.parentElement?.children ?? []) other.classList.toggle('active', other === pane)
  pane?.dispatchEvent(new CustomEvent('tab-shown'))
  runNamedHandler(link)
}

function runNamedHandler(link: HTMLElement): void {
  const handler = handlerNamed(link.dataset.func) as ((value?: string | number) => unknown) | undefined
  const given = link.getAttribute('fd') ?? link.dataset.fd
  const isNumber = given && !Number.isNaN(Number(given))
  if (given === undefined) handler?.()
  else handler?.(isNumber ? Number(given) : given)
  if (!link.hasAttribute('func-one')) return
  link.removeAttribute('data-func')
  link.removeAttribute('func-one')
}

/** Tabs with both classes are never remembered; those with `ns` alone always are. */
const isRemembered = (link: HTMLElement) => !link.classList.contains('ns') || !link.classList.contains('rmr')

/** Handles all strips of tabs with one listener, also those of dialogs and later pages. */
export function followTabs(): void {
  document.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest<HTMLElement>('.nav-tabs a') : null
    if (!link) return
    const isTab = !link.classList.contains('link')
    const isDisabled = link.classList.contains('disabled')
    if (isTab) event.preventDefault()
    if (link.dataset.id && isRemembered(link) && (link.classList.contains('ns') || (isTab && !isDisabled)))
      rememberTab(link.dataset.id)
    if (isTab && !isDisabled) showTab(link)
  })
}

/**
 * The tab named by the address, or else the remembered one, the one marked active, or the first; never one without
 * access.
 */
export function showFirstTab(page: HTMLElement, { params }: Visit): void {
  const links = [...page.querySelectorAll<HTMLElement>('.nav-tabs a[data-id]')].filter(
    (link) => !link.closest('.nonUAccess'),
  )
  const asked = params.page ?? params.tab
  const id = rememberedTab()
  const link =
    links.find((one) => asked && one.dataset.param === asked) ??
    links.find((one) => one.dataset.id === id) ??
    links.find((one) => one.closest('li.active')) ??
    links[0]
  if (link) showTab(link)
}

/** The head of a page's tab of settings: the same on every page. */
export const settingsHead = { title: 'Настройки', icon: 'fas fa-gear', atEnd: true }
