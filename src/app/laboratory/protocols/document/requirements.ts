import type { Numeric, ProtocolHeader } from '../record.ts'
import { Mark, type Marks, markOf } from './marks.ts'

/** A requirement of a normative document. Its conditions name the lifts that it does not apply to. */
export interface Requirement {
  id: number | string
  title: string
  /** Not 0: withdrawn. */
  status?: Numeric
  /** Its mark where the laboratory fills check lists by default. */
  def?: Numeric
  /** Not 0: an electric drive. */
  n_elsh?: Numeric
  /** Not 0: a hydraulic drive. */
  n_gid?: Numeric
  /** 1: 25 years old or older; 2: younger. */
  n_25?: Numeric
  /** 1: automatic doors; 2: swing doors. */
  n_rdoor?: Numeric
}

/** A prepared text of a finding or a recommendation. */
export interface Hint {
  id: number | string
  title: string
  /** May hold placeholders. */
  txt?: string | null
  /** The normative reference. */
  nlink?: string | null
  /** The requirement that it belongs to. */
  rid?: Numeric
  /** The days to fix. */
  days?: Numeric
  crit?: Numeric
  /** The item of the visual check that it concerns. */
  visualelka?: Numeric
}

/** The item of the visual check that concerns an entry made from one of these hints; 0 for none. */
export const visualItemOf = ({ val }: { val: number | string }, hints: Hint[]): number =>
  Number(hints.find(({ id }) => Number(id) === Number(val))?.visualelka ?? 0)

/** `crit` of a hint; any other value is a recommendation. */
export const Criticality = { def: 5, crit: 9 } as const

export type Lift = Pick<ProtocolHeader, 'maindrive' | 'door' | 'ystart'>

export const isHydraulic = ({ maindrive }: Pick<Lift, 'maindrive'>) => Number(maindrive) === 1

/** A lift without a year counts as an old one. */
export function isExcluded(requirement: Requirement, lift: Lift, year = new Date().getFullYear()): boolean {
  const isOld = year - Number(lift.ystart) >= 25
  const hasSwingDoors = Number(lift.door) === 1
  return (
    Number(isHydraulic(lift) ? requirement.n_gid : requirement.n_elsh) > 0 ||
    Number(requirement.n_25) === (isOld ? 1 : 2) ||
    Number(requirement.n_rdoor) === (hasSwingDoors ? 2 : 1)
  )
}

/** The mark that a requirement gets from the lift's data, or else by default. */
export function chParams(requirement: Requirement, lift: Lift, isAutoFilled: boolean): number {
  if (isExcluded(requirement, lift)) return Mark.notApplicable
  return isAutoFilled ? Number(requirement.def ?? Mark.none) : Mark.none
}

/** Adds the available requirements that the protocol lacks, with their first marks. */
export function addRequirements(
  marks: Marks,
  requirements: Requirement[],
  lift: Lift,
  isAutoFilled: boolean,
): void {
  for (const requirement of requirements)
    if (!(requirement.id in marks) && !Number(requirement.status))
      marks[requirement.id] = (isAutoFilled && chParams(requirement, lift, true)) || null
}

/** Follows a change of the lift's data. A failed requirement stays failed. */
export function redefault(
  marks: Marks,
  requirements: Requirement[],
  lift: Lift,
  isAutoFilled: boolean,
): void {
  for (const requirement of heldIn(marks, requirements)) {
    const [stored, preset] = [markOf(marks, requirement.id), chParams(requirement, lift, isAutoFilled)]
    if (stored !== Mark.fails && (preset || stored === Mark.notApplicable)) marks[requirement.id] = preset
  }
}

export const heldIn = (marks: Marks, requirements: Requirement[]): Requirement[] =>
  requirements.filter(({ id }) => id in marks)

/** The rows of a table: a withdrawn requirement is shown only where it has been marked. */
export const rowsOf = <Row extends Requirement>(marks: Marks | undefined, requirements: Row[]): Row[] =>
  requirements.filter(({ id, status }) => !Number(status) || (marks && id in marks))
