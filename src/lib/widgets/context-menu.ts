/*
 * Puts a single list of entries at the pointer and takes it away again after the next mouse
 * release. The fixed id is how a later call finds and replaces an earlier list.
 */
import { html, render, type TemplateResult } from 'lit-html'
import { sanitised } from '../text/sanitised.ts'

const clickArrivesWithin = 5

/** Shows a list of actions at the mouse, until the next click. Texts are markup that is cleaned. */
export function contextMenu(event: MouseEvent, items: (string | TemplateResult)[]): void {
  event.preventDefault()
  document.getElementById('GContextMenu')?.remove()
  const menu = document.createElement('ul')
  menu.id = 'GContextMenu'
  menu.className = 'dropdown-menu show'
  Object.assign(menu.style, { left: `${event.pageX}px`, top: `${event.pageY}px`, zIndex: 1400 })
  render(
    items.map((item) => html`<li>${typeof item === 'string' ? sanitised(item) : item}</li>`),
    menu,
  )
  document.body.append(menu)
  document.body.classList.add('OpenContextMenu')
  const close = () => {
    menu.remove()
    document.body.classList.remove('OpenContextMenu')
  }
  // The short delay lets the click that follows `mouseup` reach its entry before the list is gone.
  document.addEventListener('mouseup', () => setTimeout(close, clickArrivesWithin), { once: true })
}
