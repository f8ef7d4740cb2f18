import { date, entity, flag, number, Refusal, reference, rightsOf, text } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { once } from '#server/samples/records.ts'
import { onLeave, sampleStaff } from './samples.ts'
import { users } from './users.ts'

const Level = { all: 0, department: 2, own: 5 }

export const absenceLevels = {
  [Level.all]: 'Без ограничений',
  [Level.department]: 'Только свой отдел',
  [Level.own]: 'Только свои',
}

const sampleAbsences = once(() =>
  sampleStaff().map(({ id, chief }) => {
    const random = new Random(id + 300)
    const start = onLeave.includes(id) ? -4 : random.pick([-1, -1, 1]) * random.whole(20, 200)
    const reason = onLeave.includes(id) ? 1 : random.pick([1, 1, 1, 1, 3, 4, 5, 5, 7])
    const period = { bstart: sampleDay(start), bend: sampleDay(start + (reason === 1 ? 13 : 4)) }
    return { uid: id, ...period, reason, zid: random.chance(50) ? chief : 0, in_fgis: Number(start < -60) }
  }),
)

export const absences = entity({
  path: 'system/users/vacation',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: {
    uid: reference('system/users'),
    bstart: date(), // first day
    bend: date(), // last day
    reason: number(),
    in_fgis: flag(), // published in the accreditation registry
    zid: reference('system/users'), // who stands in
    comment: text(),
  },
  joins({ uid }, firm) {
    const { department = 0, funct = '' } = firm.table(users).find(uid) ?? {}
    return { grp: firm.captionOf('system/departments', department), funct }
  },
  scopes: {
    level(absence, _sent, { firm, uid, path }) {
      const level = firm.cached(`level ${path} ${uid}`, () => rightsOf(firm, uid).access[path])
      const departmentOf = (id: number) => firm.table(users).find(id)?.department
      if (level === Level.department) return departmentOf(absence.uid) === departmentOf(uid)
      return level !== Level.own || absence.uid === uid
    },
  },
  check({ uid, bstart, bend }) {
    if (!uid) throw new Refusal(400, { mess: 'Укажите сотрудника', field: 'uid' })
    if (!bstart) throw new Refusal(400, { mess: 'Укажите первый день', field: 'bstart' })
    if (bend < bstart)
      throw new Refusal(400, { mess: 'Последний день не может быть раньше первого', field: 'bend' })
  },
  samples: sampleAbsences,
})
