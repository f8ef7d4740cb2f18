import { html, nothing } from 'lit-html'
import { codeIcon } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import type { Card } from '#lib/record/record-page.ts'
import type { Row } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { isExchangeOn, whenConnectionsChange } from '../connections.ts'
import { exchangeStatuses } from '../exchange-statuses.ts'
import type { Exchanged } from './menus.ts'
import { documentChanged, type ExchangedType, isWaiting, sentInPairs, waitingChanged } from './operations.ts'

const waiting = { label: 'Ожидание ответа ЭДО', icon: 'fas fa-spinner fa-spin', color: 'text-secondary' }

export const waitingIcon = (type: ExchangedType, id: Row['id']) =>
  isWaiting(type, id) ? codeIcon(waiting) : nothing

/** The status as its icon, or as the bare code that the table lacks; beside it the sign of a request under way. */
export function stateIcons(type: ExchangedType, { id, edo_status }: Exchanged) {
  const status = exchangeStatuses.get(edo_status || 0)
  return html`${status ? codeIcon(status) : edo_status}${waitingIcon(type, id)}`
}

export const statusColumn = (type: ExchangedType) =>
  column.coded<Exchanged>('edo_status', 'ЭДО Статус', exchangeStatuses, {
    show: 'icon',
    width: 100,
    hidden: !isExchangeOn(),
    cell: (row) => stateIcons(type, row),
  })

/** Keeps the rows of a list in step with the exchange, whichever page started the requests. */
export function followInRows(type: ExchangedType, list: ListFace, visit: Visit): void {
  waitingChanged.on((changed) => changed.type === type && list.patch(changed.id, {}), visit)
  documentChanged.on((changed) => {
    if (changed.type !== type) return
    // Also after a reply without the row the document may have been sent.
    if (changed.rows.length) changed.rows.forEach(list.update)
    else list.reload()
  }, visit)
  if (type !== 'contract') sentInPairs.on((sent) => sent !== type && list.reload(), visit)
}

/** The status column comes and goes with the operator's account. */
export function followAccount(list: ListFace, visit: Visit): void {
  let wasOn = isExchangeOn()
  if (!wasOn) list.showColumn('edo_status', false)
  whenConnectionsChange(() => {
    if (wasOn !== isExchangeOn()) list.showColumn('edo_status', !wasOn)
    wasOn = isExchangeOn()
  }, visit)
}

export function followOnCard<R>({ redraw, reload, visit }: Card<R>): void {
  waitingChanged.on(redraw, visit)
  documentChanged.on(reload, visit)
}
