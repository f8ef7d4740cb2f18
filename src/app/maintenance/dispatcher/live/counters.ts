import { play } from '../../../../layout/services/sounds.ts'
import { badgeChange } from '../../../../lib/data/badges.ts'
import { whenPushed } from '../../../../lib/server/push/push.ts'
import { signal } from '../../../../lib/signal.ts'
import type { DeskRequest } from '../../../desks/requests/record.ts'
import { alarmRows, type Counters, isSame, noCounters, soundsOf } from './rules.ts'

const minute = 60_000

/** The last message; its `danger` is the alarm as it is shown. */
export let counters = noCounters

export const countersChanged = signal()

/** A message has said that somebody is stuck. */
export const alarmRaised = signal()

let arrivedAt = 0
let clock: ReturnType<typeof setInterval> | undefined

/** Whole minutes since the last message: a passenger's time runs on while the server is silent. */
export const minutesSinceMessage = () => Math.floor((Date.now() - arrivedAt) / minute)

function takeCounters(sent: Partial<Counters>): void {
  const message = { ...noCounters, ...sent }
  const shown = counters.danger
  counters = { ...message, danger: alarmRows(shown, message.danger) }
  arrivedAt = Date.now()
  clearInterval(clock)
  if (counters.danger.length) clock = setInterval(countersChanged.tell, minute)
  badgeChange('mt_requests', counters.actual)
  countersChanged.tell()
  if (counters.danger.length) alarmRaised.tell()
  soundsOf(message, shown).forEach(play)
}

function takeRelease({ data }: { data: DeskRequest }): void {
  if (!data.outtime || !counters.danger.some(isSame(data))) return
  counters = { ...counters, danger: counters.danger.filter((row) => !isSame(data)(row)) }
  countersChanged.tell()
}

export function followCounters(): void {
  whenPushed('dispatcher_info', takeCounters)
  whenPushed('dispatcher_edit', takeRelease)
}
