/** A dispatcher's request, as far as code reads it. An empty date means "not yet". */
export type DeskRequest = {
  id: number | string
  num?: number
  begindat?: string
  /** When it was closed. */
  enddat?: string | null
  address_id?: number
  /** The entrance. */
  front?: number | string
  front_txt?: string
  lift?: number | string
  lift_txt?: string
  typecomplaint?: number | string
  complaint?: string
  /** The mechanic on the staff, or the name of another. */
  mechanic?: number | string
  mechanic_txt?: string
  txtmechanic?: string
  /** Passed on to a mechanic. */
  conveyed?: number | string
  /** The internal comments, one a line; the server adds a newly typed one. */
  comments?: string
  whoadd?: string
  closeBy?: number
  closeBy_txt?: string
  closeTime?: string
  /** 1 when it is closed; in the reply for the card only. */
  isClose?: number
  /** The cause of the fault. */
  stopcode?: number | string
  /** Its text has been sent through the messenger robot. */
  SendToTelegram?: number
  /** The door code of an intercom. */
  cod?: string
  /** The lift runs; a card's reply may say so by the name of its box. */
  work?: number | string
  isWork?: number | string
  /** 0 while the deadlines are kept. */
  status?: number | string
  /** When stuck passengers were released. */
  outtime?: string | null
  liftType?: string
  capacity?: number
  geo_lat?: number | string | null
  geo_lon?: number | string | null
}
