import { render } from 'lit-html'
import type { Content } from '../../dialog/question.ts'

/** A cell's or a choice's content as an element; a text stays text. */
export function drawn(content: Content | undefined): HTMLElement {
  const element = document.createElement('span')
  if (typeof content === 'string') element.textContent = content
  else render(content, element)
  return element
}
