/**
 * Samples that depend on one another are made together, on first use. They read other samples, never the
 * tables: what users have changed since must not change what the samples are.
 */
export function once<T>(make: () => T): () => T {
  let made: T | undefined
  return () => (made ??= make())
}

/** Numbers records from 1. */
export const numbered = <T extends object>(records: T[]) =>
  records.map((record, index) => ({ ...record, id: index + 1 }))

export const times = <T>(count: number, make: (index: number) => T): T[] =>
  Array.from({ length: count }, (_, index) => make(index))

export function groupedBy<T, Key>(records: T[], keyOf: (record: T) => Key): (key: Key) => T[] {
  const groups = new Map<Key, T[]>()
  for (const record of records) {
    const group = groups.get(keyOf(record))
    if (group) group.push(record)
    else groups.set(keyOf(record), [record])
  }
  return (key) => groups.get(key) ?? []
}
