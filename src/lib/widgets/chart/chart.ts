import type { ECharts } from 'echarts/core'
import type { Visit } from '../../visit.ts'

const dressings = new Set<() => void>()

/**
 * A chart within an element, until the visit ends. It follows the present theme and the element's size. The library
 * is loaded with the first chart.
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

/** Renders every chart again after a change of the theme. */
export const restyleCharts = () => {
  for (const dress of dressings) dress()
}
