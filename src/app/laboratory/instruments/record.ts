import { post } from '#lib/server/request.ts'

export const measuring = 'laboratory/measuring'

export const cardOf = (id: unknown) => `#/${measuring}/${id}`

/** What the client reads of an instrument; the card's fields take the rest by name. */
export interface Instrument {
  id: number
  /** The inventory number, without the laboratory's prefix. */
  invn: string
  status?: number | string
  title?: string | null
  model?: string | null
  /** The serial number. */
  znum?: string | null
  /** The number of its type in the state register. */
  grsi?: string | null
  /** Characteristics, the maintenance plan and files: each a JSON text. */
  spec?: string | null
  maintenance?: string | null
  files?: string | null
}

export async function saveInstrument(
  id: number,
  fields: Pick<Instrument, 'spec' | 'maintenance'>,
): Promise<void> {
  await post(`${measuring}/edit`, { id, ...fields })
}
