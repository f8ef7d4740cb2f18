export const requestsPath = 'laboratory/requests'

/** A counterparty's request for the assessment of lifts. */
export type LiftRequest = {
  id: number
  /** Date of referral, and the same as text. */
  dsing: string
  dsing_f?: string
  /** Kind of assessment. */
  tp: number | string
  /** The counterparty, its name and its phone. */
  cid: number
  cid_txt?: string
  cname: string
  phone?: string
  /** The contract. */
  aid: number
  aid_txt?: string
  /** Id and date of its confirmation; empty until it is confirmed. */
  agid?: number | string | null
  agdat?: string | null
}

export const requestPage = (id: unknown) => `#/laboratory/list/id/${id}`
export const importPage = (id: unknown) => `#/laboratory/list/import/${id}`
