const hoverTime = 200

const isWide = () => getComputedStyle(document.body).position !== 'relative'
const bodyHas = (name: string) => document.body.classList.contains(name)

/** Submenus that open on hover ignore clicks. */
const opensByClick = () =>
  !isWide() || !(bodyHas('submenu-hover') || (bodyHas('sidebar-collapsed') && !bodyHas('sidebar-hover')))

function setOpen(section: Element, on: boolean): void {
  section.classList.toggle('active', on)
  section.querySelector(':scope > a')?.setAttribute('aria-expanded', String(on))
}

/** Opens one section of the menu and closes the others. */
export function toggleSection(event: Event): void {
  event.preventDefault()
  const section = (event.currentTarget as HTMLElement).parentElement!
  if (!opensByClick()) return
  const wasOpen = section.classList.contains('active')
  for (const one of section.parentElement!.querySelectorAll(':scope > .nav-parent')) setOpen(one, false)
  setOpen(section, !wasOpen)
}

/** Marks the section and the entries that lead to the page on screen. */
export function markCurrent(path: string): void {
  const [first = '', ...rest] = path.split('?')[0]!.split('/').filter(Boolean)
  const entryOf = (link: string) => document.querySelector(`.nav-sidebar li[data-link="${CSS.escape(link)}"]`)
  for (const entry of document.querySelectorAll('.nav-sidebar li')) {
    entry.classList.remove('active', 'nav-active')
    entry.querySelector(':scope > a[aria-expanded]')?.setAttribute('aria-expanded', 'false')
  }
  const section = entryOf(first)
  if (section) {
    section.classList.add('nav-active')
    if (section.matches('.nav-parent')) setOpen(section, true)
    else section.classList.add('active')
  }
  rest.reduce((link, segment) => {
    const next = `${link}/${segment}`
    entryOf(next)?.classList.add('active')
    return next
  }, first)
}

let leaving: ReturnType<typeof setTimeout> | undefined

/** Marks the top entry under the pointer; its submenu may stand beside it, so the mark stays a moment longer. */
export function pointAt(event: Event): void {
  clearTimeout(leaving)
  const entry = event.currentTarget as HTMLElement
  for (const one of entry.parentElement!.children) one.classList.toggle('nav-hover', one === entry)
  placeSubmenu(entry)
}

export function pointAway(event: Event): void {
  const entry = event.currentTarget as HTMLElement
  clearTimeout(leaving)
  leaving = setTimeout(() => entry.classList.remove('nav-hover'), hoverTime)
}

const edge = 8

/** A submenu that opens beside the bar stands level with its entry and stays inside the window. */
function placeSubmenu(entry: HTMLElement): void {
  const submenu = entry.querySelector<HTMLElement>(':scope > .children')
  if (!submenu) return
  const { top } = entry.getBoundingClientRect()
  const lowest = window.innerHeight - submenu.offsetHeight - edge
  submenu.style.setProperty('--submenu-top', `${Math.max(edge, Math.min(top, lowest))}px`)
}

/** The slide-in menu closes when a page is chosen, and on a touch beside it. */
export function followSlideIn(): void {
  document.addEventListener('click', ({ target }) => {
    if (!bodyHas('sidebar-show') || !(target instanceof Element)) return
    const isChoice = target.closest('.nav-sidebar li:not(.nav-parent) > a')
    const isBeside = target.closest('.main-content') && !target.closest('[data-toggle="sidebar-collapsed"]')
    if (isChoice || isBeside) document.body.classList.remove('sidebar-show')
  })
}
