import type { Form } from '#lib/form/form.ts'
import { type ActItem, Risk } from '../../../document/assessment/act.ts'
import { refuseIf } from '../../act/entry-dialog.ts'
import { checkReference, checkText } from '../../act/finding-fields.ts'
import { emptyProblem, normalised } from '../../act/texts.ts'
import type { Sources } from '../sources.ts'
import { isMetal, type OwnPart, ofExamination } from './item-fields.ts'
import { rowIn, tableIn } from './item-filling.ts'

export const riskOf = ({ crit }: ActItem) => (Number(crit) === Risk.low ? Risk.low : Risk.critical)

/** The item from the fields of the dialog; `old` is the stored one. Throws when something is missing. */
export function typedItem(form: Form, sources: Sources, kind: OwnPart, old?: ActItem): ActItem {
  const crit = riskIn(form, kind)
  refuseIf('crit', !crit && 'Не указан риск')
  const written = writtenIn(form)
  // The item of a failed check stays with that check, and keeps a finer risk than the dialog knows.
  if (old?.mod) return { ...old, ...written, crit: crit === riskOf(old) ? old.crit : crit }
  return {
    val: Number(form.text('badFact')),
    tab: form.text('tab'),
    ...placeIn(form, sources, old),
    crit,
    ...written,
    ...(isMetal(form) && form.text('tp') && { tp: Number(form.text('tp')) }),
  }
}

/** An examination doesn't ask for the risk: only a template can lower it, and none of the metal structure does. */
function riskIn(form: Form, kind: OwnPart): number {
  const isOwnText = !Number(form.text('badFact'))
  return kind === ofExamination && (isOwnText || isMetal(form)) ? Risk.critical : Number(form.text('crit'))
}

function writtenIn(form: Form): Pick<ActItem, 'text' | 'gost' | 'days'> {
  const [text, gost] = [normalised(form.text('text')), normalised(form.text('gost'))]
  checkText(text)
  if (!isMetal(form)) checkReference(gost)
  return { text, ...(!emptyProblem(gost, '') && { gost }), days: Number(form.text('days')) || 0 }
}

/** The row of the table to which the item belongs, and the table's normative document. */
function placeIn(form: Form, sources: Sources, old?: ActItem): Pick<ActItem, 'tn' | 'tv' | 'nd'> {
  const tv = Number(form.text('badFact2'))
  const row = rowIn(form, sources)
  // The document of a stored item's table may have been replaced since.
  if (old && !row && tv > 0) return { tv, tn: old.tn, nd: old.nd }
  return { tv, tn: row?.tn ?? null, nd: sources.ndID(tableIn(form, sources)) }
}
