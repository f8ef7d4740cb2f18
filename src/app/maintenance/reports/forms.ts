/*
 * Defines the reports as tiles, each with a title, an icon, a short text and an `open` that shows
 * a dialog form. Submitting the form asks the server to make the report, and the reply goes to
 * `deliver`, which fetches the file. Most of the fields come from shared parts; the maintenance
 * plan also has `followPlan`, which keeps its fields consistent with each other.
 */
import { ownOrganisations } from '#lib/data/settings.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { deliver } from './delivery.ts'
import { clientAndContract, deskSelect, optionalFilters, period } from './parts.ts'
import { consolidatedMonth, monthOf, PeriodType, periodAs } from './periods.ts'

interface Report extends Pick<DialogForm, 'id' | 'fields' | 'ready'> {
  title: string
  icon: string
  about: string
  /** Ends the path that makes it. */
  type: string
}

/**
 * Splits a definition in two: the tile's texts, and the dialog that `open` builds when called.
 * `type` ends the path the form is sent to, so 'downtime' goes to `maintenance/reports/downtime`.
 * The dialog stays after a save, so another report can be asked for with the same fields.
 */
const report = ({ type, about, ...form }: Report) => ({
  title: form.title,
  icon: form.icon,
  about,
  open: () =>
    openFor(
      {
        ...form,
        area: 'maintenance/reports',
        add: `maintenance/reports/${type}`,
        isLongWork: true,
        onlyAsks: true,
        fileIn: ['file', 'id'],
        submit: 'Сформировать',
        cancel: 'Закрыть',
        saved: { stays: true, after: (reply) => deliver(reply, form.title) },
      },
      0,
    ),
})

const ofRequests = [...clientAndContract, optionalFilters('chief', 'foreman', 'mechanic', 'ids')]

const choices = (...entries: [value: string, label: string][]) =>
  entries.map(([value, label]) => ({ value, label }))

/**
 * Without organisations in the settings there is one choice, '0', so the list has a first entry
 * for the default value. The field gets this function itself, so the settings are not read while
 * the module loads.
 */
const templateOwners = () => (ownOrganisations().length ? ownOrganisations() : choices(['0', 'По-умолчанию']))

const planFields = [
  field.select(
    'planeFor',
    'План для',
    choices(['mechanic', 'Механиков'], ['foreman', 'Прорабов'], ['client', 'Заказчика']),
    { value: 'mechanic' },
  ),
  field.select('periodType', 'Срок', choices([PeriodType.month, 'месяц'], [PeriodType.year, 'год']), {
    width: 6,
    value: PeriodType.year,
  }),
  field.text('period', 'Период', { width: 6, value: () => new Date().getFullYear() }),
  field.tick('withTemplate', 'На бланке организации'),
  field.select('mc', 'Организация', templateOwners, {
    value: () => templateOwners()[0]!.value,
    // The choice of an organisation appears when there are at least two, the template is ticked
    // and the plan is for mechanics.
    shown: (form) =>
      ownOrganisations().length > 1 && form.isTicked('withTemplate') && form.text('planeFor') === 'mechanic',
  }),
]

/**
 * Ties the fields of the plan together: the type of period decides what kind of input the period
 * has, and a plan for a customer loses the choice of a month.
 */
function followPlan(form: Form): void {
  const types = form.field<HTMLSelectElement>('periodType')!
  const input = form.field<HTMLInputElement>('period')!
  // Kept in a variable because the option leaves the select later and has to come back. It relies
  // on the month being the first choice in `planFields`.
  const month = types.options[0]!

  function fitPeriod(): void {
    // The value is worked out before the input's type changes, because a browser empties an input
    // whose text does not suit the new type. Going to a year, '2024-05' becomes '2024', which a
    // number input accepts.
    const value = periodAs(types.value, input.value, new Date())
    input.type = types.value === PeriodType.year ? 'number' : 'month'
    input.value = value
  }

  form.on('periodType', fitPeriod)
  form.on('planeFor', () => {
    // A customer's plan is always for a year.
    const isForClient = form.text('planeFor') === 'client'
    // Read before the option is removed, since removing a selected option changes the select's
    // value.
    const chosen = isForClient ? PeriodType.year : types.value
    if (isForClient) month.remove()
    else types.prepend(month)
    // Restores the choice after the options have changed. Prepending an option that is already
    // there just moves it, so it is not doubled.
    form.pick('periodType', chosen)
  })
  // The form starts with a year, so the input has to be fitted once before any change.
  fitPeriod()
}

export const reports = [
  report({
    type: 'problems',
    id: 'FormReport',
    title: 'Проблемные лифты',
    icon: 'fas fa-triangle-exclamation',
    about: 'По каким лифтам больше всего заявок',
    fields: [...period, field.number('count', 'Заявок не менее:', { min: 0, value: 3 }), ...ofRequests],
  }),
  report({
    type: 'downtime',
    id: 'FormReport',
    title: 'Простои',
    icon: 'fas fa-pause',
    about: 'Какие лифты долго стояли',
    fields: [
      ...period,
      field.number('count', 'Простой более (часов):', {
        min: 0,
        value: 24,
        placeholder: 'Простой более (часов):',
      }),
      ...ofRequests,
    ],
  }),
  report({
    type: 'planeTR',
    id: 'FormTRReport',
    title: 'График ТО',
    icon: 'fas fa-calendar-days',
    about: 'План работ на месяц или на год',
    fields: [...planFields, ...clientAndContract, optionalFilters('chief', 'foreman', 'mechanic')],
    ready: followPlan,
  }),
  report({
    type: 'consolidated',
    id: 'FormConsolidatedReport',
    title: 'Сводный отчет',
    icon: 'fas fa-table-list',
    about: 'Лифты контрагента и заявки за месяц',
    fields: [
      field.select('ctype', 'Отчет для', choices(['tp_zk', 'Заказчика'], ['tp_ow', 'Владельца']), {
        width: 6,
        value: 'tp_zk',
      }),
      field.month('start', 'Месяц', { width: 6, value: () => consolidatedMonth(new Date()) }),
      ...clientAndContract,
    ],
  }),
  report({
    type: 'toLab',
    id: 'FormListForLab',
    title: 'Список для лаборатории',
    icon: 'fas fa-flask',
    about: 'Лифты, которым пора на освидетельствование',
    fields: [deskSelect('foreman'), field.month('month', 'Месяц', { value: () => monthOf(new Date()) })],
  }),
]
