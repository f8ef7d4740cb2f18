import type { ECharts } from 'echarts/core'
import type { Visit } from '../../visit.ts'

const dressings = new Set<() => void>()

/**
 * A chart inside an element, as long as the visit lasts. It has the colours of the present theme and follows the
 * element's size; its parts are loaded with the first chart.
 */
export async function chartIn(element: HTMLElement, visit: Visit): Promise<ECharts> {
  const { chartTheme, init } = await visit.keep(import('./parts.ts'))
  const chart = init(element, chartTheme())
  const dress = () => chart.setTheme(chartTheme())
  const size = new ResizeObserver(() => chart.resize())
  dressings.add(dress)
  size.observe(element)
  visit.onEnd(() => {
    dressings.delete(dress)
    size.disconnect()
    chart.dispose()
  })
  return chart
}

/** Draws every chart anew in the theme that the page has changed to; what it shows stays. */
export const restyleCharts = () => {
  for (const dress of dressings) dress()
}
