import {
  date,
  entity,
  type Feed,
  flag,
  list,
  number,
  numberOf,
  Refusal,
  record,
  recordOf,
  reference,
  text,
  textOf,
  type Values,
} from '#server/authoring.ts'
import { sampleDocuments, sampleNonconformities, sampleRequirements } from './samples/documents.ts'

const allFamilies = -1

const fitting: Feed = {
  of: 'laboratory/nd',
  takes: ['filter'],
  where(document, { filter }) {
    const { gost, srv } = recordOf(filter)
    const fitsFamily = gost === undefined || [allFamilies, numberOf(gost)].includes(Number(document.gost))
    const types = String(document.srv)
    return fitsFamily && (!types || types.includes(textOf(srv)))
  },
}

/** Work types are kept as a list, so that the grid's filter finds each, and sent as one text of digits. */
const withDigits = (row: Values) => (Array.isArray(row.srv) ? { ...row, srv: row.srv.join('') } : row)

export const documents = entity({
  path: 'laboratory/nd',
  actions: {
    list: (reply) => ({ ...reply, rows: reply.rows.map(withDigits) }),
    info: (document) => ({ res: withDigits(document) }),
    add: true,
    edit: 'patch',
    helper: true,
  },
  paths: { helper: 'hint' },
  fields: {
    name: text(),
    title: text(),
    dsing: date(), // introduced on
    gost: { ...number(), empty: allFamilies },
    srv: { ...list(), read: (sent) => [...(textOf(sent).match(/\d/g) ?? [])] }, // its work types; none for all
    comment: text(),
  },
  entry: ({ title }) => ({ hint: title }),
  feeds: {
    list: fitting,
    require: {
      of: 'laboratory/nd/require',
      takes: ['nid'],
      where: (requirement, { nid }) => requirement.nid === numberOf(nid),
    },
  },
  check({ name }) {
    if (!name.trim()) throw new Refusal(400, { mess: 'Укажите наименование', field: 'name' })
  },
  samples: sampleDocuments,
})

const ofDocument = { nd: ({ nid }: { nid: number }, sent: unknown) => !sent || nid === Number(sent) }

/** A radio group without a choice is left out of its form, like an unticked box. */
const condition = () => ({ ...flag(), read: numberOf })

export const requirements = entity({
  path: 'laboratory/nd/require',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  fields: {
    nid: reference('laboratory/nd'),
    status: number(), // 1 when hidden
    title: text(),
    link: text(), // clause
    def: number(), // default mark
    n_elsh: flag(), // not for electric lifts
    n_gid: flag(), // not for hydraulic lifts
    n_25: condition(), // 1: not from 25 years of age, 2: not below
    n_rdoor: condition(), // 1: not with automatic doors, 2: not with swing doors
    n_lp: condition(), // 1: not without counterweight safety gear, 2: not with it
    n_other: { ...record(), empty: [] }, // further conditions: a list of { f, r, val }
    comment: text(),
  },
  scopes: ofDocument,
  entry: ({ link }) => ({ hint: link }),
  saved({ id }, { fields, firm }) {
    firm.table('laboratory/nd/require').change(id, { n_other: Object.values(recordOf(fields.n_other)) })
  },
  samples: sampleRequirements,
})

export const nonconformities = entity({
  path: 'laboratory/nd/non',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  fields: {
    nid: reference('laboratory/nd'),
    rid: reference('laboratory/nd/require'),
    status: number(), // 1 when hidden
    title: text(),
    txt: text(), // may hold placeholders: {Этаж:1:50}
    nlink: text(), // clause
    days: number(), // to fix it
    crit: number(), // 0 recommendation, 5 not critical, 9 critical
    visualelka: number(), // the item of the visual check that it concerns
    comment: text(),
  },
  scopes: ofDocument,
  joins({ rid, nlink }, firm) {
    const requirement = firm.table(requirements).find(rid)
    return { link: nlink || (requirement?.link ?? ''), rtitle: requirement?.title ?? '' }
  },
  samples: sampleNonconformities,
})
