import { reduce } from '../full-screen.ts'
import { isEditable } from './cells/cells.ts'
import { copyDown } from './cells/clipboard.ts'
import type { Grid } from './grid.ts'

const arrows: Record<string, [rows: number, columns: number]> = {
  ArrowDown: [1, 0],
  ArrowUp: [-1, 0],
  ArrowRight: [0, 1],
  ArrowLeft: [0, -1],
}

/** Compares letter or key position, because with the Russian layout Ctrl+Z is Ctrl+Я. */
const isLetter = ({ key, code }: KeyboardEvent, letter: string) =>
  key.toLowerCase() === letter || code === `Key${letter.toUpperCase()}`

/** Enter in a filter, a cell or the search must not send the form around the list. */
export function keepEnterFromForm(event: KeyboardEvent): void {
  if (event.key === 'Enter' && event.target instanceof HTMLInputElement) event.preventDefault()
}

/** The keys of a table besides those for moving and editing, which ag-grid handles. */
export function followKeys(grid: Grid): void {
  const { host, visit, ranges, steps, selection, api } = grid
  const { onRowClicked, onRowDoubleClicked } = grid.tab.tab

  function act(event: KeyboardEvent, cell: Element): boolean {
    const { key, shiftKey } = event
    const link = key === 'Enter' && cell.querySelector<HTMLAnchorElement>('a[href^="#/"]')
    const isControl = event.ctrlKey || event.metaKey
    const focused = api.getFocusedCell()
    const row = focused ? grid.shownAt(focused.rowIndex) : undefined
    const arrow = arrows[key]
    if (shiftKey && arrow) ranges.stretch(...arrow)
    else if (isControl && isLetter(event, 'z')) shiftKey ? steps.redo() : steps.undo()
    else if (isControl && isLetter(event, 'y')) steps.redo()
    else if (isControl && isLetter(event, 'd')) copyDown(grid)
    else if (isControl && isLetter(event, 'a')) ranges.everything()
    else if (key === 'Escape' && host.classList.contains('fullscreen')) reduce(host)
    else if (key === ' ' && row) selection.flip(row)
    else if (key === 'Enter' && row && grid.groups.isGroup(row)) grid.groups.flip(row)
    else if (key === 'Enter' && row && onRowClicked && !grid.tab.isTableMode) {
      selection.click(row, event)
      onRowClicked({ data: row, event })
    } else if (link) link.click()
    else if (key === 'Enter' && row && focused && !isEditable(focused.column) && onRowDoubleClicked)
      onRowDoubleClicked({ data: row, event })
    else return key === 'Delete' || key === 'Backspace'
    return true
  }

  /** These keys are handled before ag-grid sees them. */
  function take(event: KeyboardEvent): void {
    const { target } = event
    if (!(target instanceof Element && target.matches('.ag-cell')) || !act(event, target)) return
    event.preventDefault()
    event.stopPropagation()
  }
  host.addEventListener('keydown', take, { signal: visit.signal, capture: true })
  visit.on(host, 'keydown', keepEnterFromForm)
}
