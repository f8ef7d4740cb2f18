import { date, entity, type Firm, flag, number, reference, text } from '#server/authoring.ts'
import { instruments } from './instruments.ts'
import { sampleMaintenance, sampleRepairs } from './samples.ts'

function instrumentColumns({ pid }: { pid: number }, firm: Firm) {
  const { invn = '', title = '', model = '', znum = '' } = firm.table(instruments).find(pid) ?? {}
  return { invn, title, model, znum }
}

export const maintenance = entity({
  path: 'laboratory/measuring/maintenance',
  actions: { list: 'rows', info: 'bare', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: {
    pid: number(), // the instrument; the card filters by this id, not by a caption
    t_plane: number(), // key of the plan's entry; 0 outside the plan
    t_plane_txt: text(), // the action
    fact: text(), // the work
    t_date: date(),
    finished: flag(),
    nextDate: date(),
    who: text(),
    comment: text(),
  },
  joins: instrumentColumns,
  order: 't_date desc',
  // Work that has just been finished plans the next.
  saved({ id: _id, finished, nextDate, ...entry }, { firm }, before) {
    if (!finished || before?.finished || !nextDate) return
    firm.table('laboratory/measuring/maintenance').add({ ...entry, t_date: nextDate, comment: '' })
  },
  samples: sampleMaintenance,
})

export const repairs = entity({
  path: 'laboratory/measuring/repair',
  actions: { list: 'rows', info: 'bare', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: {
    pid: reference('laboratory/measuring'),
    status: number(), // 0 in order, 5 under repair, 9 beyond repair
    s_date: date(), // handed over on
    info: text(), // the fault
    cid: reference('customers'), // who repairs it
    e_date: date(), // returned on
    work: text(),
    who: text(),
    comment: text(),
  },
  joins: instrumentColumns,
  order: 's_date desc',
  samples: sampleRepairs,
})
