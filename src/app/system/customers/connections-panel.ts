/*
 * Draws the panel with two buttons that show whether the electronic exchange and the automatic
 * import are on, and that open their settings. The state lives in the shared settings:
 * `takeConnections` writes it from a reply, and each drawing reads it afresh. The panel redraws
 * itself whenever that state changes during the visit.
 */
import { html, render } from 'lit-html'
import { data, isOn } from '#lib/data/settings.ts'
import { isRecord } from '#lib/form/values.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import type { Reply } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { openAutoImport } from './billing/statements/auto-import.ts'
import { isExchangeOn, setConnections, whenConnectionsChange } from './connections.ts'
import { openAccount } from './exchange/account.ts'

/** Takes the state from the settings tab's reply, which is newer than the settings tree. */
export function takeConnections({ res }: Reply): void {
  // A reply whose `res` isn't a record leaves the known state alone. Within a record, '1' is on,
  // while '0', null or a missing field is off.
  if (isRecord(res))
    setConnections({ sbis: Number(res.sbis) > 0, autoImportBankReport: Number(res.autoImportBankReport) > 0 })
}

/**
 * Green for what is already connected.
 */
const look = (isConnected: boolean) => (isConnected ? 'btn-success' : 'btn-primary')

function buttons(visit: Visit) {
  const importsItself = isOn(data.sets.customers?.autoImportBankReport)
  return html`<button type="button" class="sbisBtn btn ${look(isExchangeOn())}" @click=${() => openAccount(visit)}>
      <i class="fas fa-file-signature" aria-hidden="true"></i> ${isExchangeOn() ? 'Настройка СБИС' : 'Подключить СБИС'}
    </button>
    <button type="button" class="autoLoadInv btn ${look(importsItself)}" @click=${openAutoImport}>
      <i class="fas fa-building-columns" aria-hidden="true"></i> Автоимпорт выписок: ${importsItself ? 'включен' : 'выключен'}
    </button>`
}

export const connectionsPanel: Embeddable = {
  id: 'CustomersConnections',
  // Gives only the empty container; `enter` fills it once it is on the page.
  view: () =>
    panel(
      { title: 'Подключения', icon: 'fas fa-plug' },
      html`<div id="CustomersConnections" class="d-flex flex-wrap gap-2"></div>`,
    ),
  enter(visit, element) {
    const draw = () => render(buttons(visit), element.querySelector<HTMLElement>('#CustomersConnections')!)
    // Bound to the visit, and set up before the first drawing, so that no change falls between the
    // two.
    whenConnectionsChange(draw, visit)
    draw()
  },
}
