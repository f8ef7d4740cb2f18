/*
 * Shows the registry's drafts in a tab, filled by messages of the sync program and not by a
 * request of the list itself. `requestDrafts` sends the command, and `getDrafts` takes the
 * answers, first "loading" and then "loaded" with the rows. `isLoading` and `shownIn` link the
 * two: they decide what the empty list says and whether rows may be drawn.
 */
import { html } from 'lit-html'
import { askFields } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import type { Tab } from '#lib/page/tabs.ts'
import { preference } from '#lib/preference.ts'
import type { Visit } from '#lib/visit.ts'
import { registryButtons, removeButton, sendButton } from '../shared/connection.ts'
import { type Draft, draftsList } from '../shared/drafts.ts'
import { process } from './batches.ts'
import { KVFS } from './client.ts'
import { registry } from './state.ts'

const defaultLimit = 500
const storedLimit = preference('getDraftsCountFSA', 'browser', 0)

function limit(): number {
  // The negated comparison also catches NaN, so 0, the initial value, and unreadable text are both
  // replaced by 500.
  if (!(storedLimit.get() >= 1)) storedLimit.set(defaultLimit)
  return Number(storedLimit.get()) || defaultLimit
}

let isLoading = false
/** The relay's page has a list of the same id, which the program must not fill. */
let shownIn: Visit | undefined

export const requestDrafts = () => KVFS.send({ cmd: 'getDrafts', limit: limit() })

async function changeLimit(): Promise<void> {
  const answer = await askFields({
    title: 'Выводить записей',
    fields: [field.number('limit', 'по:', { value: limit(), min: 1 })],
    yes: html`<i class="fas fa-check" aria-hidden="true"></i> ОК`,
    no: html`<i class="fas fa-xmark" aria-hidden="true"></i> Отмена`,
  })
  // A cancelled dialog gives NaN, which fails the next check. 2.7 becomes 2, while 0.5 becomes 0
  // and is refused.
  const typed = Math.floor(Number(answer?.limit))
  if (!(typed >= 1)) return
  storedLimit.set(typed)
  drafts.drawTools()
  requestDrafts()
}

/** Why the list is empty, other than that the registry has no drafts. */
function whyUnknown(): string {
  if (!KVFS.status) return 'Нет подключения ко ФГИС'
  return isLoading ? 'Загрузка...' : ''
}

const drafts = draftsList.within({
  stateName: draftsList.id,
  without: ['reload'],
  tools: {
    last: () =>
      html`<span class="ms-2 align-self-center text-body-secondary" role="status">${whyUnknown()}</span>`,
  },
  ...registryButtons<Draft>(registry, () => [
    {
      name: `Загружать строк: ${limit()}`,
      label: String(limit()),
      tooltip: 'Загружать строк',
      action: changeLimit,
    },
    {
      name: 'Обновить данные',
      icon: isLoading && KVFS.status ? 'fas fa-sync fa-spin text-danger' : 'fas fa-sync',
      action: requestDrafts,
    },
    removeButton(process('removeProt', 'id')),
    sendButton(process('publicPro', 'id', 'Публикуем протоколы во ФГИС? (_COUNT_ шт.)')),
  ]),
})

export function getDrafts({ status, rows = [] }: { status?: string; rows?: Draft[] }): void {
  if (status !== 'loading' && status !== 'loaded') return
  // Noted even while the tab is not shown, so that the tools tell the right state when they are
  // next drawn.
  isLoading = status === 'loading'
  if (!shownIn?.alive) return
  drafts.setRows(isLoading ? [] : rows)
  drafts.drawTools()
}

export const draftsTab: Tab = {
  ...drafts.tab('Черновики', { id: 'list-fgisdraft' }),
  show(visit) {
    // The tab may be shown again within one visit; a second listener would request the drafts
    // twice at each change.
    if (visit !== shownIn) registry.changed.on(() => KVFS.status && requestDrafts(), visit)
    shownIn = visit
    drafts.enter(visit)
    requestDrafts()
  },
}
