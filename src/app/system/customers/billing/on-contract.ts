/*
 * Draws what a contract's card shows of its billing: the invoices and acts already made, a button
 * for a prepayment invoice and a button for the electronic exchange. Invoices and acts are first
 * turned into the same `Entry`, with a label and a settled state, and `entry` then draws either
 * kind alike. The two buttons appear only when the contract's state calls for them.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import type { Card } from '#lib/record/record-page.ts'
import { phrase } from '#lib/text/phrase.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { isExchangeOn } from '../connections.ts'
import { grouped, shownDate } from '../contracts/card/wording.ts'
import { type Contract, is, Kind, Pay } from '../contracts/contract.ts'
import { contractListBtn, type Exchanged, hasStatus } from '../exchange/menus.ts'
import { isWaiting } from '../exchange/operations.ts'
import { stateIcons, waitingIcon } from '../exchange/state.ts'
import { askPrepayment } from './dialogs/prepayment.ts'
import { act, type DocumentKind, downloadItems, invoice } from './documents.ts'
import { paymentDate } from './rules.ts'

interface Entry {
  /**
   * Gives the id for the downloads and the status for the exchange icons.
   */
  document: Exchanged
  label: string
  /** Paid, or signed; `state` says so in words. */
  isSettled: boolean
  state: string
}

function entry(contract: Contract, kind: DocumentKind, { document, label, isSettled, state }: Entry) {
  const { type } = kind
  // A function, so the entries are worked out when it is called and not while the line is drawn.
  // The separator comes only with exchange entries, so it never ends the menu.
  const menu = () => {
    const exchange = contractListBtn(contract, document, type)
    return [
      ...downloadItems(kind, [document.id], 'Скачать'),
      ...(exchange.length ? ['separator' as const, ...exchange] : []),
    ]
  }
  // Both are needed for the status icons: a connected exchange and a status on the document.
  // Otherwise the place goes to `waitingIcon`, which is given only the type and the id.
  const showsStatus = isExchangeOn() && hasStatus(document)
  return html`<div class="d-flex align-items-center gap-2 mt-1" data-uid="${type}-${document.id}">
    ${menuButton({ title: `Действия: ${label}`, icon: 'fas fa-download', look: 'btn-sm btn-white flex-shrink-0' }, menu)}
    <span class=${isSettled ? 'text-success' : 'text-danger'} title=${state}>
      <i class="fas fa-fw ${isSettled ? 'fa-check' : 'fa-hourglass-half'}" role="img" aria-label=${state}></i> ${label}
    </span>
    <span class="edoInfo text-nowrap">${showsStatus ? stateIcons(type, document) : waitingIcon(type, document.id)}</span>
  </div>`
}

/**
 * Without entries the heading is left out too.
 */
const block = (heading: string, icon: string, entries: TemplateResult[]) =>
  entries.length
    ? html`<b><i class="fas fa-fw ${icon}" aria-hidden="true"></i> ${heading}</b>${entries}`
    : nothing

export const contractInvoices = (contract: Contract) =>
  block(
    'Счета: ',
    'fa-file-invoice-dollar',
    (contract.invoice || []).map((document) => {
      // Values such as '0000-00-00' come back as an empty string, which makes the invoice unpaid
      // both in colour and in words.
      const paid = paymentDate(document.paid)
      return entry(contract, invoice, {
        document,
        label: phrase`№${document.num} от ${shownDate(document.date)} (${grouped(document.price ?? 0)} руб.)`,
        isSettled: Boolean(paid),
        state: paid ? `Счет оплачен ${shownDate(paid)}` : 'Счет не оплачен',
      })
    }),
  )

export const contractActs = (contract: Contract) =>
  block(
    'Акты: ',
    'fa-file-signature',
    (contract.act || []).map((document) => {
      // The string '0' is truthy, so it needs its own test; null, 0 and an empty string are caught
      // by `Boolean`.
      const isSettled = Boolean(document.signed) && document.signed !== '0'
      return entry(contract, act, {
        document,
        label: phrase`№${document.num} от ${shownDate(document.date)}`,
        isSettled,
        state: isSettled ? 'Подписан' : 'Не подписан',
      })
    }),
  )

export function prepaymentButton(contract: Contract, card: Card<Contract>) {
  const { pay, tp } = contract
  // A prepayment is due while the contract has no invoice at all; a missing list counts as none.
  // The first invoice of whatever purpose therefore takes the button away.
  const isDue = (is(pay, Pay.inAdvance) || is(pay, Pay.partlyInAdvance)) && !contract.invoice?.length
  if (!isDue || is(tp, Kind.supply)) return nothing
  return html`<button
    type="button"
    nm="prePay_btn"
    class="btn btn-sm btn-danger mt-1"
    title="Создать счет на предоплату"
    gac="${invoice.path}/add"
    @click=${() => askPrepayment(contract, card.reload)}
  ><i class="fas fa-plus" aria-hidden="true"></i> Счет</button>`
}

/** Sends the contract itself, and follows it through the exchange. */
export function exchangeButton(contract: Contract) {
  // The contract stands in both places: as the owner and as the document to be exchanged.
  const entries = contractListBtn(contract, contract, 'contract')
  const isBusy = isWaiting('contract', contract.id)
  const icon = isBusy ? 'fas fa-spinner fa-spin' : 'fas fa-file-signature'
  // While the contract is waiting the button stays, with a spinner, even if there is nothing to
  // choose. With neither entries nor waiting the result is `false`, not a template.
  return (entries.length > 0 || isBusy) && menuButton({ label: 'ЭДО', icon }, entries)
}
