/*
 * Asks for a month, sends it to `salaryPath` and then downloads the result from the same path,
 * named by the `sid` of the reply.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { recentMonth } from './period.ts'

export const salaryPath = 'laboratory/zp'

/**
 * On 14 March 2024 the dialog proposes 2024-02, on the 15th 2024-03.
 */
const previousMonthUntil = 14

export const salaryCalculation = dialogForm({
  area: 'laboratory/statistics',
  id: 'FormSalaryCalculation',
  title: 'Расчет ЗП',
  icon: 'fas fa-money-check',
  size: 'sm',
  add: salaryPath,
  isLongWork: true,
  onlyAsks: true,
  fileIn: ['sid'],
  fields: [
    field.month('period', 'Месяц', {
      required: true,
      // A function, so the date isn't fixed when the module loads.
      value: () => recentMonth(new Date(), previousMonthUntil),
    }),
  ],
  submit: 'Рассчитать',
  saved: { goes: ({ sid }) => download(withQuery(salaryPath, { sid: String(sid) })) },
})
