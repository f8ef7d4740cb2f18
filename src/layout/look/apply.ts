/*
 * Carries a change of look to the page. The body's classes, the cookies and the ticked boxes are
 * themselves the state: they are read into a set of marks, a pure step makes a new set, and the
 * result is written back before listeners hear of it.
 */
import { deleteCookie, readCookie, writeCookie } from '#lib/cookies.ts'
import { signal } from '#lib/signal.ts'
import type { Look, Step } from './marks.ts'

const cookieNames = [
  'fixed-sidebar',
  'fluid-sidebar',
  'fluid-topbar',
  'sidebar-hover',
  'sidebar-collapsed',
  'submenu-hover',
  'boxed-layout',
  'main-name',
  'main-color',
  'theme',
  'bg-name',
  'bg-color',
  'night-theme',
]

const cookies = () =>
  cookieNames.flatMap((name) => {
    const value = readCookie(name)
    return value === undefined ? [] : [`${name}=${value}`]
  })

/** The style sheets position the body while the side bar slides over the page. */
const isNarrow = () => getComputedStyle(document.body).position === 'relative'

const boxes = () => [...document.querySelectorAll<HTMLInputElement>('input[data-layout]')]

export function presentLook(): Look {
  return new Set([
    ...[...document.body.classList].map((name) => `.${name}`),
    ...cookies().map((cookie) => `@${cookie}`),
    ...boxes().flatMap((box) => (box.checked ? [`#${box.dataset.layout}`] : [])),
    ...(isNarrow() ? ['narrow'] : []),
  ])
}

export const lookChanged = signal<Look>()

const namesOf = (look: Look, kind: string) =>
  [...look].flatMap((mark) => (mark.startsWith(kind) ? [mark.slice(1)] : []))

function putCookies(before: Look, after: Look): void {
  for (const cookie of namesOf(before, '@')) if (!after.has(`@${cookie}`)) deleteCookie(cookie.split('=')[0]!)
  for (const cookie of namesOf(after, '@')) {
    const [name = '', value = ''] = cookie.split(/=(.*)/s)
    if (!before.has(`@${cookie}`)) writeCookie(name, value)
  }
}

/** Applies one change to the current look and updates the page. */
export function applyLook(step: Step): void {
  const before = presentLook()
  const after = step(before)
  // Overwrites the whole attribute, which keeps unrelated classes only because `presentLook` has
  // read every class into the set.
  document.body.className = namesOf(after, '.').join(' ')
  document.documentElement.dataset.bsTheme = after.has('.dark') ? 'dark' : 'light'
  for (const box of boxes()) box.checked = after.has(`#${box.dataset.layout}`)
  putCookies(before, after)
  lookChanged.tell(after)
}
