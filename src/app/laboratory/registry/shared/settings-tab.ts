import { html, render } from 'lit-html'
import { emptyState } from '#lib/page/states.ts'
import type { Tab } from '#lib/page/tabs.ts'
import type { Connection } from './connection.ts'
import './registry.css'
import { settingsHead } from '#lib/page/tabs.ts'

type Dialogs = Record<'staff' | 'instruments' | 'import', () => unknown>

const tile = (icon: string, title: string, purpose: string, open: () => unknown) =>
  html`<button type="button" class="registry-tile fgisSuccOn" @click=${() => open()}>
    <i class="${icon} fa-fw" aria-hidden="true"></i>
    <span><strong>${title}</strong> <small>${purpose}</small></span>
  </button>`

const tiles = (dialogs: Dialogs) => html`<div class="registry-tiles">
  ${tile('fas fa-users', 'Сотрудники', 'синхронизация', dialogs.staff)}
  ${tile('fas fa-microscope', 'Средства Измерения', 'синхронизация', dialogs.instruments)}
  ${tile('fas fa-file-import', 'Средства Измерения', 'Импорт из ФГИС', dialogs.import)}
</div>`

/** The tiles that open the mapping and import dialogs; they need the registry. */
export const settingsTab = (connection: Connection, dialogs: Dialogs): Tab => ({
  id: 'list-fgissettings',
  ...settingsHead,
  once: true,
  view: () => html`<div class="registry-settings"></div>`,
  show(visit, pane) {
    const draw = () =>
      render(
        connection.isConnected()
          ? tiles(dialogs)
          : emptyState('Настройки доступны после подключения ко ФГИС'),
        pane.querySelector<HTMLElement>('.registry-settings')!,
      )
    connection.changed.on(draw, visit)
    draw()
  },
})
