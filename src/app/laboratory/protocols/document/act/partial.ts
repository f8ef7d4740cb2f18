import { _sqlToDate, toInput } from '#lib/text/dates.ts'
import type { ProtocolHeader } from '../../record.ts'
import type { TestDocument } from '../document.ts'
import { keyOf, listed, withEntry, without } from '../entries.ts'
import { Mark, type Marks } from '../marks.ts'
import type { Requirement } from '../requirements.ts'
import { type Act, type Finding, markRow, releaseRow } from './act.ts'

type Replaced = Pick<ProtocolHeader, 'wparams'>

const controlCabinet = '7'
const electricalTests = 3
const daysToFix = 5

/** Only then is the electrical equipment tested. */
export const isCabinetReplaced = ({ wparams }: Replaced) => wparams.includes(controlCabinet)

export const hasReplacedElements = ({ wparams }: Replaced) => Number(wparams[0]) > 0

/** Fills in whatever a new or an older act lacks. */
export function completeAct(act: Act, record: Replaced & Pick<ProtocolHeader, 'pdate'>): void {
  const withCabinet = isCabinetReplaced(record) || null
  act.res ??= { 1: true, 2: true, 3: withCabinet, 4: withCabinet }
  act.crit ??= {}
  if (act.recomend?.[1] === undefined) followFindings(act)
  setDeadline(act, record.pdate)
}

/** An act with findings opens as "suspend": only somebody who has seen them may extend the lift's use. */
export function suspendWithFindings({ act }: TestDocument): void {
  if (act && listed(act.crit).length) followFindings(act)
}

/** The defects are to be fixed some days after the protocol's date. A deadline before that date is set anew. */
function setDeadline(act: Act, pdate: string | null): void {
  const date = _sqlToDate(pdate)
  if (date.getTime() <= 0 || (act.deftime && act.deftime >= toInput(date))) return
  date.setDate(date.getDate() + daysToFix)
  act.deftime = toInput(date)
}

export function followCabinet(act: Act, now: Replaced, before: Replaced): void {
  if (isCabinetReplaced(now) !== isCabinetReplaced(before))
    act.res = { ...act.res, [electricalTests]: isCabinetReplaced(now) || null }
}

/** With a finding the use of the lift is suspended, without one it is extended. */
export function followFindings(act: Act): void {
  const hasFindings = listed(act.crit).length > 0
  act.recomend = { txt: '', ...act.recomend, 1: hasFindings, 2: !hasFindings }
}

/** Stores a new finding, or one in place of another. */
export function saveFinding(document: TestDocument, finding: Finding, replaced?: Finding): void {
  const act = document.act!
  // The findings of this kind are stored as a map, also when an empty one came as a list.
  act.crit = withEntry(
    without(act.crit, () => false),
    finding,
    replaced && keyOf(act.crit, replaced),
  )
  markRow(document, finding, Mark.fails)
  if (replaced) releaseRow(document, replaced)
  followFindings(act)
}

export function removeFinding(document: TestDocument, finding: Finding): void {
  const act = document.act!
  act.crit = without(act.crit, (other) => other === finding)
  releaseRow(document, finding)
  followFindings(act)
}

/** Adds the requirements that the protocol lacks, marked as fulfilled. */
export function addRequirements(marks: Marks, requirements: Requirement[]): void {
  for (const { id } of requirements) if (!(id in marks)) marks[id] = Mark.conforms
}

/** Drops the marks and the findings of all other requirements. An empty list drops nothing. */
export function dropOthers(document: TestDocument, requirements: Requirement[]): void {
  const { act, tab2 = {} } = document
  const isOther = (id: number | string) => !requirements.some((one) => Number(one.id) === Number(id))
  if (!requirements.length) return
  for (const id of Object.keys(tab2)) if (isOther(id)) delete tab2[id]
  const isDropped = ({ rid }: Finding) => Number(rid) > 0 && isOther(rid)
  if (!act || !listed(act.crit).some(isDropped)) return
  act.crit = without(act.crit, isDropped)
  followFindings(act)
}
