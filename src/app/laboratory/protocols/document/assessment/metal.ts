import type { ProtocolHeader } from '../../record.ts'
import { isFilled } from '../document.ts'
import { Mark } from '../marks.ts'
import type { Requirement } from '../requirements.ts'

export const Metal = { unchecked: 0, sound: 1, absent: 2, defective: 3 } as const

/** Element → kind of defect → state. */
export type MetalStates = Record<string, Record<string, number>>

declare module '../document.ts' {
  interface TestDocument {
    /** The metal structure of an examined lift. */
    metal?: MetalStates
  }
}

/** In the order of their codes, from 0. */
export const defectKinds = ['Дефект', 'Неисправность', 'Износ', 'Коррозия']

/** Default states are for a new table only: an element that the document gained later is unchecked. */
export function addElements(
  states: MetalStates,
  elements: Requirement[],
  { door }: Pick<ProtocolHeader, 'door'>,
  isAutoFilled: boolean,
): void {
  const hasDefaults = isAutoFilled && !isFilled(states)
  for (const { id, def, n_rdoor } of elements) {
    const isAbsent = Number(def) === Mark.notApplicable || (Number(n_rdoor) === 1 && Number(door) === 0)
    const state = hasDefaults ? (isAbsent ? Metal.absent : Metal.sound) : Metal.unchecked
    states[id] ??= Object.fromEntries(defectKinds.map((_, kind) => [kind, state]))
  }
}
