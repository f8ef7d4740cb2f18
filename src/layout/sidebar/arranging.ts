/*
 * Drives the buttons below the side menu, with which the user sorts the entries by dragging or
 * takes them off. One module-wide state says which mode holds: change switches it, sets the
 * matching class on the list and redraws the buttons, whose labels and actions follow from it.
 * Only finishSorting saves: it reads the order from the page and posts it before it returns to the
 * normal mode.
 */
import { html, render } from 'lit-html'
import { post } from '#lib/server/request.ts'
import { menuList, presentOrder } from './saved-order.ts'
import { isUserBlockShown, toggleUserBlock } from './user-block.ts'

type State = 'normal' | 'sorting' | 'removing'

let state: State = 'normal'
/**
 * Does nothing unless lists are sortable at the moment, so change can call it in whatever state.
 */
let endDragging = () => {}

async function startDragging(): Promise<void> {
  const { default: Sortable } = await import('sortablejs')
  // The user may have left the sorting mode while the library was loading. Without this check the
  // lists would become draggable after change had already called endDragging.
  if (state !== 'sorting') return
  // Each list gets its own Sortable and no shared group, so an entry can be moved within its list
  // but not into another.
  const lists = [menuList(), ...menuList().querySelectorAll<HTMLElement>('.children')].map((list) =>
    Sortable.create(list, {
      handle: 'a',
      direction: 'vertical',
      animation: 120,
      forceFallback: true,
      fallbackTolerance: 3,
      ghostClass: 'nav-sidebar-placeholder',
      fallbackClass: 'nav-sidebar-dragged',
    }),
  )
  endDragging = () => {
    for (const list of lists) list.destroy()
    endDragging = () => {}
  }
}

function change(next: State): void {
  // The old instances go first, because startDragging puts new ones on the same lists.
  endDragging()
  state = next
  menuList().classList.toggle('sort-menu', state === 'sorting')
  menuList().classList.toggle('remove-menu', state === 'removing')
  if (state === 'sorting') startDragging()
  drawMenuSettings()
}

function finishSorting(): void {
  const { menu, items } = presentOrder()
  // The reply is not awaited: the mode ends at once, whatever comes of the request.
  post('system/users/crm_settings', { type: 'kv9.0', params: { MainMenu: { menu, items } } })
  change('normal')
}

/** In removal mode a click hides an entry until the page is reloaded. */
export function takeOffClicked(event: Event): void {
  if (state === 'removing') (event.currentTarget as Element).remove()
}

const control = (id: string, icon: string, label: string, act: () => void, name = '') => html`<button
  type="button"
  class="menu-setting ${name}"
  id=${id}
  @click=${act}
><i class="fa-fw ${icon}" aria-hidden="true"></i> ${label}</button>`

export function drawMenuSettings(): void {
  render(
    html`${
      state === 'sorting'
        ? control('end-reorder-menu', 'fas fa-check', 'Закончить сортировку', finishSorting, 'reorder-menu')
        : control('reorder-menu', 'fas fa-sort', 'Сортировать меню', () => change('sorting'), 'reorder-menu')
    }
    ${
      state === 'removing'
        ? control(
            'end-remove-menu',
            'fas fa-check',
            'Закончить удаление',
            () => change('normal'),
            'remove-menu',
          )
        : control(
            'remove-menu',
            'fas fa-eye-slash',
            'Удалить из меню',
            () => change('removing'),
            'remove-menu',
          )
    }
    ${control(
      'hide-top-sidebar',
      isUserBlockShown() ? 'fas fa-user-slash' : 'fas fa-user',
      isUserBlockShown() ? 'Скрыть пользователя' : 'Показать пользователя',
      toggleUserBlock,
    )}`,
    document.querySelector<HTMLElement>('.menu-settings')!,
  )
}
