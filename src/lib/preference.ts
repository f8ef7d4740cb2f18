import { deleteCookie, readCookie, writeCookie } from './cookies.ts'
import { fromJson } from './text/json.ts'

interface PreferenceStore {
  read: (name: string) => string | null | undefined
  write: (name: string, text: string) => void
  remove: (name: string) => void
}

/** For values that the client can do without: a full storage must not stop the work around it. */
export function remember(place: Storage, name: string, text: string): void {
  try {
    place.setItem(name, text)
  } catch (failure) {
    console.warn(failure)
  }
}

const storage = (which: 'localStorage' | 'sessionStorage'): PreferenceStore => ({
  read: (name) => window[which].getItem(name),
  write: (name, text) => remember(window[which], name, text),
  remove: (name) => window[which].removeItem(name),
})

/**
 * How long values are kept: for all windows of the browser, for this window, or for the browser session. Secrets have
 * their own store.
 */
const places = {
  browser: storage('localStorage'),
  window: storage('sessionStorage'),
  cookie: { read: readCookie, write: writeCookie, remove: deleteCookie },
}

export interface Preference<T> {
  get: () => T
  set: (value: T) => void
  remove: () => void
}

/** A small value that the browser remembers as JSON. An unreadable one counts as not set. */
export function preference<T>(name: string, place: keyof typeof places, otherwise: T): Preference<T> {
  const { read, write, remove } = places[place]
  return {
    get: () => fromJson<T>(read(name)) ?? otherwise,
    set: (value) => write(name, JSON.stringify(value)),
    remove: () => remove(name),
  }
}
