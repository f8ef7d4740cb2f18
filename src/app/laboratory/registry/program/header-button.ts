import { html } from 'lit-html'
import { lazy } from '../../../../lib/lazy.ts'
import { addToFrame, redrawFrame } from '../../../../lib/page/frame.ts'
import { registry } from './state.ts'

const { connectByUser } = lazy(() => import('./client.ts'), 'connectByUser')

const looks = {
  idle: { color: 'inherit', title: 'Подключиться ко ФГИС' },
  connecting: { color: '#8a6d3b', title: 'Подключение ко ФГИС...' },
  connected: { color: '#4caf50', title: 'ФГИС: подключено' },
  failed: { color: '#f44336', title: 'ФГИС: нет подключения' },
}

addToFrame({
  place: 'tools',
  view() {
    const { color, title } = looks[registry.phase()]
    return html`<button type="button" class="btn btn-icon hidden-xs korvim-fgis-sync" title=${title} aria-label=${title} @click=${() => connectByUser()}>
      <i class="fas fa-sync" style="color: ${color}" aria-hidden="true"></i>
    </button>`
  },
})

export const start = () => registry.changed.on(redrawFrame)
