/*
 * Draws the side bar and keeps its changeable parts up to date. drawSidebar renders the shell with
 * the menu once, and drawHead then fills the empty containers in it with renders of their own, at
 * the start and after each change of the frame or the settings. The menu list is not rendered
 * again, so moved or removed entries stay as the user left them. The attributes written on the
 * entries are what saved-order.ts reads to name them.
 */
import { html, nothing, render } from 'lit-html'
import { settingsTaken } from '#lib/data/settings.ts'
import { frameChanged } from '#lib/page/frame.ts'
import { routeChange } from '#lib/routes.ts'
import { lock, signOut } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { productName } from '../logo.ts'
import type { MenuItem, TopEntry } from '../menu.ts'
import { markCurrent, pointAt, pointAway, toggleSection } from './accordion.ts'
import { drawMenuSettings, takeOffClicked } from './arranging.ts'
import { userBlock } from './user-block.ts'

/**
 * The span starts empty: badges.ts finds it by its badge_ class to write the count, and by
 * menu-badge to add it to the section's sum.
 */
const badge = ({ badge }: MenuItem) =>
  badge ? html`<span class="badge badge_${badge} menu-badge"></span>` : nothing

const name = ({ ico = '', name }: MenuItem | TopEntry) =>
  html`${icon(ico)}<span class="menu-name">${name}</span>`

/**
 * With nothing as its value the attribute is left out. An entry 'b' of section 'a' gets the link
 * 'a/b', so equal page names in two sections stay distinct.
 */
const item = (section: TopEntry, entry: MenuItem) => html`<li
  data-link="${section.url}/${entry.url}"
  gac=${entry.ac ?? nothing}
><a href="#/${section.url}/${entry.url}">${name(entry)}${badge(entry)}</a></li>`

/**
 * The pointer and focus listeners sit on the whole li, so the submenu inside it counts as part of
 * the section. The empty m-r-20 badge receives the sum of the submenu's counts.
 */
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

/** Other parts of the frame may follow the button by its class. */
const footerButton = (label: string, sign: string, className: string, act?: () => unknown) =>
  html`<button type="button" class="btn btn-icon ${className}" title=${label} aria-label=${label} @click=${act ?? nothing}>
    ${icon(sign)}
  </button>`

/**
 * The full-screen button has no action of its own here: the click listener in window-controls.ts
 * recognises it by its class.
 */
const footer = html`<div class="sidebar-footer">
  ${footerButton('Оформление', 'fas fa-palette', 'sys-settings-toggle')}
  ${footerButton('Во весь экран', 'fas fa-expand', 'toggle_fullscreen')}
  ${footerButton('Заблокировать', 'fas fa-lock', '', lock)}
  ${footerButton('Выйти', 'fas fa-power-off', '', signOut)}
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
  // Needs the shell to be rendered already, because it looks up the containers in it.
  const drawHead = () => {
    render(html`<h1>${productName()}</h1>`, place.querySelector<HTMLElement>('.logopanel')!)
    render(userBlock(), place.querySelector<HTMLElement>('.sidebar-user')!)
    drawMenuSettings()
  }
  drawHead()
  // Each call of drawSidebar adds these listeners anew, one more reason to call it once.
  frameChanged.on(drawHead)
  settingsTaken.on(drawHead)
  routeChange.shown.on(markCurrent)
  // Marks the entry of the address that is already open. The slice drops the "#": '#/a/b' becomes
  // '/a/b'.
  markCurrent(location.hash.slice(1))
}
