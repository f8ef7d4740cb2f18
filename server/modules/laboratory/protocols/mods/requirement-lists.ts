import { type Firm, listOf, numberOf, takes } from '#server/authoring.ts'
import { documentsOf } from '../../regulations/cards.ts'
import { documents, nonconformities, requirements } from '../../regulations/documents.ts'

/** The requirements and hints in these slots of a parameter set. */
export function listsOf(firm: Firm, rksid: number, gost: number, slots: string[]) {
  const bySlot = documentsOf(firm, rksid, gost)
  const nids = [...new Set(slots.flatMap((slot) => bySlot[slot] ?? []))]
  return {
    nids,
    req: nids.flatMap((nid) => firm.table(requirements).pointingAt('nid', nid)),
    non: nids
      .flatMap((nid) => firm.table(nonconformities).pointingAt('nid', nid))
      .filter(({ status }) => !status),
  }
}

/** A periodic inspection names its set as `id`; a partial one as `rksid`, with the replaced elements. */
export const ndlist = takes(['id', 'gost', 'rksid', 'ndl'], ({ fields, firm }) => {
  const isPartial = fields.ndl !== undefined
  const slots = isPartial ? listOf(fields.ndl) : ['0']
  const { nids, req, non } = listsOf(firm, numberOf(fields.rksid ?? fields.id), numberOf(fields.gost), slots)
  if (!nids.length) return {}
  const hints = Object.fromEntries(non.map((hint) => [hint.id, hint]))
  return { res: { req, non: hints, ...(!isPartial && { nid: nids[0] }) } }
})

const byId = <T extends { id: number }>(records: T[]) =>
  Object.fromEntries(records.map((one) => [one.id, one]))

/** The documents of a full inspection or an examination. */
export const nd = takes(['ids'], ({ fields, firm }) => {
  const known = listOf(fields.ids).flatMap((id) => firm.table(documents).find(Number(id)) ?? [])
  const contents = known.map(({ id }) => {
    const hints = firm.table(nonconformities).pointingAt('nid', id)
    const req = byId(firm.table(requirements).pointingAt('nid', id))
    return [id, { req, non: byId(hints.filter(({ status }) => !status)) }]
  })
  return { res: Object.fromEntries(contents) }
})
