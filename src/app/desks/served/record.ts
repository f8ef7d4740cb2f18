/** What a served address, a lift and an intercom have in common. */
export type Served = {
  id: number | string
  /** The customer and the contract. */
  client?: number
  agreement?: number
}

/** A lift or an intercom. */
export type ServedUnit = Served & {
  address_id: number
}

/** The address to which a list of lifts or intercoms belongs. */
export interface House {
  id: number
  name: string
}

export interface AddressCard {
  id: number
  address_txt: string
  address_short: string
  /** The local dispatch office. */
  ids_txt?: string
  /** How many entrances. */
  front?: number
  client_id?: number
  client_name?: string
  agree_id?: number
  agree_num?: string
  agree_sign?: string
  foreman?: number
  foreman_txt?: string
  mechanic?: number
  mechanic_txt?: string
  comment?: string
}
