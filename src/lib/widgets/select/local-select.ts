import { whenDrawn } from '../../marked.ts'
import { comparable } from '../../text/comparable.ts'
import type { Entry, Source } from './search.ts'
import { type BoxOptions, boxOf, type SelectBox, selectBox } from './select-box.ts'

/** Renders an option, if it needs more than its text. */
type LookOf = (value: string) => Entry['look']

/** The select's own options that contain every typed word. */
function ownOptions(select: HTMLSelectElement, lookOf?: LookOf): Source {
  const entryOf = (option: HTMLOptionElement): Entry => ({
    value: option.value,
    title: option.text,
    look: lookOf?.(option.value),
    group: option.parentElement instanceof HTMLOptGroupElement ? option.parentElement.label : undefined,
    disabled: option.disabled,
  })
  return {
    find(text) {
      const words = comparable(text).split(/\s+/)
      const fits = ({ title }: Entry) => words.every((word) => comparable(title).includes(word))
      const entries = [...select.options].map(entryOf)
      return { entries: entries.filter((entry) => entry.title.trim() && fits(entry)) }
    },
  }
}

export const localSelect = (select: HTMLSelectElement, options?: BoxOptions, lookOf?: LookOf): SelectBox =>
  selectBox(select, ownOptions(select, lookOf), options)

/** Turns all selects of a page into boxes with a search, unless they have a widget already. */
whenDrawn('select:not(.select-picker)', (element) => {
  const select = element as HTMLSelectElement
  if (boxOf(select)) return
  const { placeholder, allowclear, search, style, containerClass, minimumInputLength } = select.dataset
  const minimum = Number(minimumInputLength) || 0
  selectBox(
    select,
    { ...ownOptions(select), minimum },
    {
      placeholder,
      clearable: allowclear !== undefined && allowclear !== 'false',
      search: !search,
      listClass: style,
      boxClass: containerClass,
    },
  )
})
