import { html } from 'lit-html'
import { type ListPanelOptions, listPanel } from '../../../lib/widgets/list-panel/list-panel.ts'

export const startPanel = <R>(options: ListPanelOptions<R>) => listPanel({ controls: true, ...options })

/** A heading that leads to the page behind its panel. */
export const linked = (title: string, address: string) => () => html`<a href=${address}>${title}</a>`

/** What a grid would send for the first rows of its list. */
export const firstRows = (count: number, sort: Record<string, 'asc' | 'desc'> = {}) => ({
  startRow: 0,
  endRow: count,
  pivotMode: false,
  sortModel: Object.entries(sort).map(([colId, sort]) => ({ sort, colId })),
})

export const soonestEnding = () => ({ lifeTime: true, ...firstRows(500, { eday: 'asc' }) })
