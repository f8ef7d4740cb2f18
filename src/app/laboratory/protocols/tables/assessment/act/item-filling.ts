import type { Form } from '#lib/form/form.ts'
import { Risk } from '../../../document/assessment/act.ts'
import { Criticality } from '../../../document/requirements.ts'
import { endHelper } from '../../act/placeholders.ts'
import type { Sources } from '../sources.ts'
import { hintChoices, offerOf, rowChoices } from './item-choices.ts'

/** The chosen table. */
export const tableIn = (form: Form, sources: Sources) => sources.named(form.text('tab'))

const offerIn = (form: Form, sources: Sources) => offerOf(sources, tableIn(form, sources))

/** The chosen row of that table. */
export const rowIn = (form: Form, sources: Sources) =>
  offerIn(form, sources).rows.find(({ id }) => String(id) === form.text('badFact2'))

/** Offers the hints and the rows of the chosen table; with a row in focus, only its hints. */
export function changeTab(form: Form, sources: Sources, focus?: number): void {
  const offer = offerIn(form, sources)
  form.offer('badFact', hintChoices(offer, focus))
  form.offer('badFact2', rowChoices(offer))
}

/** A chosen hint fills in all that it knows; one of the metal structure fills in nothing. */
export async function selectedHint(form: Form, sources: Sources): Promise<void> {
  const table = tableIn(form, sources)
  const { hints, rows } = offerIn(form, sources)
  const hint = hints.find(({ id }) => String(id) === form.text('badFact'))
  if (!hint || table?.mod === 'metal') return
  const isOfChecks = table?.mod === 'tIsp'
  if (hint.nlink || isOfChecks) form.set('gost', hint.nlink ?? '')
  if (isOfChecks) form.set('days', 0)
  form.set('crit', Number(hint.crit) === Criticality.crit ? Risk.critical : Risk.low)
  if (rows.some(({ id }) => Number(id) === Number(hint.rid))) form.set('badFact2', Number(hint.rid))
  if (hint.txt) await endHelper(form, 'text', hint.txt)
}

/** A chosen requirement fills in only what is still empty. */
export function fillFromRow(form: Form, sources: Sources): void {
  const row = rowIn(form, sources)
  if (!row?.tn) return
  if (!form.text('gost')) form.set('gost', row.link ?? '')
  if (!form.text('text')) form.set('text', row.title)
}
