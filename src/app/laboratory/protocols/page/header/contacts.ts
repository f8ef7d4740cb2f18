import { html, nothing } from 'lit-html'
import { phoneLink } from '../../../../../lib/text/contacts.ts'
import type { OpenProtocol } from '../../open-protocol.ts'

const lineIds = { prorab: 'foremanInfo', uowner: 'uownerInfo' }

/** How a representative can be reached. */
export function contactLine(protocol: OpenProtocol, who: 'prorab' | 'uowner') {
  const { record } = protocol
  const phone = record[`${who}_phone`]
  const email = record[`${who}_email`]
  return html`<div class="line-contacts" id=${lineIds[who]} ?hidden=${!record[who]}>
    ${phone ? html`<span>${phoneLink(String(phone), { label: '' })}</span>` : nothing}
    ${email ? html`<a href="mailto:${email}">${email}</a>` : nothing}
    ${phone || email ? nothing : html`<span class="text-warning">телефон не указан</span>`}
  </div>`
}
