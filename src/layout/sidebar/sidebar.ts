import { html, nothing, render } from 'lit-html'
import { GConf } from '../lib/config.ts'
import { routeChange } from '../lib/routes.ts'
import type { MenuItem, TopEntry } from './menu.ts'

const badge = ({ badge }: MenuItem) =>
  badge ? html`<span class="badge badge_${badge} menu-badge"></span>` : nothing

const item = (
  section: TopEntry,
  entry: MenuItem,
) => html`<li data-link="${section.url}/${entry.url}" gac=${entry.ac ?? nothing}>
  <a href="#/${section.url}/${entry.url}"><i class="fa-fw ${entry.ico}" aria-hidden="true"></i><span>${entry.name}</span>${badge(entry)}</a>
</li>`

const section = (entry: TopEntry) => html`<li
  class=${entry.children.length ? 'nav-parent' : nothing}
  data-link=${entry.url}
  gac=${entry.ac ?? nothing}
>
  <a href="#/${entry.url}">
    <i class="fa-fw ${entry.ico}" aria-hidden="true"></i><span class="menu-name">${entry.name}</span>
    ${entry.children.length ? html`<span class="badge m-r-20"></span><span class="fas fa-angle-down arrow" aria-hidden="true"></span>` : nothing}
  </a>
  ${entry.children.length ? html`<ul class="children">${entry.children.map((child) => item(entry, child))}</ul>` : nothing}
</li>`

/** Drawn once: afterwards the user may move the entries. */
export function drawSidebar(place: HTMLElement, menu: TopEntry[]): void {
  render(
    html`<div class="logopanel">
        <h1>
          <a href="#/"><span class="red">Kor</span><span class="smoke sec">vim</span></a>
          <small class="kv-type">${GConf.title}</small>
        </h1>
      </div>
      <nav class="sidebar-inner withScroll">
        <ul class="nav nav-sidebar">${menu.map(section)}</ul>
        <div class="menu-settings"></div>
      </nav>
      <div class="sidebar-footer"></div>`,
    place,
  )
  routeChange.shown.on(markCurrent)
  markCurrent(location.hash.slice(1))
}

/** Marks the section and the entries that lead to the page on screen. */
function markCurrent(path: string): void {
  const [first = '', ...rest] = path.split('?')[0]!.split('/').filter(Boolean)
  for (const entry of document.querySelectorAll('.nav-sidebar li'))
    entry.classList.remove('active', 'nav-active')
  const entryOf = (link: string) => document.querySelector(`.nav-sidebar li[data-link="${CSS.escape(link)}"]`)
  entryOf(first)?.classList.add('active', 'nav-active')
  rest.reduce((link, segment) => {
    const next = `${link}/${segment}`
    entryOf(next)?.classList.add('active')
    return next
  }, first)
}
