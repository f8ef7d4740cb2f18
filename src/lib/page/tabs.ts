import { html, nothing, type TemplateResult } from 'lit-html'
import { handlerNamed } from '../registry.ts'
import type { Visit } from '../visit.ts'

export interface Tab {
  id: string
  title: string | TemplateResult
  icon?: string
  /** Access key. */
  access?: string
  view?: (visit: Visit) => TemplateResult
  /** Runs each time the tab is shown, or the first time only. */
  show?: (visit: Visit, pane: HTMLElement) => unknown
  once?: boolean
}

const remembered = () => `ul_nav_tab_${location.hash}`

/** A strip of tabs with its panes. The first tab is shown unless the window remembers another one. */
export function tabStrip(tabs: Tab[], visit: Visit): TemplateResult {
  const seen = new Set<string>()
  const show = (tab: Tab) => (event: Event) => {
    if (!tab.show || (tab.once && seen.has(tab.id))) return
    seen.add(tab.id)
    tab.show(visit, event.currentTarget as HTMLElement)
  }
  return html`<ul class="nav nav-tabs" role="tablist">
      ${tabs.map(
        (
          { id, title, icon, access },
          place,
        ) => html`<li class=${place ? '' : 'active'} gac=${access ?? nothing}>
          <a href="#" role="tab" data-id=${id} aria-selected=${place === 0}>
            ${icon ? html`<i class=${icon} aria-hidden="true"></i> ` : nothing}${title}
          </a>
        </li>`,
      )}
    </ul>
    <div class="tab-content">
      ${tabs.map(
        (tab, place) => html`<div
          class="tab-pane ${place ? '' : 'active'}"
          role="tabpanel"
          id=${tab.id}
          @tab-shown=${show(tab)}
        >${tab.view?.(visit)}</div>`,
      )}
    </div>`
}

const paneOf = (link: HTMLElement) => document.getElementById(link.dataset.id ?? '')

/** Shows a tab's pane among the panes of its own strip, and runs what belongs to it. */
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

/** `ns` keeps a tab from being remembered by its showing; alone it is remembered by every click all the same. */
const isRemembered = (link: HTMLElement) => !link.classList.contains('ns') || !link.classList.contains('rmr')

/** One handler for every strip of tabs, those of dialogs and of later pages too. */
export function followTabs(): void {
  document.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest<HTMLElement>('.nav-tabs a') : null
    if (!link) return
    const isTab = !link.classList.contains('link')
    const isDisabled = link.classList.contains('disabled')
    if (isTab) event.preventDefault()
    if (link.dataset.id && isRemembered(link) && (link.classList.contains('ns') || (isTab && !isDisabled)))
      sessionStorage.setItem(remembered(), link.dataset.id)
    if (isTab && !isDisabled) showTab(link)
  })
}

/** On entering a page: the tab that this window remembers for it, otherwise the one marked active. */
export function showFirstTab(page: HTMLElement): void {
  const links = [...page.querySelectorAll<HTMLElement>('.nav-tabs a[data-id]')]
  const id = sessionStorage.getItem(remembered())
  const link = links.find((one) => one.dataset.id === id) ?? links.find((one) => one.closest('li.active'))
  if (link) showTab(link)
}
