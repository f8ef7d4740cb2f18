/*
 * Runs the dialog in which the answer to a complaint is written. The toolbar, the control tick and
 * the certificate flow all work alike: they read the `answer` field, pass its markup through a
 * function of the markup module and put the result back, so the editor's text is the only state.
 * Corrective measures take a detour through a second dialog, which reads the marked ones from the
 * text and hands back the new list. After saving, the complaint in memory is brought up to date
 * before the caller's `onSaved` runs.
 */
import { html } from 'lit-html'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { icon } from '#lib/text/icon.ts'
import { type Complaint, type ComplaintDesk, complaintsPath, formsArea } from '../complaint.ts'
import { letterEditor } from './editor.ts'
import { dropCopiedMarks, measuresIn, withControl, withMeasures, withParagraphs } from './markup.ts'
import { measuresDialog } from './measures.ts'

type Answer = Dialog<Complaint>

const lighting = 'В ходе проверки кабина лифта была доосвещена.'

/**
 * Without a record or stock paragraphs this gives an empty object, so a missing paragraph arrives
 * as undefined and `withParagraphs` skips it.
 */
const stockOf = (dialog: Answer) => dialog.record?.btn ?? {}

const rewrite = (dialog: Answer, change: (answer: string) => string) =>
  dialog.pick('answer', change(dialog.text('answer')))

const append = (dialog: Answer, ...paragraphs: (string | undefined)[]) =>
  rewrite(dialog, (answer) => withParagraphs(answer, ...paragraphs))

/**
 * Pressing Enter in a marked paragraph copies its classes, so the marks are cleaned after each
 * change of the nodes. Only `childList` is observed, not attributes: removing a class therefore
 * doesn't trigger the observer again.
 */
function keepMarksSingle({ element, visit }: Answer): void {
  const editor = element.querySelector('[data-part=answer]')!
  const edits = new MutationObserver(() => dropCopiedMarks(editor))
  edits.observe(editor, { childList: true, subtree: true })
  visit.onEnd(() => edits.disconnect())
}

/**
 * Renames the record's values to the names of the dialog's fields. The tick isn't stored: it is
 * derived from whether there is a control date.
 */
const formValues = ({ info: { answer, controldat, complaint } }: Complaint) => ({
  answer,
  controlDataCH: controldat ? 1 : 0,
  controlData: controldat,
  quote: complaint,
})

export function answerDialog(desk: ComplaintDesk, onSaved: () => unknown) {
  const askMeasures = measuresDialog(desk)

  // `rewrite` reads the text anew when the measures are submitted, not when the dialog opens.
  // Cancelling it changes nothing and skips `afterAdd` too.
  const correct = (dialog: Answer, afterAdd?: () => void) =>
    askMeasures(measuresIn(dialog.text('answer')), (measures) => {
      rewrite(dialog, (answer) => withMeasures(answer, measures))
      afterAdd?.()
    })

  function tools(dialog: Answer) {
    const button = (name: string, act: () => unknown) =>
      html`<button type="button" class="btn btn-sm btn-secondary" @click=${act}>${name}</button>`
    return html`<div class="answer-tools">
      ${button('Начало', () => append(dialog, stockOf(dialog).start))}
      ${button('Освещение', () => append(dialog, lighting))}
      ${button('Кор.работы', () => correct(dialog))}
      ${button('Конец', () => append(dialog, stockOf(dialog).end, stockOf(dialog).endMore))}
      <button type="submit" class="btn btn-sm btn-secondary ms-auto" title="Сохранить ответ" aria-label="Сохранить ответ">${icon('fas fa-save')}</button>
    </div>`
  }

  const form = dialogForm<Complaint>({
    area: formsArea(desk),
    id: 'FormComplaintAnswer',
    title: 'Подготовка ответа:',
    size: 'xl',
    edit: complaintsPath(desk, 'answer'),
    // The copy is shallow: `info` stays the object of the complaint given to `open`, which the
    // patch after saving relies on.
    reads: (complaint) => ({ ...complaint, ...formValues(complaint) }),
    view: (dialog) =>
      html`<blockquote class="complaint-quote" data-name="quote"></blockquote>${tools(dialog)}`,
    fields: [
      field.formatted('answer', '', { id: 'editor', ...letterEditor, minHeight: 260 }),
      field.tick('controlDataCH', 'Подъезд на контроле до:', { width: 3 }),
      field.date('controlData', '', { width: 3, tip: 'Подъезд на контроле до' }),
      field.tick('newAnswerDataCH', 'Продлить срок ответа до:', { width: 3 }),
      field.date('newAnswerData', '', { width: 3, tip: 'Новый срок ответа' }),
    ],
    ready(dialog) {
      keepMarksSingle(dialog)
      const liftCount = Number(dialog.record?.elevators?.count)
      dialog.on('controlDataCH', () =>
        rewrite(dialog, (answer) => withControl(answer, dialog.isTicked('controlDataCH'), liftCount)),
      )
      // The server takes a date only with its box.
      for (const name of ['controlData', 'newAnswerData'])
        dialog.on(name, ({ value }) => {
          // The box is found by its suffix: `newAnswerData` ticks `newAnswerDataCH`, so both names
          // must change together. Clearing a date leaves its box ticked.
          if (value && !dialog.isTicked(`${name}CH`)) dialog.pick(`${name}CH`, true)
        })
    },
    cancel: 'Закрыть',
    cancelAsks: true,
    submit: 'Записать',
    saved: {
      after(_, dialog) {
        // The answer may be opened again before the card has reloaded.
        const controldat = dialog.isTicked('controlDataCH') ? dialog.text('controlData') : ''
        // A date without its tick is stored as an empty string, so `formValues` gives an unticked
        // box at the next opening.
        Object.assign(dialog.record!.info, { answer: dialog.text('answer'), controldat })
        onSaved()
      },
    },
  })

  const open = (complaint: Complaint) => form.open(complaint.id, { loads: async () => complaint })

  // The order makes the letter: opening, measures, closing. The user may leave while the dialog
  // opens, hence the check of the visit. The opening is marked as unchanged because the user
  // hasn't typed it, and the closing is added only once the measures are submitted.
  async function openCertificate(complaint: Complaint): Promise<void> {
    const dialog = await open(complaint)
    if (!dialog.visit.alive) return
    append(dialog, stockOf(dialog).reference)
    dialog.markUnchanged()
    await correct(dialog, () => append(dialog, stockOf(dialog).reference_end))
  }

  return { open, openCertificate }
}
