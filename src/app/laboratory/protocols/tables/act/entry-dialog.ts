import { html, nothing, type TemplateResult } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { askFields } from '#lib/form/ask.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Values } from '#lib/form/values.ts'
import type { Hint } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { hintLabel } from './texts.ts'

/** The dialog of one entry of an act: a finding, a note, a recommendation. */
export interface EntryDialog {
  id: string
  title: string
  hints: Hint[]
  /** A hint's name in the list. */
  label?(hint: Hint): string
  /** The field before the choice of a hint. */
  first?: field.Parts[number]
  /** Those after the choice of a hint. */
  fields: field.Parts
  presets?: Values
  /** A stored entry: its present key, none once another page has replaced or removed it; and what removes it. */
  stored?: { key(): number | undefined; remove(): unknown }
  /** The select that opens with the dialog of a stored entry. */
  opens?: string
  /** A button that changes the stored entry calls `stopIfReplaced` just before. */
  buttons?(dialog: Dialog, stopIfReplaced: () => void): TemplateResult
  /** The user has chosen a hint, or a text of his own. */
  chosen(dialog: Dialog, hint: Hint | undefined): unknown
  /** Changes the document, or throws a `Refused`. */
  save(dialog: Dialog): unknown
}

/** What was typed can't be stored. */
class Refused extends Error {
  readonly field: string

  constructor(field: string, message: string) {
    super(message)
    this.field = field
  }
}

export function refuseIf(name: string, problem: string | false | undefined): void {
  if (problem) throw new Refused(name, problem)
}

/** Runs a save and closes the dialog; after a refusal the dialog stays, at the field that is wrong. */
export async function closeAfter(dialog: Dialog, save: () => unknown): Promise<void> {
  try {
    await save()
    dialog.close()
  } catch (failure) {
    if (!(failure instanceof Refused)) throw failure
    await tell('error', 'Ошибка!', failure.message)
    dialog.focus(failure.field)
    dialog.open(failure.field)
  }
}

const replacedMeanwhile =
  'Эта запись тем временем изменена или удалена на другой странице. Скопируйте свой текст и закройте её'

export async function openEntry(protocol: OpenProtocol, entry: EntryDialog): Promise<Dialog> {
  const { id, title, hints, label = hintLabel, stored } = entry
  const stopIfReplaced = () => refuseIf('text', stored && stored.key() === undefined && replacedMeanwhile)
  const unlessReplaced = (act: () => unknown) => () => {
    stopIfReplaced()
    return act()
  }
  const choices = hints.map((hint) => ({ value: String(hint.id), label: label(hint) }))
  const dialog = await openFor<Values>(
    {
      area: `laboratory/mods/${protocol.record.mname}`,
      id,
      title,
      size: 'lg',
      fields: [
        field.hidden('inid', stored?.key()),
        ...(entry.first ? [entry.first] : []),
        field.select('badFact', 'Шаблон:', [{ value: '0', label: 'Свой вариант' }, ...choices], { value: 0 }),
        ...entry.fields,
      ],
      submit: 'Записать',
      buttons: (dialog) =>
        html`${stored ? removeButton(dialog, unlessReplaced(stored.remove)) : nothing}${entry.buttons?.(dialog, stopIfReplaced)}`,
      submitted: (dialog) =>
        closeAfter(
          dialog,
          unlessReplaced(() => entry.save(dialog)),
        ),
    },
    0,
    { presets: entry.presets },
  )
  protocol.visit.onEnd(dialog.close)
  dialog.on('badFact', ({ value }) =>
    entry.chosen(
      dialog,
      hints.find(({ id }) => String(id) === value),
    ),
  )
  if (!stored && hints.length) dialog.open('badFact')
  else if (entry.opens) dialog.open(entry.opens)
  return dialog
}

function removeButton(dialog: Dialog, remove: () => unknown): TemplateResult {
  async function ask() {
    const question = { icon: 'warning', title: 'Удалить запись?', yes: 'Да, удалить!', danger: true } as const
    if (await dialog.visit.keep(askFields(question))) await closeAfter(dialog, remove)
  }
  return html`<button type="button" class="btn btn-outline-danger me-auto" title="Удалить запись" @click=${ask}>
    <i class="fas fa-trash-can" aria-hidden="true"></i><span class="entry-button-label"> Удалить</span>
  </button>`
}
