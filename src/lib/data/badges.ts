/*
 * Remembers the latest count for each badge name and writes it into the badges on the page. A
 * count may arrive before its badge is drawn: it waits in the map, and the whenDrawn handler
 * applies it later.
 */
import { whenDrawn } from '../marked.ts'

const counts = new Map<string, number>()
const mostShown = 999

/**
 * Zero, negative and unreadable counts leave the badge empty.
 */
const text = (count: number) => (count > 0 ? String(count) : '')

const badgesNamed = (name: string) =>
  document.querySelectorAll<HTMLElement>(`.badge.badge_${CSS.escape(name)}`)

function sumUp(section: Element): void {
  const total = section.querySelector('.badge.m-r-20')
  if (!total) return
  const items = section.querySelectorAll('.menu-badge')
  // The sum is taken from the texts on the page, where an empty badge counts as 0.
  const sum = [...items].reduce((all, item) => all + (Number.parseInt(item.textContent, 10) || 0), 0)
  // A sum of 999 is shown as it is, 1000 as "999+". Single badges have no such limit.
  total.textContent = sum > mostShown ? `${mostShown}+` : text(sum)
}

/** Shows a count on every badge of that name, and the sum on the menu section that holds it. */
export function badgeChange(name: string, value: number | string): void {
  counts.set(name, Number(value))
  for (const badge of badgesNamed(name)) {
    badge.textContent = text(Number(value))
    const section = badge.closest('.nav-parent')
    if (section) sumUp(section)
  }
}

export const badgesChange = (badges: Record<string, number | string> = {}) => {
  for (const [name, value] of Object.entries(badges)) badgeChange(name, value)
}

whenDrawn('.badge[class*="badge_"]', (badge) => {
  const name = [...badge.classList].find((one) => one.startsWith('badge_'))?.slice('badge_'.length) ?? ''
  if (counts.has(name)) badgeChange(name, counts.get(name)!)
})
