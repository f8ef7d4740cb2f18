/*
 * Builds the drop-down menu of the signed-in user, from the name card down to signing out. The
 * session, the stored administrator id and the registered `userMenu` items are read on each call,
 * so the menu is as fresh as the last draw of the top bar that contains it.
 */
import { html, nothing } from 'lit-html'
import { itemsOf } from '#lib/page/frame.ts'
import { toHome } from '#lib/session/another-user.ts'
import { lock, session, signOut } from '#lib/session/session.ts'
import { protectedStore } from '#lib/session/store.ts'
import { formatName } from '#lib/text/names.ts'

/**
 * Without `act` the button has no listener of its own and works through the class in `name`:
 * `builder-toggle`, for one, is a selector that the appearance panel listens for.
 */
const entry = (icon: string, label: string, act: (() => void) | undefined, name = '') => html`<li>
  <button type="button" class="dropdown-item ${name}" @click=${act ?? nothing}><i class="fa-fw ${icon}" aria-hidden="true"></i> ${label}</button>
</li>`

/** The way back to the administrator's own account after "log in as". */
const wayBack = () =>
  protectedStore.get('erm_admin_id')
    ? entry('fas fa-user-shield', 'Вернуться к своей учётной записи', () => toHome(), 'BackToHomeUser')
    : nothing

export function userMenu() {
  const { user } = session
  // Kept in a variable so that the items and the divider after them agree; an empty list draws
  // neither.
  const items = itemsOf('userMenu')
  return html`<ul class="dropdown-menu dropdown-menu-end user-menu">
    <li class="user-card">
      <span class="user-name">${formatName(user)}</span>
      <span class="user-position">${user.funct}</span>
    </li>
    ${wayBack()}
    <li><a class="dropdown-item" href="#/system/my"><i class="fa-fw fas fa-user" aria-hidden="true"></i> Мой профиль</a></li>
    ${items}
    ${items.length ? html`<li><hr class="dropdown-divider" /></li>` : nothing}
    ${entry('fas fa-palette', 'Оформление', undefined, 'builder-toggle')}
    ${entry('fas fa-rotate-right', 'Перезапустить', undefined, 'toggle-reload-korvim')}
    <li><hr class="dropdown-divider" /></li>
    ${entry('fas fa-lock', 'Заблокировать', lock)}
    ${entry('fas fa-power-off', 'Выйти', signOut)}
  </ul>`
}
