/*
 * Shows the registry's drafts in a tab and keeps the list in step with the connection. The rows
 * come from `getFGIS`, and each load is counted so that the refresh button is disabled and spins
 * meanwhile. `reCheckDraft` decides between a reload, a first drawing of the list and a hint to
 * connect.
 */
import { render } from 'lit-html'
import { emptyState } from '#lib/page/states.ts'
import type { Tab } from '#lib/page/tabs.ts'
import type { Visit } from '#lib/visit.ts'
import { registryButtons, removeButton, sendButton } from '../../shared/connection.ts'
import { type Draft, draftsList } from '../../shared/drafts.ts'
import { FSASync } from '../connection/client.ts'
import { removeDrafts, sendDrafts } from './commands.ts'
import { getFGIS, impfid } from './search.ts'

/**
 * A number and not a flag, because loads may overlap: when the first of two ends, 1 is left and
 * the button stays disabled.
 */
let loads = 0

function countLoad(change: 1 | -1): void {
  loads += change
  drafts.drawTools()
}

/** Empties the list first, so that after a failure it offers no draft that may be gone. */
function rows(): Promise<Draft[]> {
  if (drafts.rows().length) drafts.setRows([])
  countLoad(1)
  // Counts down after a failure too, or the button would stay disabled.
  return getFGIS().finally(() => countLoad(-1))
}

const toolbar = registryButtons<Draft>(FSASync, () => [
  {
    name: 'Связать протоколы с ФГИС по номеру и дате',
    icon: 'fas fa-link',
    place: 'last',
    needsConnection: true,
    action: impfid,
  },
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
  removeButton(removeDrafts),
  sendButton(sendDrafts),
])

const drafts = draftsList.within({ rows, without: ['reload'], ...toolbar })

/** Before the first connection there is no list: an empty one would say that there are no drafts. */
export function reCheckDraft(visit: Visit): void {
  // Nothing is drawn or loaded while another tab is active.
  const pane = document.querySelector<HTMLElement>('#list-fgisdraft.active')
  if (!pane) return
  if (drafts.isShown()) {
    // Without a connection a list already shown stays as it is.
    if (FSASync.isConnected()) drafts.reload()
  } else if (FSASync.isConnected()) {
    render(drafts.view(), pane)
    drafts.enter(visit)
  } else render(emptyState('Черновики видны после подключения ко ФГИС'), pane)
}

export const draftsTab: Tab = { id: 'list-fgisdraft', title: 'Черновики', show: reCheckDraft }
