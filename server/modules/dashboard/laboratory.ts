/*
 * Answers what the start page asks about laboratory work: the lifts planned for a day, the
 * calendar of a month and the maintenance of instruments that falls due. Each answer is narrowed
 * to a specialist, where 0 stands for everybody. Dates are text with the year first, so a prefix
 * selects a month and plain comparison gives the order.
 */
import { type Call, type Firm, isAdministrator, numberOf, takes, textOf, today } from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'
import { times } from '#server/samples/records.ts'
import { Status } from '../laboratory/codes.ts'
import { instruments } from '../laboratory/instruments/instruments.ts'
import { maintenance } from '../laboratory/instruments/upkeep.ts'
import { placedWith } from '../laboratory/protocols/mods/placed-instruments.ts'
import { lifts } from '../laboratory/requests/lifts.ts'
import { absences } from '../staff/absences.ts'

/** An administrator sees the whole laboratory (0), anybody else his own work. */
const usualSpecialist = ({ firm, uid }: Call<object>) => (isAdministrator(firm, uid) ? 0 : uid)

/**
 * A lift counts as a specialist's own whether he is its `sip` or its `sip2`. Cancelled lifts are
 * left out even when `specialist` is 0.
 */
const liftsOf = (firm: Firm, specialist: number) =>
  [...firm.table(lifts)].filter(
    ({ pstat, sip, sip2 }) =>
      pstat !== Status.cancelled && (!specialist || sip === specialist || sip2 === specialist),
  )

export const dayPlan = takes(['date'], (call) => {
  const { fields, firm } = call
  const day = textOf(fields.date) || today()
  // `front` joins the address only when filled, and empty specialists are dropped before the
  // captions are joined, so no stray comma appears.
  const res = liftsOf(firm, usualSpecialist(call))
    .filter(({ plandat }) => plandat === day)
    .map(({ id, address, front, pstat, sip, sip2 }) => ({
      id,
      address: `${firm.captionOf('system/kladr', address)}${front && `, п.${front}`}`,
      st: pstat,
      sip_txt: [sip, sip2]
        .filter(Boolean)
        .map((uid) => firm.captionOf('system/users', uid))
        .join(', '),
    }))
  return { count: res.length, res }
})

/** As the calendar's filter counts: 1 planned, 2 in work, 3 done. */
const stageOf = (status: number) => 1 + Number(status >= Status.new) + Number(status >= Status.approved)

/** The days of all weeks of a month, from their first to their last day. */
function weeksOf(month: string): string[] {
  const [year = 0, number = 1] = month.split('-').map(Number)
  // Days outside the month roll over: 0 is the last day of the month before. Working in UTC keeps
  // `toISOString` from slipping to a neighbouring date.
  const dayAt = (day: number) => new Date(Date.UTC(year, number - 1, day))
  // Counts the days from Monday to the 1st. `getUTCDay` starts at Sunday, so a 1st on Sunday gives
  // 6 and on Monday 0.
  const before = (dayAt(1).getUTCDay() + 6) % 7
  // Day 0 of the following month is the last of this one; `number` needs no minus one here,
  // because `Date.UTC` counts months from 0.
  const length = new Date(Date.UTC(year, number, 0)).getUTCDate()
  // A month of 31 days that begins on Saturday has 5 days before it: 36 days round up to 6 weeks,
  // and the first place is day -4.
  return times(Math.ceil((before + length) / 7) * 7, (place) =>
    dayAt(place + 1 - before)
      .toISOString()
      .slice(0, 10),
  )
}

const vacationReason = 1

export const calendar = takes(['data', 'uid', 'filter'], (call) => {
  const { fields, firm } = call
  const month = textOf(fields.data) || today().slice(0, 7)
  // A specialist named in the request comes before the usual one.
  const sip = numberOf(fields.uid) || usualSpecialist(call)
  const stage = numberOf(fields.filter)
  const own = liftsOf(firm, sip)
  const planned = own.filter(
    ({ plandat, pstat }) => plandat.startsWith(month) && (!stage || stageOf(pstat) === stage),
  )
  // An absence belongs to every month it touches: one from 28 January to 3 February shows in both.
  const vacations = [...firm.table(absences)]
    .filter(({ uid, reason }) => reason === vacationReason && (!sip || uid === sip))
    .filter(({ bstart, bend }) => bstart.slice(0, 7) <= month && month <= bend.slice(0, 7))
    .map(({ uid, bstart, bend }) => ({
      id: uid,
      name: firm.captionOf('system/users', uid),
      from: bstart,
      to: bend,
    }))
  // Days of the neighbouring months fill the grid with `on` false and a count of 0, since
  // `planned` holds this month only. Places 5 and 6 of a week are Saturday and Sunday.
  const dates = weeksOf(month).map((day, place) => ({
    d: Number(day.slice(8)),
    on: day.startsWith(month),
    w: place % 7 >= 5,
    t: day === today(),
    v: day.startsWith(month) && vacations.some(({ from, to }) => from <= day && day <= to),
    c: planned.filter(({ plandat }) => plandat === day).length,
  }))
  // `count` obeys the stage filter, so it is 0 when stage 3 is asked for. `notAllocated` covers
  // the whole laboratory whoever asks, while `notPlanned` covers the chosen specialist's lifts.
  return {
    dates,
    sip,
    count: planned.filter(({ pstat }) => pstat < Status.approved).length,
    notAllocated: liftsOf(firm, 0).filter((lift) => lift.mtn === month && !lift.sip).length,
    notPlanned: own.filter(({ mtn, plandat }) => mtn === month && !plandat).length,
    cv: vacations.length,
    vacations,
  }
})

const dueWithinDays = 14

/** Maintenance that is overdue or due soon, the earliest first. */
export function dueWork(call: Call) {
  const { firm } = call
  const holder = usualSpecialist(call)
  const held = holder ? placedWith(firm, holder, today()) : [...firm.table(instruments)]
  // A negative argument gives a day ahead, here two weeks from today. There is no lower limit, so
  // overdue work stays in the list.
  const lastDay = daysAgo(-dueWithinDays)
  // `st` is 0 for overdue work and 1 for work due today or later.
  return held
    .flatMap(({ id: pid, invn, title }) =>
      firm
        .table(maintenance)
        .pointingAt('pid', pid)
        .filter(({ finished, t_date }) => !finished && t_date <= lastDay)
        .map(({ t_plane_txt, t_date }) => ({
          pid,
          tp: 'mt',
          invn,
          title,
          t_plane_txt,
          tDate: t_date,
          st: Number(t_date >= today()),
        })),
    )
    .sort((one, other) => one.tDate.localeCompare(other.tDate))
}
