import { TransFromSQL, toInput } from '#lib/text/dates.ts'
import type { Numeric } from '../../record.ts'

/** A measuring instrument with its verification. An operating limit that is empty or 0 is no limit. */
export interface Instrument {
  id: number | string
  /** Its type. */
  tp: Numeric
  /** The inventory number. */
  invn?: string | number | null
  title?: string | null
  model?: string | null
  /** Who verified it, when, and until when that is valid. */
  lab?: string | null
  dver?: string | null
  dend?: string | null
  usetempmin?: Numeric
  usetempmax?: Numeric
  usehummin?: Numeric
  usehummax?: Numeric
  usepressmin?: Numeric
  usepressmax?: Numeric
}

/** What a kind of assessment needs: the types that are ticked by default, and the fewest instruments. */
export interface Kit {
  default: number[]
  min: number
}

export type Quantity = 'pressure' | 'temp' | 'hum'

const day = (text?: string | null) => toInput(TransFromSQL.getDate(text))

/** A verification is valid on its last day. */
export const testVerif = (tdate: string | null, { dend }: Instrument): boolean => day(dend) >= day(tdate)

export const defaultChoice = (
  offered: Instrument[],
  kit: Kit,
  tdate: string | null,
): Record<string, boolean> =>
  Object.fromEntries(
    offered.map((one) => [one.id, kit.default.includes(Number(one.tp)) && testVerif(tdate, one)]),
  )

const limits = [
  { quantity: 'pressure', name: 'Давление', unit: 'кПа', min: 'usepressmin', max: 'usepressmax' },
  { quantity: 'temp', name: 'Температура', unit: '°С', min: 'usetempmin', max: 'usetempmax' },
  { quantity: 'hum', name: 'Влажность', unit: '%', min: 'usehummin', max: 'usehummax' },
] as const

export const hasPressureLimit = ({ usepressmin, usepressmax }: Instrument) =>
  Boolean(Number(usepressmin) || Number(usepressmax))

/** The limits of an instrument that the conditions break. A condition that isn't given counts as 0. */
export function brokenLimits(
  instrument: Instrument,
  conditions: Record<Quantity, Numeric>,
): { quantity: Quantity; hint: string }[] {
  return limits.flatMap(({ quantity, name, unit, min, max }) => {
    const [value, lowest, highest] = [
      Number(conditions[quantity]),
      Number(instrument[min]),
      Number(instrument[max]),
    ]
    if (lowest && value < lowest) return { quantity, hint: `${name} от ${lowest}\u00a0${unit}` }
    return highest && value > highest ? { quantity, hint: `${name} до ${highest}\u00a0${unit}` } : []
  })
}
