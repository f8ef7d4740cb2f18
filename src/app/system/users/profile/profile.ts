/*
 * Holds the parts from which an employee's profile page is put together: the shared page options,
 * the contacts panel and the links for editing. `contacts` draws the picture beside the facts in
 * `details`, each of which takes its value from the employee record. The facts are marked
 * optional, and missing phone numbers are turned into empty strings before they reach the link
 * helpers.
 */
import { html } from 'lit-html'
import { panel } from '#lib/page/panel.ts'
import { facts } from '#lib/record/fact-list.ts'
import * as fact from '#lib/record/facts.ts'
import type { RecordPageOptions } from '#lib/record/record-page.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { phoneLink, telegramLink, whatsappLink } from '#lib/text/contacts.ts'
import { fromDB } from '#lib/text/dates.ts'
import {
  cardStates,
  type Employee,
  editorPage,
  fullName,
  profilePage,
  rightsPage,
  users,
} from '../employee.ts'
import '../users.css'

/** What the own profile and that of another employee share. */
export const profile = {
  path: `${users}/info`,
  missing: { text: 'Сотрудник не найден', stay: true },
  icon: 'fas fa-user',
  title: fullName,
  description: ({ funct }) => funct,
  // A status that `cardStates` does not know still gets a label and an icon, so the page never has
  // to draw an undefined state.
  status: ({ status }) => cardStates.get(status) ?? { label: '???????', icon: 'fas fa-question' },
} satisfies Partial<RecordPageOptions<Employee>>

const bare = { label: '', icon: '' }
const optional = { optional: true }

/**
 * Needs both a visit time and an IP field: an empty `lastmeet` is returned as it is, and an
 * undefined `lastip` gives false. An empty string for the IP still passes, because the test is for
 * undefined alone.
 */
const lastVisit = ({ lastmeet, lastip }: Employee) =>
  lastmeet &&
  lastip !== undefined &&
  html`<span title="IP: ${lastip}">${fromDB(lastmeet, 'd.m.Y в H:i')}</span>`

const details = [
  fact.text<Employee>('department_txt', 'Отдел', optional),
  fact.reference<Employee>('chief', 'Руководитель', { link: profilePage(''), ...optional }),
  fact.custom<Employee>('phone', 'Телефон', ({ phone }) => phoneLink(String(phone ?? ''), bare), optional),
  fact.email<Employee>('email', 'Email', optional),
  fact.custom<Employee>('telegram', 'Telegram', ({ telegaurl }) => telegramLink(telegaurl, bare), optional),
  fact.custom<Employee>(
    'whatsapp',
    'WhatsApp',
    ({ whatsapp }) => whatsappLink(String(whatsapp ?? ''), bare),
    optional,
  ),
  fact.custom<Employee>('lastmeet', 'Последний визит', lastVisit, optional),
]

export const contacts = (employee: Employee) =>
  panel(
    '',
    html`<div class="profile-contacts">
      <img src=${userPicture(128, employee.ava ?? '')} width="128" height="128" alt="" />${facts(employee, details)}
    </div>`,
  )

/**
 * Each link carries in `gac` the API path of the action it leads to, next to the page address in
 * `href`.
 */
export const editLinks = ({ id }: Employee) => [
  html`<a class="btn btn-secondary" href=${rightsPage('u', id)} gac="${users}/access">Настройка прав</a>`,
  html`<a class="btn btn-primary" href=${editorPage(id)} gac="${users}/edit">Редактировать</a>`,
]
