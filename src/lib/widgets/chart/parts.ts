/*
 * Registers the parts of the chart library that the client uses and builds a theme from the page's
 * current styles. The chart module imports all this dynamically, so the library loads with the
 * first chart. It passes a theme to init and asks for a new one whenever charts are restyled.
 */
import { BarChart, LineChart, PieChart } from 'echarts/charts'
import {
  DataZoomComponent,
  GridComponent,
  LegendComponent,
  TitleComponent,
  TooltipComponent,
} from 'echarts/components'
import { init, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { chartColours } from './colours.ts'

// The core build draws just what is registered here, so a new series type or component has to be
// added to this list first.
use([
  BarChart,
  LineChart,
  PieChart,
  DataZoomComponent,
  GridComponent,
  LegendComponent,
  TitleComponent,
  TooltipComponent,
  CanvasRenderer,
])

/**
 * Passed on from here so that whoever gets init through this module has the registration done
 * before.
 */
export { init }

/** A theme for the chart library in the present colours of the page. */
export function chartTheme(): object {
  // Read at each call, so a theme built after a change of colours has the new ones.
  const style = getComputedStyle(document.body)
  // A custom property's value can carry surrounding spaces. The canvas can't resolve CSS
  // variables, so their computed values are handed over.
  const colour = (name: string) => style.getPropertyValue(name).trim()
  const text = { color: colour('--bs-body-color'), fontFamily: style.fontFamily }
  const quiet = { color: colour('--bs-secondary-color'), fontFamily: style.fontFamily }
  const line = { lineStyle: { color: colour('--kv-line') } }
  const axis = { axisLine: line, axisTick: line, splitLine: line, axisLabel: quiet, nameTextStyle: quiet }
  return {
    color: chartColours(),
    backgroundColor: 'transparent',
    textStyle: text,
    title: { textStyle: { ...text, fontWeight: 600, fontSize: 15 }, subtextStyle: quiet },
    legend: {
      textStyle: quiet,
      // The library's grey is too bright for hidden entries on a dark page.
      inactiveColor: colour('--kv-line-strong'),
      pageTextStyle: quiet,
      pageIconColor: quiet.color,
      pageIconInactiveColor: colour('--kv-line'),
    },
    tooltip: {
      backgroundColor: colour('--kv-raised'),
      borderColor: colour('--kv-line'),
      textStyle: text,
    },
    dataZoom: { textStyle: quiet, borderColor: colour('--kv-line') },
    categoryAxis: axis,
    valueAxis: axis,
    timeAxis: axis,
    pie: { label: { color: text.color }, itemStyle: { borderColor: colour('--kv-surface'), borderWidth: 1 } },
  }
}
