/*
 * Defines the counterparties with their checks, their search and the feeds that selects and lists
 * draw on. Roles are separate flags, so one firm can be customer and supplier at once. The
 * statistical codes of a picked company serve as initial values, and the head is settled after a
 * new record is saved.
 */
import {
  entity,
  type Feed,
  flag,
  isTicked,
  number,
  numberOf,
  Refusal,
  reference,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { billingFeeds } from '../billing/feeds.ts'
import { headOf, pickedSuggestions } from './employees.ts'
import { codesOf, differencesFromRegistry } from './registry.ts'
import { noAccess, sampleCounterparties } from './samples.ts'

/**
 * These names are both fields of the record and keys of a request, which lets the list filter and
 * the import loop over them. A further role needs a flag of the same name below.
 */
export const roles = ['tp_zk', 'tp_sc', 'tp_ow', 'tp_sp'] as const

export const counterpartiesAs = (role: (typeof roles)[number]): Feed => ({
  of: 'customers',
  where: (counterparty) => counterparty[role] === 1,
})

export const counterparties = entity({
  path: 'customers',
  actions: {
    list: 'rows',
    // `test` is worked out for each answer and isn't a field; it is empty when the register
    // doesn't know the INN.
    info: (counterparty) => ({ res: { ...counterparty, test: differencesFromRegistry(counterparty) } }),
    add: true,
    edit: 'patch',
    helper: true,
  },
  alsoTakes: pickedSuggestions,
  engineerMay: ['read'],
  fields: {
    cname: text(), // short name
    fullcname: text(), // with the legal form written out
    inn: text(),
    kpp: text(), // empty for an individual entrepreneur
    ogrn: text(),
    address: text(), // legal address
    faddress: text(), // actual address
    ceo: reference('customers/users'), // the head
    funct: text(), // the head's position
    fname: text(), // the head's surname
    rname: text(), // first name
    oname: text(), // patronymic
    gender: number(), // 1 male, 2 female
    phone: text(),
    email: text(),
    comment: text(),
    tp_zk: flag(), // is a customer
    tp_sc: flag(), // services lifts
    tp_ow: flag(), // owns lifts
    tp_sp: flag(), // is a supplier
    track: flag(), // is monitored
    kv_ac: text(), // the choice of the card's radio group
    okato: text(),
    oktmo: text(),
    okpo: text(),
    okogu: text(),
    okfs: text(),
    okved: text(),
    sync_tp: number(), // 1 when connected to Korvim
    edo_id: text(), // participant id in the electronic document exchange
    edo_operator: text(),
  },
  caption: ({ cname }) => cname,
  // Without an INN the hint stays empty instead of showing a bare label.
  entry: ({ inn }) => ({ hint: inn && `ИНН ${inn}` }),
  search: ['cname', 'fullcname', 'inn', 'ogrn', 'address', 'fname', 'phone', 'email', 'comment'],
  feeds: {
    ...billingFeeds,
    list: {
      of: 'customers',
      takes: [...roles],
      // Ticked roles narrow the list together: with `tp_zk` and `tp_sp` ticked a firm must be
      // both. With none ticked every counterparty passes.
      where: (counterparty, asked) =>
        roles.every((role) => !isTicked(asked[role]) || counterparty[role] === 1),
    },
    contract: {
      of: 'customers/contracts',
      takes: ['cid', 'tp'],
      where: ({ cid, tp }, asked) => cid === numberOf(asked.cid) && (!asked.tp || tp === numberOf(asked.tp)),
    },
    users: {
      of: 'customers/users',
      takes: ['id', 'status'],
      // Only a missing `status` lifts this condition. 0 means a working employee, so it has to be
      // compared and not taken for absent.
      where: ({ cid, status }, asked) =>
        cid === numberOf(asked.id) && (asked.status === undefined || status === numberOf(asked.status)),
    },
  },
  queries: takes(['uniqueContract'], ({ fields, firm }) => {
    // Answers the id of the contract with exactly this number, or 0 when the number is free.
    const number = textOf(fields.uniqueContract).trim()
    return { id: [...firm.table('customers/contracts')].find(({ cnum }) => cnum === number)?.id ?? 0 }
  }),
  initially: ({ fields }) => ({ ...codesOf(fields['dd-compinf']), kv_ac: noAccess }),
  check({ id, cname, inn, kpp, track }, { firm }) {
    if (!cname.trim()) throw new Refusal(400, { mess: 'Укажите название контрагента', field: 'cname' })
    if (track && !inn)
      throw new Refusal(400, {
        mess: 'На контроль можно поставить только контрагента с ИНН',
        fields: 'track',
      })
    // Looks for a double only when there is no id yet. INN and KPP must both match, so a branch
    // with the same INN and its own KPP is accepted.
    const twin = !id && inn && [...firm.table('customers')].find((one) => one.inn === inn && one.kpp === kpp)
    if (twin) throw new Refusal(400, { mess: `Контрагент с таким ИНН уже есть: ${twin.cname}`, field: 'inn' })
  },
  // A new employee needs the counterparty's id as its `cid`, so the head can be settled only once
  // the record exists. Edits change nothing here.
  saved({ id }, { firm, fields }, before) {
    if (!before) firm.table('customers').change(id, headOf(firm, id, fields))
  },
  samples: sampleCounterparties,
})
