import { preference } from '../preference.ts'
import { reconnect } from '../server/push/push.ts'
import { post, RequestFailure } from '../server/request.ts'
import { signal } from '../signal.ts'
import type { Visit } from '../visit.ts'
import { badgesChange } from './badges.ts'

export interface Indicators {
  badge?: Record<string, number>
  [field: string]: unknown
}

const stored = preference<Indicators | undefined>('dash-indicators', 'browser', undefined)
const pauseAfterReply = 40_000
const pauseWhileHidden = 15_000

/** The counters of a whole reply, or a single one from a push. */
export const indicatorsArrived = signal<Indicators>()

export const lastIndicators = stored.get

function takeIndicators(indicators: Indicators): void {
  stored.set(indicators)
  badgesChange(indicators.badge)
  indicatorsArrived.tell(indicators)
}

/** A push changes one counter. Only this one is passed on, because the others may be out of date. */
export function changeIndicator(name: string, value: unknown): void {
  const indicators = lastIndicators()
  if (indicators) stored.set({ ...indicators, [name]: value })
  indicatorsArrived.tell({ [name]: value })
}

export async function loadIndicators(visit?: Visit): Promise<void> {
  takeIndicators(await post<Indicators>('dashboard/data/indicators', {}, { visit }))
}

/** Polls the counters while the session lasts and the window is visible. */
export async function informs(visit: Visit): Promise<void> {
  if (document.hidden) {
    visit.after(pauseWhileHidden, () => informs(visit))
    return
  }
  try {
    await loadIndicators(visit)
  } catch (failure) {
    const status = failure instanceof RequestFailure && failure.status
    if (status === 419) return
    if (status === 0) reconnect()
  }
  visit.after(pauseAfterReply, () => informs(visit))
}
