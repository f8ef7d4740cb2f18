import type { FieldValue } from '#lib/server/fields.ts'
import type { Visit } from '#lib/visit.ts'

export type RegistryId = number | string

export type RegistryEmployee = {
  id: RegistryId
  secondName: string
  firstName: string
  patronymic?: string
  snils?: string
  workplaces?: { functions?: FieldValue[] }
}

export type RegistryInstrument = {
  id: RegistryId
  equipment_name: string
  factory_number: string | null
  inventory_number: string | null
  dateIn: string | null
}

/** Reads a list of the registry for a dialog. A failure closes the dialog and is thrown to its opener. */
export type ListReader<T> = (dialog: Visit) => Promise<T[] | undefined>
