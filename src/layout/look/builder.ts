/*
 * Draws the appearance panel and handles its choices. A click changes the page at once through
 * `applyLook` and then posts the choice to the server. The panel holds no state: `applyLook`
 * announces the new look, and `draw` renders everything again from it.
 */
import { html, render } from 'lit-html'
import { post } from '#lib/server/request.ts'
import { followSidePanel } from '../side-panel.ts'
import { changed, rememberGround, reset, type Scheme, schemeOf } from './appearance.ts'
import { applyLook, lookChanged, presentLook } from './apply.ts'
import { grounds, options, schemes, themes } from './choices.ts'
import { optionClass } from './layout.ts'
import { type Look, steps } from './marks.ts'

const saveTheme = (params: Record<string, boolean | string>) =>
  post('system/users/crm_settings', { type: 'kv9.0', one: true, params: { Theme: params } })

/**
 * `key` is `name`, `theme` or a layout option, and the same key is used for the step and for the
 * saved setting: ticking the centred page posts `{ boxed: true }`.
 */
function choose(key: string, value: boolean | string): void {
  applyLook((look) => changed(look, key, value))
  saveTheme({ [key]: value })
}

function chooseGround(name: string): void {
  applyLook(steps((look) => changed(look, 'bg', name), rememberGround(name)))
  saveTheme({ bg: name })
}

function resetStyle(): void {
  applyLook(reset)
  post('system/users/crm_settings', { type: 'kv9.0', params: { Theme: [null] } })
}

const active = (isChosen: boolean) => (isChosen ? 'active' : '')

/** A small picture of the frame in the scheme's colours: its corner, the side bar, the top bar. */
function preview(theme: string, scheme: Scheme) {
  const { main, dark, light } = schemes[scheme]
  // The theme's name is read in halves: the start tells the side bar, the end the top bar. For
  // `sdtl` in the red scheme the side bar is `#4E3232` and the top bar `#F8F3F1`.
  const [side, bar] = theme.startsWith('sd') ? ['dark', dark] : ['light', light]
  const [top, right] = theme.endsWith('td') ? ['dark', dark] : ['light', light]
  const corner = scheme === 'default' && theme === 'sltl' ? '#fff' : main
  return html`<span class="theme-left" style="background: ${corner}"></span>
    <span class="theme-right-${top}" style="background: ${right}"></span>
    <span class="theme-sidebar-${side}" style="background: ${bar}"></span>`
}

/**
 * A look without a known ground counts as the first one, which is what the panel marks after a
 * reset. The result is the very object from `grounds`, so `draw` can compare with `===`.
 */
const groundOf = (look: Look) => grounds.find(({ name }) => look.has(`.bg-${name}`)) ?? grounds[0]

function draw(look: Look): void {
  const scheme = schemeOf(look)
  // The `checked` attributes set here give the boxes only their initial state. Once a box has been
  // used, the attribute no longer governs it, and `applyLook` sets the property instead.
  render(
    html`<div class="inner withScroll">
      <div class="side-panel-head">
        <h2>Оформление</h2>
        <button type="button" class="btn-close builder-toggle" title="Закрыть" aria-label="Закрыть"></button>
      </div>
      <h3>Цвет</h3>
      <div class="swatches">
        ${Object.entries(schemes).map(
          ([name, { label, color }]) => html`<button
            type="button"
            class="theme-color ${active(name === scheme)}"
            data-main=${name}
            data-color=${color}
            title=${label}
            aria-label=${label}
            aria-pressed=${name === scheme}
            style="--swatch: ${color}"
            @click=${() => choose('name', name)}
          ></button>`,
        )}
      </div>
      <h3>Меню и верхняя панель</h3>
      <div class="themes">
        ${themes.map(
          ({ name, label }) => html`<button
            type="button"
            class="theme ${name} ${active(look.has(`.theme-${name}`))}"
            data-theme=${name}
            title=${label}
            aria-label=${label}
            aria-pressed=${look.has(`.theme-${name}`)}
            @click=${() => choose('theme', name)}
          >${preview(name, scheme)}</button>`,
        )}
      </div>
      <h3>Фон страницы</h3>
      <div class="swatches">
        ${grounds.map(
          (ground) => html`<button
            type="button"
            class="bg-color bg-${ground.name} ${active(ground === groundOf(look))}"
            data-bg=${ground.name}
            data-color=${ground.color}
            title=${ground.label}
            aria-label=${ground.label}
            aria-pressed=${ground === groundOf(look)}
            style="--swatch: ${ground.color}"
            @click=${() => chooseGround(ground.name)}
          ></button>`,
        )}
      </div>
      <h3>Расположение</h3>
      ${options.map(
        ([option, label]) => html`<label class="layout-option form-check form-switch">
          <input
            class="form-check-input"
            type="checkbox"
            role="switch"
            id="switch-${option}"
            data-layout=${option}
            ?checked=${look.has(`.${optionClass(option)}`)}
            @change=${(event: Event) => choose(option, (event.target as HTMLInputElement).checked)}
          />
          <span class="form-check-label">${label}</span>
        </label>`,
      )}
      <button type="button" class="btn btn-secondary w-100" id="reset-style" @click=${resetStyle}>Вернуть исходный вид</button>
    </div>`,
    document.getElementById('builder')!,
  )
}

/** The panel in which every user chooses how the client looks. */
export function startBuilder(): void {
  // The first drawing creates the layout boxes, so this look has no `#` marks yet; that is why
  // `draw` takes their state from the body's classes.
  draw(presentLook())
  lookChanged.on(draw)
  // The first selector matches the panel's own close button as well as the entry in the user menu.
  followSidePanel(document.getElementById('builder')!, '.builder-toggle, .sys-settings-toggle')
}
