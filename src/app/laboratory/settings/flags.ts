import { data, type Flag } from '../../../lib/data/settings.ts'
import type { AutoFill } from '../settings-tree.ts'

/** The text "true" is no flag. */
export const isOn = (flag: Flag | null | undefined): boolean => Number(flag) > 0

export function autoFills(tables: AutoFill): boolean {
  const flags = data.sets.laboratory?.lab_demo
  return typeof flags === 'object' && isOn(flags?.[tables])
}

/** Only the boolean relaxes the check of a periodic protocol's header. */
export const mayStayEmpty = (field: string): boolean => data.sets.laboratory?.[`prot_nt_${field}`] === true

export const inventoryPrefix = (): string => data.sets.laboratory?.InvN_SI ?? ''

/** An instrument's inventory number as every screen shows it. */
export const inventoryNumber = (invn: unknown): string => `${inventoryPrefix()}${invn ?? ''}`
