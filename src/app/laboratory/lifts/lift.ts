import type { Row } from '../../../lib/server/request.ts'

/** A lift of a request. Its protocol has the same id. `fields.ts` describes the fields that people edit. */
export interface Lift extends Row {
  id: number
  /** The status of its protocol; empty says the same as `Status.notCreated`. */
  pstat?: number | string | null
  address_txt?: string
  /** Registration or serial number. */
  idnum?: string
  /** Month of readiness: 2024-03. */
  mtn?: string
  plandat?: string | null
  /** The organisation that services it. */
  scid?: number | string
  owner?: number | string
}
