import type { TestDocument } from '../../../document/document.ts'
import type { Computed } from '../../../document/merging.ts'
import { describedBy } from '../described.ts'
import { storedNumber } from '../readings.ts'
import type { Device } from './devices.ts'

export const phases = ['a', 'b', 'c'] as const

export type Phase = (typeof phases)[number]

/** Of each phase: `z` the loop's resistance, `v` the voltage, `r` the fault current; 0 is "not measured". */
type ReadingField = `${Phase}${'z' | 'v' | 'r'}`

/** A protective device with the readings of its phases. */
export interface Protection extends Record<ReadingField, number> {
  /** The device's name. */
  to: string
  /** Its trip characteristic. */
  tp: string
  /** Its nominal current; an empty text in a new row. */
  nt: number | ''
  /** The least current that trips it. */
  min: number
  /** The smallest fault current divided by `nt`, and by `min`. */
  tr: number
  emr: number
  ch: number
}

export const defset = (): Protection => ({
  ...{ to: '', tp: '', nt: '', min: 0 },
  ...{ az: 0, bz: 0, cz: 0, av: 0, bv: 0, cv: 0, ar: 0, br: 0, cr: 0 },
  ...{ tr: 0, emr: 0, ch: 0 },
})

export const tripFactors: Record<string, number | undefined> = { B: 5, C: 10, D: 20, L: 30 }

/** Any other text means a device without a letter. */
export const characteristicOf = (tp: string) => (tripFactors[tp] ? tp : '')

const factorOf = (tp: string) => tripFactors[tp] ?? 12
const largestWithCharacteristic = 1000

/** Without the tail that binary fractions leave: 1.005 is rounded as 1.005. */
const exact = (value: number) => Number(value.toPrecision(12))

const rounded = (value: number, places = 0) => Math.round(exact(value * 10 ** places)) / 10 ** places

const numbers = [
  ...phases.flatMap((phase) => [`${phase}z`, `${phase}v`, `${phase}r`] as const),
  ...(['nt', 'min', 'tr', 'emr'] as const),
]

/** The row as it is stored. */
export const rowOf = (stored: Partial<Protection> | undefined): Protection => ({
  ...defset(),
  ...stored,
  ...Object.fromEntries(numbers.map((field) => [field, storedNumber(stored?.[field])])),
})

/** The row with the values that are computed from its device and its fault currents; 0 where they can't be. */
export function calcRas(stored: Partial<Protection> | undefined): Protection {
  const row = rowOf(stored)
  const nt = Number(row.nt)
  const factor = factorOf(nt < largestWithCharacteristic ? row.tp : '')
  const min = Math.floor(exact(nt * factor))
  const currents = phases.map((phase) => row[`${phase}r`]).filter((current) => current > 0)
  const ratio = (divisor: number, places: number) =>
    currents.length && divisor > 0 ? rounded(Math.min(...currents) / divisor, places) : 0
  return { ...row, min, tr: ratio(nt, 1), emr: ratio(min, 2) }
}

/** The fault current that follows from a phase's loop and voltage; 0 where either is missing. */
const currentOf = (row: Protection, phase: Phase) =>
  row[`${phase}z`] > 0 && row[`${phase}v`] > 0 ? rounded(row[`${phase}v`] / row[`${phase}z`]) : 0

/** One breaker for the three phases, or a fuse for each. */
export const layoutOf = ({ overcurrent }: Pick<TestDocument, 'overcurrent'>) =>
  '2' in Object(overcurrent) ? 'предохранители' : 'автомат'

/** A typed fault current is kept when the readings around it come from two pages. */
export const computed: Computed = {
  from([table = '', did = '', field = '']) {
    if (table !== 'overcurrent') return []
    const currents = /^[abc][zv]$/.test(field) ? [`${field[0]}r`] : []
    return [...currents, 'min', 'tr', 'emr'].map((name) => [table, did, name])
  },
  renew({ overcurrent = {} }, [, did = '']) {
    const row = rowOf(overcurrent[did])
    for (const phase of phases) row[`${phase}r`] ||= currentOf(row, phase)
    overcurrent[did] = calcRas(row)
  },
}

/**
 * The row after a reading of one phase was typed; 0 empties it. The fault current is computed from the loop and the
 * voltage, never the other way round, and emptied when one of them is missing.
 */
export function withReading(
  before: Protection,
  phase: Phase,
  kind: 'z' | 'v' | 'r',
  value: number,
): Protection {
  const [z, v, r] = [`${phase}z`, `${phase}v`, `${phase}r`] as const
  const field = { z, v, r }[kind]
  const row = { ...before, [field]: value }
  const current = (one: Protection) => currentOf(one, phase)
  // Without a new one, a current is kept that was typed before the loop, or that differs from the computed one.
  const isOutdated = kind === 'z' ? before[z] > 0 : before[r] === current(before)
  if (kind === 'r') row[r] = value || current(row)
  else if (value !== before[field]) row[r] = current(row) || (isOutdated ? 0 : row[r])
  return calcRas(row)
}

const isMeasured = (row: Protection) =>
  phases.some((phase) =>
    [row[`${phase}z`], row[`${phase}v`], row[`${phase}r`]].some((reading) => reading > 0),
  )

/** Another lift's devices with this one's readings. Readings of a breaker don't fit fuses. */
export function copiedDevices(
  own: Record<string, Protection>,
  source: Record<string, Protection>,
): Record<string, Protection> {
  const isOtherKind = '2' in own !== '2' in source
  if (isOtherKind && Object.values(own).some(isMeasured)) return own
  const rows = describedBy(isOtherKind ? {} : own, source, ['to', 'tp', 'nt'], defset)
  return Object.fromEntries(Object.entries(rows).map(([did, row]) => [did, calcRas(row)]))
}

/**
 * The current and the characteristic of a device from the server's list. Of several currents none is chosen; of several
 * characteristics the least sensitive, because an empty one would mean a device without a letter.
 */
export function ofDevice({ nt, tp }: Protection, device: Pick<Device, 'tr' | 'tp'>) {
  const letters = device.tp.map(characteristicOf).toSorted((one, other) => factorOf(other) - factorOf(one))
  const fitting = <T>(offered: T[], present: T, other: T) =>
    !offered.length || offered.includes(present) ? present : other
  return {
    nt: fitting<number | ''>(device.tr, nt, device.tr.length === 1 ? device.tr[0]! : 0),
    tp: fitting(letters, characteristicOf(tp), letters[0]!),
  }
}

export type Verdict = 'passed' | 'warning' | 'failed'

/** A fault current by its margin above the trip current. */
export function checkRZclass(current: number, min: number): Verdict | undefined {
  if (current <= 0 || min <= 0) return
  const margin = exact((100 * current) / min) - 100
  if (margin < 17) return 'failed'
  return margin < 27 ? 'warning' : 'passed'
}

export const voltageVerdict = (voltage: number): Verdict | undefined =>
  voltage > 0 && (voltage < 210 || voltage > 240) ? 'failed' : undefined

const minRatios = { tr: 3, emr: 1.1 }

/** A ratio has a verdict once there is a nominal current and a fault current, however small it comes out. */
export function ratioVerdict(row: Protection, ratio: 'tr' | 'emr'): Verdict | undefined {
  if (row.min <= 0 || !phases.some((phase) => row[`${phase}r`] > 0)) return
  return row[ratio] >= minRatios[ratio] ? 'passed' : 'failed'
}
