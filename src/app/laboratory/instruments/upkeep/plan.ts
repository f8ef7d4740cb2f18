/*
 * Draws an instrument's maintenance plan on its card and saves each change at once. Entries have
 * no requests of their own: adding or removing one builds a new map, and the whole map goes to the
 * server as the JSON text of the instrument's maintenance field. save updates the shared state and
 * redraws before it queues the request, so the panel runs ahead of the server. A failure stays
 * visible with a retry, and a reload of the card replaces the plan only when no change is pending.
 */
import { html, render } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import { clearTyped } from '#lib/form/clear.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { iconButton } from '#lib/page/panel.ts'
import { failedState } from '#lib/page/states.ts'
import type { Card } from '#lib/record/record-page.ts'
import { holds, holdWindow } from '#lib/unsaved.ts'
import { heldPanel } from '#lib/widgets/list-panel/view.ts'
import { area } from '../../settings/common.ts'
import { unreadable } from '../common.ts'
import { type Instrument, measuring, saveInstrument } from '../record.ts'
import { type Plan, type PlanEntry, readPlan } from '../stored-texts.ts'
import { nextKey, periodLabel, usualPeriods } from './periods.ts'

const period = 'MaintenancePeriodic'
/**
 * No usual period has 0 days, so this value is free to mark the choice of typing the number.
 */
const typedDays = '0'

const periods = [
  ...Object.entries(usualPeriods).map(([value, label]) => ({ value, label })),
  { value: typedDays, label: 'указать в днях' },
]

const isTyped = (form: Form) => form.text(period) === typedDays

/**
 * Keeps the days field in step with the select: choosing 30 writes 30, and choosing to type the
 * days empties the field.
 */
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
    // Without this first call the hidden days field would have no value for the preselected period
    // until the user changed the select.
    changePeriod(form)
  },
  // Reads days even while the field is hidden, since changePeriod has filled it. With 'addmore'
  // ticked the form stays open for another entry: days is filled again after the clearing, and
  // markUnchanged comes after both, so that the refill does not count as the user's change.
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
  // Stays empty because start renders into the element when the tab is entered.
  view: () => html``,
  enter: (_, element) => start(instrument, card, element),
})

function start({ id, maintenance }: Instrument, card: Card<Instrument>, element: HTMLElement): void {
  // Undefined when the text cannot be read. The panel then reports the problem and offers no
  // adding, so an unreadable text is not overwritten with a nearly empty plan.
  let stored = readPlan(maintenance)
  // The newest plan, whether saved or not. Each change puts a new object here and leaves the old
  // one untouched, because save tells by identity whether it has been overtaken.
  let plan = stored ?? {}
  // Settles when the last queued save has ended, whether it succeeded or failed.
  let queue: Promise<unknown> = Promise.resolve()
  let isUnsaved = false
  let hasFailed = false

  function draw(): void {
    const access = `${measuring}/edit`
    const failure = hasFailed ? failedState('Изменения не сохранены', () => save(plan)) : undefined
    const removal = ([key]: [string, PlanEntry]) =>
      iconButton({ hint: 'Удалить', icon: 'fas fa-trash text-danger', access, action: () => remove(key) })
    const table = heldPanel<[string, PlanEntry]>(
      {
        id: 'MaintenanceTab',
        title: 'Техническое обслуживание: Требования',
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
      Object.entries(plan),
      card.visit,
    )
    render(table, element)
    pageInit(element)
  }

  // The key is worked out when an entry is submitted, not when the dialog opens, so entries added
  // in a row to an empty plan get 1, 2 and 3.
  const add = () =>
    openFor(
      entryForm((entry) => save({ ...plan, [nextKey(plan)]: entry })),
      0,
    )

  async function remove(key: string): Promise<void> {
    if (
      !(await confirmed({
        title: 'Удалить запись?',
        text: plan[key]?.plane,
        danger: true,
        no: 'Отмена',
        outside: false,
      }))
    )
      return
    // Reads plan after the question is answered, so a change made in the meantime is not lost.
    const { [key]: _removed, ...others } = plan
    await save(others)
  }

  /** Shows the change immediately. Only one save runs at a time; of those that wait, only the newest is sent. */
  async function save(changed: Plan): Promise<void> {
    const text = JSON.stringify(changed)
    plan = changed
    isUnsaved = true
    hasFailed = false
    draw()
    card.change({ maintenance: text })
    // With save A running and B and C waiting, B finds C's object in plan when its turn comes and
    // sends nothing. Then C goes out, and its text holds the whole newest plan.
    const turn = queue.then(() => (plan === changed ? saveInstrument(id, { maintenance: text }) : undefined))
    // allSettled keeps one failed save from blocking those behind it; the error still reaches the
    // code that awaits turn.
    queue = Promise.allSettled([turn])
    holdWindow(turn)
    try {
      await turn
      // If a newer change came during the request, it is still unsaved although this one has
      // succeeded.
      isUnsaved = plan !== changed
    } catch (failure) {
      // An overtaken save may fail quietly, because the newer one sends the whole plan anyway.
      if (plan !== changed) return
      hasFailed = true
      draw()
      throw failure
    }
  }

  holds(card.visit, () => hasFailed)
  card.reloaded.on(({ record }) => {
    // This stays true after a failed save too, so a reload does not discard the plan that the
    // retry would send.
    if (isUnsaved) return
    stored = readPlan(record.maintenance)
    plan = stored ?? {}
    draw()
  }, card.visit)
  draw()
}
