import type { DeskRequest } from '#app/desks/requests/record.ts'
import { signal } from '#lib/signal.ts'
import { alarmRows, type Counters, isSame, noCounters, type Stuck } from './rules.ts'

const minute = 60_000

/**
 * The last message, with the alarm's rows as they are shown in `danger`. Kept from the start of the client, because the
 * first message may come before the desk's code has loaded.
 */
export let counters = noCounters

export const countersChanged = signal()

/** A message has arrived; passes the alarm's rows from before it. */
export const countersArrived = signal<Stuck[]>()

let arrivedAt = 0
let clock: ReturnType<typeof setInterval> | undefined

/** Whole minutes since the last message, to be added to the time for which passengers have been stuck. */
export const minutesSinceMessage = () => Math.floor((Date.now() - arrivedAt) / minute)

export function dispatcher_info(sent: Partial<Counters>): void {
  const message = { ...noCounters, ...sent }
  const shown = counters.danger
  counters = { ...message, danger: alarmRows(shown, message.danger) }
  arrivedAt = Date.now()
  clearInterval(clock)
  if (counters.danger.length) clock = setInterval(countersChanged.tell, minute)
  countersChanged.tell()
  countersArrived.tell(shown)
}

export function dispatcher_edit({ data }: { data: DeskRequest }): void {
  if (!data.outtime || !counters.danger.some(isSame(data))) return
  counters = { ...counters, danger: counters.danger.filter((row) => !isSame(data)(row)) }
  countersChanged.tell()
}
