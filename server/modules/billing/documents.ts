/*
 * Defines the acts and invoices of a customer. Both keep their lines in one secret field: `info`
 * reads them from the table, and the `saved` hooks write them back from the sent `list`. For other
 * views `joins` adds the customer, the contract and totals worked out from the lines. The entities
 * share fields and settings and differ in how lines are shown: a laboratory act lists protocols,
 * while manual acts and invoices have items.
 */
import {
  date,
  entity,
  type Firm,
  flag,
  number,
  Refusal,
  type Row,
  record,
  reference,
  russianDate,
  text,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { shownRow } from '#server/engine/records/shown.ts'
import { asItems, linesOf, repriced, sentItems, totalOf } from './lines.ts'
import { sampleActs, sampleInvoices } from './samples.ts'

const commonFields = {
  cid: reference('customers'),
  aid: reference('customers/contracts'),
  comment: text(),
  edo_status: number(),
  edo: text(), // its id at the exchange operator
  lines: { ...record(), secret: true }, // only `info` gives them, as `list` or `items`
}

/**
 * A document whose customer or contract is gone still gets a row, with empty texts in their place.
 */
function joins(document: { cid: number; aid: number; lines: Value }, firm: Firm) {
  const customer: Values = firm.table('customers').find(document.cid) ?? {}
  const { cname = '', ogrn = '', inn = '', edo_id } = customer
  // Many documents can share a contract, so its shown form is cached. The key needs the id, or
  // documents would get each other's contracts.
  const contract = firm.cached(`shown contract ${document.aid}`, () =>
    firm.table('customers/contracts').shown(document.aid),
  )
  const { cnum = '', dsing = '', dstart = '', dend = '', sts = 0 }: Values = contract ?? {}
  const lines = linesOf(document)
  // The lines themselves stay secret, so lists get their number and sum instead. Both are derived
  // and can't drift from the lines.
  const totals = { c_list: lines.length, i_price: totalOf(lines) }
  return { cname, ogrn, inn, edo_connect: Boolean(edo_id), cnum, dsing, dstart, dend, sts, ...totals }
}

/**
 * `list` isn't a field of either entity, so it has to be allowed here for the `saved` hooks to
 * receive it.
 */
const common = {
  attachments: 'ufiles',
  paths: { download: 'file' },
  alsoTakes: ['list'],
  joins,
  joinedAs: { dsing: date(), dstart: date(), dend: date() },
}

const storedLines = (firm: Firm, path: string, id: number) =>
  linesOf({ lines: firm.table(path).find(id)?.lines })

/**
 * The act stores just the protocol's id and its price. Number, dates and address are looked up in
 * the laboratory's data on each call, so later corrections there show up in the act.
 */
function protocolsOf(firm: Firm, id: number) {
  return storedLines(firm, 'customers/acts', id).map(({ protocol = 0, price }) => {
    const lift = firm.table('laboratory/requests/data').shown(protocol)
    const { prnum, pdate, tdate, tp: ptp, address_txt: address, front, idnum }: Values = lift ?? {}
    return { id: protocol, prnum, pdate, tdate, ptp, address, front, idnum, price }
  })
}

/**
 * The field's name goes back with the refusal, so the form can point to the empty date.
 */
function demandDate(day: string, field: string) {
  if (!day) throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите дату', field })
}

export const acts = entity({
  ...common,
  path: 'customers/acts',
  actions: {
    list: 'rows',
    info: (act: Row, { firm }) => ({
      ...act,
      sname: act.cname,
      ...(act.tp === 'laboratory'
        ? { list: protocolsOf(firm, act.id) }
        : { items: storedLines(firm, 'customers/acts', act.id) }),
    }),
    edit: 'patch',
    download: true,
  },
  fields: {
    ...commonFields,
    tp: text(), // `laboratory` lists protocols, `manual` items
    a_num: text(),
    a_date: date(),
    p_start: date(), // the period that it covers
    p_end: date(),
    signed: flag(),
  },
  search: ['a_num', 'cid', 'aid', 'comment'],
  check: ({ a_date }) => demandDate(a_date, 'a_date'),
  saved(act, { fields: { list }, firm }) {
    // Without a `list` the stored lines stay as they are; an empty list is not the same and goes
    // on to the next step.
    if (list === undefined) return
    // A laboratory act starts from its stored lines and combines them with the sent list, while
    // the items of a manual act come from the list alone.
    const lines = act.tp === 'laboratory' ? repriced(linesOf(act), list) : sentItems(list)
    firm.table('customers/acts').change(act.id, { lines })
  },
  caption: ({ a_num, a_date }) => `Акт № ${a_num} от ${russianDate(a_date)}`,
  samples: sampleActs,
})

export const invoices = entity({
  ...common,
  path: 'customers/invoice',
  actions: {
    list: 'rows',
    info: (invoice: Row, { firm }) => ({
      ...invoice,
      sname: invoice.cname,
      list: asItems(storedLines(firm, 'customers/invoice', invoice.id)),
    }),
    edit: 'patch',
    download: true,
  },
  fields: {
    ...commonFields,
    tp: number(), // 0 prepayment, 1 final settlement
    i_num: text(),
    i_date: date(),
    paid: date(),
    act: number(), // the act that it was issued with
  },
  search: ['i_num', 'cid', 'aid', 'comment'],
  check: ({ i_date }) => demandDate(i_date, 'i_date'),
  // As with acts, a missing `list` leaves the lines alone.
  saved({ id }, { fields: { list }, firm }) {
    if (list !== undefined) firm.table('customers/invoice').change(id, { lines: sentItems(list) })
  },
  caption: ({ i_num, i_date }) => `Счет № ${i_num} от ${russianDate(i_date)}`,
  // The hint shows the sum in Russian notation, which tells apart invoices with similar captions.
  entry: (invoice) => ({ hint: `${totalOf(linesOf(invoice)).toLocaleString('ru')} руб.` }),
  samples: sampleInvoices,
})

/** What a contract's record tells of its acts and invoices. */
export const documentsUnder = (firm: Firm, aid: number) => ({
  act: firm
    .table(acts)
    .pointingAt('aid', aid)
    .map(({ id, a_num, a_date, signed, edo_status, edo }) => ({
      id,
      num: a_num,
      date: a_date,
      signed,
      edo_status,
      edo,
    })),
  invoice: firm
    .table(invoices)
    .pointingAt('aid', aid)
    .map(({ id, i_num, i_date, paid, edo_status, edo, lines }) => ({
      id,
      num: i_num,
      date: russianDate(i_date),
      price: totalOf(linesOf({ lines })),
      paid: russianDate(paid),
      edo_status,
      edo,
    })),
})

/** The records as rows of their list. */
export const rowsOf = (firm: Firm, path: string, ids: number[]) =>
  ids.map((id) => shownRow(firm.table(path).find(id)!, firm.table(path)))
