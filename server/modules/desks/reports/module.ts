/*
 * Serves the maintenance reports as spreadsheet files and the monthly statistics as chart data.
 * The makers imported from `tables.ts` turn the filters into a table, and two wrappers decide how
 * the file is delivered: `asJob` replies with a job id and reports the result afterwards, `atOnce`
 * puts the file in the reply. `statistics` makes no file and counts the records itself.
 */
import {
  defineModule,
  type Firm,
  keptFile,
  Refusal,
  type SentRecord,
  sheet,
  takes,
  textOf,
} from '#server/authoring.ts'
import { groupedBy, times } from '#server/samples/records.ts'
import { RequestType } from '../codes.ts'
import { houseColumns } from '../served/houses.ts'
import { liftAddresses } from '../served/lifts.ts'
import { consolidated, downtime, forLaboratory, plan, problems, type Table } from './tables.ts'

type Maker = (firm: Firm, asked: Partial<SentRecord>) => Table

const filters = ['chief', 'foreman', 'mechanic', 'client', 'contract']
const ofRequests = [...filters, 'ids', 'start', 'end', 'count']
const nothingFound = { title: 'Отчет не создан', mess: 'По этим условиям ничего не найдено' }

/**
 * A table of one row or none gives false and no file is kept; both wrappers take that as nothing
 * found.
 */
const fileOf = (firm: Firm, table: Table) => table.length > 1 && firm.files.keep('report.xlsx', sheet(table))

const asJob = (names: string[], make: Maker) =>
  takes(names, ({ fields, firm, job }) => {
    // The table is built before the job is started, so an error in the maker fails the call itself
    // and is not reported through the job.
    const file = fileOf(firm, make(firm, fields))
    return job({
      reply: (id) => ({ ok: true, id, title: 'Отчет заказан' }),
      // Two reports follow each other: a progress message, then either the file or an error. The
      // job's id is part of the command, which keeps the reports of different jobs apart.
      reports: (id) =>
        [{ mess: 'Собираем данные' }, file ? { file } : { error: 1, ...nothingFound }].map((report) => ({
          cmd: `MaintenanceReport_${id}`,
          id,
          ...report,
        })),
    })
  })

const atOnce = (names: string[], name: string, make: Maker) =>
  takes(names, ({ fields, firm }) => {
    const file = fileOf(firm, make(firm, fields))
    // With no later report to carry the message, an empty result has to be refused in the reply
    // itself.
    if (!file) throw new Refusal(200, nothingFound)
    return { ok: true, file, name }
  })

const counted: Record<string, string> = { requests: 'Заявки', stuck: 'Застревания', complaints: 'Жалобы' }

const statistics = takes(['tp', 'chart', 'period', 'grp'], ({ fields, firm }) => {
  const [tp, month] = [textOf(fields.tp), textOf(fields.period)]
  const [year = 0, number = 0] = month.split('-').map(Number)
  // Day 0 of the following month is the last day of the wanted one, and `number` counts from 1
  // where `Date` counts from 0. For "2024-02" this is `new Date(2024, 2, 0)`, 29 February, giving
  // labels "01" to "29".
  const days = times(new Date(year, number, 0).getDate(), (place) => String(place + 1).padStart(2, '0'))
  // Dates are compared as text, so `begindat` must begin with year and month in the form of
  // `period`. The type is checked only for `stuck`.
  const records = [
    ...firm.table(tp === 'complaints' ? 'maintenance/complaints' : 'maintenance/requests'),
  ].filter(
    ({ begindat, typecomplaint }) =>
      String(begindat).startsWith(month) && (tp !== 'stuck' || typecomplaint === RequestType.stuck),
  )
  // Names the line a record belongs to: its foreman, its district or, for any other chart, one
  // common total.
  function seriesOf({ address_id }: (typeof records)[number]): string {
    const { foreman = 0, address = 0 } = firm.table(liftAddresses).find(Number(address_id)) ?? {}
    if (fields.chart === 'foreman') return firm.captionOf('system/users', foreman)
    return fields.chart === 'district' ? houseColumns(firm, address).citydist : 'Всего'
  }
  const series = groupedBy(records, seriesOf)
  // Lines appear in the order in which their labels are first met. Days without records count 0,
  // and a month without records has day labels but no lines.
  const datasets = [...new Set(records.map(seriesOf))].map((label) => ({
    label,
    data: days.map(
      (day) => series(label).filter(({ begindat }) => String(begindat).slice(8, 10) === day).length,
    ),
  }))
  return {
    title: `${counted[tp] ?? ''} за ${month.split('-').reverse().join('.')}`,
    res: { labels: days, datasets },
  }
})

export default defineModule({
  rights: { 'maintenance/reports': {} },
  handlers: {
    'maintenance/reports/problems': asJob(ofRequests, problems),
    'maintenance/reports/downtime': asJob(ofRequests, downtime),
    'maintenance/reports/planeTR': asJob(
      [...filters, 'planeFor', 'periodType', 'period', 'withTemplate', 'mc'],
      plan,
    ),
    'maintenance/reports/consolidated': atOnce(
      ['ctype', 'client', 'contract', 'start'],
      'Сводный отчет',
      consolidated,
    ),
    'maintenance/reports/toLab': atOnce(['foreman', 'month'], 'Список для лаборатории', forLaboratory),
    'maintenance/reports/download': keptFile(),
    'maintenance/reports/stat/svod': statistics,
  },
})
