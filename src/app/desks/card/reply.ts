import type { DeskRequest } from '../requests/record.ts'

export interface Contacts {
  phone?: string
  whatsapp?: string
  talkme?: string
  /** Set when the messenger robot can write to this person. */
  telegram?: unknown
}

/** A staff member; the id 0 stands for nobody. */
export interface Person extends Contacts {
  id: number | string
  name?: string
}

/** The emergency crew on duty. */
export interface Crew {
  id: number
  name?: string
  telegram?: unknown
  comment?: string
  /** Its people by the title of their group. */
  data?: Record<string, Person[]>
}

export interface CardReply {
  request: DeskRequest
  address?: { id?: number; district?: string; full?: string; short?: string; front?: number; flat?: string }
  /** Who does the work; `other` names a mechanic who is not on the staff. */
  doing?: Person & { other?: string }
  elevator?: { id: number; txt?: string }
  /** The local dispatch office. */
  ids?: { id?: number; name?: string; phone?: string; phone2?: string; address?: string }
  foreman?: Person
  mechanic?: Person
  emergency?: Crew
  /** Who called. */
  filed?: { type?: number; type_txt?: string; phone?: string; name?: string }
  /** The assigned mechanic is away until `end`; `zid` and `name` are his substitute. */
  vocation?: { id?: number; end?: string; zid?: number; name?: string }
}

/** The request with its place and its mechanic, which the reply may hold beside it. */
export const requestIn = ({ request, address, doing, elevator }: CardReply): DeskRequest => ({
  ...request,
  address_id: address?.id ?? request.address_id,
  front: address?.front ?? request.front,
  lift: elevator?.id ?? request.lift,
  mechanic: doing?.id ?? request.mechanic,
  txtmechanic: doing?.other ?? request.txtmechanic,
})

/** The office, where the card shows one. */
export const officeOf = ({ ids }: CardReply) => (ids?.id && ids.address ? ids : undefined)
