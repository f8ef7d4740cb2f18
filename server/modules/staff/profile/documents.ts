import {
  attached,
  date,
  entity,
  isTicked,
  number,
  numberOf,
  Refusal,
  reference,
  text,
  today,
} from '#server/authoring.ts'
import { daysAgo, sampleDay } from '#server/samples/days.ts'
import { sampleStaff } from '../samples.ts'

const path = 'system/users/docs'
const noLimit = '2099-12-31'
const warnedDays = 30
const watchedDays = 90

export const documents = entity({
  path,
  actions: {
    list: (reply, { firm }) => ({
      ...reply,
      rows: reply.rows.map(({ id }) => firm.table(path).shown(Number(id))),
    }),
    info: 'res',
    add: true,
    edit: 'form',
    download: true,
  },
  alsoTakes: ['noTimeLimit'],
  attachments: true,
  fields: {
    uid: reference('system/users'),
    tp: reference('system/lists/param'), // type; 0 for any other
    fname: text(),
    eday: date(), // valid until
    status: number(), // 0 while its end is watched
    comments: text(),
  },
  // The list is asked for by the employee's id, or for all watched documents that end soon.
  scopes: {
    id: ({ uid }, sent, { fields }) => isTicked(fields.lifeTime) || uid === numberOf(sent),
    lifeTime: ({ status, eday }, isAsked) => !isTicked(isAsked) || (!status && eday < daysAgo(-watchedDays)),
  },
  joins: ({ uid, eday }, firm) => ({
    fio: firm.captionOf('system/users', uid),
    test: eday ? Number(eday < today()) + Number(eday < daysAgo(-warnedDays)) : 0,
  }),
  check({ fname }) {
    if (!fname) throw new Refusal(400, { mess: 'Укажите название документа', field: 'fname' })
  },
  saved({ id }, { fields, firm }) {
    if (isTicked(fields.noTimeLimit)) firm.table(path).change(id, { eday: noLimit })
  },
  samples: () =>
    sampleStaff().flatMap(({ id: uid, datreg }) => [
      { uid, tp: 42, fname: 'Диплом', eday: noLimit, ufiles: [attached('Диплом.pdf', datreg)] },
      {
        uid,
        tp: 44,
        fname: 'Допуск по электробезопасности',
        eday: sampleDay(((uid * 37) % 300) - 60),
        comments: 'Группа III, до 1000 В',
        ufiles: [attached('Удостоверение.pdf', datreg)],
      },
      { uid, tp: 43, fname: 'Медицинская справка', eday: sampleDay(-200), status: 1 },
    ]),
})
