/** Changes of an answer: each takes its markup and returns the new one. */
import { editedSource } from '#lib/text/sanitised.ts'
import { controlSentence, measuresWording } from '../rules.ts'

function element(tag: string, className: string, ...content: (Node | string)[]): HTMLElement {
  const made = document.createElement(tag)
  if (className) made.className = className
  made.append(...content)
  return made
}

/** The editor copies the marking classes to each new paragraph. Only the first one with a text keeps them. */
export function dropCopiedMarks(letter: Element): void {
  // Each selector is handled by itself, because the paragraph and the list of measures both carry
  // `answerList` and each must keep one.
  for (const selector of ['p.answerList', 'ol.answerList', '.answerOne', '.onControlData']) {
    const marked = [...letter.querySelectorAll(selector)]
    // When none of the marked elements has a text yet, the first one keeps the mark, so it isn't
    // lost.
    const original = marked.find(({ textContent }) => textContent.trim()) ?? marked[0]
    for (const one of marked)
      if (one !== original) one.classList.remove('answerList', 'answerOne', 'onControlData')
  }
}

/** An empty editor still holds a blank line, which must not begin the letter. */
const changed = (answer: string, change: (letter: HTMLElement) => unknown) =>
  editedSource(answer, (letter) => {
    // Pictures, tables and rules have no text but still count as content.
    if (!letter.textContent.trim() && !letter.querySelector('img, table, hr')) letter.replaceChildren()
    dropCopiedMarks(letter)
    change(letter)
  })

export const withParagraphs = (answer: string, ...paragraphs: (string | undefined)[]) =>
  changed(answer, (letter) => {
    // The inner `editedSource` only parses the paragraph: its result is ignored and its nodes move
    // into the letter. Bare text such as "abc" is wrapped in a paragraph, while markup that
    // already has blocks goes in as it is.
    for (const markup of paragraphs.filter(Boolean))
      editedSource(markup, ({ childNodes, children }) => {
        const hasBlocks = [...children].some((child) => child.matches('p, div, ol, ul, table'))
        letter.append(...(hasBlocks ? childNodes : [element('p', '', ...childNodes)]))
      })
  })

export const withControl = (answer: string, isOn: boolean, liftCount: number) =>
  changed(answer, (letter) => {
    // Ticking twice adds nothing, and a sentence that is already there keeps the user's edits.
    const sentence = letter.querySelector('.onControlData')
    if (!isOn) sentence?.remove()
    else if (!sentence) letter.append(element('p', 'onControlData', controlSentence(liftCount)))
  })

export const withMeasures = (answer: string, measures: string[]) =>
  changed(answer, (letter) => {
    const { lead, single, items } = measuresWording(measures)
    // Measures that are already in the letter are replaced where they stand; new ones go to its
    // end.
    const paragraph = letter.querySelector('p.answerList') ?? letter.appendChild(element('p', 'answerList'))
    paragraph.replaceChildren(lead, single ? element('span', 'answerOne', single) : '')

    const list = letter.querySelector('ol.answerList') ?? indentedList()
    // A list that was just made has no parent, and removing it then does nothing.
    if (!items.length) return list.remove()
    list.replaceChildren(...items.map((item) => element('li', '', item)))
    if (!list.parentNode) paragraph.after(list)
  })

function indentedList(): HTMLElement {
  const list = element('ol', 'answerList')
  list.style.marginLeft = '20px'
  return list
}

/**
 * Goes through `changed` so that copied marks are dropped first and a copied paragraph isn't taken
 * for a measure. The markup that `changed` returns is ignored, so the answer stays as it is.
 */
export function measuresIn(answer: string): string[] {
  let marked: Element[] = []
  changed(answer, (letter) => {
    marked = [...letter.querySelectorAll('.answerOne, ol.answerList > li')]
  })
  return marked.map(({ textContent }) => textContent.trim()).filter(Boolean)
}
