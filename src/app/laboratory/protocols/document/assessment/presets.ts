import type { Numeric, ProtocolHeader } from '../../record.ts'
import { Mark, type Marks, markOf } from '../marks.ts'
import { chParams, heldIn, isHydraulic, type Lift, type Requirement } from '../requirements.ts'
import { hasCounterweightGear } from './checks.ts'

/** A field of the protocol that is equal to a value (0), greater (1) or less (2). */
interface Condition {
  f: string
  r: Numeric
  val: Numeric
}

/** A requirement with the conditions that only a full inspection and an examination read. */
export interface DocumentRequirement extends Requirement {
  /** Its clause. */
  link?: string | null
  /** 1: without counterweight safety gear; 2: with it. */
  n_lp?: Numeric
  n_other?: Condition[] | Record<string, Condition> | null
}

export interface Circumstances {
  lift: Lift & Pick<ProtocolHeader, 'has_lp'>
  /** A main parameter says that the whole table doesn't apply. */
  isSwitchedOff: boolean
  isAutoFilled: boolean
}

function holds({ f, r, val }: Condition, lift: object): boolean {
  const value: unknown = Reflect.get(lift, f)
  if (value === undefined || value === null) return false
  const difference = Number(value) - Number(val)
  return [difference === 0 || value === val, difference > 0, difference < 0][Number(r)] ?? false
}

export function presetOf(requirement: DocumentRequirement, circumstances: Circumstances): number {
  const { lift, isSwitchedOff, isAutoFilled } = circumstances
  const isExcluded =
    isSwitchedOff ||
    Number(requirement.n_lp) === (hasCounterweightGear(lift) ? 2 : 1) ||
    Object.values(requirement.n_other ?? {}).some((condition) => holds(condition, lift))
  return isExcluded ? Mark.notApplicable : chParams(requirement, lift, isAutoFilled)
}

/** Adds the available requirements that the protocol lacks, with their presets. */
export function addPresets(marks: Marks, requirements: DocumentRequirement[], now: Circumstances): void {
  for (const requirement of requirements)
    if (!(requirement.id in marks) && !Number(requirement.status))
      marks[requirement.id] = presetOf(requirement, now)
}

/** Every mark but a failed one becomes the preset again. */
export function resetMarks(marks: Marks, requirements: DocumentRequirement[], now: Circumstances): void {
  for (const requirement of heldIn(marks, requirements))
    if (markOf(marks, requirement.id) !== Mark.fails) marks[requirement.id] = presetOf(requirement, now)
}

export interface LiftType {
  id: Numeric
  name?: string
  field?: string
}

const Slot = { hydraulic: 4, smallGoods: 5 }

/** The regulation card's slot with the requirements for this lift. */
export function requirementsSlot(
  lift: Pick<ProtocolHeader, 'ltp' | 'maindrive'>,
  types: LiftType[],
  electric: number,
): number {
  if (types.some(({ id, field }) => field === 'Malyy_gruzovoy' && Number(id) === Number(lift.ltp)))
    return Slot.smallGoods
  return isHydraulic(lift) ? Slot.hydraulic : electric
}
