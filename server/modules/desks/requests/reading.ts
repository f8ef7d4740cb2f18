/*
 * Prepares requests for display: the full card, the hits of a search, and what is known of a
 * caller by telephone number. The functions take the desk as an argument and reach its requests
 * and addresses through it, so the same code serves both desks. They only read; people, offices or
 * callers that are not found become a record with id 0 or an empty object instead of an error.
 */
import { type Firm, numberOf, russianDate, type SentRecord, textOf } from '#server/authoring.ts'
import { callerNames } from '../codes.ts'
import { houseColumns, offices } from '../served/houses.ts'
import { type Desk, type DeskRequest, houseOf } from './desk.ts'
import { absenceOf, personRecord } from './people.ts'

function officeRecord(desk: Desk, firm: Firm, id: number) {
  const office = firm.table(offices[desk.name]).find(id)
  if (!office) return { id: 0 }
  // The office's `ids` column is what the card shows as its name.
  const { ids: name, phone, phone2, full_address } = office
  return { id, name, phone, phone2, address: houseColumns(firm, full_address).short_address }
}

/** The parts of a card that both desks have. */
export function cardReply(desk: Desk, firm: Firm, request: DeskRequest) {
  const { id, address_id, front, mechanic, rtype, rphone, rrname } = request
  // An unknown address gives undefined, and the `?? 0` below then turns the office, foreman and
  // mechanic into records with id 0.
  const served = desk.address(firm, address_id)
  const house = houseOf(desk, firm, address_id)
  // This is the absence of the mechanic assigned to the request, who may differ from the one who
  // looks after the address.
  const absence = absenceOf(firm, mechanic)
  return {
    request: { ...desk.requests(firm).shown(id), isClose: Number(Boolean(request.enddat)) },
    address: {
      id: address_id,
      district: house.citydist,
      full: house.address_txt,
      short: house.short_address,
      front,
    },
    doing: { ...personRecord(firm, mechanic), other: request.txtmechanic },
    ids: officeRecord(desk, firm, served?.ids ?? 0),
    foreman: personRecord(firm, served?.foreman ?? 0),
    mechanic: personRecord(firm, served?.mechanic ?? 0),
    filed: { type: rtype, type_txt: callerNames[rtype] ?? 'Не известно', phone: rphone, name: rrname },
    vocation: absence
      ? { id: mechanic, end: absence.bend, zid: absence.zid, name: absence.zid_txt }
      : { id: 0 },
  }
}

/**
 * Any one of the three numbers is enough for a match. The check that `ids_num` is filled keeps an
 * empty search field from matching all requests that have no office number.
 */
export const foundByNumber = <R extends DeskRequest>(desk: Desk<R>, firm: Firm, sent: Partial<SentRecord>) =>
  [...desk.requests(firm)]
    .filter(
      ({ id, num, ids_num }) =>
        id === numberOf(sent.num_id) ||
        num === numberOf(sent.num) ||
        (ids_num && ids_num === textOf(sent.numIDS)),
    )
    .reverse()

export function searchHit(desk: Desk, firm: Firm, request: DeskRequest) {
  const { id, num, ids_num, complaint, answer, comments } = request
  return {
    ...{ id, num, ids_num, complaint, answer, comments },
    begindat: russianDate(request.begindat),
    enddat: russianDate(request.enddat),
    address: houseOf(desk, firm, request.address_id).short_address,
    stopcode: desk.stopCodeName(firm, request.stopcode),
  }
}

/**
 * Drops the country or trunk prefix: `+7 900 000-00-01` and `8 (900) 000-00-01` both become
 * `9000000001`. A text without digits gives an empty string, which `callsFrom` must stop, or it
 * would match requests without a phone.
 */
const lastDigits = (phone: string) => phone.replace(/\D/g, '').slice(-10)

/** The requests that came from a telephone number, the newest first. */
export const callsFrom = (desk: Desk, firm: Firm, phone: string) =>
  lastDigits(phone)
    ? [...desk.requests(firm)].filter(({ rphone }) => lastDigits(rphone) === lastDigits(phone)).reverse()
    : []

/** What the last request from a number says of its caller. */
export function knownCaller(desk: Desk, firm: Firm, phone: string) {
  // The list is already newest first, so its first entry is the last call.
  const [last] = callsFrom(desk, firm, phone)
  if (!last) return {}
  const { rtype, rrname, address_id: address, front, num, begindat } = last
  const address_txt = houseOf(desk, firm, address).short_address
  return {
    rtype,
    rrname,
    address,
    address_txt,
    front,
    title: `Последняя заявка: №${num} от ${russianDate(begindat)}`,
  }
}
