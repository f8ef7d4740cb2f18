import { date, entity, flag, number, reference, russianDate, text, today } from '../../authoring.ts'
import { counterparties } from '../customers/counterparties.ts'
import { sampleContracts } from './samples.ts'

/** What a contract sets and an agreement may change. */
export const conditions = {
  quan: number(), // number of lifts
  price_per: number(), // price per lift: periodic assessment
  price_cht: number(), // partial
  price_full: number(), // full
  price_sur: number(), // examination
}

export const ContractStatus = { inForce: 0, expired: 1, notYetInForce: 2 } as const

/** A contract without an end date never expires. */
export function statusOn(day: string, dstart: string, dend: string) {
  if (day < dstart) return ContractStatus.notYetInForce
  return dend && dend < day ? ContractStatus.expired : ContractStatus.inForce
}

export const contracts = entity({
  path: 'customers/contracts',
  // The editor has none of the card's flags, so a save must leave them alone.
  actions: { list: 'rows', info: 'res', add: true, edit: 'patch', download: true, removeFile: true },
  engineerMay: ['read'],
  fields: {
    cid: reference('customers'),
    cnum: text(), // number
    dsing: date(), // signed on
    dstart: date(),
    dend: date(),
    tp: number(), // a `ContractKind`
    mc: reference('system/sys/orgs'), // our own organisation
    ...conditions,
    kp: text(), // the commercial proposal it was made from
    signed: reference('customers/users'), // who signs for the counterparty
    signed_info: text(), // and on what ground
    pay: number(), // 1 prepayment, 2 partial prepayment, 3 payment afterwards
    pay_tp: number(), // unit of `prepay`: 1 per cent, 2 roubles
    prepay: number(),
    ctp: number(), // 0 periodic, 1 one-off
    cntp: number(), // term of a one-off contract: 0 working days, 1 calendar days, 5 a fixed date
    cndd: number(), // the term in days
    cnpay: flag(), // the term counts from payment
    cndat: date(), // end of the term
    notctrl: flag(), // is not monitored
    ch_sg: flag(), // signed
    ch_ho: flag(), // the paper copy has come back
    ch_gc: flag(), // state contract
    ch_fn: flag(), // completed
    ch_arch: flag(), // archived
    comment: text(),
    edo_status: number(), // in the electronic document exchange
  },
  attachments: true,
  caption: ({ cnum, dsing }) => `№ ${cnum} от ${russianDate(dsing)}`,
  entry: ({ cid }, firm) => ({ hint: firm.captionOf(counterparties.path, cid) }),
  search: ['cnum', 'cid', 'comment'],
  joins({ cid, dstart, dend, price_per, price_cht, price_full, price_sur }, firm) {
    const {
      cname = '',
      fullcname = '',
      phone = '',
      edo_id = '',
      ogrn = '',
      inn = '',
    } = firm.table(counterparties).find(cid) ?? {}
    const price = price_per || price_cht || price_full || price_sur
    return { sts: statusOn(today(), dstart, dend), price, cname, fullcname, phone, edo_id, ogrn, inn }
  },
  samples: sampleContracts,
})
