/*
 * Serves the duty calendars of dispatchers and emergency crews. Both write through one function,
 * which is told the table and the column naming the person, and which holds the rule against
 * double duty. Reading compares plain day strings with the range the calendar sends. In the
 * dispatcher calendar the action field chooses between loading people, reading shifts and changing
 * them.
 */
import {
  defineModule,
  demandRight,
  type Firm,
  isTicked,
  numberOf,
  Refusal,
  recordOf,
  type Sent,
  type SentRecord,
  takes,
  textOf,
} from '#server/authoring.ts'
import { users } from '../../staff/users.ts'
import { staffFeed } from '../helper.ts'
import { crewDuties, shifts } from './records.ts'

/**
 * Example: midnight of the 10th at UTC+3 arrives as 21:00 on the 9th; twelve hours more make it
 * 09:00 on the 10th, and the first ten characters give the right day. A sent value of ten
 * characters or fewer is already a plain date and is left alone.
 */
const halfDay = 12 * 3_600_000

/**
 * The calendar sends a moved entry's date as the user's midnight in universal time: half a day later it is that date
 * everywhere.
 */
const dayOf = (sent: Sent | undefined) =>
  textOf(sent).length > 10
    ? new Date(Date.parse(textOf(sent)) + halfDay).toISOString().slice(0, 10)
    : textOf(sent)

function isWithin(day: string, info: Sent | undefined): boolean {
  // The end day is excluded: a range from the 1st to the 8th covers the 1st to the 7th.
  // Year-month-day strings sort like dates, so comparing text is enough.
  const { startStr, endStr } = recordOf(info)
  return day >= textOf(startStr).slice(0, 10) && day < textOf(endStr).slice(0, 10)
}

/**
 * Sent with status 200, so the message arrives as an ordinary reply with a title.
 */
const refusal = (mess: string) => new Refusal(200, { title: 'Ошибка', mess })

/** Adds, moves or removes an entry; nobody is on duty twice a day. */
function change(firm: Firm, path: string, person: string, fields: Partial<SentRecord>, added: object) {
  const table = firm.table(path)
  const stored = table.find(numberOf(fields.id))
  // Adding is the one action that may come without a stored entry.
  if (fields.action !== 'add' && !stored) throw refusal('Запись не найдена')
  if (stored && fields.action === 'remove') {
    table.remove(stored.id)
    return { ok: true }
  }
  // A move starts from the stored entry, so the person checked below is the stored one, not
  // whoever the request names.
  const entry: Record<string, unknown> & { dat: string } = { ...(stored ?? added), dat: dayOf(fields.dat) }
  // Leaves out the entry being moved; otherwise dropping it back on its own day would count as a
  // clash. The search covers the whole table, so a mechanic is also held to one duty a day across
  // crews.
  const others = table.pointingAt(person, Number(entry[person])).filter(({ id }) => id !== stored?.id)
  if (others.some(({ dat }) => dat === entry.dat)) throw refusal('Сотрудник уже дежурит в этот день')
  if (stored) table.change(stored.id, { dat: entry.dat })
  else table.add({ ...added, dat: entry.dat })
  return { ok: true }
}

const shiftColour = (hours: number) => (hours === 12 ? '#9a6200' : '#9c0e0e')

const dispatcherCalendar = takes(['action', 'info', 'filter', 'id', 'disp', 'dat', 'tme', 'rpl'], (call) => {
  const { fields, firm } = call
  if (fields.action === 'load') {
    // No typed text and no further conditions, so the feed returns the dispatchers as for an
    // untouched select.
    const dispatchers = staffFeed('Диспетчер').entries(firm, {}, '')
    const card = (id: number) => {
      // The defaults cover a user who isn't found as well as columns left undefined.
      const { funct = '', ava = '' } = firm.table(users).find(id) ?? {}
      return { id, short: firm.captionOf(users.path, id), funct, ava }
    }
    return { users: dispatchers.map(({ id }) => card(Number(id))) }
  }
  if (fields.action === 'calendar')
    return [...firm.table(shifts)]
      .filter(
        ({ dat, disp }) => isWithin(dat, fields.info) && (!fields.filter || disp === numberOf(fields.filter)),
      )
      .map(({ id, disp, dat, tme, rpl }) => ({
        id,
        title: `${firm.captionOf(users.path, disp)} (${tme}\u00a0ч${rpl ? ', подмена' : ''})`,
        start: dat,
        color: shiftColour(tme),
        ...(rpl && { gradient: `linear-gradient(90deg, ${shiftColour(tme)}, #4b4f9c)` }),
      }))
  // Reached by actions other than `load` and `calendar`. The action itself is the name of the
  // right, so the names sent must match the keys under `rights` below.
  demandRight(call, textOf(fields.action))
  // The ticked box is stored as 1 or 0, which the calendar reads as true or false.
  const shift = { disp: numberOf(fields.disp), tme: numberOf(fields.tme), rpl: Number(isTicked(fields.rpl)) }
  return change(firm, shifts.path, 'disp', fields, shift)
})

export default defineModule({
  entities: [crewDuties, shifts],
  rights: {
    'maintenance/dispatcherCalendar': {
      rx: { add: 'Добавление смен', edit: 'Перенос смен', remove: 'Удаление смен' },
    },
  },
  handlers: {
    'maintenance/dispatcherCalendar': dispatcherCalendar,
    'maintenance/emergency/calendar': takes(['id', 'info'], ({ fields, firm }) =>
      firm
        .table(crewDuties)
        .pointingAt('eid', numberOf(fields.id))
        .filter(({ dat }) => isWithin(dat, fields.info))
        .map(({ id, mechanic, dat }) => ({ id, title: firm.captionOf(users.path, mechanic), start: dat })),
    ),
    'maintenance/emergency/record': takes(['action', 'id', 'eid', 'mechanic', 'dat'], ({ fields, firm }) =>
      change(firm, crewDuties.path, 'mechanic', fields, {
        eid: numberOf(fields.eid),
        mechanic: numberOf(fields.mechanic),
      }),
    ),
  },
})
