/*
 * Describes the agreements that amend a contract and answers which conditions apply on a given
 * day. An agreement points at its contract through `agree_id` and carries the same condition
 * fields, so either record can supply the answer.
 */
import {
  date,
  entity,
  numberOf,
  Refusal,
  reference,
  russianDate,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { conditions, contracts, requestsUnder } from './contracts.ts'
import { sampleAgreements } from './samples.ts'

export const agreements = entity({
  path: 'customers/contracts/agreement',
  actions: {
    // Each row is fetched again by id in its shown form and joined with the laboratory requests
    // that point at it through `agrid`.
    list: ({ rows }, { firm }) => ({
      list: rows.map(({ id }) => ({
        ...firm.table('customers/contracts/agreement').shown(Number(id)),
        requests: requestsUnder(firm, 'agrid', Number(id)),
      })),
    }),
    info: 'res',
    add: true,
    edit: 'form',
    download: true,
    removeFile: true,
  },
  engineerMay: ['read'],
  fields: {
    agree_id: reference('customers/contracts'),
    dnum: text(), // number
    dsing: date(), // signed on
    dstart: date(),
    inform: text(), // what it changes
    ...conditions,
  },
  attachments: true,
  caption: ({ dnum, dsing }) => `№ ${dnum} от ${russianDate(dsing)}`,
  entry: ({ inform }) => ({ hint: inform }),
  // The list is requested with the id of the contract.
  scopes: { id: ({ agree_id }, contract) => agree_id === numberOf(contract) },
  joins: ({ dsing, dstart }) => ({ f_dsing: russianDate(dsing), f_dstart: russianDate(dstart) }),
  // A number made of spaces alone is refused too.
  check({ dnum }) {
    if (!dnum.trim()) throw new Refusal(400, { mess: 'Укажите номер соглашения', field: 'dnum' })
  },
  samples: sampleAgreements,
})

/** The conditions in force on a day: those of the latest agreement that has begun, or else the contract's own. */
export const conditionsOnDate = takes(['input', 'aid', 'sd'], ({ fields, firm }) => {
  const aid = numberOf(fields.aid)
  const begun = firm
    .table(agreements)
    .pointingAt('agree_id', aid)
    .filter(({ dstart }) => dstart <= textOf(fields.sd))
    .sort((one, other) => one.dstart.localeCompare(other.dstart))
  // `begun` is in ascending order of start, so its last entry is the latest. With agreements
  // starting on days 40 and 80 of a contract, day 39 gives the contract's own values, day 60 the
  // first agreement and day 80 already the second. An unknown contract gives an empty `h`.
  const inForce = begun.at(-1) ?? firm.table(contracts).find(aid) ?? {}
  // Keeps only the fields declared in `conditions`, so ids, dates and texts of the record are not
  // returned.
  return { h: Object.fromEntries(Object.entries(inForce).filter(([name]) => name in conditions)) }
})
