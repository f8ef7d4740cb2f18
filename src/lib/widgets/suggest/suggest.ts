import { choiceList } from '../choice-list.ts'
import { type Entry, Search, type Source } from '../select/search.ts'

export interface SuggestOptions {
  /** Enter takes the first suggestion even if the arrows were not used. */
  preselects?: boolean
  /** Leaving the input takes the first suggestion if the text is the same. */
  takesMatch?: boolean
  /** The text was changed after a pick, so the pick no longer holds. */
  dropped?: () => void
  /** The text for an empty list. Without it the list closes. */
  none?: string
}

/**
 * Shows suggestions below an input, into which the user can still type anything. Picking one puts its `value` into
 * the input.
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
