import type { Row } from '#lib/server/request.ts'

/** A protocol as the journal gets it. All values come as text; `columns.ts` names the others. */
export type JournalRow = {
  id: number | string
  status: string
  /** The kind that lays out its tables; a protocol without one can't be printed. */
  mname?: string
  prnum?: string
  pdate?: string
  /** Month of readiness. */
  mtn?: string
  address_txt?: string
  /** Registration or serial number. */
  idnum?: string
  /** The request and its counterparty. */
  rid?: string
  rcid?: string
  /** The organisation that services the lift. */
  scid?: string
  owner?: string
  prorab_email?: string
  uowner_email?: string
  /** Set by the page when the server would not approve it; lasts until the row is loaded again. */
  isRefused?: boolean
}

export const nameOf = ({ address_txt, idnum }: JournalRow) => `${address_txt}, лифт ${idnum}`

export const protocolPage = ({ id }: Pick<Row, 'id'>) => `#/laboratory/protocols/${Number(id)}`
