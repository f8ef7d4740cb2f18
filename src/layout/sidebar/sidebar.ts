import { html, nothing, render } from 'lit-html'
import { settingsTaken } from '../../lib/data/settings.ts'
import { frameChanged } from '../../lib/page/frame.ts'
import { routeChange } from '../../lib/routes.ts'
import { lock, signOut } from '../../lib/session/session.ts'
import { productName } from '../logo.ts'
import type { MenuItem, TopEntry } from '../menu.ts'
import { markCurrent, pointAt, pointAway, toggleSection } from './accordion.ts'
import { drawMenuSettings, takeOffClicked } from './arranging.ts'
import { userBlock } from './user-block.ts'

const badge = ({ badge }: MenuItem) =>
  badge ? html`<span class="badge badge_${badge} menu-badge"></span>` : nothing

const item = (section: TopEntry, entry: MenuItem) => html`<li
  data-link="${section.url}/${entry.url}"
  gac=${entry.ac ?? nothing}
><a href="#/${section.url}/${entry.url}"><i class="fa-fw ${entry.ico}" aria-hidden="true"></i><span class="menu-name">${entry.name}</span>${badge(entry)}</a></li>`

const name = (entry: TopEntry) =>
  html`<i class="fa-fw ${entry.ico}" aria-hidden="true"></i><span class="menu-name">${entry.name}</span>`

const section = (entry: TopEntry) => html`<li
  class=${entry.children.length ? 'nav-parent' : nothing}
  data-link=${entry.url}
  gac=${entry.ac ?? nothing}
  @mouseenter=${pointAt}
  @focusin=${pointAt}
  @mouseleave=${pointAway}
  @focusout=${pointAway}
  @click=${takeOffClicked}
>${
  entry.children.length
    ? html`<a href="#/${entry.url}" aria-expanded="false" @click=${toggleSection}
          >${name(entry)}<span class="badge m-r-20"></span><span class="fas fa-angle-down arrow" aria-hidden="true"></span
        ></a>
        <ul class="children" data-name=${entry.name ?? ''}>${entry.children.map((child) => item(entry, child))}</ul>`
    : html`<a href="#/${entry.url}">${name(entry)}</a>`
}</li>`

const footer = html`<div class="sidebar-footer">
  <button type="button" class="btn btn-icon sys-settings-toggle" title="Оформление" aria-label="Оформление"><i class="fas fa-palette" aria-hidden="true"></i></button>
  <button type="button" class="btn btn-icon toggle_fullscreen" title="Во весь экран" aria-label="Во весь экран"><i class="fas fa-expand" aria-hidden="true"></i></button>
  <button type="button" class="btn btn-icon" title="Заблокировать" aria-label="Заблокировать" @click=${lock}><i class="fas fa-lock" aria-hidden="true"></i></button>
  <button type="button" class="btn btn-icon" title="Выйти" aria-label="Выйти" @click=${signOut}><i class="fas fa-power-off" aria-hidden="true"></i></button>
</div>`

/** The menu is drawn once: afterwards the user may move its entries. */
export function drawSidebar(place: HTMLElement, menu: TopEntry[]): void {
  render(
    html`<div class="logopanel"></div>
      <div class="sidebar-inner withScroll">
        <div class="sidebar-user"></div>
        <nav aria-label="Разделы"><ul class="nav nav-sidebar">${menu.map(section)}</ul></nav>
        <div class="menu-settings"></div>
      </div>
      ${footer}`,
    place,
  )
  const drawHead = () => {
    render(html`<h1>${productName()}</h1>`, place.querySelector<HTMLElement>('.logopanel')!)
    render(userBlock(), place.querySelector<HTMLElement>('.sidebar-user')!)
    drawMenuSettings()
  }
  drawHead()
  frameChanged.on(drawHead)
  settingsTaken.on(drawHead)
  routeChange.shown.on(markCurrent)
  markCurrent(location.hash.slice(1))
}
