/*
 * Serves reading and changing the sets of a card, and the print templates stored in them. A set is
 * addressed by its card `rk` and kind `tpr`, not by its id. Reading and downloading leave the
 * table as it is, while edits, uploads and removals go through `findOrAdd`, so the first of them
 * creates the set. Document slots are merged with the stored ones before they are written back.
 */
import {
  type Firm,
  isRecord,
  numberOf,
  Refusal,
  recordOf,
  type Sent,
  takes,
  textOf,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { keepTemplate, recordFile } from '../settings/files.ts'
import { cards, documentsOf, kindSets } from './cards.ts'
import { documents } from './documents.ts'

type Address = { rk?: Sent; tpr?: Sent }

const blocks = [0, 1] as const
const printForms = [1, 2, 3, 4, 5]

const valuesIn = (value: Value | undefined): Values => (isRecord(value) ? value : {})

const find = (firm: Firm, { rk, tpr }: Address) =>
  firm
    .table(kindSets)
    .pointingAt('rk', numberOf(rk))
    .find((set) => set.tpr === numberOf(tpr))

/** Creates a set when something is first stored in it. */
function findOrAdd(firm: Firm, address: Address) {
  const rk = numberOf(address.rk)
  // Checked before anything is added, so that no set can point at a card that doesn't exist.
  if (!firm.table(cards).find(rk)) throw new Refusal(200, { title: 'Ошибка', mess: 'Запись не найдена' })
  return find(firm, address) ?? firm.table(kindSets).add({ rk, tpr: numberOf(address.tpr) })
}

/**
 * Tells which print forms have a file without giving the files away: templates 1, 2, 3 and 5 give
 * true for these and false for 4.
 */
const storedForms = (templates: Value) =>
  Object.fromEntries(printForms.map((f) => [f, f in valuesIn(templates)]))

const info = takes(['rk', 'tpr'], ({ fields, firm }) => {
  const set = find(firm, fields)
  if (!set) return { res: null }
  const { id, tpr, pnum, modname, rk_si, templates } = set
  const slots = blocks.map((block) => {
    const chosen = Object.entries(documentsOf(firm, id, block))
    const titled = chosen.map(([did, value]) => [
      did,
      { value, title: firm.captionOf(documents.path, value) },
    ])
    return [`prm_${block}`, Object.fromEntries(titled)]
  })
  return { res: { tpr, pnum, modname, rk_si, pf: storedForms(templates), ...Object.fromEntries(slots) } }
})

const edit = takes(['rk', 'tpr', 'pnum', 'modname', 'rk_si', 'prm_0', 'prm_1'], ({ fields, firm }) => {
  const set = findOrAdd(firm, fields)
  // A field that wasn't sent keeps its stored value; one sent empty replaces it.
  const { pnum = set.pnum, modname = set.modname, rk_si = String(set.rk_si) } = fields
  const slots = blocks.map((block) => {
    // Sent slots override stored ones of the same number, and slots that weren't sent stay.
    const chosen = Object.entries({
      ...documentsOf(firm, set.id, block),
      ...recordOf(fields[`prm_${block}`]),
    })
    // A slot sent as 0 or as no number is cleared: stored { 1: 10, 2: 11 } with { 2: 0 } sent
    // leaves { 1: 10 }.
    return [block, Object.fromEntries(chosen.filter(([, nid]) => Number(nid)))]
  })
  firm.table(kindSets).change(set.id, {
    pnum: textOf(pnum),
    modname: textOf(modname),
    rk_si: numberOf(rk_si),
    slots: Object.fromEntries(slots),
  })
  return { ok: true }
})

/** `tp` says what to do with the template: download, upload or remove. */
const printForm = takes(['rk', 'tpr', 'f', 'tp'], (call) => {
  const { fields, firm } = call
  const form = textOf(fields.f)
  // Answered before `findOrAdd`, since a download must not create a set.
  if (fields.tp === 'd') return recordFile(firm, valuesIn(find(firm, fields)?.templates)[form])
  const set = findOrAdd(firm, fields)
  // The form's old entry is dropped first; an upload then puts a new one in, and any other `tp`
  // leaves it removed.
  const { [form]: _before, ...templates } = valuesIn(set.templates)
  if (fields.tp === 'u') templates[form] = keepTemplate(call)
  firm.table(kindSets).change(set.id, { templates })
  return { res: { tpr: set.tpr, pf: storedForms(templates) } }
})

export const kindSetHandlers = {
  'laboratory/rk/sets/info': info,
  'laboratory/rk/sets/edit': edit,
  'laboratory/rk/pform': printForm,
}
