import { html, nothing, render } from 'lit-html'
import '../../assets/styles/call-card.css'
import { movable } from '../../lib/dialog/drag.ts'
import { type Notice, showNotice } from '../../lib/dialog/notice.ts'
import { openLinkFunc } from '../../lib/routes.ts'
import { access, rxAccess } from '../../lib/session/session.ts'
import { type CallerDetails, moduleActions } from '../module-actions.ts'
import { blackListNumber } from './black-list.ts'
import { play } from './sounds.ts'

export interface CallMessage {
  cmd?: string
  action: 'incoming_call' | 'incoming_text' | 'end_call'
  /** The call's id. */
  id: string | number
  /** The firm's number that was called. */
  phone?: string
  /** The caller's number. */
  from?: string
  cid?: string
  trunk?: string
  name?: string
  btn?: string[]
  from_type?: string
  from_id?: string | number
  mess?: string
  problem?: string
  problemType?: string
  complaint?: string
  [detail: string]: unknown
}

interface Call {
  message: CallMessage
  notice: Notice
  content: HTMLElement
  text: string
  isUrgent: boolean
  /** What the dispatcher's new request starts with. */
  request: CallerDetails
}

const calls = new Map<string, Call>()

interface Shortcut {
  label: string
  title: string
  act: () => unknown
}

/** The buttons that the called number's settings ask for, as far as there is a module behind them. */
function shortcutsOf({ message, request }: Call): Shortcut[] {
  const { addDispRequest, addComplaint } = moduleActions
  const shortcuts = new Map<string, Shortcut>()
  const offer = (code: string, label: string, title: string, act: Shortcut['act']) =>
    shortcuts.set(code, { label, title, act })
  offer('newOffer', 'Новое КП', 'Новое коммерческое предложение', () => openLinkFunc('registers/offers/0'))
  if (addComplaint)
    offer('newMComplaints', 'Жалоба', 'Новая жалоба', () => addComplaint({ rphone: message.from }))
  if (addDispRequest) offer('newMRequest', 'заявка', 'Новая заявка', () => addDispRequest({ ...request }))
  return (message.btn ?? []).flatMap((code) => shortcuts.get(code) ?? [])
}

const client = { label: 'Контрагент', address: '#/system/customers/info/', key: 'customers/info' }

const callers = new Map([
  ['offer', { label: 'Открыть КП', address: '#/registers/offers/', key: 'customers/info' }],
  ['client', client],
  ['client_user', client],
  ['sys_user', { label: 'Сотрудник', address: '#/system/users/id/', key: 'system/users/info' }],
])

function callerLink({ from_type = '', from_id }: CallMessage) {
  const caller = callers.get(from_type)
  if (!caller || !from_id || access(caller.key) === false) return nothing
  return html`<a class="btn btn-light btn-sm" href="${caller.address}${from_id}">${caller.label}</a>`
}

const control = (action: string, icon: string, title: string, look: string) => html`<button
  type="button"
  class="btn btn-sm ${look}"
  data-action=${action}
  title=${title}
  aria-label=${title}
><i class=${icon} aria-hidden="true"></i></button>`

/** The softphone finds these controls on the card and shows them while it takes the call. */
const callOptions = () => html`<div class="callOptions">
  <div class="calling" hidden>
    <button type="button" class="btn btn-success btn-sm" data-action="answer"><i class="fas fa-phone" aria-hidden="true"></i> Ответить</button>
    <button type="button" class="btn btn-danger btn-sm" data-action="decline"><i class="fas fa-phone-slash" aria-hidden="true"></i> Отклонить</button>
  </div>
  <div class="answer" hidden><b>Идет разговор: <span class="call-time">00:00</span></b></div>
  <div class="answer" hidden>
    ${control('transfer', 'fas fa-share', 'Перевести звонок', 'btn-light')}
    ${control('mute', 'fas fa-microphone-slash', 'Отключить звук', 'btn-light')}
    ${control('hold', 'fas fa-pause', 'Поставить на удержание', 'btn-light')}
    ${control('terminate', 'fas fa-phone-slash', 'Завершить вызов', 'btn-danger')}
  </div>
</div>`

function draw(call: Call): void {
  const { message, content, text, isUrgent } = call
  const { phone, from, name } = message
  render(
    html`<div class="call-card ${isUrgent ? 'call-urgent' : ''}">
      <div class="alert-title"><i class="fas fa-phone-volume" aria-hidden="true"></i> Звонок на ${phone}</div>
      <h4>
        от ${from}
        ${
          rxAccess('system/ats/blacklist', 'add')
            ? html`<button
              type="button"
              class="btn btn-icon btn-sm"
              title="Добавить в черный список"
              aria-label="Добавить в черный список"
              @click=${() => blackListNumber(from)}
            ><i class="fas fa-phone-slash" aria-hidden="true"></i></button>`
            : nothing
        }
      </h4>
      ${name ? html`<h5>${name}</h5>` : nothing}
      <p class="call-information">${text}</p>
      <div class="call-links">
        ${shortcutsOf(call).map(
          ({ label, title, act }) =>
            html`<button type="button" class="btn btn-light btn-sm" title=${title} @click=${act}>
              <i class="fas fa-plus" aria-hidden="true"></i> ${label}
            </button>`,
        )}
        ${callerLink(message)}
      </div>
      ${callOptions()}
    </div>`,
    content,
  )
}

function ring(message: CallMessage): void {
  const id = String(message.id)
  if (calls.has(id)) return
  play('message')
  const content = document.createElement('div')
  const notice = showNotice({
    div: html`${content}`,
    className: 'call-notice',
    onClose: () => calls.delete(id),
  })
  const { element } = notice
  element.dataset.uid = id
  element.dataset.phone = String(message.cid ?? '').replace(/\D/g, '')
  element.dataset.trunk = message.trunk ?? ''
  movable(element, '.alert-title')
  const request = { rphone: message.from }
  const call: Call = { message, notice, content, text: '', isUrgent: false, request }
  calls.set(id, call)
  draw(call)
}

/** Later details of a call show on the card and prefill the dispatcher's new request. */
function addDetails({ cmd, id, action, ...details }: CallMessage): void {
  const call = calls.get(String(id))
  if (!call?.message.btn?.includes('newMRequest')) return
  const { mess, problem, complaint, problemType } = details
  if (mess) call.text = mess
  if (problem && !complaint) call.request.complaint = problem
  Object.assign(call.request, Object.fromEntries(Object.entries(details).filter(([, value]) => value)))
  if (problemType === 'Stuck') call.isUrgent = true
  draw(call)
}

/** Handles the telephone exchange's pushes about incoming calls. */
export function atsAction(message: CallMessage): void {
  if (message.action === 'incoming_call') ring(message)
  else if (message.action === 'incoming_text') addDetails(message)
  else if (message.action === 'end_call') calls.get(String(message.id))?.notice.close()
}
