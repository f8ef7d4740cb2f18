/*
 * Asks for a period, a status of protocols and optionally one customer, and sends them to the
 * server to form acts. The type of period decides which date fields are shown. The customer lookup
 * depends on all the other fields, two of them under other names: `periodType` as `period` and
 * `state` as `status`.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { act } from '../documents.ts'
import { proposedPeriod } from '../rules.ts'

const periodTypes = [
  { value: 'month', label: 'За месяц' },
  { value: 'range', label: 'За период' },
]

/** The status that a protocol must have reached. */
const states = [
  { value: '15', label: 'Утвержденные' },
  { value: '20', label: 'Отправленные' },
  { value: '21', label: 'Опубликованные' },
]

const isByMonth = (form: Form) => form.text('periodType') === 'month'
/**
 * The exact opposite of `isByMonth`, so the month and the pair of dates are never shown together,
 * and one of them always is.
 */
const isByDates = (form: Form) => !isByMonth(form)

/** The server forms the laboratory's acts from the protocols of a period. */
export const quickFormation = dialogForm({
  area: 'system/customers',
  id: 'FormRequestActCreate',
  title: 'Быстрое формирование актов',
  icon: 'fas fa-wand-magic-sparkles',
  add: `${act.path}/add`,
  isLongWork: true,
  submit: 'Сформировать',
  // A function, so that the current date is read when the form asks for it and not once when the
  // module loads.
  initial: () => proposedPeriod(new Date()),
  fields: [
    field.select('periodType', 'Период', periodTypes, { width: 4, value: 'month' }),
    field.month('month', 'Месяц', { width: 8, shown: isByMonth }),
    field.date('from', 'С', { width: 4, shown: isByDates }),
    field.date('to', 'По', { width: 4, shown: isByDates }),
    field.radios('state', 'Протоколы', states, { value: '15' }),
    field.lookup('client', 'Заказчик', {
      path: 'customers/helper',
      input: 'cidForActs',
      by: { month: 'month', period: 'periodType', from: 'from', to: 'to', status: 'state' },
      clearable: true,
      placeholder: 'Все заказчики',
    }),
  ],
})
