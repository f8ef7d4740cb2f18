import { unanswered } from '../server/unanswered.ts'
import type { Visit } from '../visit.ts'
import { returned } from './kept.ts'

/** What the page shows may be old: it has waited behind the lock screen, or a change has got no answer. */
export function whenOutdated(act: () => unknown, visit: Visit): void {
  returned.on(act, visit)
  unanswered.on(act, visit)
}
