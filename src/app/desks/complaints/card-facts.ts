/*
 * Draws the panel of facts beside a complaint: its dates and responsible person, the house, the
 * staff and the dispatch office. Helpers return something falsy or an empty array for a fact that
 * is absent, and `section` leaves out a block in which nothing remains. `phoneAfter` also serves
 * the title of the complaint's text.
 */
import { html, nothing } from 'lit-html'
import { panel } from '#lib/page/panel.ts'
import { phoneLink } from '#lib/text/contacts.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { addressLink, liftLink, staffLink } from '../links.ts'
import { lines } from '../look.ts'
import type { Complaint, ComplaintDesk, Person } from './complaint.ts'

/**
 * The link's own label and icon are blanked, as the caller's label stands before it. Without a
 * phone the result is an empty string, which `section` counts as no content.
 */
export const phoneAfter = (label: string, phone?: string) =>
  phone ? html`${label}${phoneLink(String(phone), { label: '', icon: '' })}` : ''

/**
 * A missing person gives NaN and the id 0 gives 0, so both fail the comparison.
 */
const isNamed = (person?: Person): person is Person => Number(person?.id) > 0

const nameLink = ({ id, name }: Person) => html`<a href=${staffLink(id)}>${name}</a>`

/**
 * Returns an array to be spread into `section`; for nobody it is empty and adds no line.
 */
const staffLines = (role: string, person?: Person) =>
  isNamed(person) ? [html`${role}${nameLink(person)}`, phoneAfter('Тел.: ', person.phone)] : []

/**
 * A template counts as content even when it shows nothing, so callers must test a value before
 * they wrap it in `html`.
 */
function section(...contents: unknown[]) {
  return contents.some(Boolean) ? html`<section>${lines(...contents)}</section>` : nothing
}

/** Where the complaint belongs, who answers for it and by when. */
export const complaintFacts = (desk: ComplaintDesk, complaint: Complaint) => {
  const { info, address, whoresponsible, foreman, mechanic, ids } = complaint
  return panel(
    '',
    html`<div class="complaint-facts">
      ${section(
        html`номер жалобы <b class="complaint-number">${info.num}</b> от ${fromDB(info.begindat)}`,
        html`Срок ответа: <b>${fromDB(info.resptime)}</b>`,
        html`Ответственный: ${isNamed(whoresponsible) ? nameLink(whoresponsible) : html`<i>не назначен</i>`}`,
        info.controldat &&
          html`<span class="text-warning-emphasis">${icon('fas fa-eye')} Лифт на доп. контроле до ${fromDB(info.controldat)}</span>`,
      )}
      ${section(
        address?.name && html`<b>${address.name}</b>`,
        Number(address?.front) > 0 && `Подъезд: ${address?.front}`,
        address?.id && html`<a href=${addressLink(desk.name, address.id)}>Информация по дому</a>`,
        desk.isFull &&
          Number(address?.lift) > 0 &&
          html`<a href=${liftLink(address?.lift)}>Информация по лифту</a>`,
      )}
      ${section(...staffLines('Прораб: ', foreman), ...staffLines('Механик: ', mechanic))}
      ${isNamed(ids) ? section(html`<b>ОДС №${ids.name}</b>`, ids.address, phoneAfter('Тел.: ', ids.phone), phoneAfter('Тел.: ', ids.phone2)) : nothing}
    </div>`,
  )
}
