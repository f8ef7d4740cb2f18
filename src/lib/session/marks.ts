import { whenDrawn } from '../marked.ts'
import { covers } from './session.ts'

function markAccess(element: Element): void {
  const isForbidden = !covers(element.getAttribute('gac'))
  element.classList.toggle('nonUAccess', isForbidden)
  element.ariaDisabled = isForbidden ? 'true' : null
}

/** Greys out every element whose access key the user's rights do not cover. */
export function GAccessClears(root: ParentNode = document): void {
  for (const marked of root.querySelectorAll('[gac]')) markAccess(marked)
}

whenDrawn('[gac]', (element) => {
  markAccess(element)
  // The style only stops the pointer, not Enter or Space.
  const refuse = (event: Event) => {
    if (!element.classList.contains('nonUAccess')) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  element.addEventListener('click', refuse, { capture: true })
})
