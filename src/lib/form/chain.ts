import type { Form } from './form.ts'

/**
 * Fields that depend on the ones before them. When the user changes one, the following ones are emptied and, while
 * `opens` returns true, the next list opens. Texts and dates count as changed when they lose the focus, or with Enter,
 * which then doesn't send the form.
 */
export function chain(
  form: Form,
  names: string[],
  { opens = () => true }: { opens?(changed: string): boolean } = {},
): void {
  const isChoice = (name: string) => form.field(name) instanceof HTMLSelectElement

  function changed(name: string) {
    const following = names.slice(names.indexOf(name) + 1).filter(isChoice)
    for (const next of following) form.set(next, '')
    const next = following.find((one) => !form.field(one)?.disabled)
    if (opens(name) && next && form.text(name)) form.open(next)
  }

  const typed = new Set<string>()
  form.on(names, ({ name }) => {
    if (isChoice(name)) changed(name)
    else typed.add(name)
  })
  function leave({ target }: Event): boolean {
    const { name } = target as HTMLInputElement
    const wasTyped = typed.delete(name)
    if (wasTyped) changed(name)
    return wasTyped
  }
  form.visit.on(form.element, 'focusout', leave)
  form.visit.on<'keydown'>(form.element, 'keydown', (event) => {
    if (event.key === 'Enter' && leave(event)) event.preventDefault()
  })
}
