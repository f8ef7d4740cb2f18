import type { LiftKey } from './fields.ts'

/** A lift of a request. Its protocol has the same id. `fields.ts` describes the fields that people edit. */
export type Lift = Partial<Record<LiftKey, number | string | null>> & {
  id: number
  /** The status of its protocol; empty says the same as `Status.notCreated`. */
  pstat?: number | string | null
  address_txt?: string
  /** Whether the address was found in the federal register. */
  qc?: number | string
  /** Registration or serial number. */
  idnum?: string
  /** Month of readiness: 2024-03. */
  mtn?: string
  plandat?: string | null
  /** The organisation that services it. */
  scid?: number | string
  owner?: number | string
  /** The phones of the foreman and of the owner's representative. */
  prorab_phone?: string
  uowner_phone?: string
}
