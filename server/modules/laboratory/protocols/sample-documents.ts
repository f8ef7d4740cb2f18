/*
 * Makes up the measurement tables of a sample protocol. `sampleDocument` creates one `Random` from
 * the lift's id and hands it to the table builders in turn, so they draw from a shared sequence in
 * the order in which they are called. Tables are maps keyed by row number, and a row that was not
 * measured holds zeros, or -1 where 0 is a reading.
 */
import type { Values } from '#server/authoring.ts'
import { Random } from '#server/samples/random.ts'
import { times } from '#server/samples/records.ts'
import { Assessment, Status } from '../codes.ts'

interface SampleLift {
  id: number
  pstat: number
  stops: number
}

/** The test document of a sample protocol: nothing before the work has begun. A cancelled one was given up in work. */
export function sampleDocument({ id, pstat, stops }: SampleLift, assessment: number): Values | null {
  // The second condition keeps the document of a cancelled protocol even if its status code is
  // below `inWork`.
  if (pstat < Status.inWork && pstat !== Status.cancelled) return null
  const random = new Random(id)
  return {
    caeit: insulation(random),
    tlx: { caeit: true },
    grounding: earthing(random, stops),
    overcurrent: phaseZero(random),
    ...(assessment !== Assessment.partial && { techrec: technicalRecords(random, stops) }),
  }
}

const pairs = ['ab', 'bc', 'ca', 'an', 'bn', 'cn', 'ap', 'bp', 'cp', 'np']

/**
 * Circuits that are not listed here still get a row, with an empty cable and zeros.
 */
const measuredCircuits: Record<number, [cable: string, pairs: string]> = {
  1: ['ПВ3 5 (1х4)', pairs.join(' ')],
  3: ['ПВ3 5 (1х4)', 'ab bc ca ap bp cp'],
  5: ['', 'ab ap bp'],
  6: ['ПВ3 2 (1х2,5)', 'ab ap bp'],
  7: ['', 'ap'],
  9: ['ПВ3 1 (1х1,5)', 'ap'],
  10: ['ПВ3 2 (1х1,5)', 'ap'],
}

function insulation(random: Random): Values {
  const row = (circuit: number) => {
    const [m = '', measured = ''] = measuredCircuits[circuit] ?? []
    // A substring test is enough, because the spaces keep letters of neighbouring pairs from
    // forming a false match.
    const readings = pairs.map((pair) => [pair, measured.includes(pair) ? random.whole(240, 680) : 0])
    const isUsed = measured ? 1 : 0
    return { m, n: 1000 * isUsed, d: isUsed, ...Object.fromEntries(readings), ch: isUsed }
  }
  return Object.fromEntries(times(14, (index) => [index + 1, row(index + 1)]))
}

function earthing(random: Random, stops: number): Values {
  const contacts: Record<number, number> = {
    1: 1,
    2: 1,
    3: 2,
    4: stops,
    5: 2,
    6: 2,
    7: 1,
    18: 1,
    37: stops,
    39: 1,
  }
  // Points 15, 16 and 22 get no row at all, which leaves 53; a point without contacts keeps a row
  // of zeros.
  const points = times(56, (index) => index + 1).filter((point) => ![15, 16, 22].includes(point))
  return Object.fromEntries(
    points.map((point) => {
      const c = contacts[point] ?? 0
      return [point, { c, z: c ? random.whole(1, 4) / 100 : 0, ch: c ? 1 : 0 }]
    }),
  )
}

function phaseZero(random: Random): Values {
  const [nt, min] = [16, 160]
  const phases = ['a', 'b', 'c'].map((phase) => {
    // A loop of 0.4 and a voltage of 220 give a current of 550.
    const [loop, voltage] = [random.whole(38, 46) / 100, random.whole(219, 229)]
    return { phase, loop, voltage, current: Math.round(voltage / loop) }
  })
  // The weakest phase decides both ratios: 550 gives `tr` 34.4 (550 / 16) and `emr` 3.44 (550 /
  // 160).
  const smallest = Math.min(...phases.map(({ current }) => current))
  const readings = phases.flatMap(({ phase, loop, voltage, current }) => [
    [`${phase}z`, loop],
    [`${phase}v`, voltage],
    [`${phase}r`, current],
  ])
  const ratios = { tr: Number((smallest / nt).toFixed(1)), emr: Number((smallest / min).toFixed(2)) }
  return { 1: { to: 'ВА47-29', tp: 'C', nt, min, ...Object.fromEntries(readings), ...ratios, ch: 0 } }
}

function technicalRecords(random: Random, stops: number): Values {
  const column = (from: number, to: number) =>
    Object.fromEntries(times(stops, (index) => [index + 1, { z: random.whole(from, to), c: 1 }]))
  const none = { z: -1, c: 1 }
  // The first stop has no `tou` and the last no `tod`. Both overrides must follow the spread, or
  // the drawn reading would replace -1.
  return {
    tou: { ...column(2, 9), 1: none },
    tod: { ...column(2, 9), [stops]: none },
    grp: column(30, 34),
    grs: column(104, 110),
    zmo: column(3, 6),
    zms: column(2, 5),
    zmi: column(3, 6),
  }
}
