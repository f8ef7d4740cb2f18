/*
 * Draws the side panel with the quick switches for the look of the window and closes it on a click
 * into the page. The look is drawn once at the start and again each time `lookChanged` reports a
 * new one. The switches have no handlers here: they carry `data-toggle` and show as pressed
 * whatever the current look contains.
 */
import { html, render } from 'lit-html'
import { icon } from '#lib/text/icon.ts'
import { lookChanged, presentLook } from '../look/apply.ts'
import { type LayoutOption, optionClass } from '../look/layout.ts'
import type { Look } from '../look/marks.ts'
import { followSidePanel } from '../side-panel.ts'

/**
 * Milliseconds for which the panel keeps the class 'closing' after it has lost 'open'.
 */
const closingTime = 400

/**
 * Looked up at each use; the element must be in the page before `startQuickView` runs.
 */
const panel = () => document.getElementById('quickview-sidebar')!

const toggles: [toggle: string, option: LayoutOption, icon: string, label: string][] = [
  ['sidebar-behaviour', 'sidebar', 'fas fa-thumbtack', 'Меню стоит на месте'],
  ['topbar', 'topbar', 'fas fa-window-maximize', 'Верхняя панель стоит на месте'],
  ['sidebar-hover', 'sidebar-hover', 'fas fa-arrow-right-to-bracket', 'Меню прячется у края'],
  ['submenu', 'submenu-hover', 'fas fa-arrow-pointer', 'Подменю открываются при наведении'],
  ['boxed', 'boxed', 'fas fa-compress', 'Страница по центру'],
]

/**
 * Draws everything from `look` and keeps no state, so repeated calls just update what differs.
 */
function draw(look: Look): void {
  render(
    html`<h2>Вид этого окна</h2>
      <p class="text-secondary">Держится, пока открыт браузер. Выбор для всех устройств — в разделе «Оформление».</p>
      ${toggles.map(
        ([toggle, option, sign, label]) => html`<button
          type="button"
          class="quick-toggle"
          data-toggle=${toggle}
          aria-pressed=${look.has(`.${optionClass(option)}`)}
        >${icon(sign)} ${label}</button>`,
      )}
      <button type="button" class="quick-toggle toggle_fullscreen">${icon('fas fa-expand')} Во весь экран</button>
      <div class="NightMode">
        <a class="quick-toggle" href="#" role="button">${icon(look.has('.dark') ? 'fas fa-moon' : 'fas fa-sun')} Затемнить до перезагрузки</a>
      </div>
      <button type="button" class="btn btn-secondary builder-toggle">Оформление</button>`,
    panel(),
  )
}

/** The panel at the side: a click into the page closes it. */
export function startQuickView(): void {
  // The event reports later changes, so the present look has to be drawn separately first.
  draw(presentLook())
  lookChanged.on(draw)
  followSidePanel(panel(), '#quickview-toggle, #quickview-sidebar .builder-toggle')
  document.querySelector('.main-content')!.addEventListener('click', ({ target }) => {
    // Without this, a click on the toggle inside the main content would also count as a click into
    // the page and close the panel.
    if (target instanceof Element && target.closest('#quickview-toggle')) return
    // `replace` returns false when 'open' is absent, so clicks with the panel closed end here and
    // start no timer.
    if (!panel().classList.replace('open', 'closing')) return
    setTimeout(() => panel().classList.remove('closing'), closingTime)
  })
}
