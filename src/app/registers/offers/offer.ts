export const offersPath = 'registers/offers'

export const listPage = `#/${offersPath}`

export const offerPage = (id: number | string) => `${listPage}/${id}`

interface MailFile {
  /** Its name on the server. */
  file: string
  name: string
}

/** A commercial proposal, as far as code reads it; the rest goes into the fields of its name. */
export interface Offer {
  id: number
  /** The recipient. */
  cname?: string
  onum?: string
  /** The document template of its service; empty when there is none. */
  template?: string
  /** The contracts made from it, with their numbers and dates of signing. */
  contracts?: { id: number; cnum: string; dsing: string }[]
  /** What can go with its mail: its own files, and those of its service. */
  ufilesList?: MailFile[]
  srvfiles?: MailFile[]
  /** The body of its mail. */
  message?: string
}

export const isStored = ({ id }: Offer) => Number(id) > 0
