/*
 * Keeps the act of a periodic inspection in step with its findings. `completeAct` has to run
 * first, since the other functions take `document.act` for granted. Each change of a finding
 * updates the list, the mark of its row in `tab2`, and its visual item. Rows and items can be
 * shared, so they are released only after the list has changed, when no remaining finding points
 * at them.
 */
import { Standard } from '../../../codes.ts'
import type { ProtocolHeader } from '../../record.ts'
import type { TestDocument } from '../document.ts'
import { entryAt, listed, withEntry } from '../entries.ts'
import { Mark } from '../marks.ts'
import { type Hint, isHydraulic, visualItemOf } from '../requirements.ts'
import { type Act, allFindings, type Finding, markRow, type Results, releaseRow } from './act.ts'

/** Violations that the lift may not run with, or defects with days to fix. */
export type FindingList = 'crit' | 'def'

type Lift = Pick<ProtocolHeader, 'gost' | 'maindrive'>

/** The result that a violation fails. */
const safeOperation = 1

/** Fills in whatever a new or an older act lacks. */
export function completeAct(document: TestDocument, act: Act, lift: Lift): void {
  // Stored results are left alone, even beside a violation; only fresh ones are concluded from the
  // findings.
  if (!act.res) {
    act.res = freshResults(lift)
    concludeSafety(act)
  }
  act.recomend = { txt: '', ...act.recomend }
  act.crit ??= {}
  act.def ??= {}
  document.zmt ??= {}
  for (const finding of allFindings(document)) {
    finding.text ??= ''
    finding.gost ??= ''
  }
  for (const defect of listed(act.def)) defect.fixdays ??= '5'
  // Unlike the defaults above, this one also replaces empty text, not just a missing value.
  for (const note of listed(document.zmt)) note.text ||= '--//--'
}

function freshResults(lift: Lift): Results {
  // Null excludes the test of the drive that the lift does not have.
  const [traction, hydraulic] = isHydraulic(lift) ? [null, true] : [true, null]
  return lift.gost === Standard.gost33984
    ? { 1: true, 2: true, 3: traction, 4: hydraulic }
    : { 1: true, 2: true, 3: true, 4: true, 5: true, 6: traction, 7: hydraulic, 8: true }
}

/** Leaves the test of the lift's own drive among the results. A negative result of that test stays. */
export function followDrive(res: Results, lift: Lift): void {
  const choose = (traction: number, hydraulic: number) => {
    const [own, other] = isHydraulic(lift) ? [hydraulic, traction] : [traction, hydraulic]
    // Fills in only null or a missing value, so false stays, while the other drive's result is
    // always cleared.
    res[own] ??= true
    res[other] = null
  }
  choose(6, 7)
  if (lift.gost === Standard.gost33984) choose(3, 4)
}

/**
 * Compared as text, so `rid` 12 equals `'12'`; a missing `fixdays` equals only another missing
 * one.
 */
const isSame = (one: Finding, other: Finding) =>
  (['text', 'gost', 'fixdays', 'rid', 'val'] as const).every(
    (name) => String(one[name]) === String(other[name]),
  )

export function addFinding(document: TestDocument, list: FindingList, finding: Finding, hints: Hint[]): void {
  const act = document.act!
  // Comes before the check for duplicates, so adding an equal finding again still fails its row,
  // even if the mark was changed meanwhile.
  markRow(document, finding, Mark.fails)
  if (listed(act[list]).some((other) => isSame(finding, other))) return
  // A map turns into a plain list here, so keys read earlier may no longer fit.
  act[list] = [...listed(act[list]), finding]
  tickVisualItem(document, visualItemOf(finding, hints), false)
  if (list === 'crit') concludeSafety(act)
}

export function replaceFinding(
  document: TestDocument,
  list: FindingList,
  key: number,
  finding: Finding,
  hints: Hint[],
): void {
  const act = document.act!
  // Read before the entry is overwritten, because the row and the visual item of the old finding
  // are needed afterwards.
  const before = entryAt(act[list], key)!
  markRow(document, finding, Mark.fails)
  act[list] = withEntry(act[list], finding, key)
  // Runs after the swap: if the new finding names the same row, that row stays failed.
  releaseRow(document, before)
  if (visualItemOf(before, hints) === visualItemOf(finding, hints)) return
  releaseVisualItem(document, before, hints)
  tickVisualItem(document, visualItemOf(finding, hints), false)
}

export function removeFinding(document: TestDocument, list: FindingList, key: number, hints: Hint[]): void {
  const act = document.act!
  const finding = entryAt(act[list], key)
  if (!finding) return
  const rest = listed(act[list]).filter((other) => other !== finding)
  act[list] = rest
  releaseRow(document, finding)
  releaseVisualItem(document, finding, hints)
  // While violations remain, result 1 is not touched; it turns positive when the last one goes.
  if (list === 'crit' && !rest.length) concludeSafety(act)
}

/** Without violations the lift may be operated. */
export function concludeSafety(act: Act): void {
  act.res = { ...act.res, [safeOperation]: !listed(act.crit).length }
}

function releaseVisualItem(document: TestDocument, removed: Finding, hints: Hint[]): void {
  const item = visualItemOf(removed, hints)
  // The removed finding must already be out of the lists, or it would hold its own item.
  if (!allFindings(document).some((finding) => visualItemOf(finding, hints) === item))
    tickVisualItem(document, item, true)
}

function tickVisualItem({ visualelka }: TestDocument, item: number, conforms: boolean): void {
  // Item 0 means that the finding has no visual item.
  if (item && visualelka) visualelka[item] = conforms
}
