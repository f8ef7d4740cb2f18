import { entity, type Feed, number, numberOf, reference, text } from '../../authoring.ts'
import { fullName, shortName } from '../../samples/people.ts'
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

export const employees = entity({
  path: 'customers/users',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: {
    cid: reference('customers'),
    status: number(), // 0 working, 1 dismissed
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
  samples: sampleEmployees,
})
