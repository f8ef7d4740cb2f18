/*
 * Derives the sample protocols from the sample lifts that have one, taking the kind of assessment
 * from each lift's request. A protocol fills up as its status rises: the header after `new`, the
 * approver from `approved`, signatures, scan and registry id from `sent`. The comparisons rely on
 * the numeric order of the status codes.
 */
import { attached, russianDate } from '#server/authoring.ts'
import { Random } from '#server/samples/random.ts'
import { once } from '#server/samples/records.ts'
import { Assessment, Status } from '../codes.ts'
import { sampleLifts, sampleRequests } from '../requests/samples.ts'
import { kindFor } from './kinds.ts'

const approver = 1
const controlCabinet = '7'
const otherElements = ['1', '6', '8', '9', '10']
const tourLength = 40

export const sampleProtocols = once(() => {
  const random = new Random(15)
  // Lifts point to their request by `zid`; one without a match counts as periodic.
  const assessments = new Map(sampleRequests().map(({ id, tp }) => [id, tp]))
  const created = sampleLifts().filter(({ pstat }) => pstat !== Status.notCreated)
  return created.map(({ id, zid, pstat, ystart, tdate, pdate, has_act }) => {
    const assessment = assessments.get(zid) ?? Assessment.periodic
    const isSent = pstat >= Status.sent
    // Drawn for a new protocol too, although that one leaves it out. With `ystart` 2000 the
    // service life ends on 2025-12-31.
    const header = {
      wparams: assessment === Assessment.partial ? replaced(random, id) : [],
      temp: String(random.whole(14, 26)),
      hum: String(random.whole(38, 66)),
      pressure: String(random.whole(985, 1018) / 10),
      ex_date: `${ystart + 25}-12-31`,
    }
    // Registry ids are offset from ours: protocol 12 gets 1200012. Every fourth id has an `outId`,
    // every fifth has remarks.
    return {
      id,
      ...kindFor(assessment),
      ...(pstat !== Status.new && header),
      psucc: pstat >= Status.approved ? approver : 0,
      ...(isSent && { signs1: 1, signs2: 1, signps: 1, cert_status: 1, fgisid: 1_200_000 + id }),
      scan_prot: isSent ? `protocol-${id}.pdf` : '',
      scan_act: has_act ? `act-${id}.pdf` : '',
      outId: id % 4 ? 0 : id,
      ...(id % 5 === 0 && remarks(pdate || tdate)),
    }
  })
})

/** The sample engineer's partial inspections have the electrical tables. */
const replaced = (random: Random, id: number) =>
  id <= tourLength || random.chance(40) ? ['1', controlCabinet] : [random.pick(otherElements)]

/**
 * Notes are keyed by day, then by author and time.
 */
const remarks = (day: string) => ({
  notes: {
    [day]: { [`Администратор, ${russianDate(day)} 10:15`]: 'Паспорт лифта хранится в диспетчерской' },
  },
  ufiles: [attached('Паспорт лифта.pdf', day)],
})
