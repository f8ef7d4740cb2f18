import type { Column } from 'ag-grid-community'
import type { Row } from '../server/request.ts'
import type { JTab } from './tab.ts'

/** The details of a click on a row or a cell. */
export interface RowClick {
  data?: Row
  event?: Event | null
  column?: Column
}

const groupParts = '.grid-expander, .grid-group-value, .grid-child-count'

const isGroupRow = ({ data }: RowClick) => typeof data?.id === 'string' && data.id.includes('.')

const isOnGroupPart = ({ event }: RowClick) =>
  event?.target instanceof Element && event.target.closest(groupParts) !== null

const leaveFullScreen = () => document.body.classList.remove('fullscreenTable')

/** Opens the page of a clicked row: in a new window with Ctrl or the middle button. */
export function followRow(tab: JTab, click: RowClick, address: string): void {
  const { event } = click
  const button = event instanceof MouseEvent ? event.button : 0
  if (isGroupRow(click) || isOnGroupPart(click) || tab.isTableMode || button > 1) return
  tab.Save({ id: Number(click.data?.id) || 0 })
  leaveFullScreen()
  const isElsewhere = button === 1 || (event instanceof MouseEvent && (event.ctrlKey || event.metaKey))
  if (isElsewhere) window.open(address, '_blank', 'noopener')
  else location.assign(address)
}

/** Whether the left button or the keyboard has clicked a record, and not its tick box. */
export function isPlainClick(click: RowClick): boolean {
  const { event, column } = click
  const isPlain = event instanceof KeyboardEvent || (event instanceof MouseEvent && event.button === 0)
  return isPlain && column?.getColId() !== '0' && !isGroupRow(click) && !isOnGroupPart(click)
}

/** Runs a screen's own action for a plain click on a row. */
export function actOnRow(tab: JTab, click: RowClick, act: (click: RowClick) => void): void {
  if (!tab.isTableMode && isPlainClick(click)) act(click)
}
