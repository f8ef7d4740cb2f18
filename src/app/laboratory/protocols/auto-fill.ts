import { data, isOn } from '../../../lib/data/settings.ts'
import type { LaboratorySettings } from '../settings-tree.ts'

/** Whether the laboratory has its check lists of this sort start with their default marks. */
export const demo = (flag: keyof NonNullable<LaboratorySettings['lab_demo']>): boolean =>
  isOn(data.sets.laboratory?.lab_demo?.[flag])
