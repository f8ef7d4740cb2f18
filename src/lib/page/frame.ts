import type { nothing, TemplateResult } from 'lit-html'
import { signal } from '../signal.ts'

/**
 * The places of the frame that services fill. All but one are in the top bar: `corner` takes the place of the menu's
 * switch at the left, and `counters` follow it; then come the search field, icons that show a state, tools and the list
 * of warnings. `userMenu` takes entries (`li`) of the user's menu.
 */
export type FrameSlot = 'corner' | 'counters' | 'search' | 'status' | 'tools' | 'warnings' | 'userMenu'

export interface FrameItem {
  place: FrameSlot
  /** Items of one place are sorted by this number. */
  order?: number
  /** Renders the item from its present state; `redrawFrame` renders it again. */
  view: () => TemplateResult | typeof nothing
}

const items: FrameItem[] = []

export const frameChanged = signal()
export const redrawFrame = () => frameChanged.tell()

export function addToFrame(item: FrameItem): void {
  items.push(item)
  items.sort((one, other) => (one.order ?? 0) - (other.order ?? 0))
  redrawFrame()
}

export const itemsOf = (place: FrameSlot) =>
  items.filter((item) => item.place === place).map(({ view }) => view())
