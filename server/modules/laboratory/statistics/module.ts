/*
 * Registers the charts and the pay calculation. With the action `my` a caller gets his own
 * figures; any other call needs the right, and makes a sheet for one month that is kept and
 * answered with an id. A later call sends that id as `sid` to fetch the file.
 */
import {
  defineModule,
  demandRight,
  type Firm,
  Refusal,
  sheet,
  storedFile,
  takes,
  textOf,
} from '#server/authoring.ts'
import { groupedBy } from '#server/samples/records.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { problemsStat, workloadOnStaff, workProgress } from './charts.ts'

const path = 'laboratory/statistics'

/** A specialist earns this share of the price of each protocol that was approved in the month. */
const share = 0.3

const approvedIn =
  (month: string) =>
  ({ pdate, pstat }: { pdate: string; pstat: number }) =>
    pdate.startsWith(month) && pstat >= Status.approved && pstat !== Status.revoked

function salaries(firm: Firm, month: string) {
  const approved = [...firm.table(lifts)].filter(approvedIn(month))
  const approvedOf = groupedBy(approved, ({ sip }) => sip)
  return [...new Set(approved.map(({ sip }) => sip))].map((sip) => {
    // Rounding comes after the sum: two protocols at 1001 give 600.6 and so 601, where rounding
    // each would give 600.
    const sum = approvedOf(sip).reduce((total, { price }) => total + price, 0)
    return [firm.captionOf('system/users', sip), approvedOf(sip).length, sum, Math.round(sum * share)]
  })
}

/** What a specialist has earned in the last month and in this one, and what the protocols on approval will add. */
function ownPay(firm: Firm, uid: number) {
  const own = firm.table(lifts).pointingAt('sip', uid)
  const earned = (protocols: { price: number }[]) =>
    Math.round(protocols.reduce((total, { price }) => total + price, 0) * share)
  const month = (ago: number) => {
    // Starting from day 1 keeps the step back within the right month: from 31 March it would
    // otherwise land in March again. In January, one month back is December of the year before.
    const day = new Date(new Date().getFullYear(), new Date().getMonth() - ago, 1)
    // The Swedish format is 2024-03-01 in local time; going through UTC could slip into the
    // previous month.
    const key = day.toLocaleDateString('sv-SE').slice(0, 7)
    return [earned(own.filter(approvedIn(key))), `За ${day.toLocaleDateString('ru', { month: 'long' })}`]
  }
  const [[last, lm], [current, tm]] = [month(1), month(0)]
  return { last, lm, this: current, tm, next: earned(own.filter(({ pstat }) => pstat === Status.onApproval)) }
}

const salary = takes(['period', 'sid', 'action'], (call) => {
  const { fields, firm, uid } = call
  // Has to precede the demand for the right, since everybody may see his own pay.
  if (fields.action === 'my') return ownPay(firm, uid)
  demandRight(call)
  if (fields.sid) return storedFile(firm, textOf(fields.sid))
  const month = textOf(fields.period)
  // The month is matched as a prefix of `pdate`, so a bare '2024' would add up a whole year.
  if (!/^\d{4}-\d\d$/.test(month))
    throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите месяц', field: 'period' })
  const rows = [['Специалист', 'Протоколов', 'Стоимость работ', 'Начислено'], ...salaries(firm, month)]
  return { sid: firm.files.keep(`Расчет ЗП ${month}.xlsx`, sheet(rows)) }
})

export default defineModule({
  handlers: {
    [`${path}/problemsStat`]: problemsStat,
    [`${path}/workProgress`]: workProgress,
    [`${path}/workloadOnStaff`]: workloadOnStaff,
    'laboratory/zp': salary,
  },
  everybodyMay: ['laboratory/zp'],
  rights: { 'laboratory/zp': {} },
})
