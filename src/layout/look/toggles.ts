import { type LayoutOption, toggled } from './layout.ts'
import { wear } from './wear.ts'

const options: Record<string, LayoutOption> = {
  'sidebar-behaviour': 'sidebar',
  submenu: 'submenu-hover',
  'sidebar-collapsed': 'sidebar-collapsed',
  'sidebar-hover': 'sidebar-hover',
  boxed: 'boxed',
  topbar: 'topbar',
}

/** Elements marked `data-toggle` never act by themselves; some of them switch a form of the frame for this browser. */
export function followToggles(): void {
  document.addEventListener('click', (event) => {
    const control = event.target instanceof Element && event.target.closest<HTMLElement>('[data-toggle]')
    if (!control) return
    event.preventDefault()
    const option = options[control.dataset.toggle ?? '']
    if (option) wear((look) => toggled(look, option))
  })
}
