import { entity, reference, text } from '../../authoring.ts'
import { sampleDepartments } from './samples.ts'

export const departments = entity({
  path: 'system/departments',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: {
    name: text(),
    idp: reference('system/departments'), // the department it reports to
    comment: text(),
  },
  samples: sampleDepartments,
})
