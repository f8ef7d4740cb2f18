import { html, nothing, type TemplateResult } from 'lit-html'
import { type Block, panel } from '../../../../../lib/page/panel.ts'
import { type Contract, is, Kind } from '../contract.ts'
import {
  contractPrice,
  dateWording,
  daysWording,
  grouped,
  paymentWording,
  priceLines,
  shownDate,
  typeWording,
} from './wording.ts'

const line = (content: Block) => (content ? html`<div>${content}</div>` : nothing)

export const conditionsPanel = (contract: Contract): TemplateResult =>
  panel(
    { title: 'Условия', icon: 'fas fa-scale-balanced' },
    html`<div class="contract-conditions">
      <div id="MoreContractInfo">${prices(contract)}</div>
      <div><div nm="pay_information">${paymentWording(contract) ?? html`Оплата: <i> - не указано - </i>`}</div></div>
      <div id="moreCInf">${term(contract)}</div>
      <div>${signer(contract)}</div>
      <div nm="invoice-list">${invoices(contract)}</div>
      <div>${acts(contract)}</div>
    </div>`,
  )

function prices(contract: Contract) {
  const total = contractPrice(contract)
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

/** An invoice or an act, green once it is paid or signed. */
const paper = (label: string, isSettled: boolean, state: string) =>
  html`<div class=${isSettled ? 'text-success' : 'text-danger'} title=${state}>
    <i class="fas fa-fw ${isSettled ? 'fa-check' : 'fa-hourglass-half'}" role="img" aria-label=${state}></i> ${label}
  </div>`

const papers = (heading: string, icon: string, entries: TemplateResult[]) =>
  entries.length
    ? html`<b><i class="fas fa-fw ${icon}" aria-hidden="true"></i> ${heading}</b>${entries}`
    : nothing

const invoices = ({ invoice }: Contract) =>
  papers(
    'Счета: ',
    'fa-file-invoice-dollar',
    (invoice || []).map(({ num, date, price, paid }) =>
      paper(
        `№${num} от ${shownDate(date)} (${price} руб.)`,
        Boolean(paid),
        paid ? `Счет оплачен ${shownDate(paid)}` : 'Счет не оплачен',
      ),
    ),
  )

const acts = ({ act }: Contract) =>
  papers(
    'Акты: ',
    'fa-file-signature',
    (act || []).map(({ num, date, signed }) => {
      const isSigned = Boolean(signed) && signed !== '0'
      return paper(`№${num} от ${shownDate(date)}`, isSigned, isSigned ? 'Подписан' : 'Не подписан')
    }),
  )
