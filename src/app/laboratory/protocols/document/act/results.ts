import type { Results } from './act.ts'

/** The last state of the switches of the rows that were excluded on this page. */
export type Switches = Record<string, boolean>

/** Of two partners exactly one is excluded after each change. */
export function setResult(
  res: Results,
  row: number,
  isPositive: boolean,
  switches: Switches,
  partner?: number,
): void {
  res[row] = isPositive
  if (partner) exclude(res, partner, switches)
}

/** A row comes back with the state of its switch. */
export function toggleExclusion(res: Results, row: number, switches: Switches, partner?: number): void {
  if (res[row] === null) {
    setResult(res, row, switches[row] ?? false, switches, partner)
    return
  }
  exclude(res, row, switches)
  if (partner) res[partner] ??= switches[partner] ?? false
}

function exclude(res: Results, row: number, switches: Switches): void {
  if (res[row] !== null) switches[row] = Boolean(res[row])
  res[row] = null
}
