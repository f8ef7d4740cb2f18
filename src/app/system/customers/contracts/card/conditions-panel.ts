/*
 * Shows what was agreed in a contract: prices, payment, term and signer, followed by its invoices
 * and acts. The texts come from the wording functions, which give undefined or an empty list where
 * there is nothing to say, and `line` turns the gaps into nothing.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { type Block, panel } from '#lib/page/panel.ts'
import type { Card } from '#lib/record/record-page.ts'
import { contractActs, contractInvoices, prepaymentButton } from '../../billing/on-contract.ts'
import { type Contract, is, Kind } from '../contract.ts'
import {
  contractPrice,
  dateWording,
  daysWording,
  grouped,
  paymentWording,
  priceLines,
  typeWording,
} from './wording.ts'

/**
 * Falsy content leaves no empty `div` behind, which lets callers write optional lines as
 * `condition && text`.
 */
const line = (content: Block) => (content ? html`<div>${content}</div>` : nothing)

export const conditionsPanel = (contract: Contract, card: Card<Contract>): TemplateResult =>
  panel(
    { title: 'Условия', icon: 'fas fa-scale-balanced' },
    html`<div class="contract-conditions">
      <div id="MoreContractInfo">${prices(contract)}</div>
      <div><div nm="pay_information">${paymentWording(contract) ?? html`Оплата: <i> - не указано - </i>`}</div>${prepaymentButton(contract, card)}</div>
      <div id="moreCInf">${term(contract)}</div>
      <div>${signer(contract)}</div>
      <div nm="invoice-list">${contractInvoices(contract)}</div>
      <div>${contractActs(contract)}</div>
    </div>`,
  )

function prices(contract: Contract) {
  const total = contractPrice(contract)
  // Compared with undefined because 0 is also a result: a single price of 5000 without a lift
  // count still prints a total of 0.
  return [
    ...priceLines(contract),
    total !== undefined && html`<b>Цена контракта:</b> ${grouped(total)} руб.`,
  ].map(line)
}

function term(contract: Contract) {
  const days = daysWording(contract)
  return [
    is(contract.tp, Kind.supply) && ' Договор поставки ',
    typeWording(contract),
    Number(contract.cnpay) ? html`${days} <i>(с момента оплаты)</i>` : days,
    dateWording(contract),
  ].map(line)
}

const signer = ({ signed_txt, signed_info }: Contract) =>
  [signed_txt && `Подписал: ${signed_txt}`, signed_info && `На основании: ${signed_info}`].map(line)
