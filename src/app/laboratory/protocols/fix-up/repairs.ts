import { type Finding, markRow } from '../document/act/act.ts'
import type { TestDocument } from '../document/document.ts'
import { keyed, listed } from '../document/entries.ts'
import { Mark } from '../document/marks.ts'
import type { Hint } from '../document/requirements.ts'
import { zams } from './typed-texts.ts'

interface Unlinked {
  text: string
  hasHint: boolean
}

const hintOf = ({ val }: Finding, hints: Hint[]) => hints.find(({ id }) => Number(id) === Number(val))

/** Older versions stored numbers as texts, and took any number. */
function normalise(defect: Finding): void {
  for (const name of ['val', 'fixdays', 'rid'] as const)
    if (typeof defect[name] === 'string') defect[name] = Number(defect[name]) || 0
  if (Number(defect.rid) < 0 || Number(defect.rid) > 998) defect.rid = 0
  if (Number(defect.fixdays) < 0 || Number(defect.fixdays) > 98) defect.fixdays = 5
}

function link(document: TestDocument, defect: Finding, rid: number): void {
  defect.rid = rid
  markRow(document, defect, Mark.fails)
}

/** Links each defect to its requirement by its hint or by its text. Returns those for which none was found. */
export function repairDefects(document: TestDocument, hints: Hint[]): Unlinked[] {
  const { act } = document
  if (Array.isArray(act?.def)) act.def = Object.fromEntries(keyed(act.def))
  const unlinked: Unlinked[] = []
  for (const defect of listed(act?.def).filter(({ text }) => text)) {
    normalise(defect)
    if (defect.rid && Number(defect.val) > 0) continue
    const hint = hintOf(defect, hints)
    const rid = Number((hint ?? defect).rid) || zams(defect.text)
    if (rid) link(document, defect, rid)
    else unlinked.push({ text: defect.text, hasHint: hint !== undefined })
  }
  return unlinked
}

/** Links by the hints alone. Returns the places of the defects whose hint is unknown. */
export function linkByHints(document: TestDocument, hints: Hint[]): number[] {
  const unknown: number[] = []
  for (const [place, defect] of keyed(document.act?.def).filter(([, { rid }]) => !Number(rid))) {
    const hint = hintOf(defect, hints)
    if (hint) link(document, defect, Number(hint.rid ?? 0))
    else unknown.push(place)
  }
  return unknown
}
