import type { Visit } from './visit.ts'

export interface Signal<T> {
  /** Runs `act` for each event, until the visit ends; without a visit, for good. */
  on: (act: (value: T) => unknown, visit?: Visit) => void
  tell: (value: T) => void
}

/** An event with several listeners. If one fails, the others still run. */
export function signal<T = void>(): Signal<T> {
  const followers = new Set<(value: T) => unknown>()
  return {
    on(act, visit) {
      followers.add(act)
      visit?.onEnd(() => followers.delete(act))
    },
    tell(value) {
      for (const act of followers)
        try {
          act(value)
        } catch (failure) {
          console.error(failure)
        }
    },
  }
}
