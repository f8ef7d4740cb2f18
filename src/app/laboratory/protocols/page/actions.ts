/*
 * Builds the status badge and the header buttons of a protocol's page from the current record.
 * Which buttons appear depends on the status, the settings and the user's role. Those that change
 * the status run through one shared lock on the page, so that two such steps don't overlap. The
 * lock asks for a redraw when it closes and when it opens, which updates the look of the buttons.
 */
import { html, nothing } from 'lit-html'
import '../../../../assets/styles/pages/record.css'
import { outside } from '#lib/config.ts'
import { data, isOn } from '#lib/data/settings.ts'
import { type Block, renderBlock } from '#lib/page/panel.ts'
import { isAdministrator } from '#lib/session/session.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { pageStatuses, Status } from '../../codes.ts'
import { printButton } from '../printing/page-button.ts'
import { signButton } from '../signing/page-buttons.ts'
import { backStatus, deleteProtocol, isnull, mayDelete, mayStepBack } from './lifecycle/back.ts'
import { nextstep, steps } from './lifecycle/steps.ts'
import { showMaintenance } from './panels/maintenance.ts'
import { sendPosition } from './panels/position.ts'
import type { ProtocolPage } from './protocol-page.ts'

/**
 * A status without an entry gives an empty template, so the header still renders.
 */
export function statusLabel(status: number) {
  const code = pageStatuses.get(status)
  if (!code) return html``
  return html`<span class="status-badge ${code.color ?? ''}">
    <i nm="pstatico" class=${code.icon ?? 'fas fa-plus'} aria-hidden="true"></i><span nm="pstat">${code.label}</span>
  </span>`
}

/** The buttons of the page's header: first those about the document, then those that change its status. */
export const actions = (page: ProtocolPage) =>
  html`${renderBlock([documentActions(page), statusActions(page)])}`

function documentActions(page: ProtocolPage): Block {
  const { protocol } = page
  // Read anew at each rendering, since the record is replaced when the server's fields change.
  const { outId, gps, status, fgisid } = protocol.record
  const viewer = outside('accreditationRegistry')
  const isInRegistry = status === Status.sent || status === Status.published
  const desk = [
    { name: 'Заявки', action: () => showMaintenance(protocol, 'r') },
    { name: 'Жалобы', action: () => showMaintenance(protocol, 'c') },
  ]
  // An entry whose condition fails is false or undefined and keeps its place in the list. The
  // kind's own buttons are missing until the kind has loaded. A missing outId becomes NaN, which
  // is not above 0, so the menu stays out.
  return [
    protocol.kind?.actions?.(),
    status >= Status.approved && signButton(page, 'ESign'),
    printButton(protocol),
    Number(outId) > 0 &&
      html`<span id="mrBtn">${menuButton({ title: 'Заявки и жалобы по лифту', icon: 'fas fa-wrench' }, desk)}</span>`,
    isOn(data.sets.laboratory?.prot_ctrl_gps) &&
      html`<button type="button" id="GPS_Tracker" class="btn btn-secondary" title="Геолокация" @click=${() => sendPosition(protocol)}>
        <i class="fas fa-location-dot" aria-hidden="true"></i>
        <span class="c-green">${Number(gps?.count) ? 'Изменить' : 'Отметиться'}</span>
      </button>`,
    isInRegistry &&
      Boolean(viewer && fgisid) &&
      html`<a id="FGISLink" class="btn btn-secondary" href="${viewer}rpi/view/${Number(fgisid)}/requisites" target="_blank" rel="noopener">
        <i class="fas fa-arrow-up-right-from-square" aria-hidden="true"></i> ФГИС
      </a>`,
  ]
}

/**
 * The label is the visible text. A button with only an icon gives a hint instead, which then also
 * serves as its accessible name.
 */
interface StatusButton {
  id: string
  icon: string
  label?: string
  hint?: string
  look?: string
  run(page: ProtocolPage): Promise<unknown>
}

function statusActions(page: ProtocolPage): Block {
  const { status } = page.protocol.record
  // A status without a next step has no entry here, and the button for it is left out below.
  const step = steps[status]

  // The buttons only get a class while a step runs and still receive clicks, so the check of the
  // flag is what stops a second run. The flag is set before the first wait, and finally clears it
  // after a failed step too; otherwise the buttons would stay blocked.
  async function exclusively(run: StatusButton['run']): Promise<void> {
    if (page.isStepping) return
    page.isStepping = true
    page.protocol.redraw()
    await run(page).finally(() => {
      page.isStepping = false
      page.protocol.redraw()
    })
  }

  const button = ({ id, icon, label, hint, look = 'btn-secondary', run }: StatusButton) =>
    html`<button type="button" id=${id} class="btn ${look} ${page.isStepping ? 'disabled' : ''}"
      title=${hint ?? nothing} aria-label=${label ?? hint} @click=${() => exclusively(run)}>
      <i class="fas ${icon}" aria-hidden="true"></i> <span class="txt">${label}</span>
    </button>`

  // Resetting the status needs an administrator and a status above onApproval, so at onApproval
  // itself the button is absent. Deleting and stepping back are decided here by the status alone.
  return [
    mayDelete(status) &&
      button({ id: 'sysDelThisReq', icon: 'fa-trash', hint: 'Удалить протокол', run: deleteProtocol }),
    status > Status.onApproval &&
      isAdministrator() &&
      button({ id: 'NullStatus', icon: 'fa-eraser', hint: 'Обнулить статус', run: isnull }),
    mayStepBack(status) &&
      button({
        id: 'BackStatus',
        icon: 'fa-rotate-left',
        label: status === Status.cancelled ? 'в работу' : 'Вернуть',
        run: backStatus,
      }),
    step &&
      button({
        id: 'NextStatus',
        icon: 'fa-arrow-right',
        label: step.label,
        look: 'btn-primary',
        run: nextstep,
      }),
  ]
}
