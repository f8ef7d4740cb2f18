import type { ProtocolHeader } from '../../record.ts'
import { keyed } from '../entries.ts'
import { isHydraulic } from '../requirements.ts'
import { hasCounterweightGear } from './checks.ts'

export interface SafetyDevice {
  /** Its number. */
  i: number
  /** Its model and its maker. */
  m: string
  f: string
  /** Its certificate: the number, the product, and the first and last day of validity. */
  s: string
  sc: string
  ss: string
  se: string
  /** 1 when it is the one that the lift's passport names, and the lift's certificate. */
  p: number
  l: number
  /** 1 when the lift has no such device. */
  n: number
}

export type SafetyDevices = Record<string, SafetyDevice>

declare module '../document.ts' {
  interface TestDocument {
    /** The identification of the safety devices. */
    devcheck?: SafetyDevices
  }
}

/** In the order of their numbers, from 1. */
export const deviceNames = [
  'Замок двери шахты',
  'Ограничитель скорости кабины',
  'Ограничитель скорости противовеса',
  'Ловители кабины',
  'Ловители противовеса',
  'Буфер кабины',
  'Буфер противовеса',
  'Разрывной клапан',
]

type Lift = Pick<ProtocolHeader, 'has_lp'> | Pick<ProtocolHeader, 'has_lp' | 'maindrive'>

const ofCounterweight = [3, 5]
const ruptureValve = 8

/** Whether the lift has no such device; undefined where its data don't say. */
function isAbsent(device: number, lift: Lift): boolean | undefined {
  if (ofCounterweight.includes(device)) return !hasCounterweightGear(lift)
  if (device === ruptureValve && 'maindrive' in lift) return !isHydraulic(lift)
}

/** Fills in whatever a new or an older table lacks. */
export function completeDevices(devices: SafetyDevices, lift: Lift, isAutoFilled: boolean): void {
  for (let i = 1; i <= deviceNames.length; i++) {
    const n = Number(isAbsent(i, lift) ?? false)
    const conforms = Number(isAutoFilled && !(i === ruptureValve && n))
    devices[i] = {
      i,
      m: '',
      f: '',
      s: '',
      sc: '',
      ss: '',
      se: '',
      p: conforms,
      l: conforms,
      n,
      ...devices[i],
    }
  }
}

/** Three devices follow the lift's data; the others keep what the user set, unless they are to be reset. */
export function followLift(devices: SafetyDevices, lift: Lift, resetsOthers = false): void {
  for (const [number, device] of keyed(devices))
    device.n = Number(isAbsent(number, lift) ?? (resetsOthers ? false : device.n))
}

/** A country that the registry gives in capitals is written as a name. */
export function makerOf(name: string, country: string): string {
  const written =
    country === country.toUpperCase() ? country.charAt(0) + country.slice(1).toLowerCase() : country
  return written ? `${name}, ${written}` : name
}
