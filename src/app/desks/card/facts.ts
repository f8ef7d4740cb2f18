/*
 * Turns a card's reply into the facts shown around its fields: the caller, the number, the place,
 * the office and the authors. The functions hold no state and change nothing, so the card can call
 * them again at each drawing. Where a part is absent, a falsy value takes its place in the call of
 * `lines`.
 */
import { html, nothing } from 'lit-html'
import { formatPhone } from '#lib/text/contacts.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { DeskName } from '../desk.ts'
import { addressLink } from '../links.ts'
import { dayAndTime, lines } from '../look.ts'
import { phoneOf } from './people.ts'
import { type CardReply, officeOf } from './reply.ts'

/**
 * The default covers an undefined `filed`, the optional chaining a null one. Without a `type_txt`
 * nothing is shown, even if the phone is known.
 */
export const callerLine = ({ filed = {} }: CardReply) =>
  filed?.type_txt ? html`${filed.type_txt} ${phoneOf(filed.phone)} ${filed.name}` : ''

export function callerText({ filed }: CardReply): string {
  if (!filed?.type_txt) return ''
  // Filtering before the join keeps absent parts from leaving double spaces: a type 'Житель' with
  // neither phone nor name gives just 'Житель'.
  return [filed.type_txt, filed.phone && `Тел: ${formatPhone(String(filed.phone))}`, filed.name]
    .filter(Boolean)
    .join(' ')
}

export const numberBlock = ({ request: { id, num, begindat } }: CardReply) =>
  html`<div>Заявка № <span class="request-number" data-name="num">${num}</span></div>
    <div data-name="begindat_txt"><b>${fromDB(begindat, 'H:i')}</b> ${fromDB(begindat)}</div>
    <small class="text-secondary">ID: <span data-name="id">${id}</span></small>`

/**
 * The address is a link on the maintenance desk alone, and there only if it has an id to link to.
 */
const shortAddress = (address: CardReply['address'], desk: DeskName) =>
  desk === 'maintenance' && address?.id
    ? html`<a href=${addressLink(desk, address.id)}>${address.short}</a>`
    : address?.short

export const placeBlock = ({ address, request }: CardReply, desk: DeskName) =>
  lines(
    html`<b data-name="address_short">${shortAddress(address, desk)}</b>`,
    address?.flat && `Квартира: ${address.flat}`,
    request.cod && `Код: ${request.cod}`,
    html`<span class="text-secondary" data-name="district">${address?.district}</span>`,
  )

export function officeBlock(reply: CardReply) {
  const office = officeOf(reply)
  // `officeOf` wants both an id and an address, so an office with just a name and phones draws no
  // section.
  if (!office) return nothing
  return html`<section class="IDS_info" title=${office.address ?? nothing}>
    ${lines(html`<b>ОДС №${office.name}</b>`, phoneOf(office.phone), phoneOf(office.phone2))}
  </section>`
}

/**
 * A `closeBy` of 0 or none leaves out the closer even where `namesCloser` is true. The time of
 * closing appears only as a tooltip on the name.
 */
export function authors({ request }: CardReply, namesCloser: boolean) {
  const { whoadd, closeBy, closeBy_txt, closeTime } = request
  return lines(
    whoadd && `Заявку добавил: ${whoadd}`,
    namesCloser &&
      Number(closeBy) > 0 &&
      html`<span title=${dayAndTime(closeTime) ?? nothing}>Закрыл: ${closeBy_txt}</span>`,
  )
}
