/*
 * Fills the selects of a form with entries and names the request fields that the entity does not
 * declare. `d.input` tells which select is asking: its feed supplies entries from the records of
 * one or more tables, otherwise the codes of the field do, otherwise the entity's `queries`
 * answer. `handle` and `unknown` look the input up in the same way and have to stay in step, or a
 * request would be answered and reported as unknown at once.
 */
import { numberOf, recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Endpoint, Entity, Entry, Feed, Row } from '../definition/definitions.ts'
import { namesBesides, takesOnly } from '../definition/takes.ts'
import type { Firm } from '../firm.ts'
import { inDictionary } from './columns.ts'

/** The selects of an entity's forms; the entity's `queries` answers other requests to the same path. */
export const helper = (entity: Entity): Endpoint => ({
  handle(call) {
    const { q, d } = call.fields
    const asked = recordOf(d)
    const feed = feedOf(entity, textOf(asked.input))
    const codes = entity.fields[textOf(asked.input)]?.codes
    if (feed) return selectList(matching(feed, asked, textOf(q), call.firm), call.fields)
    if (codes) return selectList(matchingCodes(codes, textOf(q)), call.fields)
    return entity.queries?.handle(call) ?? { items: [], total_count: 0 }
  },
  unknown(request) {
    const asked = recordOf(request.fields.d)
    const input = textOf(asked.input)
    const feed = feedOf(entity, input)
    if (!feed && !entity.fields[input]?.codes) {
      const unknownToQueries = entity.queries?.unknown(request)
      // Without an input the verdict of `queries` stands as it is. With one it counts only when it
      // has nothing to report; otherwise the advice to name a feed is given instead.
      if (unknownToQueries && (!input || unknownToQueries.length === 0)) return unknownToQueries
      return [`feed "${input}": name it in feeds of the entity ${entity.path}`]
    }
    // These three names are read for any select; a further one has to be listed in `takes` of the
    // feed.
    const parameters = namesBesides(['input', 'addStart', 'null', ...(feed?.takes ?? [])], asked)
    return [
      ...takesOnly(['q', 'page', 'lim', 'd'], entity)(request),
      ...parameters.map(
        (name) => `field "d[${name}]": name it in takes of the feed ${input} of ${entity.path}`,
      ),
    ]
  },
})

/** The page of entries that a select has requested. */
export function selectList(found: Entry[], { q, page, lim, d }: Partial<SentRecord>) {
  // A size of 0 becomes 25, and pages below 1 count as the first. Page 3 with `lim` 10 takes the
  // entries from 20 up to, but not including, 30.
  const size = numberOf(lim) || 25
  const from = (Math.max(numberOf(page), 1) - 1) * size
  // The fixed entries appear only on the first page and while nothing is typed. They come on top
  // of the page size and are not part of `total_count`.
  const first = from === 0 && !textOf(q) ? firstEntries(recordOf(d)) : []
  return { items: [...first, ...found.slice(from, from + size)], total_count: found.length }
}

/**
 * With nothing typed all codes match, since any text includes the empty one.
 */
const matchingCodes = (codes: Record<string, string>, typed: string): Entry[] =>
  Object.entries(codes)
    .map(([id, title]) => ({ id, title }))
    .filter(({ title }) => inDictionary(title).includes(inDictionary(typed)))

/**
 * A feed of the entity goes before the target of a reference field. A trailing `[]` is dropped for
 * the field, so `crews[]` finds `crews`.
 */
function feedOf({ feeds, fields }: Entity, input: string): Feed | undefined {
  const named = feeds?.[input] ?? fields[input.replace(/\[\]$/, '')]?.of
  return typeof named === 'string' ? { of: named } : named
}

/** The entries that contain every typed word; the shortest first, because house 2 is also found in house 25. */
export function matching({ of, where }: Feed, asked: SentRecord, typed: string, firm: Firm): Entry[] {
  const words = inDictionary(typed).split(/\s+/).filter(Boolean)
  const entries: Entry[] = []
  for (const table of [of].flat().map((path) => firm.table(path))) {
    for (const record of table) {
      // Runs before the entry is built, so that captions are composed only for records the feed
      // admits.
      if (where && !where(record, asked, firm)) continue
      const entry = entryOf(record, table.entity, firm)
      // The hint is searched too, but the order below depends on the length of the title alone.
      const text = inDictionary(`${entry.title} ${entry.hint ?? ''}`)
      if (words.every((word) => text.includes(word))) entries.push(entry)
    }
  }
  // The sort is stable: titles of equal length stay in table order. With nothing typed the table
  // order is kept altogether.
  return words.length ? entries.sort((one, other) => one.title.length - other.title.length) : entries
}

/**
 * The entity's own entry is spread last, so it can replace the caption as the title and add a
 * hint.
 */
const entryOf = (record: Row, entity: Entity, firm: Firm): Entry => ({
  id: record.id,
  title: firm.captionOf(entity.path, record.id),
  ...entity.entry?.(record, firm),
})

/** `addStart` names entries to put first; `null` is the title of an empty choice, or 0 for none. */
function firstEntries({ addStart, null: empty }: SentRecord): Entry[] {
  const named = Object.entries(recordOf(addStart)).map(([id, title]) => ({ id, title: textOf(title) }))
  return empty === undefined || empty === '0' ? named : [{ id: 0, title: textOf(empty) }, ...named]
}
