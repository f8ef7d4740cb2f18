/*
 * Turns mouse clicks within a grid into selection, folding of group rows and calls of the screen's
 * own onRowClicked. Both listeners first resolve the event's target to a row and stop if there is
 * none.
 */
import type { Row } from '../../server/request.ts'
import type { Grid } from './grid.ts'

const hasOwnClick = 'a, button, input, label, select, textarea'

/** Clicks on rows: they select, and in row mode they open. */
export function followClicks(grid: Grid): void {
  const { host, visit, ranges, selection, rows, tab, groups } = grid

  function rowAt(event: MouseEvent): { row: Row; index: number } | undefined {
    const place = ranges.placeOf(event.target)
    const row = place && rows.at(place.row)
    return row && { row, index: place.row }
  }

  const isOwnClick = ({ target }: Event) => target instanceof Element && target.closest(hasOwnClick) !== null

  visit.on(host, 'click', (event) => {
    const clicked = rowAt(event)
    if (!clicked || ranges.wasDrawn || isOwnClick(event) || grid.api.getEditingCells().length) return
    const { row, index } = clicked
    selection.click(index, event)
    // In table mode a group row isn't flipped here but goes on to onRowClicked.
    if (groups.isGroup(row) && !tab.isTableMode) return void groups.flip(row)
    tab.tab.onRowClicked?.({ data: row, event })
  })

  visit.on(host, 'auxclick', (event) => {
    const clicked = rowAt(event)
    // The right button fires auxclick as well, so only button 1, the middle one, counts.
    if (clicked && event.button === 1 && !isOwnClick(event))
      tab.tab.onRowClicked?.({ data: clicked.row, event })
  })
}
