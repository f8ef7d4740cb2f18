/** Inputs with suggestions. What was picked is sent along as `dd-compinf`, `dd-fio` and `dd-address`. */
import { html, nothing, render } from 'lit-html'
import { type Part, withStart } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { carriedBy } from '#lib/form/sending/body.ts'
import '../customers.css'
import { type Filled, isEntrepreneur, nameFields, type Party, type PersonName } from './mappings.ts'
import { partySummary } from './party-summary.ts'

/** Unlike filling, this also empties. */
export function setFields(form: Form, values: Filled): void {
  for (const [name, value] of Object.entries(values)) form.set(name, value)
}

/** Puts the cursor into an input and offers the suggestions for what it holds. */
export function offerSuggestions(form: Form, name: string): void {
  form.focus(name)
  form.field(name)?.dispatchEvent(new Event('input', { bubbles: true }))
}

export const addressInput = (name: string, label: string, options: field.InputOptions = {}): Part =>
  field.suggested<Record<string, string | null>>(name, label, {
    ...options,
    kind: 'address',
    count: 5,
    preselects: true,
    picked(form, { data }) {
      carriedBy(form.element)['dd-address'] = data
    },
  })

const summaryPlace = ({ element }: Form) => element.querySelector<HTMLElement>('.party-block')!

/** The name of a company, and below it the summary of the one that was picked. */
export const companyInput = (fieldsOf: (party: Party) => Filled, hint?: string): Part[] => [
  field.suggested<Party>('cname', 'Название', {
    kind: 'party',
    required: true,
    focus: true,
    placeholder: 'Название или ИНН',
    hint,
    picked(form, { data }) {
      const values = fieldsOf(data)
      Object.assign(carriedBy(form.element), {
        'dd-compinf': isEntrepreneur(data) ? { ...data, kpp: '-' } : data,
        'dd-fio': {},
        'dd-address': data.address?.data ?? {},
      })
      setFields(form, values)
      render(partySummary(data, { address: values.address ?? '' }), summaryPlace(form))
      offerSuggestions(form, 'ceo')
    },
  }),
  {
    draw: () => html`<div class="col-12 party-block"></div>`,
    start: (form) => form.visit.on(form.field('inn')!, 'input', () => forgetCompany(form)),
  },
]

/** Another INN is another firm, which the picked one's record doesn't describe. */
function forgetCompany(form: Form): void {
  const carried = carriedBy(form.element)
  if (!('dd-compinf' in carried)) return
  delete carried['dd-compinf']
  delete carried['dd-address']
  render(nothing, summaryPlace(form))
}

export const fullNameOf = ({ fname, rname, oname }: Record<string, unknown>) =>
  [fname, rname, oname].filter(Boolean).join(' ')

interface NameOptions extends field.InputOptions {
  /** What becomes of the parts when the full name is changed without a pick; by default they are emptied. */
  typed?(form: Form, fullName: string): void
}

export const emptyParts = (form: Form) => setFields(form, nameFields({}))

/** The full name `ceo`; a pick fills its parts. */
export const fullNameInput = (label: string, { typed = emptyParts, ...options }: NameOptions = {}): Part =>
  withStart(
    field.suggested<PersonName>('ceo', label, {
      ...options,
      kind: 'name',
      count: 5,
      preselects: true,
      picked(form, { data }) {
        // Only the form of a new record sends its picks along.
        if (!Number(form.text('id'))) carriedBy(form.element)['dd-fio'] = data
        setFields(form, nameFields(data))
      },
      dropped(form) {
        delete carriedBy(form.element)['dd-fio']
      },
    }),
    (form) =>
      form.visit.on(form.field('ceo')!, 'input', () => {
        const fullName = form.text('ceo').trim()
        if (fullName !== fullNameOf(form.values)) typed(form, fullName)
      }),
  )

export const namePartInputs: Part[] = [
  field.text('fname', 'Фамилия', { width: 3 }),
  field.text('rname', 'Имя', { width: 3 }),
  field.text('oname', 'Отчество', { width: 3 }),
  field.gender('gender', { width: 3 }),
]
