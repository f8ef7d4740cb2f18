import { signal } from '../signal.ts'
import { fromBase64, toBase64 } from '../text/base64.ts'
import { fromJson } from '../text/json.ts'

/**
 * The protected store, for the session and the cached settings. Values are stored encrypted, with a key that the
 * browser can use but nobody can export. They are decrypted into memory before the client starts, so they can be read
 * without waiting. Changes by other windows are followed.
 */
const prefix = 'protected:'
const values = new Map<string, string>()
/** Values that are still to be written. */
const unsaved = new Map<string, string>()
/** The encrypted texts, as this window has last read or written them. */
const known = new Map<string, string | null>()
let key: CryptoKey | undefined
let writing: Promise<unknown> = Promise.resolve()

const request = <T>(asked: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error)
  })

async function browserKey(): Promise<CryptoKey> {
  const opening = indexedDB.open('korvim', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await request(opening)
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  const keys = database.transaction('keys', 'readwrite').objectStore('keys')
  const kept = await request<CryptoKey | undefined>(keys.get('store'))
  if (!kept) await request(keys.put(fresh, 'store'))
  database.close()
  return kept ?? fresh
}

async function encrypted(value: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key!, new TextEncoder().encode(value))
  return `${toBase64(iv)}.${toBase64(new Uint8Array(sealed))}`
}

async function decrypted(stored: string): Promise<string | undefined> {
  try {
    const [iv = '', sealed = ''] = stored.split('.')
    const open = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: fromBase64(iv) },
      key!,
      fromBase64(sealed),
    )
    return new TextDecoder().decode(open)
  } catch {
    return undefined
  }
}

/** Reads a value from the browser's storage, unless this window is about to write a newer one. */
async function take(name: string): Promise<void> {
  const stored = localStorage.getItem(prefix + name)
  const value = stored === null ? undefined : await decrypted(stored)
  if (unsaved.has(name) || localStorage.getItem(prefix + name) !== stored) return
  known.set(name, stored)
  if (value === undefined) values.delete(name)
  else values.set(name, value)
}

/** Writes values that were set together at once and in their order, so that other windows never see half of them. */
async function save(): Promise<void> {
  if (!key) return
  const sealed = await Promise.all(
    [...unsaved].map(async ([name, value]) => [name, value, await encrypted(value)] as const),
  )
  for (const [name, value, text] of sealed)
    if (unsaved.get(name) === value)
      try {
        localStorage.setItem(prefix + name, text)
        known.set(name, text)
        unsaved.delete(name)
      } catch (failure) {
        // The old value must not stay, such as the token of a session that is locked now.
        localStorage.removeItem(prefix + name)
        console.error(failure)
      }
}

const storedNames = () =>
  Object.keys(localStorage).flatMap((name) => (name.startsWith(prefix) ? [name.slice(prefix.length)] : []))

/** Another window has written or removed a value. */
export const changedElsewhere = signal<string>()

/** Opens the store. Without encryption in the browser its values are lost when the page is closed. */
export async function openStore(): Promise<void> {
  key = await browserKey().catch(() => undefined)
  if (!key) return
  await Promise.all(storedNames().map(take))
  let following = Promise.resolve()
  window.addEventListener('storage', (event) => {
    const written = event.key?.startsWith(prefix) ? [event.key.slice(prefix.length)] : []
    const names = event.key === null ? [...values.keys()] : written
    for (const name of names)
      following = following.then(() => take(name)).then(() => changedElsewhere.tell(name))
  })
}

/** The entries of the browser's storage that are not protected. */
export const plainEntries = (): Record<string, string> =>
  Object.fromEntries(Object.entries({ ...localStorage }).filter(([name]) => !name.startsWith(prefix)))

const ownerMark = () => `${values.get('KVServer')} ${protectedStore.read<{ uid: number }>('erm_token')?.uid}:`

/** A secret of this window and its present user. Without encryption it is not stored. */
export const windowSecret = (name: string) => ({
  async get(): Promise<string | undefined> {
    const stored = await decrypted(sessionStorage.getItem(name) ?? '')
    const mark = ownerMark()
    return stored?.startsWith(mark) ? stored.slice(mark.length) : undefined
  },
  async set(value: string): Promise<void> {
    if (key) sessionStorage.setItem(name, await encrypted(ownerMark() + value))
  },
})

const owned = 'KV_Owner'

/**
 * Clears the window's own storage if another user has filled it. The window may have been unloaded when he signed
 * out.
 */
export async function claimWindow(): Promise<void> {
  const mark = windowSecret(owned)
  if (sessionStorage.getItem(owned) && !(await mark.get())) sessionStorage.clear()
  await mark.set('1')
}

export const protectedStore = {
  get: (name: string): string | undefined => values.get(name),

  set(name: string, value: string): void {
    values.set(name, value)
    unsaved.set(name, value)
    writing = writing.then(save).catch(console.error)
  },

  remove(name: string): void {
    values.delete(name)
    unsaved.delete(name)
    known.set(name, null)
    localStorage.removeItem(prefix + name)
  },

  /** Replaces all values. */
  replace(entries: Record<string, string>): void {
    for (const name of new Set([...values.keys(), ...storedNames()]))
      if (!Object.hasOwn(entries, name)) this.remove(name)
    for (const [name, value] of Object.entries(entries)) this.set(name, value)
  },

  /** Whether another window has written a value that this one hasn't read yet. */
  isBehind: (name: string) =>
    known.has(name) && !unsaved.has(name) && localStorage.getItem(prefix + name) !== known.get(name),

  /** Reads what other windows have written, without waiting for the events. */
  refresh: () => Promise.all([...new Set([...values.keys(), ...storedNames()])].map(take)),

  /** A value that was stored as JSON; undefined if it is missing or unreadable. */
  read<T>(name: string): T | undefined {
    return fromJson<T>(values.get(name)) ?? undefined
  },

  write(name: string, value: unknown): void {
    this.set(name, JSON.stringify(value))
  },

  entries: (): Record<string, string> => Object.fromEntries(values),

  /** Waits until everything is written, as is necessary before a reload. False if the browser could not store it. */
  saved: (): Promise<boolean> => writing.then(() => unsaved.size === 0),
}
