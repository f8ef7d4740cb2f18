import { reconnect } from '../server/push/push.ts'
import { post, RequestFailure } from '../server/request.ts'
import { signal } from '../signal.ts'
import { fromJson } from '../text/json.ts'
import type { Visit } from '../visit.ts'
import { badgesChange } from './badges.ts'

export interface Indicators {
  badge?: Record<string, number>
  [field: string]: unknown
}

const store = 'dash-indicators'
const pauseAfterReply = 40_000
const pauseWhileHidden = 15_000

/** A whole reply has come, or a push with one of its counts. */
export const indicatorsArrived = signal<Indicators>()

export const lastIndicators = () => fromJson<Indicators>(localStorage.getItem(store)) ?? undefined

function takeIndicators(indicators: Indicators): void {
  localStorage.setItem(store, JSON.stringify(indicators))
  badgesChange(indicators.badge)
  indicatorsArrived.tell(indicators)
}

/** A push changes one count. The rest of the last reply is older than the push, and is not applied again. */
export function changeIndicator(name: string, value: unknown): void {
  const indicators = lastIndicators()
  if (indicators) localStorage.setItem(store, JSON.stringify({ ...indicators, [name]: value }))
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
