/*
 * Puts the registers of the maintenance desk on one page as tabs. Addresses, lifts, offices and
 * history come from grids imported at the start, while the two duty calendars are imported when
 * their loader runs.
 */
import { html } from 'lit-html'
import { officeRegister } from '#app/desks/served/offices.ts'
import { embed, loadedLater } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { rememberTab, type Tab } from '#lib/page/tabs.ts'
import { addresses } from './addresses.ts'
import { history } from './history.ts'
import { lifts } from './lifts.ts'

const offices = officeRegister('maintenance', { list: 'TTabMaintenanceIDS', form: 'FormAddMaintenanceIDS' })

/**
 * `load` must resolve to the embeddable itself, which is why the callers unwrap `default` from the
 * imported module. The tab's `id` also serves as the id of the embedded part.
 */
const calendarTab = (id: string, title: string, load: Parameters<typeof loadedLater>[1]): Tab => ({
  id,
  title,
  view: (visit) => html`${embed(loadedLater(id, load), visit)}`,
})

export default {
  title: 'Адреса',
  icon: 'fas fa-city',
  description: 'Дома и лифты на обслуживании',
  crumbs: [{ a: '#/maintenance', n: 'Обслуживание' }],
  tabs: [
    addresses.tab('Адреса', { id: 'list-elevator-addresses' }),
    lifts.tab('Лифты', { id: 'list-elevators' }),
    offices.tab('ОДС', { id: 'list-ids' }),
    history.tab('Реестр лифтов', { id: 'list-history' }),
    calendarTab('list-emergency', 'Аварийные группы', async () => (await import('../duty/crews.ts')).default),
    calendarTab(
      'list-dispatchers',
      'Смены диспетчеров',
      async () => (await import('../duty/dispatchers.ts')).default,
    ),
  ],
  // With the action `calendarEmergency` the emergency tab is remembered. The id has to match the
  // one given to `calendarTab` above.
  enter: ({ params }) => params.action === 'calendarEmergency' && rememberTab('list-emergency'),
} satisfies Page
