import {
  entity,
  type Feed,
  type Firm,
  flag,
  number,
  numberOf,
  Refusal,
  recordOf,
  reference,
  type SentRecord,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { declension, fullName, shortName } from '#server/samples/people.ts'
import { sampleEmployees } from './samples.ts'

/** The working employees of the counterparty that a select names as `parm1`. */
export const representatives: Feed = {
  of: 'customers/users',
  takes: ['parm1', 'canAdd'],
  where: ({ cid, status }, { parm1 }) => cid === numberOf(parm1) && status === 0,
}

const nameOf = ({ fname, rname, oname }: Record<'fname' | 'rname' | 'oname', string>) => ({
  fname,
  name: rname,
  oname,
})

/** The counterparty dialogs send the suggestion service's records along. */
export const pickedSuggestions = ['dd-compinf', 'dd-fio', 'dd-address']

/** The parts of a form's name, or else those of the full name that was typed as `ceo`. */
function personIn(sent: SentRecord) {
  const parts = [sent.fname, sent.rname, sent.oname].map(textOf)
  const [fname = '', rname = '', ...rest] = parts.some(Boolean) ? parts : textOf(sent.ceo).trim().split(/\s+/)
  return { fname, rname, oname: rest.join(' '), gender: numberOf(sent.gender) }
}

type Name = ReturnType<typeof personIn>

const declined = (name: Name) => declension({ ...nameOf(name), gender: name.gender })

/** The head that a form names, as the fields of a counterparty; somebody new becomes its employee. */
export function headOf(firm: Firm, cid: number, sent: SentRecord) {
  const name = personIn(sent)
  if (!name.fname) return { ...name, ceo: 0 }
  const table = firm.table(employees)
  const known = table.pointingAt('cid', cid).find((one) => fullName(nameOf(one)) === fullName(nameOf(name)))
  const { id } = known ?? table.add({ cid, funct: textOf(sent.funct), ...name, pardon: declined(name) })
  return { ...name, ceo: id }
}

export const employees = entity({
  path: 'customers/users',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  engineerMay: ['read', 'add', 'edit'],
  alsoTakes: ['ceo', ...pickedSuggestions],
  fields: {
    cid: reference('customers'),
    status: flag(), // is dismissed
    funct: text(), // position
    fname: text(), // surname
    rname: text(), // first name
    oname: text(), // patronymic
    gender: number(), // 1 male, 2 female
    login: text(),
    phone: text(),
    email: text(),
    branch: text(),
    comment: text(),
    def: text(), // the choice of the dialog's select
    pardon: text(), // the name in every case: cases joined by `:!!:`, their parts by `::`
  },
  caption: (employee) => shortName(nameOf(employee)),
  entry: (employee) => ({ title: fullName(nameOf(employee)), hint: employee.funct }),
  search: ['fname', 'rname', 'oname', 'funct', 'phone', 'email', 'branch', 'comment'],
  joins: (employee) => ({ fullname: fullName(nameOf(employee)) }),
  check({ cid }, { firm, fields }) {
    if (!firm.table('customers').find(cid)) throw new Refusal(400, { mess: 'Не указан контрагент' })
    if (!personIn(fields).fname) throw new Refusal(400, { mess: 'Укажите фамилию', field: 'ceo' })
  },
  // A corrected declension holds until the name changes.
  saved({ id }, { firm, fields }, before) {
    const name = personIn(fields)
    if (!before || declined(before) !== declined(name))
      firm.table('customers/users').change(id, { ...name, pardon: declined(name) })
  },
  samples: sampleEmployees,
})

export const branchTips = takes(['q', 'tp', 'dt', 'name', 'lg'], ({ fields, firm }) => {
  const typed = textOf(fields.q).toLowerCase()
  const colleagues = firm.table(employees).pointingAt('cid', numberOf(fields.dt))
  return [...new Set(colleagues.map(({ branch }) => branch))]
    .filter((branch) => branch !== '' && branch.toLowerCase().includes(typed))
    .map((value) => ({ value }))
})

export const saveDeclension = takes(['id', 'pad'], ({ fields, firm }) => {
  const cases = Object.values(recordOf(fields.pad)).map((parts) => Object.values(recordOf(parts)).join('::'))
  const changed = firm.table(employees).change(numberOf(fields.id), { pardon: cases.join(':!!:') })
  if (!changed) throw new Refusal(200, { mess: 'Запись не найдена' })
  return { ok: true, id: changed.id }
})
