/*
 * Defines the tables of crew duties and dispatcher shifts, together with sample rows spread over
 * the same 43 days around today. Both store one person and one day per row, which the calendars
 * and rosters filter by.
 */
import { date, entity, flag, number, reference } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { once, times } from '#server/samples/records.ts'
import { staffAs } from '../../staff/samples.ts'
import { staff } from '../served/houses.ts'
import { sampleCrews } from '../served/samples.ts'

/** Five weeks back and one ahead. */
const plannedDays = times(43, (place) => place - 35)

/**
 * Sample turns follow the remainder of the day's distance from today: in a crew of three, five
 * days away gives 5 % 3 = 2, the third mechanic. Yesterday, today and tomorrow have the whole
 * crew.
 */
export const crewDuties = entity({
  path: 'maintenance/emergency/duties',
  actions: {},
  fields: { eid: reference('maintenance/emergency'), mechanic: staff(), dat: date() },
  samples: once(() =>
    sampleCrews().flatMap(({ id: eid, mechanics }) =>
      plannedDays.flatMap((day) =>
        mechanics
          // They take turns; around today all are on duty.
          .filter((_, turn) => Math.abs(day) <= 1 || Math.abs(day) % mechanics.length === turn)
          .map((mechanic) => ({ eid, mechanic, dat: sampleDay(day) })),
      ),
    ),
  ),
})

/**
 * Samples give two shifts a day: 24 hours from the first three dispatchers and 12 hours from the
 * next three, rotating daily. On turn 4 these are indexes 1 and 4, so six dispatchers are needed.
 */
export const shifts = entity({
  path: 'maintenance/shifts',
  actions: {},
  fields: {
    disp: staff(),
    dat: date(),
    tme: number(), // hours
    rpl: flag(), // stands in for a colleague
  },
  samples: once(() =>
    plannedDays.flatMap((day, turn) =>
      [24, 12].map((tme, team) => ({
        disp: staffAs('dispatcher')[team * 3 + (turn % 3)]!,
        dat: sampleDay(day),
        tme,
      })),
    ),
  ),
})
