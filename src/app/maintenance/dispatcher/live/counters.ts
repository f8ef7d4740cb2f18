import type { DeskRequest } from '#app/desks/requests/record.ts'
import { signal } from '#lib/signal.ts'
import { alarmRows, type Counters, isSame, noCounters, type Stuck } from './rules.ts'

const minute = 60_000

/**
 * The last message; its `danger` is the alarm as it is shown. It is kept before the desk's first visit too: the
 * message that comes with the channel may be faster than the desk's code.
 */
export let counters = noCounters

export const countersChanged = signal()

/** A message has come; tells the alarm rows as they were before it. */
export const countersArrived = signal<Stuck[]>()

let arrivedAt = 0
let clock: ReturnType<typeof setInterval> | undefined

/** Whole minutes since the last message: a passenger's time runs on while the server is silent. */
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
