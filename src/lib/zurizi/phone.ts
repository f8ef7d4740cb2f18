import { html } from 'lit-html'
import * as contacts from '../text/contacts.ts'
import { ownMarkup } from '../text/sanitised.ts'

const cleaned = (given?: string) => (given === undefined ? undefined : html`${ownMarkup(given)}`)

const markup =
  <Value>(build: (value: Value, look?: contacts.LinkLook) => Parameters<typeof contacts.markupOf>[0]) =>
  (value: Value, label?: string, icon?: string) =>
    contacts.markupOf(build(value, { label: cleaned(label), icon: cleaned(icon) }))

/** Numbers and links to people, as markup. */
export const phone = {
  format: contacts.formatPhone,
  link: markup(contacts.phoneLink),
  whatsapp: markup(contacts.whatsappLink),
  telegram: markup(contacts.telegramLink),
  talkMe: markup(contacts.chatLink),
}
