/*
 * Draws the phone and e-mail of a representative, with an edit button for users who have that
 * right. Saving in the person's dialog sets off a new request for the protocol's data, and the
 * contact fields of the reply go to the protocol.
 */
import { html, nothing } from 'lit-html'
import { CMCustomer } from '#app/system/customers/public.ts'
import { iconButton } from '#lib/page/panel.ts'
import { post, quietly } from '#lib/server/request.ts'
import { covers } from '#lib/session/session.ts'
import { phoneLink } from '#lib/text/contacts.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'

const lineIds = { prorab: 'foremanInfo', uowner: 'uownerInfo' }

/** How a representative can be reached. */
export function contactLine(protocol: OpenProtocol, who: 'prorab' | 'uowner') {
  const { record } = protocol
  const phone = record[`${who}_phone`]
  const email = record[`${who}_email`]
  const contactEdit = () =>
    CMCustomer.edituser(Number(record[who]), { hideAccess: true, onSaved: () => contactUpdate(protocol) })
  // The element stays in the page and is merely hidden while no representative is set.
  return html`<div class="line-contacts" id=${lineIds[who]} ?hidden=${!record[who]}>
    ${covers('customers/users/edit') ? iconButton({ hint: 'Изменить контакты', icon: 'fas fa-user-pen', action: contactEdit }) : nothing}
    ${phone ? html`<span>${phoneLink(String(phone), { label: '' })}</span>` : nothing}
    ${email ? html`<a href="mailto:${email}">${email}</a>` : nothing}
    ${phone || email ? nothing : html`<span class="text-warning">телефон не указан</span>`}
  </div>`
}

const contactFields = [
  'prorab_email',
  'prorab_phone',
  'uowner_email',
  'uowner_phone',
  'prorab_txt',
  'uowner_txt',
]

async function contactUpdate(protocol: OpenProtocol): Promise<void> {
  const { id, visit } = protocol
  const reply = await quietly(post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, { visit }))
  // The reply may hold more of the record, so it is cut down to the contact keys and the rest of
  // the header stays as it is. Without `res` an empty object is handed over.
  protocol.take(
    Object.fromEntries(Object.entries(reply?.res ?? {}).filter(([key]) => contactFields.includes(key))),
  )
}
