/** A stored list: a map from key to entry, or an array whose places are the keys. Either may have gaps. */
export type Entries<T> = Record<string, T | null> | (T | null)[]

export function keyed<T>(entries: Entries<T> | undefined): [key: number, entry: T][] {
  return Object.entries(entries ?? {}).flatMap(([key, entry]): [number, T][] =>
    entry ? [[Number(key), entry]] : [],
  )
}

/** The entries in their order, without the gaps. */
export const listed = <T>(entries: Entries<T> | undefined): T[] => keyed(entries).map(([, entry]) => entry)

export const entryAt = <T>(entries: Entries<T> | undefined, key: number): T | undefined =>
  new Map(keyed(entries)).get(key)

/** The present key of an entry; its number may change when others come or go. */
export const keyOf = <T>(entries: Entries<T> | undefined, entry: T): number | undefined =>
  keyed(entries).find(([, other]) => other === entry)?.[0]

/** With the entry under this key, or else after the last one. The other keys stay. */
export function withEntry<T>(entries: Entries<T> | undefined, entry: T, key?: number): Entries<T> {
  const place = key ?? Math.max(0, ...Object.keys(entries ?? {}).map(Number)) + 1
  return Object.assign(Array.isArray(entries) ? [...entries] : { ...entries }, { [place]: entry })
}

/** Without the entries that match. The other keys stay. */
export const without = <T>(entries: Entries<T> | undefined, matches: (entry: T) => boolean): Entries<T> =>
  Object.fromEntries(keyed(entries).filter(([, entry]) => !matches(entry)))
