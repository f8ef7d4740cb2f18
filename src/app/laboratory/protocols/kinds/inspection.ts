import { mods } from '../tables/mods.ts'
import type { VisualCheckParams } from '../tables/visualelka.ts'
import { type KindTable, tab } from './kind.ts'

/** The instruments for an inspection with electrical tests. */
export const electricalKit = { default: [1, 2, 3, 4, 6, 7, 14], min: 6 }

export const requirementsTab = tab('2', 'Таб.2', 'Требования, подлежащие контролю')

/** Tables 3 to 6 of a periodic and a partial inspection. */
export const visualCheck = (params: VisualCheckParams): KindTable => ({
  table: mods.visualelka(params),
  dv: 'tab3',
  tab: tab('3', 'Таб.3', 'Соответствие электрооборудования лифта НД документации при визуальном контроле'),
})

export const measurements: KindTable[] = []
