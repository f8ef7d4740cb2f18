import { date, entity, type Firm, isRecord, number, record, reference, text } from '#server/authoring.ts'
import { sampleCards, sampleKindSets } from './samples/cards.ts'

/** A regulation card: the rules of one period. */
export const cards = entity({
  path: 'laboratory/rk',
  actions: { list: 'rows', info: 'res', add: true, edit: 'patch' },
  fields: { name: text(), dsing: date(), comment: text() },
  samples: sampleCards,
})

/** What a card says about one kind of assessment. A protocol's `rksid` is the id of such a set. */
export const kindSets = entity({
  path: 'laboratory/rk/sets',
  actions: {},
  fields: {
    rk: reference('laboratory/rk'),
    tpr: number(), // kind of assessment
    pnum: text(), // template of the protocol's number
    modname: text(), // the kind that lays out the protocol page
    rk_si: number(), // the fewest instruments; 0 leaves it to the kind
    slots: record(), // family of standards → slot → id of a normative document
    templates: record(), // number of a print form → its stored file
  },
  samples: sampleKindSets,
})

/** Slot → document id. A periodic set has the slot 0, a partial one a slot for each replaced element. */
export function documentsOf(firm: Firm, rksid: number, gost: number): Record<string, number> {
  const slots = firm.table(kindSets).find(rksid)?.slots
  const ofFamily = isRecord(slots) && isRecord(slots[gost]) ? slots[gost] : {}
  return Object.fromEntries(Object.entries(ofFamily).map(([slot, nid]) => [slot, Number(nid)]))
}
