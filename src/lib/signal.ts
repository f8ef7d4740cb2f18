import type { Visit } from './visit.ts'

export interface Signal<T> {
  /** Follows the signal for good, or as long as a visit lasts. */
  on: (act: (value: T) => unknown, visit?: Visit) => void
  tell: (value: T) => void
}

/** Lets several parts of the client follow one event; a part that fails does not stop the others. */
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
