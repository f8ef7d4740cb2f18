import type { Catalogue } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { Mark, type Marks } from '../marks.ts'
import { type ActItem, itemsOf, swapItem } from './act.ts'
import { checkTables } from './checks.ts'
import { Metal } from './metal.ts'
import { completeResults, genRes, type TestedLift } from './result-texts.ts'

export interface Links extends Catalogue {
  lift: TestedLift
  /** The marks of a table of requirements; nothing for any other table. */
  marksOf(tab: string): Marks | undefined
}

/** What an item has failed: a requirement, a cell of the metal structure, an item of the visual check. */
interface Source {
  id: string
  mark(isFailed: boolean): unknown
}

function sourcesOf(document: TestDocument, item: ActItem | undefined, links: Links): Source[] {
  if (!item) return []
  const { tab, tv, tp } = item
  const marks = links.marksOf(tab)
  const cells = tab === 'metal' ? document.metal?.[tv] : undefined
  const visual = links.visualItemOf(item)
  const source = <T>(id: string, holder: Record<string, T>, key: number, failed: T, clear: T): Source => ({
    id: `${id} ${key}`,
    mark: (isFailed) => Object.assign(holder, { [key]: isFailed ? failed : clear }),
  })
  return [
    marks && tv in marks ? source<number | null>(tab, marks, tv, Mark.fails, Mark.conforms) : [],
    cells && tp !== undefined ? source(`${tab} ${tv}`, cells, tp, Metal.defective, Metal.sound) : [],
    visual && document.visualelka ? source('visualelka', document.visualelka, visual, false, true) : [],
  ].flat()
}

/**
 * Adds, changes or removes an item in one step; a changed one goes to the end. What it names is marked as failed, what no
 * item names any more is cleared, and the result of its table follows. The outcome of a check stays when its item is
 * removed.
 */
export function changeItem(
  document: TestDocument,
  old: ActItem | undefined,
  item: ActItem | undefined,
  links: Links,
): void {
  swapItem(document, old, undefined)
  swapItem(document, undefined, item)
  const named = itemsOf(document).flatMap((one) => sourcesOf(document, one, links).map(({ id }) => id))
  for (const { id, mark } of sourcesOf(document, old, links)) if (!named.includes(id)) mark(false)
  for (const { mark } of sourcesOf(document, item, links)) mark(true)
  for (const table of checkTables)
    if (table === old?.tab || table === item?.tab) genRes(document, table, links.lift)
  completeResults(document, links.lift)
}

/** Marks as failed whatever the items name, in tables that were filled without them. */
export function markSources(document: TestDocument, links: Links): void {
  for (const item of itemsOf(document)) for (const { mark } of sourcesOf(document, item, links)) mark(true)
}
