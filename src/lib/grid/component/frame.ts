import type { Grid } from './grid.ts'
import { themeClass } from './theme.ts'

export interface Frame {
  table: HTMLElement
  side: HTMLElement
  status: HTMLElement
}

/** The parts of a grid's element: the table, the side bar and the status line. */
export function drawFrame({ host, tab }: Grid): Frame {
  const place = (className: string) => Object.assign(document.createElement('div'), { className })
  const [body, table, side, status] = ['grid-body', 'grid-table', 'grid-side', 'grid-status'].map(place)
  // Focusable by click, so that an empty list receives pasted text too.
  table!.tabIndex = -1
  host.classList.add(themeClass())
  Object.assign(host.style, { width: '100%', height: `${tab.height}px` })
  body!.append(table!, side!)
  host.replaceChildren(body!, status!)
  return { table: table!, side: side!, status: status! }
}
