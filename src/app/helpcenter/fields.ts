import { html } from 'lit-html'
import type { Part } from '#lib/form/fields/part.ts'
import { drawParts, type Parts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import type { ServerEntry } from '#lib/widgets/select/server-select.ts'
import './helpcenter.css'

const visibilities = [
  { value: '0', label: 'Всем' },
  { value: '1', label: 'Авторизованным' },
  { value: '5', label: 'Сотрудникам' },
  { value: '7', label: 'Только автору' },
  { value: '9', label: 'Только администратору' },
]

export const visibility = (label: string) => field.select('status', label, visibilities, { value: '0' })

function indented(entry: ServerEntry): string {
  const depth = 'c' in entry ? Math.max(Number(entry.c) || 0, 0) : 0
  return '\u00a0'.repeat(4 * (depth + 1)) + entry.title
}

export const categorySelect = (label: string, options: field.LookupOptions) =>
  field.lookup('parent', label, {
    input: 'cats',
    placeholder: 'Укажите категорию',
    look: indented,
    ...options,
  })

/** Fields under a heading that folds them away. They are sent either way, and unfold when one of them is wrong. */
export const foldable = (
  heading: string,
  parts: Parts,
  { tip = '', open = false }: { tip?: string; open?: boolean } = {},
): Part => ({
  draw: (context) => html`<details
    class="col-12 help-foldable"
    ?open=${open}
    @invalid=${{ handleEvent: unfold, capture: true }}
  >
    <summary title=${tip || heading}><span>${heading}</span></summary>
    ${drawParts(parts, context)}
  </details>`,
  start: (form, context) => startParts(parts, form, context),
})

function unfold({ currentTarget }: Event): void {
  if (currentTarget instanceof HTMLDetailsElement) currentTarget.open = true
}

/** A reply without a record must not become an empty form that can be saved over it. */
export const onlyStored = <R extends { id?: unknown }>(record: R) => (record.id ? record : undefined)
