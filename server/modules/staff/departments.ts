import { entity, Refusal, reference, text } from '#server/authoring.ts'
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
  check({ id, name, idp }, { firm }) {
    if (!name) throw new Refusal(400, { mess: 'Укажите название отдела', field: 'name' })
    for (let above = idp; above; above = Number(firm.table('system/departments').find(above)?.idp ?? 0))
      if (above === id)
        throw new Refusal(400, { mess: 'Отдел не может подчиняться самому себе', field: 'idp' })
  },
  samples: sampleDepartments,
})
