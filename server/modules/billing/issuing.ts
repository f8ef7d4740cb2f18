/*
 * Creates acts and invoices from sent forms and recomputes the lines of existing acts. An act is
 * either typed by hand or formed for a contract from its unbilled protocols; an invoice is either
 * typed or made as a prepayment for requests. The checks throw before the first record is added,
 * so a refused form stores nothing. Formed lines carry protocol ids, which is how unbilled knows
 * to leave those protocols out next time.
 */
import {
  type Firm,
  isTicked,
  listOf,
  numberOf,
  Refusal,
  type Sent,
  type SentRecord,
  takes,
  textOf,
  today,
} from '#server/authoring.ts'
import { groupedBy } from '#server/samples/records.ts'
import { contracts } from '../contracts/contracts.ts'
import { acts, invoices, rowsOf } from './documents.ts'
import { periodOf, unbilled } from './feeds.ts'
import { inKopecks, itemLine, linesOf, protocolLine, sentItems, totalOf } from './lines.ts'

type Fields = Partial<SentRecord>

const refusal = (mess: string, field?: string) => new Refusal(400, { title: 'Ошибка', mess, field })

/**
 * Takes one more than the highest number. Text that is not a number counts as 0, so '7', '12a' and
 * '9' give '10', and an empty list gives '1'.
 */
const nextNumber = (numbers: string[]) => String(Math.max(0, ...numbers.map((one) => Number(one) || 0)) + 1)

const nextActNumber = (firm: Firm) => nextNumber([...firm.table(acts)].map(({ a_num }) => a_num))

const nextInvoiceNumber = (firm: Firm) => nextNumber([...firm.table(invoices)].map(({ i_num }) => i_num))

/** What a new act and a new invoice have in common. */
function sentDocument(firm: Firm, fields: Fields, dateField: string) {
  const [cid, aid] = [numberOf(fields.cid), numberOf(fields.aid)]
  if (!cid) throw refusal('Укажите заказчика', 'cid')
  // The contract must belong to the chosen customer; an unknown contract gives undefined here and
  // is refused too.
  if (firm.table(contracts).find(aid)?.cid !== cid) throw refusal('Укажите договор', 'aid')
  if (!fields[dateField]) throw refusal('Укажите дату', dateField)
  return { cid, aid, comment: textOf(fields.comment), lines: sentItems(fields.list) }
}

function formActs(firm: Firm, fields: Fields) {
  // This form sends the kind of period as periodType, while periodOf reads it from period.
  const [p_start, p_end] = periodOf({ ...fields, period: fields.periodType })
  if (!p_start || p_end < p_start) throw refusal('Укажите период')
  const client = numberOf(fields.client)
  const due = unbilled(firm, [p_start, p_end], numberOf(fields.state)).filter(
    ({ cid }) => !client || cid === client,
  )
  if (!due.length) throw refusal('За этот период нет протоколов, не вошедших в акты')
  const protocolsUnder = groupedBy(due, ({ aid }) => aid)
  // The Map leaves one entry for each contract, so several protocols under one contract share an
  // act. Numbers are taken inside the loop, after the previous act was added; taking them
  // beforehand would repeat the same number.
  const formed = [...new Map(due.map(({ aid, cid }) => [aid, cid]))].map(([aid, cid]) =>
    firm.table(acts).add({
      tp: 'laboratory',
      cid,
      aid,
      a_num: nextActNumber(firm),
      a_date: today(),
      p_start,
      p_end,
      lines: protocolsUnder(aid).map(({ id, prnum, price }) => protocolLine(id, prnum, price)),
    }),
  )
  return { ok: true, mess: `Сформировано актов: ${formed.length}` }
}

const commonNames = ['id', 'action', 'cid', 'aid', 'tp', 'comment', 'list']

export const addAct = takes(
  [...commonNames, 'a_num', 'a_date', 'add_invoce', 'periodType', 'month', 'from', 'to', 'state', 'client'],
  ({ fields, firm }) => {
    if (fields.action !== 'create') return formActs(firm, fields)
    const document = sentDocument(firm, fields, 'a_date')
    const day = textOf(fields.a_date)
    const a_num = textOf(fields.a_num) || nextActNumber(firm)
    const { id } = firm
      .table(acts)
      .add({ ...document, tp: 'manual', a_num, a_date: day, p_start: day, p_end: day })
    // The invoice repeats the act's customer, contract and lines and points back to it by id, so
    // the act has to be added first.
    if (isTicked(fields.add_invoce))
      firm.table(invoices).add({ ...document, act: id, tp: 1, i_num: nextInvoiceNumber(firm), i_date: day })
    return { ok: true, rows: rowsOf(firm, acts.path, [id]) }
  },
)

/** The prepayment for some requests. Here `cid` is the contract. */
function prepayment(firm: Firm, { cid, requestN, from }: Fields) {
  const contract = firm.table(contracts).find(numberOf(cid))
  const requests = listOf(requestN).flatMap((id) => firm.table('laboratory/requests').find(Number(id)) ?? [])
  if (!contract) throw refusal('Договор не найден')
  if (!requests.length) throw refusal('Отметьте хотя бы одну заявку')
  const { price_per, price_cht, price_full, price_sur, pay, pay_tp, prepay } = contract
  // The request's tp counts from 1 and picks the contract price at that place; a value outside 1
  // to 4 gives a price of 0.
  const whole = requests.map(({ id, tp, cnt }) =>
    itemLine(
      `Предоплата по заявке ${firm.captionOf('laboratory/requests', id)}`,
      Number(cnt),
      [price_per, price_cht, price_full, price_sur][Number(tp) - 1] ?? 0,
    ),
  )
  // Unless pay is 2 the whole price is asked. With pay_tp 1, prepay is a percentage, so 30 gives
  // 0.3; otherwise it is an amount, so 5000 of a total of 20000 gives 0.25. A zero total is
  // replaced by 1 to avoid dividing by zero.
  const share = pay !== 2 ? 1 : prepay / (pay_tp === 1 ? 100 : totalOf(whole) || 1)
  const lines = whole.map(({ item, count, price }) => itemLine(item, count, inKopecks(price * share)))
  return { cid: contract.cid, aid: contract.id, i_date: textOf(from) || today(), lines }
}

export const addInvoice = takes(
  [...commonNames, 'i_num', 'i_date', 'requestN', 'from'],
  ({ fields, firm }) => {
    const document =
      fields.action === 'add'
        ? { ...sentDocument(firm, fields, 'i_date'), tp: numberOf(fields.tp), i_date: textOf(fields.i_date) }
        : prepayment(firm, fields)
    const { id } = firm
      .table(invoices)
      .add({ ...document, i_num: textOf(fields.i_num) || nextInvoiceNumber(firm) })
    return { ok: true, rows: rowsOf(firm, invoices.path, [id]) }
  },
)

export const idsIn = (list: Sent | undefined) => listOf(list).map(Number)

/** Protocols get the present prices of their lifts; the sums of items are computed again. */
export const remakeActs = takes(['list'], ({ fields, firm }) => {
  for (const act of idsIn(fields.list).flatMap((id) => firm.table(acts).find(id) ?? [])) {
    const lines = linesOf(act).map((line) => {
      const price = Number(
        firm.table('laboratory/requests/data').find(line.protocol ?? 0)?.price ?? line.price,
      )
      // A product of 0 keeps the stored sum, so an item entered with a sum but no count or price
      // does not lose it.
      return { ...line, price, sum: inKopecks(line.count * price) || line.sum }
    })
    firm.table(acts).change(act.id, { lines })
  }
  return { ok: true }
})
