/*
 * Describes the charts of the laboratory's statistics. Each kind has an address to read from, a
 * test for an empty reply and a function that turns the reply into ECharts options. Tips are built
 * as elements, and two of the charts switch their legend and layout by width through shared media
 * rules. The closing table gives each kind its key, picture and width.
 */
import { html, render, type TemplateResult } from 'lit-html'
import { fromDB, getNounForm } from '#lib/text/dates.ts'
import { chartColours } from '#lib/widgets/chart/colours.ts'
import type { ChartKind } from './panel.ts'
import { periodText } from './period.ts'

const path = 'laboratory/statistics'

/** A tip as an element: the charting component would take a text for markup. */
function tip(content: TemplateResult): HTMLElement {
  const element = document.createElement('div')
  element.className = 'chart-tip'
  // lit-html inserts values as text, so an angle bracket in a problem's name is shown as it is.
  render(content, element)
  return element
}

const sideLegend = { type: 'scroll', orient: 'vertical', left: 'auto', right: 10, top: 20, bottom: 20 }
/**
 * Sets every position that `sideLegend` sets. ECharts merges a media option into the current one,
 * so a leftover `top: 20` or `right: 10` would otherwise still apply.
 */
const lowLegend = { orient: 'horizontal', left: 0, right: 0, top: 'auto', bottom: 0 }
/**
 * Makes the grid's margins count from the axis labels and not from the axis line, so long labels
 * are not cut off.
 */
const labelsInside = { outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' }

/** On a phone the legend has no room beside the chart. */
const byWidth = (wide: object, narrow: object) => [
  { query: { maxWidth: 430 }, option: { legend: lowLegend, ...narrow } },
  { option: { legend: sideLegend, ...wide } },
]

interface Problem {
  name: string
  /** How many lifts have it. */
  value: number
  text: string
}

/**
 * `percent` is worked out by ECharts from the slices; the other values are those of the server's
 * own item.
 */
const problemTip = ({ data: { name, value, text }, percent }: { data: Problem; percent: number }) =>
  tip(html`Выявлено: <b>${value}</b> ${getNounForm(value, ['лифт', 'лифта', 'лифтов'])} (${percent}%)<br />
    ${name}<br />${text}`)

/**
 * Moves the title and the pie together, so the heading stays centred above it: 40% leaves space
 * for a legend on the right, 50% is the middle of a narrow chart.
 */
const pieAt = (across: string) => ({ title: { left: across }, series: [{ center: [across, '50%'] }] })

/**
 * A slice under 12 of 360 degrees, a thirtieth of the total, has no number inside. With 60 in all,
 * a slice of 1 takes 6 degrees and stays bare, though its tip still shows the count.
 */
const problemsStat: ChartKind<{ date: string; data?: Problem[] }> = {
  title: 'Несоответствия и нарушения',
  url: `${path}/problemsStat`,
  isEmpty: ({ data }) => !data?.length,
  // The length tells the two forms of `date` apart: 10 characters, as in "2026-03-01", or 19 with
  // a time give the month and year, and anything else is worded as a period.
  options: ({ date = '', data = [] }) => ({
    title: {
      text: date.length === 10 || date.length === 19 ? fromDB(date, 'F Y') : periodText(date),
      subtext: 'Выявленные нарушения',
      textAlign: 'center',
      padding: 0,
    },
    color: chartColours(data.length),
    tooltip: { trigger: 'item', confine: true, formatter: problemTip },
    legend: sideLegend,
    series: [
      {
        name: 'Выявлено',
        type: 'pie',
        radius: '55%',
        // The legend has the names; around the pie they would run into it and into each other.
        label: { position: 'inside', formatter: '{c}', color: '#fff' },
        minShowLabelAngle: 12,
        data,
        emphasis: { itemStyle: { shadowBlur: 10, shadowColor: 'rgba(0, 0, 0, 0.5)' } },
      },
    ],
    media: byWidth(pieAt('40%'), pieAt('50%')),
  }),
}

const workProgress: ChartKind<{ names?: string[]; resource?: object[] }> = {
  title: 'Ход работ',
  url: `${path}/workProgress`,
  isEmpty: ({ names }) => !names?.length,
  // The names run along the vertical axis and the values along the horizontal one. The series come
  // ready from the server, and an interval of at least 1 keeps fractions off the scale.
  options: ({ names = [], resource = [] }) => ({
    tooltip: { trigger: 'axis', confine: true, axisPointer: { type: 'shadow' } },
    legend: { type: 'scroll', top: 0 },
    grid: { left: '3%', right: '0%', top: 36, bottom: '3%', ...labelsInside },
    xAxis: { type: 'value', minInterval: 1 },
    yAxis: { type: 'category', data: names },
    series: resource,
  }),
}

interface DayPoint {
  /** The day. */
  name: string
  seriesName: string
  color: string
  value: number
}

/**
 * The tip is triggered by the axis, so it receives one point per series for the same day, and the
 * first point's name can date them all.
 */
const dayTip = (points: DayPoint[]) =>
  tip(html`<b>${fromDB(points[0]?.name)}</b>
    ${points.map(
      ({ color, seriesName, value }) =>
        html`<br /><i class="fas fa-circle fa-xs" style="color: ${color}"></i> ${seriesName}: ${value}`,
    )}`)

/**
 * On a category axis these are positions, both included, so the chart opens on the first 32 days.
 * The slider and the inside zoom share them and therefore start on the same range.
 */
const firstDays = { realtime: true, startValue: 0, endValue: 31 }

const workloadOnStaff: ChartKind<{ days?: string[]; source?: object[] }> = {
  title: 'Нагрузка на персонал',
  url: `${path}/workloadOnStaff`,
  isEmpty: ({ source }) => !source?.length,
  // The 68 pixels below the grid hold the day labels and the slider. On a narrow chart the legend
  // therefore goes to the top and not to the bottom as in `lowLegend`; on a wide one the right
  // margin of 190 makes room for it.
  options: ({ days = [], source = [] }) => ({
    animationDuration: 3000,
    color: chartColours(source.length),
    tooltip: { trigger: 'axis', confine: true, formatter: dayTip },
    legend: sideLegend,
    grid: { left: '2%', bottom: 68, ...labelsInside },
    xAxis: {
      type: 'category',
      boundaryGap: false,
      data: days,
      axisLabel: { formatter: (day: string) => fromDB(day, 'd.m') },
    },
    yAxis: { type: 'value', minInterval: 1 },
    dataZoom: [
      { type: 'slider', ...firstDays },
      { type: 'inside', ...firstDays },
    ],
    series: source,
    media: byWidth(
      { grid: { right: 190, top: 20 } },
      { grid: { right: 16, top: 40 }, legend: { ...lowLegend, top: 0, bottom: 'auto' } },
    ),
  }),
}

/** The kinds of panels, with their pictures and their widths in twelfths of a row. */
export const charts: { key: string; kind: ChartKind; picture: string; width: number }[] = [
  { key: 'problemsStat', kind: problemsStat, picture: 'chart.png', width: 6 },
  { key: 'workProgress', kind: workProgress, picture: 'bars.png', width: 6 },
  { key: 'workloadOnStaff', kind: workloadOnStaff, picture: 'uLine.png', width: 12 },
]
