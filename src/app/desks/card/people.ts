/*
 * Draws the people of a card with their contacts and the buttons for writing to them or assigning
 * them. The templates are made from the reply and a `PersonActions` object, which supplies what
 * the buttons do and decides whether assigning is offered. An id above 0 is what makes somebody of
 * a person or a crew; without it their block is left out. `contactLines` serves both the unfolding
 * staff entries here and the chosen mechanic's contacts on the form.
 */
import { html, nothing } from 'lit-html'
import { covers } from '#lib/session/session.ts'
import { chatLink, phoneLink, whatsappLink } from '#lib/text/contacts.ts'
import { icon } from '#lib/text/icon.ts'
import { lines, textButton } from '../look.ts'
import type { Recipient } from './messenger.ts'
import type { CardReply, Contacts, Crew, Person } from './reply.ts'

/** What the dispatcher can do with a person on the card. */
export interface PersonActions {
  write(to: Recipient): unknown
  /** The path whose right is needed for writing. */
  writeAccess?: string
  /** Absent on a closed card. */
  setMec?(person: Person): void
}

/**
 * The conversion lets a phone that arrives as a number through to `phoneLink` as text.
 */
export const phoneOf = (number?: string) => (number ? phoneLink(String(number)) : '')

export const contactLinks = ({ phone, whatsapp, talkme }: Contacts) => [
  phoneOf(phone),
  whatsapp && whatsappLink(String(whatsapp)),
  talkme && chatLink(talkme),
]

/**
 * Without the right the button stays visible but is disabled.
 */
const writeButton = (to: Recipient, { write, writeAccess }: PersonActions) =>
  html`<button type="button" class="desk-link" gac=${writeAccess ?? nothing} ?disabled=${!covers(writeAccess)} @click=${() => write(to)}>
    ${icon('fab fa-telegram')} Написать в Телеграм
  </button>`

/**
 * Ids come as numbers or strings: 7 and '7' pass, while 0, '0' and a missing person don't, as NaN
 * is not above 0 either.
 */
const isSomebody = (person?: Pick<Person, 'id'>) => Number(person?.id) > 0

/**
 * '0' is a truthy string in JavaScript and needs its own test. So 1 or '5' counts as reachable,
 * and 0, '' or '0' doesn't.
 */
const isReachable = (telegram: unknown) => Boolean(telegram) && telegram !== '0'

export const contactLines = (person: Person, actions: PersonActions) =>
  lines(
    ...contactLinks(person),
    isReachable(person.telegram) && isSomebody(person) && writeButton(person, actions),
  )

/** A staff member whose contacts unfold. */
function userInfo(person: Person | undefined, prefix: string, actions: PersonActions) {
  // `isSomebody` returns a plain boolean, so TypeScript needs the separate test of `person` to
  // know that it is defined below.
  if (!person || !isSomebody(person)) return nothing
  // As a constant it keeps its narrowed type inside the click handler, which `actions.setMec`
  // would not.
  const { setMec } = actions
  return html`<details class="desk-person">
    <summary>${prefix}<b>${person.name}</b> ${icon('fas fa-circle-info text-secondary')}</summary>
    ${contactLines(person, actions)}
    ${setMec ? textButton(html`${icon('fas fa-up-right-from-square')} Назначить исполнителем`, () => setMec(person), 'text-danger') : nothing}
  </details>`
}

function crewBlock(crew: Crew | undefined, actions: PersonActions) {
  if (!crew || !isSomebody(crew)) return nothing
  // The crew's button gets a recipient made for it: the `name` is what the sending dialog shows
  // instead of the crew's own, and `group` goes to the server with the id.
  const { id, name, telegram, comment, data } = crew
  return html`<div class="desk-crew">
    ${lines(
      html`${icon('fas fa-truck')} <b>Аварийная:</b> ${name}`,
      isReachable(telegram) && writeButton({ id, name: 'В группу аварийщиков', group: 'emergency' }, actions),
      comment && html`${icon('fas fa-circle-info')}: <i class="text-danger">${comment}</i>`,
    )}
    ${Object.entries(data ?? {}).map(
      ([title, people]) => html`<div><b>${title}:</b></div>
        ${Object.values(people).map((person) => userInfo(person, '-- Механик: ', actions))}`,
    )}
  </div>`
}

/**
 * Each of the three may be absent and then leaves no trace, so the order of the others stays the
 * same.
 */
export const staffBlock = ({ foreman, mechanic, emergency }: CardReply, actions: PersonActions) =>
  html`${userInfo(foreman, 'Прораб: ', actions)}${userInfo(mechanic, 'Механик: ', actions)}${crewBlock(emergency, actions)}`
