import { whenDrawn } from '../marked.ts'
import { byId, data, sessionDataLoaded } from './settings.ts'

const notGiven = ' - не указано - '

const valuesOf = (category: string) =>
  byId(data.list.list?.[category]).flatMap(([id, { pname }]) => (pname ? [new Option(pname, id)] : []))

function categoryNamed(name: string): string | undefined {
  return byId(data.list.cat).find(([, { latname }]) => latname?.toLowerCase() === name)?.[0]
}

function fillByName(select: HTMLSelectElement): void {
  const category = categoryNamed(select.dataset.listName ?? '')
  const { null: emptyValue } = select.dataset
  const none = emptyValue === undefined ? [] : [new Option(notGiven, emptyValue)]
  select.replaceChildren(...none, ...(category ? valuesOf(category) : []))
  select.removeAttribute('data-list-name')
}

function fillByNumber(select: HTMLSelectElement): void {
  select.replaceChildren(...valuesOf(select.dataset.listNum ?? ''))
  select.removeAttribute('data-list-num')
}

const boundSelects = 'select[data-list-name], select[data-list-num]'

/** Keeps a value that was set before the list arrived, even if the list lacks it. */
export function keepChoice(select: HTMLSelectElement): void {
  if (select.matches(boundSelects)) select.dataset.chosen = ''
}

function fill(select: HTMLSelectElement): void {
  const chosen = select.dataset.chosen === undefined ? [] : [...select.selectedOptions]
  if (select.dataset.listName === undefined) fillByNumber(select)
  else fillByName(select)
  for (const option of chosen) {
    const listed = [...select.options].find(({ value }) => value === option.value)
    if (!listed) select.prepend(option)
    ;(listed ?? option).selected = true
  }
  delete select.dataset.chosen
}

/**
 * Fills the selects that are bound to a value list, each once. Selects that are drawn before the lists arrive are
 * filled later.
 */
export function listcat(root: ParentNode = document): void {
  if (data.list.cat) for (const select of root.querySelectorAll<HTMLSelectElement>(boundSelects)) fill(select)
}

whenDrawn(boundSelects, (select) => select.parentNode && listcat(select.parentNode))
sessionDataLoaded.on(() => listcat())
