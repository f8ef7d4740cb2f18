import { data, isOn } from '#lib/data/settings.ts'
import type { AutoFill } from '../settings-tree.ts'

/** Whether the laboratory's check lists of this sort start with default marks. */
export function demo(flag: AutoFill): boolean {
  const flags = data.sets.laboratory?.lab_demo
  return typeof flags === 'object' && isOn(flags?.[flag])
}
