/*
 * Holds the table entries and the instrument set that the periodic kind puts into its list of
 * tables. The entries are plain data; the engine loads the code behind them later.
 */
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

/**
 * These entries are shared, so a kind that needs more fields copies them, as per1 does to add its
 * condition. The grounding entry has no older key, so olderKeysOf passes over it.
 */
export const measurements: KindTable[] = [
  {
    table: mods.caeit(),
    dv: 'tab4',
    tab: tab('4', 'Таб.4', 'Испытание изоляции электрических цепей и электрооборудования'),
  },
  {
    table: mods.grounding(),
    tab: tab(
      '5',
      'Таб.5',
      'Данные контроля наличия цепи между заземленным электрооборудованием и элементами заземления лифта',
    ),
  },
  {
    table: mods.overcurrent(),
    dv: 'tab6',
    tab: tab(
      '6',
      'Таб.6',
      'Испытания согласования параметров цепи «фаза–нуль» с характеристиками аппаратов защиты от сверхтока',
    ),
  },
]
