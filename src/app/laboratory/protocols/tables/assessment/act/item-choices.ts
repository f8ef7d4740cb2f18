/*
 * Works out which hints and rows the item dialog offers for a table, and turns them into choices
 * for its selects. Value '0' is reserved for no choice, so the ids made here start at 1.
 */
import type { Choice } from '#lib/data/settings.ts'
import { TabLi } from '../../../document/assessment/check-texts.ts'
import { checksOf } from '../../../document/assessment/checks.ts'
import type { DocumentRequirement } from '../../../document/assessment/presets.ts'
import { Criticality, type Hint } from '../../../document/requirements.ts'
import type { Source, Sources } from '../sources.ts'

/** What the dialog of an item offers for one table. */
interface Offer {
  hints: Hint[]
  /** `tn` is the running number of a requirement. */
  rows: (Pick<DocumentRequirement, 'id' | 'title' | 'link'> & { tn?: number })[]
}

export function offerOf(sources: Sources, source: Source | undefined): Offer {
  // An undefined source takes this path as well.
  if (source?.mod !== 'tIsp') {
    const rows = sources.rowsOf(source).map((requirement, place) => ({ ...requirement, tn: place + 1 }))
    return { hints: sources.documentOf(source)?.non ?? [], rows }
  }
  // The first outcome is the pass, so only the later ones become hints: a check with three
  // outcomes gives two.
  const failures = checksOf(source.key).flatMap(({ row, outcomes }) =>
    outcomes.slice(1).map((text) => ({ title: text, txt: text, rid: row, days: 0, crit: Criticality.crit })),
  )
  // Hint ids count through the whole table, and an item stores the chosen one as `val`. Reordering
  // the checks or their outcomes would make stored items point at other hints.
  return {
    hints: failures.map((hint, place) => ({ ...hint, id: place + 1 })),
    rows: TabLi[source.key].map(({ name }, place) => ({ id: place + 1, title: name })),
  }
}

/** With a row in focus, only its hints. */
export const hintChoices = ({ hints }: Offer, focus?: number): Choice[] => [
  { value: '0', label: ' - Свой вариант - ' },
  ...hints
    .filter(({ rid }) => !focus || Number(rid) === focus)
    .map(({ id, title, nlink }) => ({ value: String(id), label: nlink ? `${title} (${nlink})` : title })),
]

/**
 * Rows of checks have no `tn` and show just their name; a requirement with `tn` 3 gets the prefix
 * 'п. 3.'. The value is the `id`, not that number.
 */
export const rowChoices = ({ rows }: Offer): Choice[] => [
  { value: '0', label: ' - Не отмечать - ' },
  ...rows.map(({ id, title, tn }) => ({ value: String(id), label: tn ? `п. ${tn}. ${title}` : title })),
]
