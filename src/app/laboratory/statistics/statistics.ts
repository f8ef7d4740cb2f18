/*
 * Shows a row of chart panels and, in a dialog, offers further ones. On entry `addPanel` makes a
 * column and a `ChartPanel` for each of `charts`; a choice in the dialog goes the same way, but
 * lands at the front of the row.
 */
import { html } from 'lit-html'
import { assetAddress } from '#lib/config.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Page } from '#lib/page/page.ts'
import { currentVisit } from '#lib/routes.ts'
import { rand } from '#lib/text/random.ts'
import type { Visit } from '#lib/visit.ts'
import { charts } from './charts.ts'
import { ChartPanel } from './panel.ts'
import { salaryCalculation, salaryPath } from './salary.ts'
import './statistics.css'

export default {
  // The handler may name `newChart`, declared further down, because it runs on a click, after the
  // module has loaded.
  actions: () => html`<button type="button" class="btn btn-primary" @click=${() => newChart.open()}>
      <i class="fas fa-plus" aria-hidden="true"></i> Добавить
    </button>
    <button type="button" class="btn btn-secondary" gac=${salaryPath} @click=${() => salaryCalculation.open()}>
      <i class="fas fa-money-check" aria-hidden="true"></i> Расчет ЗП
    </button>`,
  view: () => html`<div class="row gx-3" id="ChartRows"></div>`,
  enter(visit) {
    // `beforeend` keeps the panels in the order of `charts`.
    for (const chart of charts) addPanel(chart, chart.key, 'beforeend', visit)
  },
} satisfies Page

type Chart = (typeof charts)[number]

/** Each panel starts in a column of its own, and can be dragged to another. */
function addPanel({ kind, width }: Chart, id: string, place: InsertPosition, visit: Visit): void {
  // Exists only once `view` has been rendered.
  const row = document.getElementById('ChartRows')!
  const column = Object.assign(document.createElement('div'), { className: `col-xl-${width} portlets` })
  const element = column.appendChild(Object.assign(document.createElement('div'), { id }))
  row.insertAdjacentElement(place, column)
  // Not awaited, so the panels load side by side. The frame is drawn all the same before the next
  // line, as `start` runs without a pause up to its first `await`.
  new ChartPanel(element, kind, visit).start()
  pageInit(row)
}

const newChart = dialogForm({
  area: 'laboratory/statistics',
  id: 'FormAddNewChart',
  title: 'Добавить диаграмму',
  icon: 'fas fa-plus',
  submit: false,
  // The same chart may be added again and again: the random number after its key keeps the ids of
  // the panels apart. The visit is looked up at the click, after the dialog is told to close.
  view: ({ close }) =>
    html`<div class="chart-choices">
      ${charts.map((chart) => {
        const add = () => {
          close()
          addPanel(chart, `${chart.key}_${rand(1000, 100_000_000)}`, 'afterbegin', currentVisit())
        }
        return html`<button type="button" data-chart=${chart.key} data-col=${chart.width} @click=${add}>
          <img src=${assetAddress(`images/chart/${chart.picture}`)} alt="" width="120" height="80" />
          ${chart.kind.title}
        </button>`
      })}
    </div>`,
})
