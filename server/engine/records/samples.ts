import { Random, seedOf } from '../../samples/random.ts'
import { once } from '../../samples/records.ts'
import type { Entity, Row } from '../definition/definitions.ts'
import { blankRecord } from '../definition/field-kinds.ts'
import type { Firm } from '../firm.ts'

/** The sample records of an entity, by their place in the list. */
export interface Samples {
  count: number
  lastId: number
  idAt(place: number): number
  /** -1 when no sample has this id. */
  placeOf(id: number): number
  at(place: number): Row
}

const worthKeeping = 200_000

export function samplesOf(entity: Entity, firm: Firm, wantedCount?: number): Samples {
  const blank = blankRecord(entity.fields)
  const { samples = [] } = entity
  if (typeof samples === 'function') return repeated(written(samples, blank), wantedCount)
  return Array.isArray(samples) ? written(() => samples, blank) : generated(samples)

  /** Records are made when they are read. Very long lists are not kept in memory. */
  function generated({ count: ownCount, make }: Extract<typeof samples, { count: number }>): Samples {
    const count = wantedCount ?? ownCount
    const seed = seedOf(entity.path)
    const held: Row[] = []
    const madeAt = (place: number): Row => {
      const id = place + 1
      return Object.assign({ id }, blank, make(new Random(seed + id), id, firm))
    }
    return {
      count,
      lastId: count,
      idAt: (place) => place + 1,
      placeOf: (id) => (id >= 1 && id <= count ? id - 1 : -1),
      at: count > worthKeeping ? madeAt : (place) => (held[place] ??= madeAt(place)),
    }
  }
}

function written(samples: () => Partial<Row>[], blank: Partial<Row>): Samples {
  const rows = once((): Row[] =>
    samples().map((sample, place) => ({ ...blank, ...sample, id: sample.id ?? place + 1 })),
  )
  const places = once(() => new Map(rows().map((row, place) => [row.id, place])))
  const lastId = once(() => rows().reduce((last, { id }) => Math.max(last, id), 0))
  return {
    get count() {
      return rows().length
    },
    get lastId() {
      return lastId()
    },
    idAt: (place) => rows()[place]!.id,
    placeOf: (id) => places().get(id) ?? -1,
    at: (place) => rows()[place]!,
  }
}

/** The ids of each repetition are higher by this number, in every list, so related records keep matching ids. */
const round = 100_000

/** Repeats the samples, to measure a long list. */
function repeated(samples: Samples, count?: number): Samples {
  if (count === undefined) return samples
  const idAt = (place: number) =>
    samples.idAt(place % samples.count) + Math.floor(place / samples.count) * round
  const held: Row[] = []
  return {
    count,
    get lastId() {
      return Math.ceil(count / samples.count) * round
    },
    idAt,
    placeOf(id) {
      const first = samples.placeOf(id % round)
      const place = first + Math.floor(id / round) * samples.count
      return first < 0 || place >= count ? -1 : place
    },
    at: (place) => (held[place] ??= { ...samples.at(place % samples.count), id: idAt(place) }),
  }
}
