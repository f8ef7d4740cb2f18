import type { Form } from '#lib/form/form.ts'
import type { Fields } from '#lib/server/fields.ts'
import { Caller } from '../codes.ts'

type Source = 'call' | 'look-up'

/** What was last filled into the fields of a form, and what it came from. */
const fillings = new WeakMap<Form, Map<string, { text: string; source: Source }>>()

const isBlank = (text: string) => !text || text === String(Caller.unknown)

/**
 * Fills in fields, never over what the dispatcher has typed or chosen. A look-up replaces only what the last look-up
 * has filled in or confirmed; the call replaces both.
 */
export function fillIn(form: Form, source: Source, values: Fields): void {
  const filled = fillings.get(form) ?? new Map()
  fillings.set(form, filled)
  for (const [name, value] of Object.entries(values)) {
    const [text, before] = [form.text(name), filled.get(name)]
    const isOpen = text === before?.text && (source === 'call' || source === before.source)
    if (!isOpen && !isBlank(text) && text !== String(value)) continue
    form.set(name, String(value))
    filled.set(name, { text: form.text(name), source })
  }
}
