/**
 * The protected store: the session and the cached settings. Values lie encrypted in the browser's storage, under
 * a key that the browser can use but nobody can export; they are decrypted into memory before the client starts,
 * so that reading them needs no waiting, and follow what other windows write.
 */
const prefix = 'protected:'
const values = new Map<string, string>()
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

const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
const fromBase64 = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))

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

async function take(name: string, stored: string | null): Promise<void> {
  const value = stored === null ? undefined : await decrypted(stored)
  if (value === undefined) values.delete(name)
  else values.set(name, value)
}

const changed = new EventTarget()

/** Opens the store; where the browser offers no encryption it lasts as long as the page. */
export async function openStore(): Promise<void> {
  key = await browserKey().catch(() => undefined)
  if (!key) return
  const names = Object.keys(localStorage).filter((name) => name.startsWith(prefix))
  await Promise.all(names.map((name) => take(name.slice(prefix.length), localStorage.getItem(name))))
  window.addEventListener('storage', async (event) => {
    if (event.key === null) values.clear()
    else if (event.key.startsWith(prefix)) await take(event.key.slice(prefix.length), event.newValue)
    else return
    changed.dispatchEvent(new Event('change'))
  })
}

export const protectedStore = {
  get: (name: string): string | undefined => values.get(name),

  set(name: string, value: string): void {
    values.set(name, value)
    writing = writing
      .then(async () => {
        if (!key || values.get(name) !== value) return
        const sealed = await encrypted(value)
        if (values.get(name) === value) localStorage.setItem(prefix + name, sealed)
      })
      .catch(() => {})
  },

  remove(name: string): void {
    values.delete(name)
    localStorage.removeItem(prefix + name)
  },

  clear(): void {
    for (const name of [...values.keys()]) this.remove(name)
  },

  /** A value kept as JSON; nothing when it is missing or unreadable. */
  read<T>(name: string): T | undefined {
    try {
      return JSON.parse(values.get(name) ?? '') ?? undefined
    } catch {
      return undefined
    }
  },

  write(name: string, value: unknown): void {
    this.set(name, JSON.stringify(value))
  },

  entries: (): Record<string, string> => Object.fromEntries(values),

  /** Settles when everything set so far lies in the browser's storage; await it before a reload. */
  saved: (): Promise<unknown> => writing,

  onChangedElsewhere(act: () => void): void {
    changed.addEventListener('change', act)
  },
}
