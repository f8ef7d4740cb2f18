import { choiceList } from '../choice-list.ts'
import { type Entry, Search, type Source } from '../select/search.ts'

export interface SuggestOptions {
  /** Enter takes the first suggestion without a move of the arrows. */
  preselects?: boolean
  /** Leaving the input takes the first suggestion, if that is just what the input holds. */
  takesMatch?: boolean
  /** Another text was typed after a pick, which so no longer holds. */
  dropped?: () => void
  /** What the list says when nothing was found; without it the list closes. */
  none?: string
}

/**
 * Offers texts below an input that stays free to type into. An entry's `value` is the text that its pick puts
 * there. Without an answer the input is an ordinary one.
 */
export function suggest(input: HTMLInputElement, source: Source, options: SuggestOptions = {}): void {
  const { preselects = false, takesMatch, dropped, none } = options
  const list = choiceList(input, input)
  const search = new Search(source, show)
  let picked = ''

  function close() {
    search.stop()
    list.hide()
  }

  function pick(entry: Entry) {
    close()
    input.value = entry.value
    picked = entry.value.trim()
    input.dispatchEvent(new Event('change', { bubbles: true }))
    entry.picked?.()
  }

  function leave() {
    const [first] = search.entries
    if (takesMatch && list.isOpen && first?.value.toLowerCase() === input.value.trim().toLowerCase())
      pick(first)
    else close()
  }

  function show() {
    if (search.state !== 'answered' || document.activeElement !== input) return
    if (!search.entries.length && !none) return list.hide()
    list.show({
      note: search.entries.length ? undefined : none,
      active: preselects ? 0 : -1,
      choices: search.entries.map((entry) => ({
        look: entry.look ?? entry.title,
        pick: () => pick(entry),
      })),
    })
  }

  input.addEventListener('input', () => {
    const text = input.value.trim()
    if (picked && text !== picked) {
      picked = ''
      dropped?.()
    }
    if (text || source.minimum === 0) search.type(text)
    else close()
  })
  input.addEventListener('focus', () => source.minimum === 0 && search.ask(input.value.trim()))
  input.addEventListener('keydown', (event) => list.take(event))
  input.addEventListener('blur', leave)
}
