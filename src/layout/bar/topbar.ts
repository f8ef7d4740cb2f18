import { html, render } from 'lit-html'
import { lock, logout, session } from '../lib/session/session.ts'
import { formatName } from '../lib/text/names.ts'

export function drawTopBar(place: HTMLElement): void {
  const { user } = session
  render(
    html`<div class="header-left">
        <a href="#" class="toggle-sidebar-top" data-toggle="sidebar-collapsed" title="Свернуть меню"><i class="fas fa-bars" aria-hidden="true"></i></a>
      </div>
      <div class="header-right">
        <ul class="header-menu nav">
          <li class="dropdown" id="user-header">
            <button type="button" class="user-toggle" data-bs-toggle="dropdown" aria-expanded="false">
              <img class="user-picture" src="${user.avaHref}${user.avaHref.includes('/images/users/') ? '48_' : ''}${user.ava}" alt="" />
              <span class="username">${formatName(user)}</span>
            </button>
            <ul class="dropdown-menu dropdown-menu-end">
              <li><button type="button" class="dropdown-item" @click=${lock}><i class="fas fa-lock fa-fw"></i> Заблокировать</button></li>
              <li><button type="button" class="dropdown-item" @click=${() => logout()}><i class="fas fa-power-off fa-fw"></i> Выйти</button></li>
            </ul>
          </li>
        </ul>
      </div>`,
    place,
  )
}
