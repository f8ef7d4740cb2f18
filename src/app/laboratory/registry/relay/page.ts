/*
 * Assembles the page that synchronises with the registry: tabs for sending protocols, for drafts,
 * for published ones and for settings, under a header that shows the connection. FSASync holds the
 * state they share. Its changed signal redraws the header, and its connected signal has the drafts
 * checked again; both subscriptions are tied to the visit.
 */
import { html } from 'lit-html'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import type { Visit } from '#lib/visit.ts'
import { registryButtons, sendButton } from '../shared/connection.ts'
import { type ProtocolRow, publishedTab, toPublishList } from '../shared/protocols.ts'
import { settingsTab } from '../shared/settings-tab.ts'
import { updateAddress } from './addresses/update.ts'
import { FSASync } from './connection/client.ts'
import { draftsTab, reCheckDraft } from './drafts/list.ts'
import { SIImpList, SIList, UsersList } from './mapping.ts'
import { publish } from './publishing.ts'

/**
 * The buttons come from a function, so each drawing of the toolbar asks anew whether the registry
 * is connected; both buttons are left out while it isn't.
 */
const toPublish = toPublishList.within({
  id: 'FGISpreList',
  ...registryButtons<ProtocolRow>(FSASync, () => [
    { name: 'Обновить КЛАДР', place: 'last', needsConnection: true, action: updateAddress },
    sendButton(publish),
  ]),
})

/** Loads again each time it is shown, because removing and binding drafts changes the list. */
const toPublishTab = {
  ...toPublish.tab('К публикации', { id: 'list-fgiswaite' }),
  // A list that is already shown is only reloaded; otherwise it has to be entered with the visit
  // first.
  show: (visit: Visit) => (toPublish.isShown() ? toPublish.reload() : toPublish.enter(visit)),
}

const buttonLooks = {
  new: { look: 'btn-primary', icon: 'fa-plug', label: 'Подключиться' },
  connecting: { look: 'btn-info', icon: 'fa-sync fa-spin', label: 'Подключение' },
  connected: { look: 'btn-success', icon: 'fa-link', label: 'Подключено' },
  disconnected: { look: 'btn-danger', icon: 'fa-link-slash', label: 'Отключено' },
}

function connectButton() {
  const { look, icon, label } = buttonLooks[FSASync.state]
  // Still connected, but the last check of the key didn't hold: the label and colour stay, and
  // only the icon and the hint warn.
  const isStale = FSASync.isConnected() && !FSASync.LastCheckStatus()
  const action = FSASync.isConnected() ? 'Отключиться' : 'Ввести ключ подключения'
  return html`<button
    type="button"
    id="FSAconnect"
    class="btn btn-sm ${look}"
    title=${isStale ? `ФГИС давно не подтверждала ключ. ${action}` : action}
    @click=${() => FSASync.toogle()}
  ><i class="fas ${isStale ? 'fa-triangle-exclamation' : icon}" aria-hidden="true"></i> ${label}</button>`
}

function description() {
  const { organisation, isLaboratoryFound } = FSASync
  // Until the laboratory is found, a general text stands here, even if the organisation is already
  // known.
  return isLaboratoryFound && organisation
    ? html`${organisation.name}: <span class="text-danger">${organisation.documentNumber}</span>`
    : 'Синхронизация с данными из ФГИС РА'
}

function enter(visit: Visit, page: HTMLElement): void {
  page.id = 'FgisTables'
  function draw() {
    // The second argument makes the class follow the connection, so drawing twice in the same
    // state changes nothing.
    page.classList.toggle('SyncOn', FSASync.isConnected())
    ChangeTitle({ d: description(), actions: connectButton() }, visit)
  }
  FSASync.changed.on(draw, visit)
  FSASync.connected.on(() => reCheckDraft(visit), visit)
  // Shows the present state at once instead of waiting for the next signal.
  draw()
}

export default {
  title: 'Синхронизация с ФГИС РА',
  icon: 'fas fa-sync',
  crumbs: [{ a: '#/laboratory', n: 'Лаборатория' }],
  tabs: [
    toPublishTab,
    draftsTab,
    publishedTab,
    settingsTab(FSASync, { staff: UsersList, instruments: SIList, import: SIImpList }),
  ],
  enter,
} satisfies Page
