/*
 * Makes the sample houses and the lifts in them. `houses` draws addresses for the customers, and
 * `sampleAddresses` turns them into directory entries. `buildings` then equips the same houses
 * with lifts, whose `address` is the id of the house, and `liftsByHouse` gives them out by
 * customer. Both lists are built once and shared, so their ids agree wherever they are used.
 */
import { house, streetAddress } from '#server/samples/houses.ts'
import { Random } from '#server/samples/random.ts'
import { groupedBy, numbered, once, times } from '#server/samples/records.ts'
import { employeesOf, partiesAs } from '../customers/samples.ts'
import { sampleManufacturers } from '../manufacturers/samples.ts'
import { LiftType } from '../value-lists.ts'

/** The first customer has enough lifts to show every kind of assessment in every status. */
export const largeCustomer = { id: 1, houses: 8, entrances: 5 }

const houses = once(() => {
  const random = new Random(4)
  const taken = new Set<string>()
  function freeHouse(district: number) {
    let found = house(random, district)
    // Two houses with one street address would be twins in the directory, so a taken one is drawn
    // again. A district must offer more addresses than are asked of it, or this never ends.
    while (taken.has(streetAddress(found))) found = house(random, district)
    taken.add(streetAddress(found))
    return found
  }
  return numbered(
    partiesAs('customer').flatMap(({ id: cid, district }) =>
      times(cid === largeCustomer.id ? largeCustomer.houses : random.whole(1, 5), () => ({
        cid,
        parts: freeHouse(district),
      })),
    ),
  )
})

/** Every 25th house is so new that the federal register doesn't have it yet. */
export const sampleAddresses = once(() =>
  houses().map(({ id, parts }) => ({
    id,
    ...parts,
    qc_house: id % 25 ? '2' : '10',
    uni_address:
      id % 25 ? '' : `${parts.city_with_type}, ${parts.street_with_type}, участок ${id / 25}, корпус 1`,
  })),
)

/**
 * Repeated entries are weights: 14 of the 20 are passenger lifts, and 400 kg is listed twice among
 * their capacities.
 */
const liftTypes = [
  ...times(14, () => ({ ltp: LiftType.passenger, capacities: [320, 400, 400, 630] })),
  ...times(3, () => ({ ltp: LiftType.passengerAndGoods, capacities: [630, 1000] })),
  { ltp: LiftType.goods, capacities: [1000, 2000] },
  { ltp: LiftType.hospital, capacities: [500, 1275] },
  { ltp: LiftType.smallGoods, capacities: [100, 250] },
]

/** All lifts of a house were installed together, so they differ only in their numbers. */
function liftDesign(random: Random) {
  const { ltp, capacities } = random.pick(liftTypes)
  const isLow = ltp === LiftType.goods || ltp === LiftType.smallGoods
  const stops = isLow ? random.whole(2, 4) : random.pick([5, 9, 9, 12, 14, 16, 17, 22, 25])
  const ystart = random.whole(1998, 2023)
  const isModern = ystart > 2010
  // Only lifts with five stops or fewer can be hydraulic, and this decides speed, drive and
  // machine room below.
  const isHydraulic = stops <= 5 && ltp !== LiftType.smallGoods && random.chance(40)
  return {
    ltp,
    factory: random.pick(sampleManufacturers).id,
    gp: random.pick(capacities),
    speed: isLow || isHydraulic ? 0.5 : stops > 16 ? 1.6 : random.pick([0.71, 1]),
    stops,
    ystart,
    freq: isModern ? 2 : random.pick([0, 1, 1]),
    grounding: isModern ? 2 : random.pick([1, 1, 3]),
    maindrive: isHydraulic ? 1 : 0,
    door: isLow ? 1 : 0,
    mr: isHydraulic ? 3 : isModern ? random.pick([1, 2]) : 2,
    has_lp: random.chance(10) ? 2 : 1,
  }
}

function liftParties(random: Random, cid: number) {
  const owner = random.chance(12) ? random.pick(partiesAs('owner')).id : cid
  const scid = random.pick(partiesAs('service')).id
  const foremen = employeesOf(scid).filter(({ funct }) => funct === 'Прораб')
  // The second employee of the owner signs for it here, so sample owners need at least two
  // employees, and service companies at least one foreman.
  return { owner, uowner: employeesOf(owner)[1]!.id, scid, prorab: random.pick(foremen).id }
}

const buildings = once(() => {
  const random = new Random(5)
  const all = houses().map(({ id: address, cid }) => {
    const shared = { address, ...liftDesign(random), ...liftParties(random, cid) }
    const entrances = cid === largeCustomer.id ? largeCustomer.entrances : random.whole(1, 4)
    // Each house has a thousand numbers to itself. House 3 starts between 103000 and 103990, and
    // with at most five entrances it stays below 104000, so no two lifts share a number.
    const firstNumber = 100_000 + address * 1000 + random.whole(0, 990)
    const lifts = times(entrances, (index) => ({
      ...shared,
      front: String(index + 1),
      idnum: String(firstNumber + index),
    }))
    return { cid, lifts }
  })
  return groupedBy(all, ({ cid }) => cid)
})

/** A customer's lifts, house by house. They are the same lifts in every year's requests and at the service desk. */
export const liftsByHouse = (cid: number) => buildings()(cid).map(({ lifts }) => lifts)

export type InstalledLift = ReturnType<typeof liftsByHouse>[number][number]
