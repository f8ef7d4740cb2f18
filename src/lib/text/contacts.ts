import { html, nothing, render, type TemplateResult } from 'lit-html'
import { icon } from './icon.ts'

/** The caption before the link, and its icon. Either can be replaced or left out. */
export interface LinkLook {
  label?: string | TemplateResult
  icon?: string | TemplateResult
}

const shortest = 5

/**
 * The digits to dial after the plus: those of the first number in a text, without its extension. Russian numbers are
 * often stored with an 8 for the country's 7, or without it, and a second one may follow after a mere blank.
 */
function internationalNumber(text: string): string {
  const [first = ''] = text.match(/\+?\d[^\p{L},;/+]*/u) ?? []
  return first
    .replace(/[^\d+]/g, '')
    .replace(/^(?:\+?7|8)?(\d{10})(?:\d{10,})?$/, '7$1')
    .replace('+', '')
}

/** An eleven-digit number in groups; anything else as it is. */
export const formatPhone = (number = ''): string =>
  /^\d{11}$/.test(number)
    ? internationalNumber(number).replace(/^(\d)(\d{3})(\d{3})(\d{4})$/, '+$1 $2 $3 $4')
    : number

const onWideScreens = (text: string) => html`<span class="hidden-xs">${text}</span>`

function link(address: string, text: string, look: LinkLook, usual: Required<LinkLook>): TemplateResult {
  const { label = usual.label, icon = usual.icon } = look
  const target = address.startsWith('tel:') ? nothing : '_blank'
  return html`${icon}${label}<a href=${address} target=${target} rel="noopener">${text}</a>`
}

export const phoneAddress = (number: string) => `tel:+${internationalNumber(number)}`

export function phoneLink(number = '', look: LinkLook = {}): TemplateResult | string {
  if (number.length < shortest) return number
  return link(phoneAddress(number), formatPhone(number), look, {
    label: onWideScreens('Тел: '),
    icon: html`${icon('fas fa-phone')} `,
  })
}

export function whatsappLink(number = '', look: LinkLook = {}): TemplateResult | string {
  if (number.length < shortest) return ''
  return link(`whatsapp://send?phone=${internationalNumber(number)}`, formatPhone(number), look, {
    label: onWideScreens('WhatsApp: '),
    icon: html`${icon('fab fa-whatsapp')} `,
  })
}

export function telegramLink(name = '', look: LinkLook = {}): TemplateResult | string {
  const nick = name.trim().replace(/^@/, '')
  if (!nick) return ''
  return link(`https://t.me/${encodeURIComponent(nick)}`, `@${nick}`, look, {
    label: onWideScreens('Телеграм: '),
    icon: html`${icon('fab fa-telegram')} `,
  })
}

export function chatLink(userName = '', look: LinkLook = {}): TemplateResult {
  const { label = html`${onWideScreens('Написать в ')}Talk-Me`, icon = html`<b class="text-danger">TM</b>` } =
    look
  return html`<a href="onlinechat://open-client/?username=${encodeURIComponent(userName)}">${icon} ${label}</a>`
}

/** The same as markup, for texts outside the client's templates. */
export function markupOf(drawn: TemplateResult | string): string {
  const place = document.createElement('div')
  render(drawn, place)
  return place.innerHTML.replace(/<!--.*?-->/g, '')
}
