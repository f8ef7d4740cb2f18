/*
 * Fills the shared settings tab with the intercom desk's name and one list of report readers.
 */
import { deskSettings, reportReaders } from '#app/desks/settings.ts'
import type { Page } from '#lib/page/page.ts'

const name = 'Домофоны на обслуживании'

export default {
  title: 'Домофоны',
  description: name,
  crumbs: [{ a: '#/system', n: 'Компания' }],
  tabs: [
    deskSettings({
      desk: 'intercom',
      name,
      reports: [reportReaders('Отправка отчетов по всем домофонам:')],
    }),
  ],
} satisfies Page
