/*
 * Keeps the details of a counterparty as dated entries and copies the latest one to the
 * counterparty itself. Saving an entry first settles its head, then sorts all entries of that
 * counterparty by date and writes the last one over. `changeInfo` supplies the dialog with a
 * stored entry or a draft.
 */
import {
  date,
  entity,
  type Firm,
  number,
  numberOf,
  Refusal,
  type Row,
  reference,
  takes,
  text,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { once } from '#server/samples/records.ts'
import { employees, headOf, pickedSuggestions } from './employees.ts'
import { sampleCounterparties } from './samples.ts'

/** The fields of a counterparty that change by dated entries. */
const details = {
  cname: text(),
  fullcname: text(),
  inn: text(),
  kpp: text(),
  ogrn: text(),
  okato: text(),
  oktmo: text(),
  okpo: text(),
  okogu: text(),
  okfs: text(),
  okved: text(),
  address: text(),
  funct: text(),
  ceo: reference('customers/users'),
  fname: text(),
  rname: text(),
  oname: text(),
  gender: number(),
  phone: text(),
  email: text(),
}

/**
 * Lets through only the names in `details`, so an entry's `id`, `cid`, `dchange` and `comment`
 * can't overwrite anything in the counterparty.
 */
export const detailsOf = (record: Row) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => name in details))

/**
 * For an id that isn't found the name parts are empty and `gender` is 0, but `ceo` still holds the
 * id asked for.
 */
function employeeAsHead(firm: Firm, id: number) {
  const { fname = '', rname = '', oname = '', gender = 0 } = firm.table(employees).find(id) ?? {}
  return { ceo: id, fname, rname, oname, gender }
}

export const changes = entity({
  path: 'customers/changes',
  actions: { list: 'rows', add: true, edit: 'form', helper: true },
  alsoTakes: pickedSuggestions,
  engineerMay: ['read'],
  fields: { cid: reference('customers'), dchange: date(), ...details, comment: text() },
  feeds: {
    users: { of: 'customers/users', takes: ['id'], where: ({ cid }, { id }) => cid === numberOf(id) },
  },
  check({ cname }) {
    if (!cname.trim()) throw new Refusal(400, { mess: 'Укажите название контрагента', field: 'cname' })
  },
  // The counterparty has the details of its latest entry.
  saved({ id, cid, ceo, fname }, { firm, fields }, before) {
    const table = firm.table('customers/changes')
    // A new entry takes its head from the form, and `headOf` may add an employee for it. An edited
    // entry without `fname` gets the name of the employee chosen as `ceo`.
    if (!before) table.change(id, headOf(firm, cid, fields))
    else if (!fname) table.change(id, employeeAsHead(firm, ceo))
    // Dates compare correctly as text because the year comes first. Of two entries with the same
    // date, the one later in the table wins, since the sort is stable.
    const byDate = table
      .pointingAt('cid', cid)
      .toSorted((one, other) => String(one.dchange).localeCompare(String(other.dchange)))
    // The entry just saved points at `cid`, so there is a last one. Saving an older entry copies
    // the newest again and leaves the counterparty's details as they were.
    firm.table('customers').change(cid, detailsOf(byDate.at(-1)!))
  },
  samples: once(() =>
    sampleCounterparties().map((firm) => ({
      ...detailsOf(firm),
      cid: firm.id,
      dchange: sampleDay(-900),
      comment: 'Первая запись',
    })),
  ),
})

/** Without an id it answers a new entry, made of the counterparty as it is now. */
export const changeInfo = takes(['cid', 'id'], ({ fields, firm }) => {
  const [id, cid] = [numberOf(fields.id), numberOf(fields.cid)]
  const record = id ? firm.table(changes).shown(id) : firm.table('customers').shown(cid)
  // An unknown id gives an empty answer, not a refusal.
  if (!record) return {}
  const { fname, rname, oname } = employeeAsHead(firm, Number(record.ceo))
  const entry = id ? record : { ...detailsOf(record), id: 0, cid, dchange: '0000-00-00' }
  return { res: { ...entry, ceo_txt: [fname, rname, oname].filter(Boolean).join(' ') } }
})
