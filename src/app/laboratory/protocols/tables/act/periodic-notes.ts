/*
 * Opens the dialogs for the notes of a document and for additions to the act's recommendations.
 * Both take hints, fill their placeholders through `endHelper`, and normalise and check the text
 * before writing. A note is an entry of `document.zmt`; a recommendation is only appended to
 * `act.recomend.txt` and cannot be opened again as an entry.
 */
import * as field from '#lib/form/fields.ts'
import type { Act, Note } from '../../document/act/act.ts'
import { keyOf, listed, withEntry } from '../../document/entries.ts'
import { Criticality } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { RequirementLists } from '../requirements/lists.ts'
import { type EntryDialog, openEntry, refuseIf } from './entry-dialog.ts'
import { checkText, findingText } from './finding-fields.ts'
import { changeRecomend } from './panels.ts'
import { endHelper } from './placeholders.ts'
import { normalised, textProblem } from './texts.ts'

const chosen: EntryDialog['chosen'] = (dialog, hint) => endHelper(dialog, 'text', hint?.txt ?? '')

export function openNote(protocol: OpenProtocol, lists: RequirementLists, note?: Note) {
  // Undefined for a new note; otherwise looked up anew at each call.
  const key = () => (note ? keyOf(protocol.document.zmt, note) : undefined)
  const remove = () =>
    protocol.change((document) => {
      // Compares objects, not texts, so of two notes with equal wording only the opened one goes.
      document.zmt = listed(document.zmt).filter((other) => other !== note)
    })

  return openEntry(protocol, {
    id: 'FormActZMT',
    title: 'Заметка',
    hints: lists.hintsOf(Criticality.crit, Criticality.def),
    fields: [findingText],
    presets: note && { text: note.text, badFact: Number(note.val) || 0, badFact_txt: note.text },
    stored: note && { key, remove },
    chosen,
    save(dialog) {
      const text = normalised(dialog.text('text'))
      checkText(text)
      protocol.change((document) => {
        document.zmt = withEntry(document.zmt, { text, val: Number(dialog.text('badFact')) }, key())
      })
    },
  })
}

/** Adds to the end of the act's recommendations. */
export const recommendations = (protocol: OpenProtocol, lists: RequirementLists, act: Act) =>
  openEntry(protocol, {
    id: 'FormActRMD',
    title: 'Заметка',
    hints: lists.recommendations,
    label: ({ title }) => title,
    fields: [
      field.area('text', 'Рекомендация:', {
        rows: 3,
        placeholder: 'Рекомендация для дальнейшей эксплуатации',
      }),
    ],
    chosen,
    save(dialog) {
      const text = normalised(dialog.text('text'))
      // Also refuses the marker that a cancelled placeholder prompt leaves in the text.
      refuseIf('text', textProblem(text, 'Рекомендация'))
      // The stored text is read on saving, not on opening, so what was typed into it meanwhile is
      // kept.
      changeRecomend(protocol, act, { txt: (act.recomend?.txt ?? '') + text })
    },
  })
