import { html, render } from 'lit-html'
import { type Party, partyState } from '#app/system/customers/public.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { post } from '#lib/server/request.ts'

/** The form's fields, and what an entry of the register of accredited persons calls them. */
const registerFields = {
  nral: 'regNumber',
  email: 'email',
  phone: 'phone',
  site: 'site',
  headpost: 'headPost',
  headmen: 'hpFIO',
}

interface RegisterReply {
  res?: Record<string, string | null>[]
}

const summary = (party: Party) =>
  html`<div class="p-3 rounded-3 bg-body-tertiary">
    <div>Полное наименование: ${party.name?.full_with_opf}</div>
    <div>ОГРН: ${party.ogrn} ИНН: ${party.inn} КПП: ${party.kpp || '-'}</div>
    <div>Адрес: ${party.address?.value}</div>
    <div>Статус: ${partyState(party)}</div>
  </div>`

function takeParty(form: Form, party: Party): void {
  form.set('inn', party.inn ?? '')
  form.set('ogrn', party.ogrn ?? '')
  form.set('addr', party.address?.value ?? '')
  if (party.management?.name) form.set('fio', party.management.name)
  render(summary(party), form.element.querySelector<HTMLElement>('#compinfo')!)
  for (const name of Object.keys(registerFields)) form.set(name, '')
  lookUpLaboratory(form, party.inn)
  form.focus('fio')
}

async function lookUpLaboratory(form: Form, inn: Party['inn']): Promise<void> {
  const request = post<RegisterReply>('LicenseView/checkRAL', { inn })
  const entry = (await form.visit.latest('register', request)).res?.[0]
  if (!entry) return
  // Keeps what the user has typed during the request.
  for (const [name, source] of Object.entries(registerFields))
    if (!form.text(name)) form.set(name, entry[source] ?? '')
}

/** An organisation's name; a picked one brings its details, and its laboratory from the register. */
export const organisationField = field.suggested<Party>('orgname', 'Организация', {
  kind: 'party',
  count: 10,
  width: 8,
  required: 'checked',
  picked: (form, { data }) => takeParty(form, data),
})
