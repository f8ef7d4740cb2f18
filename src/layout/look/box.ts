import type { Look } from './marks.ts'

const boxWidth = 1200
const spared = 20

/** The distance between the boxed page and the window's edge. A window that is hardly wider than the box is filled. */
export function boxMargin(look: Look, windowWidth: number, pageWidth = windowWidth): number {
  const isBoxed = look.has('.boxed') && windowWidth > boxWidth + spared
  return isBoxed ? Math.max(0, (pageWidth - boxWidth) / 2) : 0
}
