export interface Signal<T> {
  on: (act: (value: T) => unknown) => void
  tell: (value: T) => void
}

/** Lets several parts of the client follow one event; a part that fails does not stop the others. */
export function signal<T = void>(): Signal<T> {
  const followers: ((value: T) => unknown)[] = []
  return {
    on: (act) => followers.push(act),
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
