import { isAdministrator, numberOf, takes, textOf, today } from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { addresses } from '../../addresses/addresses.ts'
import { instruments } from '../../laboratory/instruments/instruments.ts'
import { latestVerification } from '../../laboratory/instruments/verifications.ts'
import { placedWith } from '../../laboratory/protocols/mods/placed-instruments.ts'
import { lifts } from '../../laboratory/requests/lifts.ts'
import { InstrumentStatus } from '../../value-lists.ts'

const warnedDays = 30

/** 1 expired, 2 expiring, 3 valid. */
const colourOf = (dend: string) =>
  dend ? 1 + Number(dend >= today()) + Number(dend >= daysAgo(-warnedDays)) : 0

/** An employee's instruments, the one that is due first on top. Without an id an administrator gets all in use. */
export const heldInstruments = takes(['id'], ({ fields, firm, uid }) => {
  const held =
    !fields.id && isAdministrator(firm, uid)
      ? [...firm.table(instruments)].filter(({ status }) => status === InstrumentStatus.inUse)
      : placedWith(firm, numberOf(fields.id) || uid, today())
  const res = held.map(({ id, invn, title, files }) => {
    const { id: vid = 0, dend = '', vfile = '' } = latestVerification(id, firm) ?? {}
    return { id, invn, title, files, dend, st: colourOf(dend), vfile, vid }
  })
  return { count: res.length, res: res.sort((one, other) => one.dend.localeCompare(other.dend)) }
})

/** Where an employee tested lifts on a day; without a date on the last such day. */
export const track = takes(['date', 'uid'], ({ fields, firm }) => {
  const tested = firm.table(lifts).pointingAt('sip', numberOf(fields.uid))
  const days = tested.map(({ tdate }) => tdate).filter((day) => day && day <= today())
  const day = textOf(fields.date) || days.sort().at(-1)
  const res = tested
    .filter(({ tdate }) => tdate === day)
    .flatMap(({ id, address }, index) => {
      const { geo_lat, geo_lon } = firm.table(addresses).find(address) ?? {}
      if (!geo_lat) return []
      const random = new Random(id)
      const near = (degrees?: string) => Number(degrees) + random.whole(-20, 20) / 100_000
      const dstamp = `${day} ${10 + (index % 8)}:${random.whole(10, 59)}:00`
      return {
        latitude: near(geo_lat),
        longitude: near(geo_lon),
        accuracy: random.whole(8, 40),
        dstamp,
        pid: id,
        speed: 0,
      }
    })
  return { count: res.length, res }
})
