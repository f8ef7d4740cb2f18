import { date, entity, numberOf, reference, russianDate, text } from '../../authoring.ts'
import { conditions } from './contracts.ts'
import { sampleAgreements } from './samples.ts'

export const agreements = entity({
  path: 'customers/contracts/agreement',
  actions: {
    list: ({ rows }) => ({ list: rows }),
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
  // The list is asked for by the id of the contract.
  scopes: { id: ({ agree_id }, contract) => agree_id === numberOf(contract) },
  joins: ({ dsing, dstart }) => ({ f_dsing: russianDate(dsing), f_dstart: russianDate(dstart) }),
  samples: sampleAgreements,
})
