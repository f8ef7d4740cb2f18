import type { Catalogue } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { Mark, type Marks } from '../marks.ts'
import type { Computed, Place } from '../merging.ts'
import { type ActItem, actOf, itemsOf, swapItem } from './act.ts'
import { checkTables } from './checks.ts'
import { Metal } from './metal.ts'
import { completeResults, genRes, resultKeys, type TestedLift } from './result-texts.ts'

export interface Links extends Catalogue {
  lift: TestedLift
  /** The marks of a table of requirements; nothing for any other table. */
  marksOf(tab: string): Marks | undefined
}

/** What an item fails: a requirement or a cell of the metal structure, and an item of the visual check. */
const markedBy = (item: ActItem, links: Links): Place[] => [
  [item.tab, String(item.tv), ...(item.tp === undefined ? [] : [String(item.tp)])],
  ['visualelka', String(links.visualItemOf(item))],
]

/**
 * Marks what a new item names as failed, and what no item names any more as fulfilled. A mark that has been changed by
 * hand since stays.
 */
function markAnew(document: TestDocument, place: Place, links: Links, isNew = true): void {
  const [tab = '', row = '', kind = ''] = place
  const mark = <T>(holder: Record<string, T> | undefined, key: string, failed: T, clear: T) => {
    if (!holder || !(key in holder)) return
    const isNamed = itemsOf(document).some((one) => markedBy(one, links).map(String).includes(String(place)))
    if (isNamed && isNew) holder[key] = failed
    else if (!isNamed && Number(holder[key]) === Number(failed)) holder[key] = clear
  }
  if (tab === 'visualelka') mark(document.visualelka, row, false, true)
  else if (tab === 'metal') mark(document.metal?.[row], kind, Metal.defective, Metal.sound)
  else mark<number | null>(links.marksOf(tab), row, Mark.fails, Mark.conforms)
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
  for (const one of [old, item])
    for (const place of one ? markedBy(one, links) : []) markAnew(document, place, links, one === item)
  for (const table of checkTables)
    if (table === old?.tab || table === item?.tab) genRes(document, table, links.lift)
  completeResults(document, links.lift)
}

/** The marks that follow from the items, and the results that follow from these and from the checks. */
export const followingItems = (linksOf: () => Links): Computed => ({
  from([block, list], value) {
    const item = block === 'act' && list === 'items' ? (value as ActItem) : undefined
    const isOfChecks = checkTables.some((one) => one === (item?.tab ?? block))
    const results = isOfChecks ? resultKeys.map((key) => ['act', key]) : []
    return [...(item ? markedBy(item, linksOf()) : []), ...results]
  },
  renew(document, place) {
    const result = resultKeys.find((key) => String(place) === `act,${key}`)
    if (!result) return markAnew(document, place, linksOf())
    // A text that both pages have changed has been removed.
    actOf(document)[result] ??= ''
    completeResults(document, linksOf().lift)
  },
})
