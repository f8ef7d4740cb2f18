/*
 * Draws the top bar as one lit-html template out of fixed buttons and the items that other code
 * has registered under slot names such as `corner` or `tools`. The slots, the warnings, the user
 * menu and the state of the user block are read anew on each call, and no copy is kept here, so a
 * change shows only after the next draw.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { itemsOf } from '#lib/page/frame.ts'
import { productName } from '../logo.ts'
import { isUserBlockShown, toggleUserBlock, userPicture } from '../sidebar/user-block.ts'
import { userMenu } from './user-menu.ts'
import { warningList } from './warnings.ts'

interface Control {
  id?: string
  look?: string
  icon: string
  title: string
  /**
   * Ends up in `data-toggle`; a control without it and without `act` gets neither attribute nor
   * listener and can only be found by its `id` or class.
   */
  toggle?: string
  act?: (event: Event) => void
}

const control = ({ id, look = '', icon, title, toggle, act }: Control): TemplateResult => html`<button
  type="button"
  class="btn btn-icon ${look}"
  id=${id ?? nothing}
  title=${title}
  aria-label=${title}
  data-toggle=${toggle ?? nothing}
  @click=${act ?? nothing}
><i class=${icon} aria-hidden="true"></i></button>`

const userBlockToggle = () =>
  control({
    look: 'toggle-sidebar-top',
    icon: `fas ${isUserBlockShown() ? 'icon-user-following' : 'icon-user-unfollow'}`,
    title: isUserBlockShown() ? 'Скрыть пользователя в меню' : 'Показать пользователя в меню',
    act: toggleUserBlock,
  })

/** Renders the items added with `addToFrame`, and the user menu. */
export function drawTopBar(place: HTMLElement): void {
  // Items that currently render `nothing` must not count: a single one would make the length
  // non-zero and push out the user block button while showing nothing in its place.
  const urgent = itemsOf('corner').filter((item) => item !== nothing)
  render(
    html`<div class="header-left topnav">
        ${control({ icon: 'fas fa-bars', title: 'Свернуть или развернуть меню', toggle: 'sidebar-collapsed' })}
        <div class="logopanel2">${productName()}</div>
        ${urgent.length ? urgent : html`<span class="hidden-xs">${userBlockToggle()}</span>`}
        ${itemsOf('counters')}
      </div>
      <div class="header-search">${itemsOf('search')}</div>
      <div class="header-right">
        ${warningList()}
        <div class="header-status">${itemsOf('status')}</div>
        <div class="header-tools">${itemsOf('tools')}</div>
        ${control({ id: 'nightmodeCtrlBtn', icon: 'fas fa-moon', title: 'Ночной режим' })}
        <div class="dropdown" id="user-header">
          <button type="button" class="user-toggle" data-toggle="dropdown" aria-haspopup="menu" aria-expanded="false" title="Пользователь">
            ${userPicture()}
          </button>
          ${userMenu()}
        </div>
        ${control({ id: 'quickview-toggle', icon: 'fas fa-sliders', title: 'Вид этого окна' })}
      </div>`,
    place,
  )
}
