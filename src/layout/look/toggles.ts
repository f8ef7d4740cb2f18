/*
 * One click listener on the document serves every `data-toggle` control, including those drawn
 * later. The control's value is looked up in a table, and the option found reaches `applyLook` as
 * a change of the current look.
 */
import { applyLook } from './apply.ts'
import { type LayoutOption, slideIn, toggled } from './layout.ts'

const options: Record<string, LayoutOption> = {
  'sidebar-behaviour': 'sidebar',
  submenu: 'submenu-hover',
  'sidebar-collapsed': 'sidebar-collapsed',
  'sidebar-hover': 'sidebar-hover',
  boxed: 'boxed',
  topbar: 'topbar',
}

/** A `data-toggle` link doesn't navigate; some toggle a layout option for this browser. */
export function followToggles(): void {
  document.addEventListener('click', (event) => {
    const control = event.target instanceof Element && event.target.closest<HTMLElement>('[data-toggle]')
    if (!control) return
    if (control.closest('a')) event.preventDefault()
    const option = options[control.dataset.toggle ?? '']
    const isHidden = document.body.classList.contains('sidebar-hover')
    // While the body has `sidebar-hover`, collapsing goes through `slideIn` instead of a plain
    // toggle.
    if (option === 'sidebar-collapsed' && isHidden) applyLook(slideIn)
    else if (option) applyLook((look) => toggled(look, option))
  })
}
