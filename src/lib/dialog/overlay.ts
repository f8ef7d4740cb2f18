import { html, render } from 'lit-html'

const overlayOf = (element: Element) => element.querySelector<HTMLElement>(':scope > .wait-overlay')

const releases = new WeakMap<Element, () => void>()

/** The covered element can't be typed into: the text would be lost when the wait ends. */
function hold(element: Element): () => void {
  const { activeElement } = document
  const focused =
    activeElement instanceof HTMLElement && element.contains(activeElement) ? activeElement : null
  focused?.blur()
  const parts = [...element.children].filter((part) => !part.hasAttribute('inert'))
  for (const part of parts) part.toggleAttribute('inert', true)
  return () => {
    for (const part of parts) part.toggleAttribute('inert', false)
    if (document.activeElement === document.body) focused?.focus({ preventScroll: true })
  }
}

/** Covers an element with the wait overlay. Returns the function that removes it. */
export function blockUI(element: Element | null | undefined): () => void {
  if (!element) return () => {}
  if (!overlayOf(element)) {
    const overlay = document.createElement('div')
    overlay.className = 'wait-overlay'
    overlay.setAttribute('role', 'status')
    render(
      html`<div class="wait-message">
        <h3>Пожалуйста, подождите...</h3>
        <p class="wait-progress"></p>
        <span class="spinner-border" aria-hidden="true"></span>
      </div>`,
      overlay,
    )
    releases.set(element, hold(element))
    element.append(overlay)
    element.classList.add('is-waiting')
    element.setAttribute('aria-busy', 'true')
  }
  return () => unblock(element)
}

export function unblock(element: Element | null | undefined): void {
  if (!element) return
  overlayOf(element)?.remove()
  releases.get(element)?.()
  releases.delete(element)
  element.classList.remove('is-waiting')
  element.removeAttribute('aria-busy')
}

export const unblockAll = () => document.querySelectorAll('.is-waiting').forEach(unblock)

/** The second line of an element's overlay, for the progress of long work. */
export function waitProgress(element: Element, text: string): void {
  const line = overlayOf(element)?.querySelector('.wait-progress')
  if (line) line.textContent = text
}
