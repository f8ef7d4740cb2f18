/*
 * Defines the request, to which lifts belong through their `zid`. Columns of the customer, the
 * contract and the lifts are joined to its stored fields, the feeds narrow each choice by what is
 * already filled in, and `check` refuses a request that lacks a required field. `requestOf` turns
 * an id from a client into a record or a refusal, and `confirm` relies on it before it marks the
 * request.
 */
import {
  date,
  entity,
  type Firm,
  number,
  numberOf,
  Refusal,
  reference,
  russianDate,
  type Sent,
  takes,
  text,
  textOf,
  today,
} from '#server/authoring.ts'
import { ContractStatus, contracts, statusOn } from '../../contracts/contracts.ts'
import { ContractKind } from '../../contracts/kinds.ts'
import { counterparties, counterpartiesAs } from '../../customers/counterparties.ts'
import { assessments } from '../codes.ts'
import { sampleRequests } from './samples.ts'

const required = [
  ['dsing', 'Укажите дату направления'],
  ['tp', 'Укажите тип заявки'],
  ['cid', 'Укажите заказчика'],
  ['aid', 'Укажите договор'],
] as const

export const requests = entity({
  path: 'laboratory/requests',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form', helper: true },
  engineerMay: ['read'],
  fields: {
    dsing: date(), // date of referral
    tp: number({ codes: assessments }),
    cid: reference('customers'),
    aid: reference('customers/contracts'),
    agrid: reference('customers/contracts/agreement'),
    cnt: number(), // how many lifts were agreed on
    comment: text(),
    agid: number(), // id of its confirmation; 0 until it is confirmed
    agdat: date(), // and its date
  },
  caption: ({ id, dsing }) => `№ ${id} от ${russianDate(dsing)}`,
  entry: ({ cnt }) => ({ hint: `Лифтов: ${cnt}` }),
  joins({ id, cid, aid, dsing }, firm) {
    const { cname = '', ogrn = '', inn = '', phone = '' } = firm.table(counterparties).find(cid) ?? {}
    // The table is named by its path because `lifts.ts` imports `requests`, and an import back
    // would close a circle.
    const lifts = firm.table('laboratory/requests/data').pointingAt('zid', id)
    return {
      cname,
      ogrn,
      inn,
      phone,
      dsing_f: russianDate(dsing),
      cnum: firm.table(contracts).find(aid)?.cnum ?? '',
      added: lifts.length,
      rasid: lifts.filter(({ sip }) => sip).length,
    }
  },
  feeds: {
    cidlist: { ...counterpartiesAs('tp_zk'), takes: ['dsing'] },
    aidlist: {
      of: 'customers/contracts',
      takes: ['cid', 'tp', 'dsing'],
      // An empty date leaves contracts of any period in the list; a given one keeps those in force
      // on that day.
      where: ({ cid, tp, dstart, dend }, asked) =>
        cid === numberOf(asked.cid) &&
        tp === ContractKind.assessment &&
        (!asked.dsing ||
          statusOn(textOf(asked.dsing), String(dstart), String(dend)) === ContractStatus.inForce),
    },
    // Here `cid` is the contract.
    agreeList: {
      of: 'customers/contracts/agreement',
      takes: ['cid'],
      where: ({ agree_id }, { cid }) => agree_id === numberOf(cid),
    },
    requestList: {
      of: 'laboratory/requests',
      takes: ['cid', 'tp', 'aid'],
      // A contract, once given, decides alone: the customer and the kind are then not compared.
      where: ({ cid, tp, aid }, asked) =>
        asked.aid ? aid === numberOf(asked.aid) : cid === numberOf(asked.cid) && tp === numberOf(asked.tp),
    },
  },
  check(request) {
    // The first gap in the order of `required` is reported, so with both `tp` and `aid` at 0 the
    // message is about `tp`.
    const [field, mess] = required.find(([field]) => !request[field]) ?? []
    if (field) throw new Refusal(400, { title: 'Ошибка', mess, field })
  },
  samples: sampleRequests,
})

export function requestOf(firm: Firm, id: Sent | undefined) {
  const request = firm.table(requests).find(numberOf(id))
  if (!request) throw new Refusal(200, { title: 'Ошибка', mess: 'Заявка не найдена' })
  return request
}

export const confirm = takes(['id', 'action'], ({ fields, firm }) => {
  const { id, agid } = requestOf(firm, fields.id)
  if (fields.action !== 'confirm') throw new Refusal(400, { title: 'Ошибка', mess: 'Неизвестное действие' })
  // Confirming again still answers ok but keeps the first date. Request 12 gets 5012, which
  // differs from the 0 of an unconfirmed one.
  if (!agid) firm.table(requests).change(id, { agid: 5000 + id, agdat: today() })
  return { ok: true }
})
