/*
 * Draws the header button that shows the phase of the registry connection by colour and title, and
 * connects on a click. `start` stores the visit and redraws the frame at each change of phase;
 * `view` draws nothing before that or once the visit has ended.
 */
import { html, nothing } from 'lit-html'
import { lazy } from '#lib/lazy.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import type { Visit } from '#lib/visit.ts'
import { registry } from './state.ts'

/**
 * Imported dynamically, so drawing the button doesn't need the client's code.
 */
const { connectByUser } = lazy(() => import('./client.ts'), 'connectByUser')

const looks = {
  idle: { color: 'inherit', title: 'Подключиться ко ФГИС' },
  connecting: { color: '#8a6d3b', title: 'Подключение ко ФГИС...' },
  connected: { color: '#4caf50', title: 'ФГИС: подключено' },
  failed: { color: '#f44336', title: 'ФГИС: нет подключения' },
}

/** The session whose rights offer the button. */
let session: Visit | undefined

addToFrame({
  place: 'tools',
  view() {
    if (!session?.alive) return nothing
    const { color, title } = looks[registry.phase()]
    return html`<button type="button" class="btn btn-icon hidden-xs korvim-fgis-sync" title=${title} aria-label=${title} @click=${() => connectByUser()}>
      <i class="fas fa-sync" style="color: ${color}" aria-hidden="true"></i>
    </button>`
  },
})

export function start(visit: Visit): void {
  session = visit
  registry.changed.on(redrawFrame, visit)
  // Without this redraw the button would stay in the frame after the session, as `view` checks
  // `alive` only when it runs.
  visit.onEnd(redrawFrame)
  redrawFrame()
}
