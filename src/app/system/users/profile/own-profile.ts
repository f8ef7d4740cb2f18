import { html } from 'lit-html'
import * as field from '#lib/form/fields.ts'
import { savedFields } from '#lib/form/saved-fields.ts'
import { columns, panel } from '#lib/page/panel.ts'
import { type Card, recordPage } from '#lib/record/record-page.ts'
import { keep, session } from '#lib/session/session.ts'
import { etp } from '#lib/signing/etp.ts'
import { type Employee, users } from '../employee.ts'
import { showNotifications } from './dialogs/notifications.ts'
import { showSessions } from './dialogs/sessions.ts'
import { bindTelegram } from './dialogs/telegram.ts'
import { counters, pay } from './panels/counters.ts'
import { experience } from './panels/experience.ts'
import { measverif } from './panels/instruments.ts'
import { contacts, editLinks, profile } from './profile.ts'

/** Only the presence of a key counts, whatever its value. */
const hasSetting = ({ crm_settings }: Employee, name: string) => Object.hasOwn(crm_settings ?? {}, name)

const personalSettings = (employee: Employee, card: Card<Employee>) =>
  savedFields({
    id: 'MySetts',
    path: `${users}/MySettings`,
    as: (n, v) => ({ n, v }),
    reportsFailure: true,
    parts: [
      field.tick('show_instruments', 'Сразу показывать мои средства измерения'),
      field.tick('hide_pay', 'Скрывать начисления'),
    ],
    load: () => Object.fromEntries(Object.keys(employee.crm_settings ?? {}).map((name) => [name, 1])),
    saved: card.reload,
  })

/** The visits in which the user has asked for his instruments. */
const askedForInstruments = new WeakSet<Card<Employee>>()

function instruments(employee: Employee, card: Card<Employee>) {
  if (askedForInstruments.has(card) || hasSetting(employee, 'show_instruments'))
    return card.embed(measverif(employee.id, askedForInstruments.has(card)))
  const show = () => {
    askedForInstruments.add(card)
    card.redraw()
  }
  return html`<button type="button" class="btn btn-secondary w-100 mb-3" id="UMesureList" @click=${show}>
    <i class="fas fa-ruler-combined" aria-hidden="true"></i> Показать мои средства измерения
  </button>`
}

const button = (label: string, act: () => unknown) =>
  html`<button type="button" class="btn btn-sm btn-secondary" @click=${act}>${label}</button>`

const connections = ({ telegaid }: Employee, card: Card<Employee>) => html`<ul class="profile-connections">
  <li id="Btn_Telegram">Telegram ${button(telegaid ? 'Изменить' : 'Привязать', () => bindTelegram(card.reload))}</li>
  <li id="Btn_ETP">Электронная подпись <button type="button" class="btn btn-sm btn-secondary" id="ToggleMySign"></button></li>
  <li>Уведомления ${button('Настроить', showNotifications)}</li>
  <li>Сеансы ${button('Показать', () => showSessions(0))}</li>
</ul>`

/** A certificate may have been bound or removed in another browser since the sign-in. */
function followCertificate({ certid, certs = session.user.certs }: Employee): void {
  if (Boolean(certid) === Boolean(session.user.certid)) return
  keep('user', { ...session.user, certid: Boolean(certid), certs })
  etp.CertBtn()
}

export default recordPage<Employee>({
  ...profile,
  id: 'myProfile',
  name: 'Мой профиль',
  data: () => ({ id: session.user.id }),
  crumb: () => 'Мой профиль',
  actions: editLinks,
  opened: followCertificate,
  content: (employee, card) => [
    card.embed(counters(employee.id)),
    !hasSetting(employee, 'hide_pay') && card.embed(pay),
    columns(
      [contacts(employee), instruments(employee, card), card.embed(experience(employee.id))],
      [
        panel('Учётная запись', connections(employee, card)),
        panel('Личные настройки', card.embed(personalSettings(employee, card))),
      ],
    ),
  ],
})
