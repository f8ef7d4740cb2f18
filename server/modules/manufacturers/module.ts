import { defineModule, entity, text } from '#server/authoring.ts'
import { sampleManufacturers } from './samples.ts'

const manufacturers = entity({
  path: 'system/factory',
  actions: { list: 'rows', info: 'bare', add: true, edit: 'form' },
  engineerMay: ['read', 'add'],
  fields: {
    sname: text(), // short name with the legal form
    fname: text(), // full name
    intname: text(), // short name without the legal form
    altname: text(), // other spellings
    address: text(), // legal address
    faddress: text(), // actual address
    inn: text(),
    ogrn: text(),
  },
  caption: ({ sname }) => sname,
  entry: ({ altname }) => ({ hint: altname }),
  samples: sampleManufacturers,
})

export default defineModule({ entities: [manufacturers] })
