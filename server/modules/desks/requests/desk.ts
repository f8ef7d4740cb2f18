import {
  type Call,
  date,
  type Firm,
  flag,
  number,
  type PushMessage,
  type RecordOf,
  Refusal,
  reference,
  type Table,
  text,
} from '#server/authoring.ts'
import type { DeskName } from '../codes.ts'
import { houseColumns, type ServedAddress, staff } from '../served/houses.ts'

export const requestFields = (desk: DeskName) => ({
  num: number(),
  begindat: date(),
  rtype: number(), // who called
  rrname: text(),
  rphone: text(),
  address_id: reference(`${desk}/address`),
  front: number(), // entrance
  typecomplaint: number(),
  complaint: text(),
  conveyed: flag(), // passed on to a mechanic
  mechanic: staff(),
  txtmechanic: text(), // one who is not on the staff
  enddat: date(),
  stopcode: number(),
  answer: text(), // what was done
  comments: text(), // one a line
  ids_num: text(), // its number at the local dispatch office
  adder: staff(),
  closeBy: staff(),
  closeTime: date(),
})

export type DeskRequest = RecordOf<ReturnType<typeof requestFields>>

/** What the handlers that both desks share need to know about a desk. */
export interface Desk<R extends DeskRequest = DeskRequest> {
  name: DeskName
  /** The prefix of its push commands. */
  command: string
  requests(firm: Firm): Table<R>
  address(firm: Firm, id: number): ServedAddress | undefined
  stopCodeName(firm: Firm, code: number): string
  counters(firm: Firm): PushMessage
}

export const isOpen = ({ enddat }: DeskRequest) => !enddat

export const houseOf = (desk: Desk, firm: Firm, addressId: number) =>
  houseColumns(firm, desk.address(firm, addressId)?.address ?? 0)

export const requestColumns = (desk: Desk, request: DeskRequest, firm: Firm) => ({
  citydist: houseOf(desk, firm, request.address_id).citydist,
  address_txt: houseOf(desk, firm, request.address_id).short_address,
  front_txt: String(request.front || ''),
  comment: request.comments.split('\n').at(-1) ?? '',
  whoadd: firm.captionOf('system/users', request.adder),
})

export const commandsOf = ({ command }: Desk) => ['info', 'add', 'edit'].map((news) => `${command}_${news}`)

/** Pushes a request and the new counters to the desk's windows. */
export function announce(
  desk: Desk,
  { firm, push }: Pick<Call, 'firm' | 'push'>,
  change: 'add' | 'edit',
  id: number,
) {
  push({ cmd: `${desk.command}_${change}`, data: desk.requests(firm).shown(id) })
  push(desk.counters(firm))
}

export function openRequest<R extends DeskRequest>(desk: Desk<R>, firm: Firm, id: number): Readonly<R> {
  const request = desk.requests(firm).find(id)
  if (request && isOpen(request)) return request
  throw new Refusal(200, { title: 'Ошибка', mess: 'Заявка не найдена или уже закрыта' })
}
