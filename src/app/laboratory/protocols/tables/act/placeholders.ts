import { html } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { completed, type Placeholder } from './texts.ts'

/** Puts a prepared text into a field, and asks for the values of its placeholders. */
export async function endHelper(form: Form, insertTo: string, txt: string): Promise<void> {
  form.set(insertTo, txt)
  form.set(insertTo, await completed(txt, (placeholder) => form.visit.keep(askFor(placeholder))))
}

const range = ({ min, max }: NonNullable<Placeholder['limits']>) =>
  [min && `от ${min}`, max && `до ${max}`].filter(Boolean).join(' ')

const askFor = ({ title, limits }: Placeholder) =>
  askAndSend({
    title,
    fields: [
      limits ? field.number('value', '', { ...limits, hint: range(limits) }) : field.text('value', ''),
    ],
    yes: html`<i class="fas fa-check" aria-hidden="true"></i> Готово`,
    ready(form) {
      // The limits are advice: what was measured is taken as it is.
      form.element.setAttribute('novalidate', '')
      form.field('value')?.classList.add('text-center')
      form.field('value')?.setAttribute('aria-label', title)
    },
    check: (form) => (form.text('value').trim() ? undefined : 'Не заполнено поле'),
    send: (_, form) => form.text('value'),
  })
