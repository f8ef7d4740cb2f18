import { pageInit } from '../lib/marked.ts'
import { GAccessClears } from '../lib/session/marks.ts'
import type { TopEntry } from './menu.ts'
import { drawSidebar } from './sidebar.ts'
import { drawTopBar } from './topbar.ts'

const part = (selector: string) => document.querySelector<HTMLElement>(selector)!

let isDrawn = false

/** What stays on screen while pages change. The top bar follows the signed-in user, the menu is drawn once. */
export function drawShell(menu: TopEntry[]): void {
  drawTopBar(part('.topbar'))
  if (!isDrawn) drawSidebar(part('.sidebar'), menu)
  isDrawn = true
  pageInit(part('.shell'))
  GAccessClears()
}
