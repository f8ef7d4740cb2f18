import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { Risk } from '../../../document/assessment/act.ts'
import { defectKinds } from '../../../document/assessment/metal.ts'
import { findingReference, findingText } from '../../act/finding-fields.ts'

/** What the dialog of an item has in one kind of inspection only. */
export interface OwnPart {
  title: string
  fields: field.Parts
}

const risks = [
  { value: String(Risk.critical), label: 'Критично' },
  { value: String(Risk.low), label: 'Низкий риск' },
]

const kinds = defectKinds.map((label, tp) => ({ value: String(tp), label }))

const days = { width: 4, value: 10, min: 0, step: 1 }

/** A defect of the metal structure has a kind, and neither a reference nor days. */
export const isMetal = (form: Form) => form.text('tab') === 'metal'
const isNotMetal = (form: Form) => !isMetal(form)

export const ofFullInspection: OwnPart = {
  title: 'Акт полного тех.освидетельствования лифта',
  fields: [
    field.radios('crit', 'Риск:', risks, { inRow: true, width: 8, required: true }),
    field.number('days', 'Дней на устранение:', {
      ...days,
      shown: (form) => Number(form.text('crit')) === Risk.low,
    }),
  ],
}

export const ofExamination: OwnPart = {
  title: 'Акт обследования лифта',
  fields: [
    field.radios('crit', 'Риск:', risks, { value: Risk.critical, shown: () => false }),
    field.number('days', 'Дней:', { ...days, placeholder: 'Дней на исправление', shown: isNotMetal }),
    field.section('metalInfo', {
      shown: isMetal,
      parts: [field.radios('tp', 'Выявлен:', kinds, { inRow: true })],
    }),
  ],
}

/** Those after the choice of a hint. */
export const itemFields = ({ fields }: OwnPart): field.Parts => [
  field.select('badFact2', 'Номер в таблице:', []),
  findingText,
  field.section('actReference', { shown: isNotMetal, parts: [findingReference] }),
  ...fields,
]
