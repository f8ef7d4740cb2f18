import { data } from '#lib/data/settings.ts'

/** Only `true` itself lets a field of a periodic protocol's header stay empty. */
export const mayStayEmpty = (field: string): boolean => data.sets.laboratory?.[`prot_nt_${field}`] === true

export const inventoryPrefix = (): string => data.sets.laboratory?.InvN_SI ?? ''

/** An instrument's inventory number as every screen shows it. */
export const inventoryNumber = (invn: unknown): string => `${inventoryPrefix()}${invn ?? ''}`
