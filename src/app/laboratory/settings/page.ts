/*
 * Puts three tabs on the laboratory's settings page: the settings themselves and two grids, each
 * tab of a grid naming its own access path.
 */
import type { Page } from '#lib/page/page.ts'
import { documents } from './documents/list.ts'
import { laboratoryTab } from './laboratory-tab.ts'
import { regulations } from './regulations/list.ts'

export default {
  title: 'Настройки лаборатории',
  tabs: [
    laboratoryTab,
    regulations.tab('Параметры протоколов (РК)', { icon: 'fas fa-book', access: 'laboratory/rk/list' }),
    documents.tab('Нормативные документы', { icon: 'fas fa-scale-balanced', access: 'laboratory/nd/list' }),
  ],
} satisfies Page
