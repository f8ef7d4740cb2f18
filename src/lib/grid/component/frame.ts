import type { Grid } from './grid.ts'
import { themeClass } from './theme.ts'

export interface Frame {
  table: HTMLElement
  side: HTMLElement
  status: HTMLElement
}

/** The places inside a grid's element: the table itself, the side bar and the status line. */
export function drawFrame({ host, tab }: Grid): Frame {
  const place = (className: string) => Object.assign(document.createElement('div'), { className })
  const [body, table, side, status] = ['grid-body', 'grid-table', 'grid-side', 'grid-status'].map(place)
  // A click gives it the focus, so that a list without rows hears of a paste too.
  table!.tabIndex = -1
  host.classList.add(themeClass())
  Object.assign(host.style, { width: '100%', height: `${tab.height}px` })
  body!.append(table!, side!)
  host.replaceChildren(body!, status!)
  return { table: table!, side: side!, status: status! }
}
