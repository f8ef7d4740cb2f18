/*
 * Turns the state of a protocol page into its header and content. `drawProtocol` hands title,
 * status and actions to the page header, then renders the body: a bar with tabs and save button,
 * and below it one pane for each tab. The main tab comes first, followed by those of the loaded
 * kind.
 */
import { html, noChange, nothing, render } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { ChangeTitle } from '#lib/page/header.ts'
import { panel, renderBlock } from '#lib/page/panel.ts'
import type { Visit } from '#lib/visit.ts'
import { Status } from '../../codes.ts'
import { mainTabName, type ProtocolTab } from '../running-kind.ts'
import { actions, statusLabel } from './actions.ts'
import { mainTab } from './main-tab.ts'
import type { ProtocolPage } from './protocol-page.ts'
import { saveButton, saveFailure } from './save-button.ts'
import { tabBar } from './tab-bar.ts'

export const description = 'Формирование протокола'

/** The one place that draws the page from its protocol. */
export function drawProtocol(page: ProtocolPage, pageVisit: Visit): void {
  const { protocol, element } = page
  // Behind the lock screen the header belongs to another page.
  if (!element.isConnected) return
  const { status, address_txt, idnum } = protocol.record
  const d = [description, address_txt, idnum && `лифт ${idnum}`].filter(Boolean).join(' · ')
  ChangeTitle({ d, status: statusLabel(status), actions: actions(page) }, pageVisit)
  // Keyed by the protocol object: when another protocol is drawn into the same element, its DOM is
  // built afresh and inherits no input state.
  render(keyed(protocol, body(page)), element)
}

function body(page: ProtocolPage) {
  const { protocol } = page
  const main: ProtocolTab = {
    id: 'list-main',
    sname: mainTabName,
    ico: 'fas fa-house',
    view: () => mainTab(page),
  }
  const tabs = [main, ...(protocol.kind?.tabs() ?? [])]
  // The remembered tab may belong to a table that is not loaded yet or that this kind lacks. The
  // main tab then stands in, but `protocol.tab` stays as it is, so the wanted table opens by
  // itself once the kind has brought it.
  const open = tabs.find(({ id }) => id === protocol.tab) ?? main
  return html`<div class="protocol-bar" ?hidden=${protocol.record.status === Status.new}>
      ${tabBar(protocol, tabs, open)} ${saveButton(protocol)} ${saveFailure(protocol)}
    </div>
    ${isKindMissing(page) ? noTables : nothing}
    <div class="tab-content prtcontent">
      ${repeat(
        tabs,
        ({ id }) => id,
        (tab) => pane(tab, tab === open),
      )}
    </div>`
}

/** Only the open pane is drawn: a typed digit costs one table, however many the protocol has. */
const pane = ({ id, title, view }: ProtocolTab, isOpen: boolean) =>
  html`<div class="tab-pane ${isOpen ? 'active' : ''}" role="tabpanel" id=${id}>
    ${isOpen ? (title ? panel(title, html`<div class="dinf">${renderBlock(view())}</div>`) : renderBlock(view())) : noChange}
  </div>`

/**
 * A new protocol has no tables and a running load may still bring them, so neither counts as
 * missing. What remains is a load that ended without a kind, also by failure.
 */
const isKindMissing = ({ protocol, isKindLoading }: ProtocolPage) =>
  protocol.record.status !== Status.new && !protocol.kind && !isKindLoading

const noTables = html`<p class="record-warning">
  <i class="fas fa-triangle-exclamation text-warning" aria-hidden="true"></i>
  <span>Таблицы и акт этого протокола недоступны. Записанные в них данные остаются без изменений.</span>
</p>`
