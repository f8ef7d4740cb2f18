import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/frame/call-card.css'
import { movable } from '#lib/dialog/drag.ts'
import { type Notice, showNotice } from '#lib/dialog/notice.ts'
import { openLinkFunc } from '#lib/routes.ts'
import { access, rxAccess } from '#lib/session/session.ts'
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

/** The softphone's side of a call. */
export interface Line {
  session: string
  number: string
  label: string
  controls(): TemplateResult
}

/** One card: the server's push tells who calls, the softphone adds its controls, in either order. */
interface Call {
  /** The caller's digits and the trunk's name. They match the push with the softphone's call. */
  phone: string
  trunk: string
  message?: CallMessage
  line?: Line
  notice: Notice
  content: HTMLElement
  text: string
  isUrgent: boolean
  /** What the dispatcher's new request starts with. */
  request: CallerDetails
}

const calls = new Set<Call>()

const announced = (id: CallMessage['id']) =>
  [...calls].find(({ message }) => message && String(message.id) === String(id))

interface Shortcut {
  label: string
  title: string
  act: () => unknown
}

/** The buttons that the settings of the called number name, if there is a module for them. */
function shortcutsOf(message: CallMessage, request: CallerDetails): Shortcut[] {
  const { addDispRequest, addComplaint } = moduleActions
  const call = message.id
  const shortcuts = new Map<string, Shortcut>()
  const offer = (code: string, label: string, title: string, act: Shortcut['act']) =>
    shortcuts.set(code, { label, title, act })
  offer('newOffer', 'Новое КП', 'Новое коммерческое предложение', () => openLinkFunc('registers/offers/0'))
  if (addComplaint)
    offer('newMComplaints', 'Жалоба', 'Новая жалоба', () => addComplaint({ rphone: message.from, call }))
  if (addDispRequest)
    offer('newMRequest', 'заявка', 'Новая заявка', () => addDispRequest({ ...request, call }))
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

function draw(call: Call): void {
  const { message, line, content, text, isUrgent, request } = call
  const from = message ? message.from : line?.number
  const name = message ? message.name : line?.number
  render(
    html`<div class="call-card ${isUrgent ? 'call-urgent' : ''}">
      <div class="alert-title"><i class="fas fa-phone-volume" aria-hidden="true"></i> ${message ? `Звонок на ${message.phone ?? ''}` : 'Входящий звонок'}</div>
      <h4>
        от ${message ? from : line?.label || from}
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
        ${(message ? shortcutsOf(message, request) : []).map(
          ({ label, title, act }) =>
            html`<button type="button" class="btn btn-light btn-sm" title=${title} @click=${act}>
              <i class="fas fa-plus" aria-hidden="true"></i> ${label}
            </button>`,
        )}
        ${message && callerLink(message)}
      </div>
      ${line?.controls()}
    </div>`,
    content,
  )
}

/** The card of this caller that still lacks the given side, or a new one. */
function cardFor(number: string, trunk: string, side: 'message' | 'line'): Call {
  const phone = number.replace(/\D/g, '')
  const waiting = [...calls].find((call) => !call[side] && call.phone === phone && call.trunk === trunk)
  if (waiting) return waiting
  const content = document.createElement('div')
  const notice = showNotice({
    div: html`${content}`,
    className: 'call-notice',
    onClose: () => calls.delete(call),
  })
  Object.assign(notice.element.dataset, { phone, trunk })
  movable(notice.element, '.alert-title')
  const call: Call = { phone, trunk, notice, content, text: '', isUrgent: false, request: {} }
  calls.add(call)
  return call
}

function ring(message: CallMessage): void {
  if (announced(message.id)) return
  const call = cardFor(String(message.cid ?? ''), message.trunk ?? '', 'message')
  if (!call.line) play('message')
  call.message = message
  call.request.rphone = message.from
  call.notice.element.dataset.uid = String(message.id)
  draw(call)
}

/** Shows the softphone's controls on the card of a call. */
export function showLine(line: Line): { redraw(): void; close(): void } {
  const call = cardFor(line.number, line.label, 'line')
  call.line = line
  call.notice.element.dataset.session = line.session
  draw(call)
  return { redraw: () => draw(call), close: call.notice.close }
}

/** A card with controls stays until the softphone's call has ended too. */
function end({ id }: CallMessage): void {
  const call = announced(id)
  if (!call?.line) call?.notice.close()
}

/** Later details of a call show on the card and prefill the dispatcher's new request. */
function addDetails({ cmd, id, action, ...details }: CallMessage): void {
  const call = announced(id)
  if (!call?.message?.btn?.includes('newMRequest')) return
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
  else if (message.action === 'end_call') end(message)
}
