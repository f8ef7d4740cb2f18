/*
 * Turns mouse events on the grid into selecting, opening and the screen's own row handlers.
 * Pressing the pointer notes the row in `grid.pressed`, and the events that follow act on that
 * row, even if another one has moved under the pointer meanwhile. `clicked` decides whether an
 * event counts as a click on a row, and `open` chooses between a cell's link and the row handler.
 */
import type { RowClick } from '../../opening.ts'
import { definitionOf } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'

/**
 * Elements that react to clicks themselves, so a click inside them is not a click on the row.
 */
const hasOwnClick = 'a, button, input, label, select, textarea'

/** Clicks select rows, and in row mode they open them. */
export function followClicks(grid: Grid): void {
  const { api, host, visit, ranges, selection, tab, groups } = grid
  const recordAt = (event: MouseEvent) => {
    const place = ranges.placeOf(event.target)
    return place && grid.shownAt(place.row)
  }

  function clicked(event: MouseEvent): RowClick | undefined {
    const place = ranges.placeOf(event.target)
    const isOwn = event.target instanceof Element && event.target.closest(hasOwnClick)
    // Nothing counts as a row click while a cell is being edited.
    if (!place || isOwn || ranges.wasDrawn || api.getEditingCells().length) return undefined
    // Screen readers click without pressing.
    const data = event.detail ? grid.pressed : recordAt(event)
    return { data, event, column: api.getColumn(place.column) ?? undefined }
  }

  function open(click: RowClick): void {
    const { data, column } = click
    const address = data && definitionOf(column)?.opens?.(data)
    if (address) tab.ClickLink(click, address, false)
    else tab.tab.onRowClicked?.(click)
  }

  const capture = { signal: visit.signal, capture: true }
  // Capturing makes this run before handlers further inside, so the row is known when `mousedown`
  // and `click` arrive.
  host.addEventListener('pointerdown', (event) => (grid.pressed = recordAt(event)), capture)
  host.addEventListener('keydown', () => (grid.pressed = undefined), capture)

  /** Stops a click on a box or a button if the row under the pointer has changed since it was pressed. */
  function keepFromBox(event: MouseEvent): void {
    const { detail, target } = event
    const isOwn = target instanceof Element && target.closest(hasOwnClick)
    // Without a pointer press there is nothing to compare, so the click goes through.
    if (!isOwn || !detail || !grid.pressed || recordAt(event)?.id === grid.pressed.id) return
    event.preventDefault()
    event.stopPropagation()
  }
  host.addEventListener('click', keepFromBox, capture)

  visit.on(host, 'click', (event) => {
    const isLink = event.target instanceof Element && event.target.closest('.ag-cell a[href^="#/"]')
    // The list comes back as it was left.
    if (isLink) tab.Save({ id: Number(recordAt(event)?.id) || 0 })
    // For a link this yields nothing, so the row is neither selected nor opened besides.
    const click = clicked(event)
    if (!click?.data) return
    selection.click(click.data, event)
    if (!groups.isGroup(click.data)) open(click)
    else if (!tab.isTableMode) groups.flip(click.data)
  })

  visit.on(host, 'auxclick', (event) => {
    const click = event.button === 1 ? clicked(event) : undefined
    if (click?.data) open(click)
  })

  visit.on(host, 'dblclick', (event) => {
    const click = clicked(event)
    if (click?.data && !groups.isGroup(click.data)) tab.tab.onRowDoubleClicked?.(click)
  })

  visit.on(host, 'mousedown', (event) => {
    const click = tab.tab.onCellMouseDown && clicked(event)
    if (click?.data) tab.tab.onCellMouseDown?.(click)
  })
}
