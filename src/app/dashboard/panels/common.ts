import { html } from 'lit-html'
import { firstRows } from '#lib/grid/source.ts'
import { type ListPanelOptions, listPanel } from '#lib/widgets/list-panel/list-panel.ts'

export const startPanel = <R>(options: ListPanelOptions<R>) => listPanel({ controls: true, ...options })

/** A heading that leads to the page behind its panel. */
export const linked = (title: string, address: string) => () => html`<a href=${address}>${title}</a>`

export const soonestEnding = () => ({ lifeTime: true, ...firstRows(500, { eday: 'asc' }) })
