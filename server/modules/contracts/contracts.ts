import {
  date,
  entity,
  type Firm,
  flag,
  number,
  numberOf,
  Refusal,
  reference,
  russianDate,
  takes,
  text,
  today,
} from '#server/authoring.ts'
import { documentsUnder } from '../billing/documents.ts'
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

/** The laboratory's requests under a contract or an agreement. */
export const requestsUnder = (firm: Firm, field: 'aid' | 'agrid', id: number) =>
  firm
    .table('laboratory/requests')
    .pointingAt(field, id)
    .map(({ id, dsing, cnt = 0, tp = 0 }) => ({ id, date: russianDate(String(dsing)), cnt, tp }))

export const contracts = entity({
  path: 'customers/contracts',
  actions: {
    list: 'rows',
    info: (contract, { firm }) => ({
      res: {
        ...contract,
        ...documentsUnder(firm, contract.id),
        scan: contract.scan_file || null,
        requests: requestsUnder(firm, 'aid', contract.id).map(({ cnt, ...request }) => ({
          ...request,
          sum: cnt,
        })),
      },
    }),
    add: true,
    edit: 'formIfMultipart',
    download: true,
    removeFile: true,
  },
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
    // The card's marks are numbers, not flags: the editor's form lacks them and must not clear them.
    ch_sg: number(), // signed
    ch_ho: number(), // the paper copy has come back
    ch_gc: number(), // state contract
    ch_fn: number(), // completed
    ch_arch: number(), // archived
    comment: text(),
    scan_file: text(),
    act_form: text(), // its own Word form for acts
    edo_status: number(), // in the electronic document exchange
    edo: text(), // its id there
  },
  attachments: true,
  caption: ({ cnum, dsing }) => `№ ${cnum} от ${russianDate(dsing)}`,
  entry: ({ cid }, firm) => ({ hint: firm.captionOf(counterparties.path, cid) }),
  search: ['cnum', 'cid', 'comment'],
  joins({ cid, dstart, dend, price_per, price_cht, price_full, price_sur, scan_file }, firm) {
    const {
      cname = '',
      fullcname = '',
      phone = '',
      edo_id = '',
      ogrn = '',
      inn = '',
    } = firm.table(counterparties).find(cid) ?? {}
    const price = price_per || price_cht || price_full || price_sur
    return {
      sts: statusOn(today(), dstart, dend),
      price,
      scan: scan_file ? 1 : 0,
      cname,
      fullcname,
      phone,
      edo_id,
      ogrn,
      inn,
    }
  },
  check({ cid, cnum, dsing, dstart, dend }, { firm }) {
    if (!firm.table(counterparties).find(cid)) throw new Refusal(400, { mess: 'Не указан контрагент' })
    if (!cnum.trim()) throw new Refusal(400, { mess: 'Укажите номер договора', field: 'cnum' })
    if (!dsing) throw new Refusal(400, { mess: 'Укажите дату подписания', field: 'dsing' })
    if (dend && dend < dstart)
      throw new Refusal(400, { mess: 'Договор кончается раньше, чем начинается', field: 'dend' })
  },
  samples: sampleContracts,
})

export const latestContracts = takes(['mc'], ({ fields, firm }) => ({
  res: firm
    .table(contracts)
    .pointingAt('mc', numberOf(fields.mc))
    .toSorted((one, other) => other.dsing.localeCompare(one.dsing) || other.id - one.id)
    .slice(0, 5)
    .map(({ cnum, dsing }) => ({ cnum, dsing })),
}))
