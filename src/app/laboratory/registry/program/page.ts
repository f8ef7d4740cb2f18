/*
 * Puts together the synchronisation page: its tabs, the connect button and the status request on
 * entry. Loading it also adds the handlers that its lists need to the client's message table.
 */
import { html } from 'lit-html'
import { whenOutdated } from '#lib/outdated.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import type { Tab } from '#lib/page/tabs.ts'
import { publishedTab } from '../shared/protocols.ts'
import { settingsTab } from '../shared/settings-tab.ts'
import { connectByUser, KVFS } from './client.ts'
import { dialogs } from './dialogs.ts'
import { draftsTab, getDrafts, requestDrafts } from './drafts.ts'
import { otherData } from './other-data.ts'
import { registry } from './state.ts'
import { toPublish, updAddress } from './to-publish.ts'

// The client ignores a `cmd` that has no handler, so until this module loads these messages have
// no effect. `getDraft` carries no rows to show here; it just makes the list be requested again.
Object.assign(KVFS.mess, { updAddress, getDrafts, getDraft: requestDrafts })

/** On a narrow screen each pane names itself. */
const headed = (tab: Tab, heading = tab.title): Tab => ({
  ...tab,
  view: (visit) => html`<h3 class="h6 d-sm-none">${heading}</h3>${tab.view?.(visit)}`,
})

/** Says why nothing can be sent yet; it does what the header's icon does, for which a phone has no room. */
const connectButton = () =>
  KVFS.status
    ? undefined
    : html`<button type="button" class="btn btn-primary" @click=${connectByUser}>
        <i class="fas fa-plug" aria-hidden="true"></i> Подключить ФГИС
      </button>`

/**
 * When the connection closes, the client looks for the element `list-fgiswaite` and leaves the
 * title alone if it exists, so that id must match the one in `client.ts`.
 */
export default {
  title: 'Sync with FGIS RA server',
  crumb: 'Sync FSA',
  description: 'Синхронизация с данными из ФГИС РА',
  tabs: [
    headed(toPublish.tab('К публикации', { id: 'list-fgiswaite' })),
    headed(draftsTab),
    headed(publishedTab),
    headed(otherData.tab('Прочее', { id: 'list-fgis-other' }), 'Иные документы'),
    headed(settingsTab(registry, dialogs)),
  ],
  enter(visit) {
    const drawActions = () => ChangeTitle({ actions: connectButton() }, visit)
    registry.changed.on(drawActions, visit)
    // `changed` reports only later changes, so the first state is drawn by hand.
    drawActions()
    const askStatus = () => KVFS.send({ cmd: 'getStatus' })
    whenOutdated(askStatus, visit)
    askStatus()
  },
} satisfies Page
