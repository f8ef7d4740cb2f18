/*
 * Holds the fields that several report forms share: the period, the counterparty with its
 * contract, and filters that the user adds when needed. The fields read each other through the
 * form, so the choice in `ctype` decides which counterparties are looked up and whether a contract
 * is asked for. The optional filters are all drawn from the start and merely hidden or shown.
 */
import { html, render } from 'lit-html'
import { type Part, withStart } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import { defaultPeriod } from './periods.ts'

const anybody = { addStart: { 0: '-' } }
const liftMaintenance = 30

const labels = { chief: 'Начальник участка', foreman: 'Прораб', mechanic: 'Механик', ids: 'ОДС' }

type Filter = keyof typeof labels

export const deskSelect = (name: Filter) =>
  field.lookup(name, labels[name], { path: 'maintenance/helper', d: anybody })

/**
 * The defaults are functions, so "today" is taken when they are called and not when the module
 * loads.
 */
export const period = [
  field.date('start', 'Период с', { width: 6, value: () => defaultPeriod(new Date()).start }),
  field.date('end', 'по', { width: 6, value: () => defaultPeriod(new Date()).end }),
]

const isForOwners = (form: Form) => form.text('ctype') === 'tp_ow'

/** The forms in which the user has chosen whose report it is; "anybody" is no longer offered there. */
const roleChosen = new WeakSet<Form>()

const client = field.lookup('client', 'Контрагент', {
  path: 'customers/helper',
  input: 'list',
  // Owners are looked up with `tp_ow`, the others with `tp_zk`. The "-" entry is there until
  // `ctype` first changes; after that `false` is spread, which adds nothing.
  d: (form) => (isForOwners(form) ? { tp_ow: 1 } : { tp_zk: 1, ...(!roleChosen.has(form) && anybody) }),
})

/** A counterparty and one of its contracts. */
export const clientAndContract: Part[] = [
  withStart(client, (form) => {
    // A contract belongs to a counterparty, so another counterparty makes the chosen contract
    // meaningless.
    form.on('client', () => form.set('contract', ''))
    form.on('ctype', () => {
      // Marked before the counterparty is emptied, so a lookup made from then on no longer offers
      // "-".
      roleChosen.add(form)
      form.pick('client', '')
    })
  }),
  field.lookup('contract', 'Договор', {
    path: 'customers/helper',
    by: { cid: 'client' },
    d: { tp: liftMaintenance, ...anybody },
    shown: (form) => !isForOwners(form),
  }),
]

/** Selects that the user can add to the form. */
export function optionalFilters(...names: Filter[]): Part {
  // Each select is made once, since `draw` and `start` must work on the same one.
  const filters = names.map((name) => ({ name, select: deskSelect(name) }))
  return {
    draw: (context) => html`<div class="col-12 moreFilters">
      ${filters.map(
        ({ name, select }) => html`<div class="report-filter" data-filter=${name} hidden>
          ${select.draw(context)}
          <button
            type="button"
            class="btn btn-secondary text-danger"
            title="Убрать фильтр"
            aria-label="Убрать фильтр: ${labels[name]}"
          >${icon('fas fa-xmark')}</button>
        </div>`,
      )}
      <div class="filter-menu"></div>
    </div>`,
    // Runs on rows that are already drawn. Their `hidden` attribute is the sole record of which
    // filters are in use, so there is no second list to keep in step.
    start(form, context) {
      const menu = form.element.querySelector<HTMLElement>('.filter-menu')!
      const rowOf = (name: Filter) => form.element.querySelector<HTMLElement>(`[data-filter="${name}"]`)!
      const unused = () => names.filter((name) => rowOf(name).hidden)

      function show(name: Filter, isShown: boolean): void {
        rowOf(name).hidden = !isShown
        // With all the filters shown there is nothing left to add, so the menu's button goes;
        // removing one brings it back.
        menu.hidden = !unused().length
        // A removed filter is also emptied, or its old value would still be sent from the hidden
        // row.
        if (isShown) form.focus(name)
        else form.pick(name, '')
      }

      // A function, so that the entries reflect the rows hidden at the time it is called.
      const entries = () => unused().map((name) => ({ name: labels[name], action: () => show(name, true) }))
      render(
        menuButton(
          { label: 'Добавить фильтр', icon: 'fas fa-filter', look: 'btn-sm btn-secondary' },
          entries,
        ),
        menu,
      )
      for (const { name, select } of filters) {
        select.start?.(form, context)
        // The remove button is found as the last child of its row, so nothing may be drawn after
        // it.
        form.visit.on(rowOf(name).lastElementChild!, 'click', () => show(name, false))
      }
    },
  }
}
