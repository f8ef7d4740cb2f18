import { render } from 'lit-html'
import type { Content } from '../../dialog/question.ts'

/** The content of a cell or a choice as an element or text. */
export function drawn(content: Content | undefined): HTMLElement {
  const element = document.createElement('span')
  if (typeof content === 'string') element.textContent = content
  else render(content, element)
  return element
}
