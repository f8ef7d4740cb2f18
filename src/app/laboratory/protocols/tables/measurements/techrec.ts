/*
 * Draws one row per stop of the lift, with a number input for each entry of `groups`, and stores
 * the readings by `dt` and then by stop number. The exported function returns a thin wrapper: the
 * real table comes from `start`, which yields nothing while the status is not above draft and the
 * protocol isn't finished. Until then the wrapper shows an empty table with a notice. Each change
 * of the record tries `start` again.
 */
import { html } from 'lit-html'
import { Status } from '../../../codes.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type Table, table } from '../table.ts'
import { Inputs } from './inputs.ts'
import { type Column, measurementTable } from './measurement-table.ts'

const accuracy = 'Точность остановки'
const distance = 'Горизонтальное расстояние между'
const gaps = 'Зазоры между створками ДШ и '

const arrow = (way: string, label: string) =>
  html`<i class="fas fa-arrow-${way}" role="img" aria-label=${label}></i>`

/**
 * The order matters: both the headings and the cells of a row are built from this list, so they
 * stay lined up.
 */
const groups = [
  {
    dt: 'tou',
    group: accuracy,
    heading: arrow('up', 'вверх'),
    hint: 'при движении вверх',
    label: 'Точность ↑',
  },
  {
    dt: 'tod',
    group: accuracy,
    heading: arrow('down', 'вниз'),
    hint: 'при движении вниз',
    label: 'Точность ↓',
  },
  { dt: 'grp', group: distance, heading: 'пороги', hint: 'порогами ДК и ДШ', label: 'Между порогами' },
  { dt: 'grs', group: distance, heading: 'створки', hint: 'створками ДК и ДШ', label: 'Между створками' },
  {
    dt: 'zmo',
    group: gaps,
    heading: 'обвязками',
    hint: 'обвязками дверного проема',
    label: 'Зазор: обвязки',
  },
  { dt: 'zmi', group: gaps, heading: 'порогами', hint: 'порогами', label: 'Зазор: пороги' },
  { dt: 'zms', group: gaps, heading: 'сомкнутыми', hint: 'сомкнутыми створками', label: 'Зазор: сомкнутые' },
] as const

/** By stop: `z` is the value, `c` is 1 when it was typed by hand. */
type Records = Partial<Record<(typeof groups)[number]['dt'], Record<string, { z: number; c: number }>>>

declare module '../../document/document.ts' {
  interface TestDocument {
    /** The technical records of the stops. */
    techrec?: Records
  }
}

/**
 * Stands for "no reading", because 0 is a valid reading here and has to stay visible.
 */
const notGiven = -1

const columns: Column[] = [{ heading: '№ Ост.', hint: 'Номер остановки', kind: 'number' }, ...groups]

/** The technical records per stop. A draft has none: the number of stops may still change. */
export default (protocol: OpenProtocol): Table => {
  const inputs = new Inputs(protocol, 'techrec')

  function row(block: Records, did: number) {
    const cells = groups.map(({ dt, label }) => {
      // A missing group, stop or `z` becomes -1 and the input stays empty, while a stored 0 is
      // shown as 0. Text that isn't a number gives NaN, which fails the comparison and also shows
      // as empty.
      const stored = Number(block[dt]?.[did]?.z ?? notGiven)
      return inputs.number({
        did,
        dt,
        label: `Остановка ${did}: ${label}`,
        value: stored > notGiven ? stored : undefined,
        // A call with undefined stores -1, so a cleared reading still counts as typed by hand.
        store(z = notGiven) {
          block[dt] = { ...block[dt], [did]: { z, c: 1 } }
        },
      })
    })
    return { did, cells: [did, ...cells] }
  }

  // Stops count from 1: a record with 3 stops gives 1, 2, 3. A missing or non-numeric count gives
  // no rows, and the table shows its `empty` text.
  const stops = () => Array.from({ length: Number(protocol.record.stops) }, (_, place) => place + 1)

  const start = () =>
    protocol.record.status > Status.draft || protocol.isFinished
      ? table(protocol, {
          key: 'techrec',
          fresh: () => ({ tou: {}, tod: {}, grp: {}, grs: {}, zmo: {}, zms: {}, zmi: {} }),
          view: (block) =>
            measurementTable({
              name: 'techrec',
              columns,
              rows: stops().map((stop) => row(block, stop)),
              empty: 'Не указано число остановок',
            }),
        })
      : undefined

  let started = start()
  return {
    key: 'techrec',
    view: () =>
      started?.view() ??
      measurementTable({ name: 'techrec', columns, rows: [], empty: 'Недоступно в статусе "черновик"' }),
    main: () => ({}),
    test: async () => undefined,
    missing: async () => undefined,
    copied: ({ techrec }) => techrec,
    onChange() {
      // Creates the table at most once; after that it stays, whatever the status becomes.
      started ??= start()
    },
  }
}
