/*
 * Keeps the staff's time sheet: entries with a start, an end and a kind of task. Scopes narrow the
 * list by age and owner, the length in minutes is computed on reading rather than stored, and a
 * check stops a user from changing a colleague's entry. The samples fill working days hour by
 * hour.
 */
import {
  date,
  entity,
  isAdministrator,
  isTicked,
  noRight,
  number,
  reference,
  type SettingsPane,
  text,
} from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'

const work: [type: number, info: string][] = [
  [1, 'Протокол испытаний, ул. Лесная, д. 12'],
  [3, 'Внесение заявок за день'],
  [4, 'Сканирование актов за ноябрь'],
  [5, 'Вопрос управляющей компании о сроках'],
  [7, 'Выезд на объект, г. Химки'],
  [9, 'Осмотр лифта перед испытаниями'],
  [10, 'Планирование недели'],
  [12, 'Ответ заказчику по копии протокола'],
  [50, 'Проверка комплекта приборов'],
]

const count = 1200
const entriesADay = 8

export const myTime = entity({
  path: 'registers/myTime',
  actions: { list: 'rows', info: 'bare', edit: 'form' },
  addsByEdit: true,
  engineerMay: ['read', 'edit'],
  fields: {
    start_date: date(),
    start_time: text(),
    end_date: date(),
    end_time: text(),
    tasktype: number(),
    taskinfo: text(),
    whoadd: reference('system/users'),
  },
  scopes: {
    // `<` binds tighter than `===`: a ticked archive keeps entries that began before today, an
    // unticked one keeps today's and later ones.
    archive: ({ start_date }, isAsked) => start_date < daysAgo(0) === isTicked(isAsked),
    // Only the register's grid shows an administrator everybody's entries.
    whoadd: ({ whoadd }, _, { uid, firm, fields }) =>
      whoadd === uid || ('pivotMode' in fields && isAdministrator(firm, uid)),
  },
  joins: (entry) => ({ min: minutesOf(entry) }),
  initially: ({ uid }) => ({ whoadd: uid }),
  check({ id }, { firm, uid }) {
    // The owner is read from the stored entry, not from the submitted one, so sending one's own id
    // as `whoadd` does not open another's entry. An entry not yet stored counts as the caller's.
    const author = firm.table('registers/myTime').find(id)?.whoadd ?? uid
    if (author !== uid && !isAdministrator(firm, uid)) throw noRight('Это запись другого сотрудника')
  },
  samples: {
    count,
    make(random, id) {
      // Works back from the newest entry: id 1200 is today at 16:00, id 1193 today at 09:00, and
      // id 1192 yesterday at 16:00. The 1200 entries thus cover 150 days.
      const before = count - id
      const day = daysAgo(Math.floor(before / entriesADay))
      const hour = 9 + entriesADay - 1 - (before % entriesADay)
      const [tasktype, taskinfo] = random.pick(work)
      return {
        start_date: day,
        start_time: `${String(hour).padStart(2, '0')}:00`,
        end_date: day,
        end_time: `${String(hour).padStart(2, '0')}:${random.pick(['20', '30', '45', '55'])}`,
        tasktype,
        taskinfo,
        whoadd: random.pick([1, 1, 2, 2, 5, 9]),
      }
    },
  },
})

interface Span {
  start_date: string
  start_time: string
  end_date: string
  end_time: string
}

function minutesOf({ start_date, start_time, end_date, end_time }: Span): number {
  const lasted = Date.parse(`${end_date} ${end_time}`) - Date.parse(`${start_date} ${start_time}`)
  // 09:00 to 09:45 on one day gives 45. An end before the start gives 0, and so does an unreadable
  // date, whose NaN passes through `Math.max` and is caught by `|| 0`.
  return Math.max(0, Math.round(lasted / 60_000)) || 0
}

export const myTimeSettings: SettingsPane = {
  values: { lab_smtp_conf: '-1', report_users: ['1'], report_departments: ['2', '3'] },
  engineerMay: 'read',
}
