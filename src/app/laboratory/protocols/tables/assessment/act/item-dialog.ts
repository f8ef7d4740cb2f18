import type { Dialog } from '#lib/form/dialog/dialog.ts'
import * as field from '#lib/form/fields.ts'
import { holds } from '#lib/unsaved.ts'
import type { ActItem, AssessmentAct } from '../../../document/assessment/act.ts'
import { changeItem, type Links } from '../../../document/assessment/items.ts'
import { keyOf } from '../../../document/entries.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { openEntry } from '../../act/entry-dialog.ts'
import type { Sources } from '../sources.ts'
import { itemFields, ofExamination, ofFullInspection } from './item-fields.ts'
import { changeTab, fillFromRow, rowIn, selectedHint } from './item-filling.ts'
import { riskOf, typedItem } from './item-reading.ts'

interface ItemOpening {
  preset?: Partial<ActItem>
  /** The requirement that has just been marked as failed. */
  focus?: number
  stored?: ActItem
}

export const linksOf = ({ record, document }: OpenProtocol, sources: Sources): Links => ({
  lift: record,
  marksOf(tab) {
    const source = sources.named(tab)
    return source?.mod === 'nd' ? document[source.key] : undefined
  },
  titleOf: (tab, id) => sources.titleOf(tab, id),
  visualItemOf: (item) => sources.visualItemOf(item),
})

/** The dialog of an item of the act. Resolves once it is closed. */
export async function openItem(
  protocol: OpenProtocol,
  sources: Sources,
  opening: ItemOpening = {},
): Promise<void> {
  await sources.load()
  const { stored: old, preset = old } = opening
  const kind = protocol.record.mname === 'obsled1' ? ofExamination : ofFullInspection
  const tables = sources.all.map(({ key, sname }) => ({ value: key, label: sname }))
  const key = () => {
    const act: AssessmentAct | undefined = protocol.document.act
    return keyOf(act?.items, old)
  }
  const store = (item: ActItem | undefined) =>
    protocol.change((document) => changeItem(document, old, item, linksOf(protocol, sources)))

  const dialog = await openEntry(protocol, {
    id: 'FormActPerv',
    title: kind.title,
    hints: [],
    first: field.select('tab', 'Таблица:', tables, { value: tables[0]?.value }),
    fields: itemFields(kind),
    presets: { ...preset, tab_txt: preset?.tab, crit: old && riskOf(old) },
    stored: old && { key, remove: () => store(undefined) },
    chosen: (form) => selectedHint(form, sources),
    save: (form) => store(typedItem(form, sources, kind, old)),
  })
  // A new item that a click in a table has opened waits behind the lock screen.
  if (opening.preset) holds(dialog.visit, () => true, 'rest')
  showChosen(dialog, sources, opening)
  dialog.on('tab', () => changeTab(dialog, sources))
  dialog.on('badFact2', () => fillFromRow(dialog, sources))
  await new Promise<void>((resolve) => dialog.visit.onEnd(resolve))
}

/** Puts the dialog on the row and the hint of a stored item, or on the requirement in focus. */
function showChosen(dialog: Dialog, sources: Sources, { stored: old, preset, focus }: ItemOpening): void {
  const row = focus ?? (preset ?? old)?.tv
  changeTab(dialog, sources, focus)
  if (row) dialog.set('badFact2', row, `Строка ${old?.tn ?? row}`)
  if (old?.val && !old.mod) dialog.set('badFact', old.val, old.text)
  // The item of a failed check stays with that check.
  if (old?.mod) for (const name of ['tab', 'badFact', 'badFact2']) dialog.lock({ [name]: dialog.text(name) })
  if (!focus) return
  dialog.set('gost', rowIn(dialog, sources)?.link ?? '')
  dialog.open('badFact')
}
