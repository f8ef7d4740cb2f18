/*
 * Shows a hint beside the element that is hovered, focused or clicked, using listeners on the
 * document, so elements added later work too. An event leads to the nearest marked element, whose
 * `data-trigger` decides whether it reacts. At most one hint exists at a time, held in `shown`,
 * and showing another first hides it and gives its element the title back.
 */
import '../../assets/styles/layers/tooltip.css'

/**
 * The field of a select box is left out because the box around it matches instead; `textOf` then
 * reads the field's placeholder.
 */
const withTooltip = '[data-toggle="tooltip"], .ttt, [placeholder]:not(.select-field), .select-box'
const popped = '[rel="popover"], [rel="popover_dark"]'
const gap = 6

interface Tip {
  element: HTMLElement
  box: HTMLElement
  title: string | null
}

let shown: Tip | undefined

function textOf(element: HTMLElement): string {
  if (element.matches(popped)) return element.dataset.content ?? element.title
  const field = element.querySelector<HTMLInputElement>('.select-field')
  const hint = element.classList.contains('no-hint') ? '' : (field ?? element).getAttribute('placeholder')
  return element.title || hint || ''
}

/** Removes the element's title meanwhile, so that the browser shows no second hint. */
function show(element: HTMLElement): void {
  if (shown?.element === element) return
  hide()
  const text = textOf(element)
  if (!text) return
  const box = document.createElement('div')
  const [named] = /\btooltip-\w+\b/.exec(element.className) ?? []
  const isDark = element.getAttribute('rel') === 'popover_dark'
  box.className = `tooltip show ${named ?? ''} ${isDark ? 'popover-dark' : ''}`
  box.setAttribute('role', 'tooltip')
  const inner = document.createElement('div')
  inner.className = 'tooltip-inner'
  inner.textContent = text
  box.append(inner)
  document.body.append(box)
  // The title is read before it is removed. Null means that there was no attribute, so `hide` adds
  // none.
  shown = { element, box, title: element.getAttribute('title') }
  element.removeAttribute('title')
  place(shown)
}

function hide(): void {
  if (!shown) return
  const { element, box, title } = shown
  shown = undefined
  box.remove()
  // A title that code has set in the meantime wins over the remembered one.
  if (title !== null && !element.hasAttribute('title')) element.setAttribute('title', title)
}

function place({ element, box }: Tip): void {
  const { left, right, top, bottom, width, height } = element.getBoundingClientRect()
  const { offsetWidth, offsetHeight } = box
  const middle = { x: left + (width - offsetWidth) / 2, y: top + (height - offsetHeight) / 2 }
  const above = { x: middle.x, y: top - offsetHeight - gap }
  const below = { x: middle.x, y: bottom + gap }
  const places: Record<string, { x: number; y: number }> = {
    bottom: below,
    left: { x: left - offsetWidth - gap, y: middle.y },
    right: { x: right + gap, y: middle.y },
  }
  // An element 20 pixels from the top with a hint 30 high gives 20 - 30 - 6 = -16, so the hint
  // goes below.
  const { x, y } = places[element.dataset.placement ?? ''] ?? (above.y < 0 ? below : above)
  // The outer `Math.max` makes the left edge win when the hint is wider than the window.
  box.style.left = `${Math.max(gap, Math.min(x, window.innerWidth - offsetWidth - gap))}px`
  box.style.top = `${y}px`
}

const triggerOf = ({ dataset }: HTMLElement) => dataset.trigger ?? 'hover'

const tooltipTarget = ({ target }: Event, trigger: string) => {
  const element = target instanceof Element ? target.closest<HTMLElement>(`${withTooltip}, ${popped}`) : null
  return element && triggerOf(element).includes(trigger) ? element : null
}

/** Shows the hints of marked elements on all pages, with one set of listeners. */
export function followTooltips(): void {
  document.addEventListener('pointerover', (event) => {
    const element = event.pointerType === 'mouse' && tooltipTarget(event, 'hover')
    if (element) show(element)
    else if (shown && triggerOf(shown.element).includes('hover')) hide()
  })
  document.addEventListener('focusin', (event) => {
    const element = tooltipTarget(event, 'focus')
    if (element) show(element)
  })
  document.addEventListener('click', (event) => {
    const element = tooltipTarget(event, 'click')
    if (element) show(element)
  })
  // Capturing also catches the scrolling of inner elements, which doesn't bubble. `pointerdown`
  // precedes `click`, so a hint shown by a click survives that click.
  for (const type of ['focusout', 'pointerdown', 'keydown', 'scroll'])
    document.addEventListener(type, hide, { capture: true, passive: true })
}
