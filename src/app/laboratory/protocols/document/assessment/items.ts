import type { Catalogue } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { Mark, type Marks } from '../marks.ts'
import { type ActItem, itemsOf, swapItem } from './act.ts'
import { checksOf, checkTables, isApplicable, isRaisedBy, Outcome, setOutcome } from './checks.ts'
import { Metal } from './metal.ts'
import { followResults, followVisualCheck, type TestedLift } from './result-texts.ts'
import { reviewAfter } from './verdict.ts'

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
 * Adds, changes or removes an item in one step; a changed one goes to the end. What it names is marked as failed, and
 * what no item names any more is cleared.
 */
export function changeItem(
  document: TestDocument,
  old: ActItem | undefined,
  item: ActItem | undefined,
  links: Links,
): void {
  const change = () => {
    swapItem(document, old, undefined)
    swapItem(document, undefined, item)
    const named = itemsOf(document).flatMap((one) => sourcesOf(document, one, links).map(({ id }) => id))
    for (const { id, mark } of sourcesOf(document, old, links)) if (!named.includes(id)) mark(false)
    for (const { mark } of sourcesOf(document, item, links)) mark(true)
    if (old && !item) resetCheck(document, old)
  }
  const review = () => reviewAfter(change, document, links.lift, links)
  if (checkTables.some((tab) => tab === old?.tab || tab === item?.tab))
    followResults(document, links.lift, review)
  else review()
  followVisualCheck(document)
}

/** Marks as failed whatever the items name, in tables that were filled without them. */
export function markSources(document: TestDocument, links: Links): void {
  for (const item of itemsOf(document)) for (const { mark } of sourcesOf(document, item, links)) mark(true)
}

/** A check whose item was deleted is to be made again. */
function resetCheck(document: TestDocument, removed: ActItem): void {
  const check = checkTables.flatMap((tab) => checksOf(tab)).find((one) => isRaisedBy(removed, one))
  if (check && isApplicable(document, check.tab, check.row)) setOutcome(document, check, Outcome.none)
}
