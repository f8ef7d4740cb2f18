/*
 * Shows the lifts as they stood on a given day. `registerList` rebuilds the register when the
 * noted day differs from the one asked for, then lets the ordinary list endpoint answer from it.
 */
import { type Endpoint, entity, type Firm, listEndpoint, number, textOf, today } from '#server/authoring.ts'
import { unitColumns, unitJoinedAs } from './houses.ts'
import { liftAddresses, servedLifts } from './lifts.ts'

const Movement = { gone: 0, arrived: 1, none: 9 }
const cachedDay = 'day of the lift register'

/** The register of one day, kept until another day is asked for or it is cleared. */
export const register = entity({
  path: 'maintenance/history',
  actions: {},
  fields: { ...servedLifts.fields, status: number() },
  alsoTakes: ['date'],
  joins: (lift, firm) => unitColumns(firm, liftAddresses.path, lift),
  joinedAs: unitJoinedAs,
})

/** A lift counts as new, and stays listed as gone, for a month. */
function build(firm: Firm, day: string): void {
  // For 2024-03-31 this is 2024-03-01; dates in this form compare correctly as text.
  const monthAgo = new Date(Date.parse(day) - 30 * 24 * 3_600_000).toISOString().slice(0, 10)
  const table = firm.table(register)
  for (const lift of firm.table(servedLifts)) {
    const isGone = lift.until !== '' && lift.until <= day
    const status = isGone ? Movement.gone : lift.since > monthAgo ? Movement.arrived : Movement.none
    // Rows from the day built before are still in the table, so a lift that does not belong to
    // this day has to be removed, not just skipped.
    if (lift.since > day || (isGone && lift.until <= monthAgo)) table.remove(lift.id)
    else table.set(lift.id, { ...lift, status, actual: Number(!isGone) })
  }
  // Noted last, so a build that fails is not taken for a finished one.
  firm.writeNote(cachedDay, day)
}

const list = listEndpoint(register)

export const registerList: Endpoint = {
  ...list,
  handle(call) {
    const day = textOf(call.fields.date) || today()
    if (call.firm.note(cachedDay) !== day) build(call.firm, day)
    return list.handle(call)
  },
}

export function clearRegister({ firm }: { firm: Firm }) {
  // The rows stay; without the note the next request builds them again.
  firm.writeNote(cachedDay, undefined)
  return { ok: true }
}
