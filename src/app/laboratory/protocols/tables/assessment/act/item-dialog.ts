import * as field from '../../../../../../lib/form/fields.ts'
import type { Form } from '../../../../../../lib/form/form.ts'
import { type ActItem, Risk } from '../../../document/assessment/act.ts'
import { changeItem, type Links } from '../../../document/assessment/items.ts'
import { defectKinds } from '../../../document/assessment/metal.ts'
import { Criticality } from '../../../document/requirements.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { openEntry, refuseIf } from '../../act/entry-dialog.ts'
import { checkReference, checkText, findingReference, findingText } from '../../act/finding-fields.ts'
import { endHelper } from '../../act/placeholders.ts'
import { emptyProblem, normalised } from '../../act/texts.ts'
import type { Sources } from '../sources.ts'
import { hintChoices, offerOf, rowChoices } from './item-choices.ts'

interface ItemOpening {
  preset?: Partial<ActItem>
  /** The requirement that has just been marked as failed. */
  focus?: number
  stored?: { key: number; item: ActItem }
}

const risks = [
  { value: String(Risk.critical), label: 'Критично' },
  { value: String(Risk.low), label: 'Низкий риск' },
]

const kinds = defectKinds.map((label, tp) => ({ value: String(tp), label }))

const days = { width: 4, value: 10, min: 0, step: 1 }

/** A defect of the metal structure has a kind, and neither a reference nor days. */
const isMetal = (form: Form) => form.text('tab') === 'metal'
const isNotMetal = (form: Form) => !isMetal(form)

const ofFullInspection = {
  title: 'Акт полного тех.освидетельствования лифта',
  fields: [
    field.radios('crit', 'Риск:', risks, { inRow: true, width: 8 }),
    field.number('days', 'Дней на устранение:', {
      ...days,
      shown: (form) => Number(form.text('crit')) === Risk.low,
    }),
  ],
}

const ofExamination = {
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

const linksOf = ({ record, document }: OpenProtocol, sources: Sources): Links => ({
  lift: record,
  marksOf(tab) {
    const source = sources.named(tab)
    return source?.mod === 'nd' ? document[source.key] : undefined
  },
  titleOf: (tab, id) => sources.titleOf(tab, id),
  visualItemOf: (item) => sources.visualItemOf(item),
})

/** The dialog of an item of the act. Holds when it has closed. */
export async function openItem(
  protocol: OpenProtocol,
  sources: Sources,
  { stored, preset = stored?.item, focus }: ItemOpening = {},
): Promise<void> {
  await sources.load()
  const old = stored?.item
  const { title, fields } = protocol.record.mname === 'obsled1' ? ofExamination : ofFullInspection
  const tables = sources.all.map(({ key, sname }) => ({ value: key, label: sname }))
  const sourceIn = (form: Form) => sources.named(form.text('tab'))
  const rowIn = (form: Form) =>
    offerOf(sources, sourceIn(form)).rows.find(({ id }) => String(id) === form.text('badFact2'))
  const store = (item: ActItem | undefined) =>
    protocol.change((document) => changeItem(document, old, item, linksOf(protocol, sources)))

  function changeTab(form: Form, row?: number): void {
    const offer = offerOf(sources, sourceIn(form))
    form.offer('badFact', hintChoices(offer, row))
    form.offer('badFact2', rowChoices(offer))
  }

  async function selectedHint(form: Form): Promise<void> {
    const source = sourceIn(form)
    const { hints, rows } = offerOf(sources, source)
    const hint = hints.find(({ id }) => String(id) === form.text('badFact'))
    if (!hint || source?.mod === 'metal') return
    if (hint.nlink || source?.mod === 'tIsp') form.set('gost', hint.nlink ?? '')
    if (source?.mod === 'tIsp') form.set('days', 0)
    form.set('crit', Number(hint.crit) === Criticality.crit ? Risk.critical : Risk.low)
    if (rows.some(({ id }) => Number(id) === Number(hint.rid))) form.set('badFact2', Number(hint.rid))
    if (hint.txt) await endHelper(form, 'text', hint.txt)
  }

  function selectedRow(form: Form): void {
    const row = rowIn(form)
    if (!row?.tn) return
    if (!form.text('gost')) form.set('gost', row.link ?? '')
    if (!form.text('text')) form.set('text', row.title)
  }

  function typed(form: Form): ActItem {
    const [text, gost] = [normalised(form.text('text')), normalised(form.text('gost'))]
    const [tab, tv, crit] = [form.text('tab'), Number(form.text('badFact2')), Number(form.text('crit'))]
    refuseIf('crit', !crit && 'Не указан риск')
    checkText(text)
    if (!isMetal(form)) checkReference(gost)
    const written = { text, ...(!emptyProblem(gost, '') && { gost }), days: Number(form.text('days')) || 0 }
    if (old?.mod) return { ...old, ...written, crit: crit === riskOf(old) ? old.crit : crit }
    const row = rowIn(form)
    // The document of a stored item's table may have been replaced since.
    const isOfOldRow = old && !row && tv > 0
    return {
      val: Number(form.text('badFact')),
      tab,
      tn: isOfOldRow ? old.tn : (row?.tn ?? null),
      tv,
      crit,
      nd: isOfOldRow ? old.nd : sources.ndID(sourceIn(form)),
      ...written,
      ...(isMetal(form) && form.text('tp') && { tp: Number(form.text('tp')) }),
    }
  }

  const dialog = await openEntry(protocol, {
    id: 'FormActPerv',
    title,
    hints: [],
    first: field.select('tab', 'Таблица:', tables, { value: tables[0]?.value }),
    fields: [
      field.select('badFact2', 'Номер в таблице:', []),
      findingText,
      field.section('actReference', { shown: isNotMetal, parts: [findingReference] }),
      ...fields,
    ],
    presets: { ...preset, tab_txt: preset?.tab, crit: old && riskOf(old) },
    stored: stored && { key: stored.key, remove: () => store(undefined) },
    chosen: selectedHint,
    save: (form) => store(typed(form)),
  })
  changeTab(dialog, focus)
  const row = focus ?? preset?.tv
  if (row) dialog.set('badFact2', row, `Строка ${old?.tn ?? row}`)
  if (old?.val && !old.mod) dialog.set('badFact', old.val, old.text)
  // The item of a failed check stays with that check.
  if (old?.mod) for (const name of ['tab', 'badFact', 'badFact2']) dialog.lock({ [name]: dialog.text(name) })
  if (focus) dialog.set('gost', rowIn(dialog)?.link ?? '')
  if (focus) dialog.open('badFact')
  dialog.on('tab', () => changeTab(dialog))
  dialog.on('badFact2', () => selectedRow(dialog))
  await new Promise<void>((resolve) => dialog.visit.onEnd(resolve))
}

const riskOf = ({ crit }: ActItem) => (Number(crit) === Risk.low ? Risk.low : Risk.critical)
