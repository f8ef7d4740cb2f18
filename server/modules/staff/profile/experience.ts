import { date, entity, flag, isTicked, Refusal, reference, text, today } from '#server/authoring.ts'
import { sampleStaff } from '../samples.ts'

const path = 'system/users/experience'
const day = 24 * 60 * 60 * 1000

export const experience = entity({
  path,
  actions: { list: 'rows', info: 'bare', add: true, edit: 'form' },
  alsoTakes: ['noTimeLimit'],
  engineerMay: ['read'],
  fields: {
    uid: reference('system/users'),
    cname: text(), // organisation
    position: text(),
    d_start: date(),
    d_end: date(), // empty for the present job
    status: flag(), // counts towards the recognised experience
  },
  joins: ({ d_start, d_end }) => ({
    tp: Math.round((Date.parse(d_end || today()) - Date.parse(d_start)) / day),
  }),
  check({ cname, d_start, d_end }, { fields }) {
    if (!cname) throw new Refusal(400, { mess: 'Укажите организацию', field: 'cname' })
    if (!d_start) throw new Refusal(400, { mess: 'Укажите начало работы', field: 'd_start' })
    if (d_end && d_end < d_start && !isTicked(fields.noTimeLimit))
      throw new Refusal(400, { mess: 'Окончание не может быть раньше начала', field: 'd_end' })
  },
  saved({ id }, { fields, firm }) {
    if (isTicked(fields.noTimeLimit)) firm.table(path).change(id, { d_end: '' })
  },
  samples: () =>
    sampleStaff().flatMap(({ id: uid, funct, datreg }) => [
      {
        uid,
        cname: 'АО «Городские подъёмники»',
        position: 'Техник',
        d_start: `${Number(datreg.slice(0, 4)) - 2 - (uid % 4)}-03-01`,
        d_end: datreg,
        status: uid % 2,
      },
      { uid, cname: 'ООО «Лифт-Эксперт»', position: funct, d_start: datreg, status: 1 },
    ]),
})
