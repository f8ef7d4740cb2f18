/*
 * Draws a panel with four choices and a chart of request statistics. Nothing is loaded on entry: a
 * change of a choice or the show button runs `change`, which posts the choices and turns the reply
 * into chart options. The names of the drawn series are kept between calls, so that `hideAll` can
 * switch them off. Both drawing and starting the fields use the same `parameters` and `context`.
 */
import { html } from 'lit-html'
import { drawParts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { Form } from '#lib/form/form.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { longWork, post } from '#lib/server/request.ts'
import { chartIn } from '#lib/widgets/chart/chart.ts'
import { monthOf } from './periods.ts'

interface Statistics {
  title?: string
  res?: { labels?: string[]; datasets?: { label: string; data: number[] }[] }
}

/**
 * The first key is the default, so the order of `choices` matters: 'requests' for the first field,
 * 'line' for the kind of chart.
 */
const choice = (name: string, label: string, choices: Record<string, string>) =>
  field.select(
    name,
    label,
    Object.entries(choices).map(([value, text]) => ({ value, label: text })),
    { width: 3, value: Object.keys(choices)[0] },
  )

const parameters = [
  choice('tp', 'Что считать', { requests: 'Заявки', stuck: 'Застревания', complaints: 'Жалобы' }),
  choice('chart', 'В разрезе', { total: 'Всего', foreman: 'По прорабам', district: 'По районам' }),
  choice('grp', 'Вид', { line: 'Линии', bar: 'Столбцы' }),
  field.month('priod', 'Месяц', { width: 3, value: () => monthOf(new Date()) }),
]

const context = { id: 'statistics', isNew: true }

/**
 * A reply without `res` gives an empty chart and not an error. Labels run along the horizontal
 * axis, and a dataset `{ label: 'A', data: [1, 2] }` becomes a series named 'A' with those values.
 */
const chartOptions = ({ title = '', res }: Statistics, type: string) => ({
  title: { text: title, left: 'center', top: 0 },
  legend: { type: 'scroll', top: 28 },
  tooltip: { trigger: 'axis', confine: true },
  grid: { left: 36, right: 12, top: 68, bottom: 28 },
  xAxis: { type: 'category', data: res?.labels ?? [] },
  yAxis: { type: 'value', minInterval: 1 },
  series: (res?.datasets ?? []).map(({ label, data }) => ({ name: label, data, type })),
})

export const statistics: Embeddable = {
  id: 'statistics',
  view: () =>
    panel(
      {
        title: 'Статистика',
        actions: html`<button type="button" class="btn btn-sm btn-secondary hide-series" hidden>Скрыть все ряды</button>`,
      },
      html`<div id="ReportStatParams">${drawParts(parameters, context)}</div>
        <div class="report-chart">
          <div id="statChart" role="img" aria-label="График статистики"></div>
          <button type="button" class="btn btn-secondary show-chart">Показать график</button>
        </div>`,
    ),
  enter(visit, element) {
    const form = new Form(element.querySelector('#ReportStatParams')!, visit)
    const showButton = element.querySelector<HTMLElement>('.show-chart')!
    const hideButton = element.querySelector<HTMLElement>('.hide-series')!
    const chart = chartIn(element.querySelector('#statChart')!, visit)
    // Empty until the first chart is drawn; replaced with each new one.
    let names: string[] = []

    async function change(): Promise<void> {
      // Read before waiting, so the chart is drawn with the kind that was asked for even if the
      // user changes it meanwhile. The month's field is named `priod` but is sent as `period`.
      const asked = {
        tp: form.text('tp'),
        chart: form.text('chart'),
        period: form.text('priod'),
        grp: form.text('grp'),
      }
      // Requests share the key 'chart', because a newer choice makes the answer to an older one
      // useless.
      const reply = await visit.latest(
        'chart',
        post<Statistics>('maintenance/reports/stat/svod', asked, longWork),
      )
      // `true` in `setOption` replaces the former options instead of merging them, or series
      // missing from the new reply would stay on the chart.
      const options = chartOptions(reply, asked.grp)
      ;(await chart).setOption(options, true)
      names = options.series.map(({ name }) => name)
      // From here on the choices redraw the chart themselves, so the show button gives way to the
      // one that hides the series.
      showButton.hidden = true
      hideButton.hidden = false
    }

    async function hideAll(): Promise<void> {
      // The series are switched off in the legend by name and stay in the chart, so the user can
      // turn single ones back on there.
      for (const name of names) (await chart).dispatchAction({ type: 'legendUnSelect', name })
    }

    startParts(parameters, form, context)
    // These handlers work before the show button is pressed too, so changing a choice is enough to
    // get the first chart.
    form.on(['tp', 'chart', 'grp', 'priod'], change)
    visit.on(showButton, 'click', change)
    visit.on(hideButton, 'click', hideAll)
  },
}
