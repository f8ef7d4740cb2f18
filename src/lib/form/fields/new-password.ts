import { html } from 'lit-html'
import { randomText } from '../../text/random.ts'
import type { Form } from '../form.ts'
import { type InputOptions, password } from './inputs.ts'
import { type Part, withStart } from './part.ts'

const hint = 'Сгенерировать новый пароль'

/** Fills a field with a random password and shows it, so that it can be told to its user. */
function generatePassword(form: Form, name: string): void {
  Object.assign(form.field(name)!, { type: 'text', readOnly: false })
  form.pick(name, randomText())
}

/** A new password for somebody, with a button that generates one. */
export function newPassword(name: string, label: string, options: InputOptions = {}): Part {
  const after = html`<button type="button" class="btn btn-secondary" id="randompwd" title=${hint} aria-label=${hint}>
    <i class="fas fa-key" aria-hidden="true"></i>
  </button>`
  const part = password(name, label, { ...options, after })
  return withStart(part, (form) => {
    form.visit.on(form.field(name)!.nextElementSibling!, 'click', () => generatePassword(form, name))
  })
}
