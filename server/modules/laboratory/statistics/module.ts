import { defineModule, type Firm, Refusal, sheet, storedFile, takes, textOf } from '../../../authoring.ts'
import { groupedBy } from '../../../samples/records.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { problemsStat, workloadOnStaff, workProgress } from './charts.ts'

const path = 'laboratory/statistics'

/** A specialist earns this share of the price of each protocol that was approved in the month. */
const share = 0.3

function salaries(firm: Firm, month: string) {
  const approved = [...firm.table(lifts)].filter(
    ({ pdate, pstat }) => pdate.startsWith(month) && pstat >= Status.approved && pstat !== Status.revoked,
  )
  const approvedOf = groupedBy(approved, ({ sip }) => sip)
  return [...new Set(approved.map(({ sip }) => sip))].map((sip) => {
    const sum = approvedOf(sip).reduce((total, { price }) => total + price, 0)
    return [firm.captionOf('system/users', sip), approvedOf(sip).length, sum, Math.round(sum * share)]
  })
}

const salary = takes(['period', 'sid'], ({ fields, firm }) => {
  if (fields.sid) return storedFile(firm, textOf(fields.sid))
  const month = textOf(fields.period)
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
})
