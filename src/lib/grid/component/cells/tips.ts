import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import { leftWithinPage } from '../../../widgets/within-page.ts'
import type { Grid } from '../grid.ts'
import { editorOf, textIn } from './cells.ts'

const gap = 4
/**
 * While the wheel scrolls, rows pass under the pointer. They get no hints, because measuring them would slow the
 * scrolling.
 */
const pauseAfterWheel = 200

/** The letters of a line may be two pixels higher than the line. */
const isCut = ({ scrollWidth, clientWidth, scrollHeight, clientHeight }: Element) =>
  scrollWidth > clientWidth || scrollHeight > clientHeight + 2

/** After an edit a reference has its new id but still the old name. */
function unsavedText(grid: Grid, row: Row, column: Column): string {
  const editor = editorOf(column)
  return editor && 'path' in editor ? 'Не сохранено' : `Не сохранено: ${textIn(grid, row, column)}`
}

/** The hint of a cell or a heading: its own, or its text if that doesn't fit. */
function textOf(grid: Grid, element: Element): string {
  const heading = element.querySelector('.ag-header-cell-text, .ag-header-group-text')
  if (heading) return isCut(heading) ? heading.textContent.trim() : ''
  const column = grid.api.getColumn(element.getAttribute('col-id') ?? '')
  if (!column || !element.matches('.ag-cell')) return ''
  const colDef = column.getColDef()
  const index = Number(element.closest('.ag-row')?.getAttribute('row-index'))
  const data = grid.rows.at(index)
  if (data && element.matches('.ag-cell-api-err')) return unsavedText(grid, data, column)
  const { tooltipValueGetter } = colDef
  const hint =
    data &&
    tooltipValueGetter?.({
      api: grid.api,
      context: grid.tab.tab.context,
      value: data[colDef.field ?? ''],
      location: 'cell',
      colDef,
      column,
      data,
    })
  return String(hint || (isCut(element) ? element.textContent : ''))
}

/** Hints appear at once. All cells share one element, because a hint for each would make every row slower. */
export function followTips(grid: Grid): void {
  const { host, visit } = grid
  const tip = Object.assign(document.createElement('div'), { className: 'grid-tip', role: 'tooltip' })
  const hide = () => tip.remove()
  visit.onEnd(hide)

  let wheeledAt = -pauseAfterWheel
  visit.on(host, 'wheel', () => {
    wheeledAt = performance.now()
  })
  visit.on(host, 'mouseover', ({ target }) => {
    if (performance.now() - wheeledAt < pauseAfterWheel) return
    const element =
      target instanceof Element ? target.closest('.ag-cell, .ag-header-cell, .ag-header-group-cell') : null
    const text = element ? textOf(grid, element) : ''
    if (!element || !text) return hide()
    tip.textContent = text
    document.body.append(tip)
    const { left, bottom, top } = element.getBoundingClientRect()
    const { width, height } = tip.getBoundingClientRect()
    const isBelow = bottom + gap + height < innerHeight
    tip.style.left = `${leftWithinPage(left, width, gap)}px`
    tip.style.top = `${isBelow ? bottom + gap : top - height - gap}px`
  })
  for (const event of ['mouseleave', 'mousedown', 'wheel', 'keydown']) visit.on(host, event, hide)
}
