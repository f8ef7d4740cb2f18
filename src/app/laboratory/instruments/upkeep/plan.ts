import { html, render } from 'lit-html'
import { tellLost } from '#lib/dialog/lost.ts'
import { confirmed } from '#lib/dialog/question.ts'
import { failedFields } from '#lib/dialog/unsaved.ts'
import { clearTyped } from '#lib/form/clear.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { keepWhile } from '#lib/page/kept.ts'
import { iconButton } from '#lib/page/panel.ts'
import { failedState } from '#lib/page/states.ts'
import type { Card } from '#lib/record/record-page.ts'
import { failureText } from '#lib/server/failure.ts'
import { isSessionEnd, RequestFailure } from '#lib/server/request.ts'
import { heldPanel } from '#lib/widgets/list-panel/view.ts'
import { area } from '../../settings/common.ts'
import { unreadable } from '../common.ts'
import { type Instrument, measuring, saveInstrument, storedInstrument } from '../record.ts'
import { type Plan, type PlanEntry, readPlan } from '../stored-texts.ts'
import { nextKey, periodLabel, usualPeriods } from './periods.ts'

const period = 'MaintenancePeriodic'
const typedDays = '0'

const periods = [
  ...Object.entries(usualPeriods).map(([value, label]) => ({ value, label })),
  { value: typedDays, label: 'указать в днях' },
]

const isTyped = (form: Form) => form.text(period) === typedDays

const changePeriod = (form: Form) => form.set('days', isTyped(form) ? '' : form.text(period))

/** The entry is saved with its whole plan, not by this form. */
const entryForm = (take: (entry: PlanEntry) => unknown): DialogForm => ({
  area,
  id: 'FormMaintenanceSI',
  title: 'Требование к обслуживанию',
  icon: 'fas fa-plus',
  fields: [
    field.text('plane', 'Действие', { required: 'checked' }),
    field.area('fact', 'Описание работ'),
    field.select(period, 'Периодичность', periods, { width: 6, value: 30 }),
    field.number('days', 'Дней', { width: 6, min: 1, required: 'checked', shown: isTyped }),
  ],
  more: {},
  ready(form) {
    Object.assign(form.field('days')!, { pattern: String.raw`\d+`, title: 'Целое число дней' })
    form.on(period, () => changePeriod(form))
    changePeriod(form)
  },
  submitted(form) {
    take({ plane: form.text('plane'), fact: form.text('fact'), days: Number(form.text('days')) })
    if (!form.isTicked('addmore')) return form.close()
    clearTyped(form)
    changePeriod(form)
    form.markUnchanged()
    form.focus('plane')
  },
})

/** What maintenance the instrument needs, and how often. */
export const maintenancePlan = (instrument: Instrument, card: Card<Instrument>): Embeddable => ({
  id: 'MaintenanceTab',
  view: () => html``,
  enter: (_, element) => start(instrument, card, element),
})

const title = 'Техническое обслуживание: Требования'

type Change = (plan: Plan) => Plan

/** A colleague may have given its key to another entry, so that only its content tells which it is. */
const placeOf = (entry: PlanEntry, plan: Plan, key = '') =>
  [key, ...Object.keys(plan)].find((one) => JSON.stringify(plan[one]) === JSON.stringify(entry))

/** After a lost answer the entry may be there already. */
const adding =
  (entry: PlanEntry): Change =>
  (plan) =>
    placeOf(entry, plan) ? plan : { ...plan, [nextKey(plan)]: entry }

const removing =
  (entry: PlanEntry, key: string): Change =>
  (plan) => {
    const { [placeOf(entry, plan, key) ?? '']: _removed, ...others } = plan
    return others
  }

function start({ id, maintenance }: Instrument, card: Card<Instrument>, element: HTMLElement): void {
  let stored = readPlan(maintenance)
  let unsaved: Change[] = []
  let isSaving = false
  let hasFailed = false

  const after = (plan: Plan, changes: Change[]) => changes.reduce((changed, change) => change(changed), plan)
  const planNow = () => after(stored ?? {}, unsaved)
  const addedNow = () =>
    Object.values(planNow())
      .filter((entry) => !placeOf(entry, stored ?? {}))
      .map(({ plane }) => plane)
      .join(', ')

  function draw(): void {
    const access = `${measuring}/edit`
    const failure = hasFailed ? failedState('Изменения не сохранены', save) : undefined
    const removal = ([key, entry]: [string, PlanEntry]) =>
      iconButton({
        hint: 'Удалить',
        icon: 'fas fa-trash text-danger',
        access,
        action: () => remove(entry, key),
      })
    const table = heldPanel<[string, PlanEntry]>(
      {
        id: 'MaintenanceTab',
        title,
        empty: 'Требований к обслуживанию нет',
        problem: stored ? failure : unreadable(card.record?.maintenance),
        add: stored && { hint: 'Добавить', access, open: add },
        columns: [
          { heading: '№', cell: (_, number) => `${number}.` },
          { heading: 'Действие', cell: ([, { plane }]) => plane, main: true },
          { heading: 'Периодичность', cell: ([, { days }]) => periodLabel(days) },
          { cell: removal },
        ],
        tip: ([, { fact }]) => fact,
      },
      Object.entries(planNow()),
      card.visit,
    )
    render(table, element)
    pageInit(element)
  }

  const add = () =>
    openFor(
      entryForm((entry) => change(adding(entry))),
      0,
    )

  async function remove(entry: PlanEntry, key: string): Promise<void> {
    if (
      !(await confirmed({
        title: 'Удалить запись?',
        text: entry.plane,
        danger: true,
        no: 'Отмена',
        outside: false,
      }))
    )
      return
    await change(removing(entry, key))
  }

  /** Shows it at once. */
  function change(one: Change): Promise<void> {
    unsaved = [...unsaved, one]
    return save()
  }

  /** The whole plan is stored as one text, so the changes go on top of what a colleague may have stored since. */
  async function save(): Promise<void> {
    hasFailed = false
    failedFields.delete(element)
    draw()
    if (isSaving) return
    isSaving = true
    try {
      while (unsaved.length) {
        const sent = unsaved
        const plan = after(await storedPlan(id), sent)
        const text = JSON.stringify(plan)
        await saveInstrument(id, { maintenance: text })
        stored = plan
        unsaved = unsaved.slice(sent.length)
        card.change({ maintenance: text })
        draw()
      }
    } catch (failure) {
      if (!card.visit.alive) {
        tellLost(title, addedNow(), failureText(failure, ''))
        if (!isSessionEnd(failure)) return
      }
      hasFailed = true
      failedFields.add(element)
      draw()
      throw failure
    } finally {
      isSaving = false
    }
  }

  keepWhile(() => unsaved.length > 0, card.visit)
  card.visit.on(window, 'beforeunload', (event) => unsaved.length && event.preventDefault())
  card.reloaded.on(({ record }) => {
    if (isSaving) return
    stored = readPlan(record.maintenance)
    draw()
  }, card.visit)
  draw()
}

async function storedPlan(id: number): Promise<Plan> {
  const plan = readPlan((await storedInstrument(id)).maintenance)
  if (!plan) throw new RequestFailure(200, '', { mess: 'Не удалось прочитать сохранённые требования' })
  return plan
}
