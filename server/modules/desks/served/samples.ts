/*
 * Builds the sample records of both desks from the sample contracts and the lifts of each client's
 * houses. The houses under one kind of contract are numbered first; served addresses, lifts,
 * intercoms and offices are then derived from them, so clients, agreements and staff agree between
 * the lists. Several lookups take the record at index id − 1, so the ids have to start at one and
 * the order of the houses has to stay the same.
 */
import { sampleDay } from '#server/samples/days.ts'
import { phone } from '#server/samples/people.ts'
import { Random } from '#server/samples/random.ts'
import { numbered, once, times } from '#server/samples/records.ts'
import { liftsByHouse, sampleAddresses } from '../../addresses/samples.ts'
import { ContractKind } from '../../contracts/kinds.ts'
import { sampleContracts } from '../../contracts/samples.ts'
import { staffAs } from '../../staff/samples.ts'

/**
 * Goes round the list: with three choices, turn 4 gives the one at index 1. The list must not be
 * empty and the turn must not be negative, or the result is undefined in spite of the type.
 */
const inTurn = <T>(choices: T[], turn: number) => choices[turn % choices.length]!

/** The houses of the customers who have a contract of this kind. */
const housesUnder = (kind: number) =>
  sampleContracts()
    .filter(({ tp }) => tp === kind)
    .flatMap(({ id: agreement, cid: client, mc }) =>
      liftsByHouse(client).map((lifts) => ({ address: lifts[0]!.address, client, agreement, mc, lifts })),
    )

/**
 * The number given here becomes the id of the served address; address stays the id in the address
 * directory.
 */
const liftHouses = once(() => numbered(housesUnder(ContractKind.maintenance)))
const intercomHouses = once(() => numbered(housesUnder(ContractKind.intercom)))

const districtOf = (address: number) => {
  // Directory ids count from one, so address 1 is at index 0.
  const { city_with_type, city_district_with_type } = sampleAddresses()[address - 1]!
  return city_district_with_type || city_with_type
}

/** Each district has one dispatch office, in the first served house there. */
export const sampleOffices = once(() => {
  const random = new Random(19)
  const districts = liftHouses().map(({ address }) => districtOf(address))
  // indexOf finds the first place of a district, so just the house at that place passes. Districts
  // A, B, A keep places 0 and 1.
  const firsts = liftHouses().filter(({ address }, place) => districts.indexOf(districtOf(address)) === place)
  // The names go up in threes: 11, 14, 17. Offices at even places also get a second phone.
  return numbered(
    firsts.map(({ address }, place) => ({
      ids: String(11 + place * 3),
      full_address: address,
      phone: `7495${random.whole(3_000_000, 9_999_999)}`,
      phone2: place % 2 ? '' : phone(random),
    })),
  )
})

/**
 * The offices are derived from the lift houses, so an intercom house in a district without one
 * gets 0, which stands for no office.
 */
const officeFor = (address: number) =>
  sampleOffices().find(({ full_address }) => districtOf(full_address) === districtOf(address))?.id ?? 0

/**
 * The last four mechanics are split into pairs, places 0–1 for the first crew and 2–3 for the
 * second. With fewer than four, the second crew comes out short.
 */
export const sampleCrews = once(() =>
  ['Аварийная служба «Север»', 'Аварийная служба «Юг»'].map((sname, place) => ({
    id: place + 1,
    sname,
    chief: staffAs('siteChief')[0]!,
    foreman: inTurn(staffAs('foreman'), place),
    mechanics: staffAs('mechanic')
      .slice(-4)
      .slice(place * 2, place * 2 + 2),
    telegram: `-100200300${place}`,
    comments: place ? '' : 'После 22:00 звонить старшему смены',
  })),
)

/** Every twentieth house, beginning with the eighth, is no longer served. */
const isGivenUp = (id: number) => id % 20 === 8

