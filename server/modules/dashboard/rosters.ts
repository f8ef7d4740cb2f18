/*
 * Builds two read-only duty rosters, one by emergency crew and one by dispatcher shift. Both go
 * through the same day helper, which runs a callback for today and the next two days and keys the
 * results by date, so a day without duties still appears with an empty value.
 */
import { takes } from '#server/authoring.ts'
import { daysAgo } from '#server/samples/days.ts'
import { crewDuties, shifts } from '../desks/duty/records.ts'

/** Today and the two days after it, each with what it holds. */
const byDay = <T>(of: (day: string) => T) =>
  Object.fromEntries([0, -1, -2].map(daysAgo).map((day) => [day, of(day)]))

export const emergencyRoster = takes(
  ['lifeTime', 'startRow', 'endRow', 'pivotMode', 'sortModel'],
  ({ firm }) => {
    const nameOf = (id: number) => firm.captionOf('system/users', id)
    // Number() turns the crew's foreman into the id that the caption lookup takes.
    const crews = [...firm.table('maintenance/emergency')].map(({ id, sname, foreman }) => {
      const duties = firm.table(crewDuties).pointingAt('eid', id)
      const data = byDay((day) =>
        duties.filter(({ dat }) => dat === day).map(({ mechanic }) => nameOf(mechanic)),
      )
      return [id, { id, title: sname, foreman: nameOf(Number(foreman)), data }]
    })
    return Object.fromEntries(crews)
  },
)

export const dispatcherRoster = takes(['lifeTime'], ({ firm }) => ({
  data: byDay((day) => {
    // Keyed by dispatcher id, so two shifts of one person on the same day show as a single name.
    const onDuty = [...firm.table(shifts)].filter(({ dat }) => dat === day)
    return Object.fromEntries(onDuty.map(({ disp }) => [disp, firm.captionOf('system/users', disp)]))
  }),
}))
