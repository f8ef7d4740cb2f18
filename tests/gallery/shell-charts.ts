/*
 * Draws a bar chart and a pie chart from one table of options and lets a caller read back what
 * they show. The keys of the table double as element ids: the view makes an element for each key,
 * and `enter` finds it by the same name. The charts have to exist before their options are set,
 * and the reading function is put on `window` last.
 */
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'
import { chartIn } from '#lib/widgets/chart/chart.ts'

const options = {
  bars: {
    title: { text: 'Ход работ' },
    legend: {},
    tooltip: { trigger: 'axis' },
    xAxis: { type: 'category', data: ['Август', 'Сентябрь', 'Октябрь', 'Ноябрь'] },
    yAxis: { type: 'value' },
    series: [
      { name: 'План', type: 'bar', data: [40, 52, 61, 48] },
      { name: 'Готово', type: 'bar', data: [38, 49, 57, 21] },
      { name: 'Нагрузка', type: 'line', data: [20, 30, 33, 18] },
    ],
  },
  pie: {
    title: { text: 'Ноябрь 2024', subtext: 'Выявленные нарушения', left: 'center' },
    series: [
      {
        name: 'Выявлено',
        type: 'pie',
        radius: '55%',
        data: [
          { name: 'Купе', value: 12 },
          { name: 'Привод', value: 7 },
          { name: 'Шахта', value: 5 },
        ],
      },
    ],
  },
}

/** Charts that follow the theme. */
export default {
  title: 'Диаграммы',
  view: () => html`<div class="row">
    ${Object.keys(options).map((name) => html`<div class="col-md-6"><div class="panel"><div class="panel-content"><div id=${name} style="height: 320px"></div></div></div></div>`)}
  </div>`,
  async enter(visit, page) {
    // The result keeps the order of the keys, whichever chart is ready first, and `Object.values`
    // follows the same order, so place 0 is `bars` in both.
    const charts = await Promise.all(
      Object.keys(options).map((name) => chartIn(page.querySelector<HTMLElement>(`#${name}`)!, visit)),
    )
    Object.values(options).forEach((option, place) => {
      charts[place]!.setOption(option)
    })
    window.shownByCharts = () =>
      charts.map((chart) => {
        // Asks the live charts on each call instead of reading `options`. ECharts gives components
        // back as arrays even where one object was set, hence the map over `xAxis`; the pie sets
        // no axis, so the field is optional.
        const { series, xAxis } = chart.getOption() as {
          series: { data: unknown }[]
          xAxis?: { data: unknown }[]
        }
        return [series.map(({ data }) => data), xAxis?.map(({ data }) => data)]
      })
  },
} satisfies Page

declare global {
  interface Window {
    shownByCharts?: () => unknown
  }
}