/**
 * Houses of one office share a foreman, because the turn is the office's id. The second mechanic
 * is the next in the list after the first, so the two differ as long as there are at least two
 * mechanics.
 */
export const sampleLiftAddresses = once(() =>
  liftHouses().map(({ id, address, client, agreement, lifts }) => ({
    id,
    address,
    client,
    agreement,
    front: lifts.length,
    floors: lifts[0]!.stops,
    ids: officeFor(address),
    chief: staffAs('siteChief')[0]!,
    foreman: inTurn(staffAs('foreman'), officeFor(address)),
    mechanic: inTurn(staffAs('mechanic'), id),
    mechanic2: inTurn(staffAs('mechanic'), id + 1),
    emergency: inTurn(sampleCrews(), id + 1).id,
  })),
)

/**
 * House 8 is given up: its lifts have actual 0, since at offset −408 and until at −8, so the end
 * always follows the beginning. House 3 has the recent offset of −12 and is not given up, because
 * the remainders 3 and 8 never meet.
 */
export const sampleLifts = once(() =>
  numbered(
    liftHouses().flatMap(({ id, client, agreement, mc, lifts }) =>
      lifts.map(({ front, idnum, gp, ltp, speed, stops }) => ({
        actual: isGivenUp(id) ? 0 : 1,
        since: sampleDay(id % 20 === 3 ? -12 : -400 - id),
        until: isGivenUp(id) ? sampleDay(-id) : '',
        examindate: sampleDay(-((id * 29) % 360)),
        address_id: id,
        front: Number(front),
        regnum: idnum,
        nfactory: String(Number(idnum) * 7).slice(-6),
        storeys: stops,
        stops,
        capacity: gp,
        lifttype: ltp,
        speed,
        foreman: sampleLiftAddresses()[id - 1]!.foreman,
        mechanic: sampleLiftAddresses()[id - 1]!.mechanic,
        client,
        agreement,
        mc,
        comment: id % 9 === 2 && front === '1' ? 'Ключ от машинного помещения у консьержа' : '',
      })),
    ),
  ),
)

export const sampleIntercomAddresses = once(() =>
  intercomHouses().map(({ id, address, client, agreement, lifts }) => ({
    id,
    address,
    client,
    agreement,
    front: lifts.length,
    ids: officeFor(address),
    foreman: staffAs('intercomHead')[0]!,
    mechanic: inTurn(staffAs('intercomFitter'), id),
    status: isGivenUp(id) ? 1 : 0,
  })),
)

const flatsOnFloor = 4

export const sampleIntercoms = once(() =>
  numbered(
    intercomHouses().flatMap(({ id, mc, lifts }) => {
      // People, client and status are copied from the served address, so an intercom can't
      // disagree with its house.
      const { foreman, mechanic, client, agreement, status } = sampleIntercomAddresses()[id - 1]!
      // With 9 stops an entrance has 9 × 4 = 36 flats, so the first two entrances get 1–36 and
      // 37–72. The stops of the first lift are used for all entrances.
      const flats = lifts[0]!.stops * flatsOnFloor
      return times(lifts.length, (place) => ({
        ...{ foreman, mechanic, client, agreement, status, mc },
        address_id: id,
        front: place + 1,
        flatStart: String(place * flats + 1),
        flatEnd: String((place + 1) * flats),
      }))
    }),
  ),
)

export const sampleStopCodes = [
  ['1', '01', 'Отсутствие электропитания'],
  ['2', '01', 'Неисправность привода дверей'],
  ['2', '02', 'Неисправность замка двери шахты'],
  ['2', '03', 'Посторонний предмет в пороге'],
  ['3', '01', 'Неисправность станции управления'],
  ['3', '02', 'Неисправность кнопки вызова или приказа'],
  ['4', '01', 'Износ канатов или шкива'],
  ['5', '01', 'Неисправность диспетчерской связи'],
  ['9', '01', 'Вандализм'],
].map(([fcode, scode, stitle]) => ({ fcode, scode, stitle }))
