import type { Tab } from '../../../../../lib/page/tabs.ts'
import type { Visit } from '../../../../../lib/visit.ts'
import { registryButtons, removeButton, sendButton } from '../../shared/connection.ts'
import { type Draft, draftsList } from '../../shared/drafts.ts'
import { FSASync } from '../connection/client.ts'
import { removeDrafts, sendDrafts } from './commands.ts'
import { getFGIS, impfid } from './search.ts'

let loads = 0

function countLoad(change: 1 | -1): void {
  loads += change
  drafts.drawTools()
}

async function rows(): Promise<Draft[]> {
  if (!FSASync.isConnected()) return []
  countLoad(1)
  return getFGIS().finally(() => countLoad(-1))
}

const { buttons, started } = registryButtons<Draft>(FSASync, () => [
  {
    id: 'BTNgetFGIS',
    name: 'Обновить данные',
    label: loads ? 'Обновление...' : 'Обновить данные',
    icon: loads ? 'fas fa-sync fa-spin' : 'fas fa-sync',
    disabled: loads > 0,
    isCompact: true,
    place: 'last',
    needsConnection: true,
    action: (list) => list.reload(),
  },
  {
    name: 'Связать протоколы с ФГИС по номеру и дате',
    icon: 'fas fa-link',
    place: 'last',
    needsConnection: true,
    action: (list) => impfid().then(list.reload),
  },
  removeButton(removeDrafts),
  sendButton(sendDrafts),
])

const drafts = draftsList.within({
  rows,
  buttons,
  tools: { right: () => (FSASync.isConnected() ? '' : 'Черновики видны после подключения ко ФГИС') },
  without: ['reload'],
  started(list, visit) {
    started(list, visit)
    FSASync.connected.on(list.reload, visit)
  },
})

const reCheckDraft = (visit: Visit) => (drafts.isShown() ? drafts.reload() : drafts.enter(visit))

export const draftsTab: Tab = { ...drafts.tab('Черновики', { id: 'list-fgisdraft' }), show: reCheckDraft }
