import { date, entity, number, numberOf, reference, russianDate, text, textOf } from '../../../authoring.ts'
import { ContractStatus, contracts, statusOn } from '../../contracts/contracts.ts'
import { ContractKind } from '../../contracts/kinds.ts'
import { counterparties, counterpartiesAs } from '../../customers/counterparties.ts'
import { assessments } from '../codes.ts'
import { sampleRequests } from './samples.ts'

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
  joins({ id, cid, aid }, firm) {
    const { cname = '', ogrn = '', inn = '', phone = '' } = firm.table(counterparties).find(cid) ?? {}
    const lifts = firm.table('laboratory/requests/data').pointingAt('zid', id)
    return {
      cname,
      ogrn,
      inn,
      phone,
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
      where: ({ cid, tp, aid }, asked) =>
        asked.aid ? aid === numberOf(asked.aid) : cid === numberOf(asked.cid) && tp === numberOf(asked.tp),
    },
  },
  samples: sampleRequests,
})
