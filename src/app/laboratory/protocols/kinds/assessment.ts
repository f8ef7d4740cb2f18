/*
 * Builds the list of tables for assessment protocols. `shared` describes the tables that several
 * kinds have in common, and a kind's `Sources` put them in order. `tablesOf` then begins with the
 * instruments, turns each source into a table with its tab, and ends with the technical records. A
 * source either carries a ready `table` or names in `mod` the builder that makes it here.
 */
import { data } from '#lib/data/settings.ts'
import { Standard } from '../../codes.ts'
import { requirementsSlot } from '../document/assessment/presets.ts'
import type { ProtocolRecord } from '../record.ts'
import type { Source, Sources } from '../tables/assessment/sources.ts'
import { mods, type TableUse } from '../tables/mods.ts'
import { type KindTable, tab, technicalRecordsTab } from './kind.ts'

/** The clauses of the visual check's items in each family of standards. */
const clauses = {
  [Standard.gost53780]: [
    'ГОСТ Р 53780, 5.5.1.16',
    'ГОСТ Р 53780, 5.5.1.1, 5.5.1.2, 5.5.1.4, 5.5.1.5, 5.5.1.6, 5.5.1.9, 5.5.1.10',
    'ГОСТ Р 53780, 5.5.1.1-5.5.1.13, 5.5.1.15',
    'ГОСТ Р 53780, 5.5.6.1-5.5.6.4, 5.5.6.6-5.5.6.15',
    'ГОСТ Р 53780, 5.5.5.7,5.5.5.8, 5.5.1.13, 5.5.1.14',
    'ГОСТ Р 53780, 5.5.1.15, 5.5.5.2, 5.5.5.3',
  ],
  [Standard.gost33984]: [
    'ГОСТ 33984.1, 5.11.1.4, 5.6.2.2.1.6, 5.9.2.7',
    'ГОСТ 33984.1, 5.10.1.1.2, 5.10.1.2.1, 5.10.5, 5.10.6',
    'ГОСТ 33984.1, 5.10.1.1-5.10.1.1.6',
    'ГОСТ 33984.1, 5.10.6',
    'ГОСТ 33984.1, 5.10.9',
    'ГОСТ 33984.1, 5.10.10',
  ],
}

/** Every item but the last also names the method of its check. */
const withMethod = (lines: string[], method: string) =>
  lines.map((line, place) => (place < lines.length - 1 ? [line, method] : [line]))

/** The tables that a full inspection and an examination have alike, but for their numbers and older keys. */
export const shared = {
  testLift: { key: 'testLift', title: 'Данные испытаний', table: mods.testLift() },
  safety: {
    key: 'safety',
    mod: 'tIsp',
    title: 'Результаты проверки функционирования устройств безопасности лифта',
  },
  elv: { key: 'elv', mod: 'tIsp', title: 'Результаты испытаний лифта' },
  // Only the method for the older family of standards varies between callers; that for GOST 33984
  // is fixed. Each family has six clauses, so `withMethod` yields five pairs of clause and method
  // and a sixth entry with the clause alone. The order of the clauses therefore matters: one
  // appended at the end would take the place without a method, and the former last would gain one.
  visualelka: (olderMethod: string) => ({
    key: 'visualelka',
    title: 'Соответствие электрооборудования лифта НД документации при визуальном контроле',
    table: mods.visualelka({
      gost: {
        [Standard.gost53780]: withMethod(clauses[Standard.gost53780], olderMethod),
        [Standard.gost33984]: withMethod(clauses[Standard.gost33984], 'ГОСТ 34582, В.4.5'),
      },
    }),
  }),
  caeit: {
    key: 'caeit',
    title: 'Испытание изоляции электрических цепей и электрооборудования',
    table: mods.caeit(),
  },
  grounding: {
    key: 'grounding',
    title:
      'Данные контроля наличия цепи между заземленным электрооборудованием и элементами заземления лифта',
    table: mods.grounding(),
  },
  overcurrent: {
    key: 'overcurrent',
    title:
      'Испытания согласования параметров цепи «фаза–нуль» с характеристиками аппаратов защиты от сверхтока',
    table: mods.overcurrent(),
  },
  sedentary: {
    key: 'sedentary',
    mod: 'nd',
    ndl: 2,
    prm: 'sedentary',
    title:
      'Специальные требования безопасности, контролируемые при проведении обследования лифта, предназначенного, в том числе, для перевозки инвалидов и маломобильных групп населения',
  },
  fire: {
    key: 'fire',
    mod: 'nd',
    ndl: 3,
    prm: 'fire',
    title:
      'Специальные требования безопасности, контролируемые при проведении обследования лифта, обеспечивающего транспортирование пожарных во время пожара',
  },
} as const

/** Chooses the slot of the lift's requirements; the kinds differ in that of an electric lift. */
export const ndlS = (electric: number) => (record: ProtocolRecord) =>
  requirementsSlot(record, Object.values(data.sets.lists?.Tipy_liftov?.items ?? {}), electric)

export const mainTab = { showsPressure: true, isYearOfManufacture: true }

/**
 * The list skips 8 and 13 and so has 13 numbers, exactly as many as `min`. The partial inspection
 * has kits of its own, so a change here doesn't reach it.
 */
const kit = { default: [1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 14, 15], min: 13 }

/**
 * Chooses the builder by `mod`. A new value of `mod` needs its own case, or it would fall to the
 * default, which expects the source to bring its table. In `tablesOf` the same distinction decides
 * about `dv`, which is passed on only for sources without a `mod`.
 */
function tableOf(sources: Sources, source: Source): TableUse {
  switch (source.mod) {
    // Tables of requirements and of metal get the whole `sources` besides their own entry; those
    // of `tIsp` are built from the entry alone.
    case 'nd':
      return mods.ndList(sources, source)
    case 'metal':
      return mods.metal(sources, source)
    case 'tIsp':
      return mods.tIsp(source)
    // Sources without a `mod`, such as `testLift` or `grounding`, had their table made when
    // `shared` was set up, so it is handed over as it is.
    default:
      return source.table
  }
}

/** The instruments, the numbered tables and the technical records. */
export const tablesOf = (sources: Sources): KindTable[] => [
  { table: mods.pribors(() => kit), dv: 'tab1' },
  ...sources.all.map((source) => ({
    table: tableOf(sources, source),
    dv: source.mod ? undefined : source.dv,
    tab: tab(source.key, source.sname, source.title),
  })),
  { table: mods.techrec(), tab: technicalRecordsTab },
]
