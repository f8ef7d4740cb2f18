/*
 * The notes and files panels of a protocol. Notes are drawn from the record; adding one asks for
 * its text, sends it while the prompt is open, and puts the notes of the reply into the record.
 * Files are left to an `AttachmentList`, which is set up when its embedded element is entered.
 */
import { html } from 'lit-html'
import { AttachmentList } from '#lib/form/attachments/attachment-list.ts'
import * as field from '#lib/form/fields.ts'
import { embed } from '#lib/page/embed.ts'
import { iconButton, panel } from '#lib/page/panel.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import { ftch, prompt } from '../prompt.ts'

export function notesPanel(protocol: OpenProtocol) {
  // Notes are grouped by day, and within a day by key. Both levels are flattened into one list of
  // lines; a record without notes gives an empty one.
  const lines = Object.entries(protocol.record.notes ?? {}).flatMap(([day, entries]) =>
    Object.entries(entries).map(
      ([key, text]) =>
        html`<li title=${key}><i class="fas fa-note-sticky text-secondary" aria-hidden="true"></i> <b>${fromDB(day)}</b>: ${text}</li>`,
    ),
  )
  const actions = iconButton({ hint: 'Добавить заметку', icon: 'fas fa-plus', action: () => add(protocol) })
  return panel(
    { title: 'Заметки', icon: 'fas fa-note-sticky', actions },
    html`<ul id="ProtNotes">${lines.length ? lines : html`<li class="text-secondary">заметок нет</li>`}</ul>`,
  )
}

async function add(protocol: OpenProtocol): Promise<void> {
  const reply = await prompt(protocol.visit, {
    title: 'Добавить заметку:',
    fields: [field.text('value', '', { tip: 'Текст заметки' })],
    yes: html`<i class="fas fa-plus" aria-hidden="true"></i> Добавить`,
    send: ({ value }) => ftch<{ res?: Partial<ProtocolRecord> }>('notes/add', { id: protocol.id, value }),
  })
  // The reply's notes replace the whole set, so it has to bring the old ones as well. Without them
  // the record stays as it was.
  if (reply?.res?.notes) protocol.take({ notes: reply.res.notes })
}

/** A file belongs to the protocol as soon as it is uploaded. */
export const filesPanel = ({ id, record, visit }: OpenProtocol) =>
  panel(
    '',
    embed(
      {
        id: 'files',
        // `enter` finds this element by its class `dZonePreloadFiles`, so the two must be changed
        // together.
        view: () => html`<div class="dZonePreloadFiles dzLoaded"></div>`,
        enter(_, element) {
          const list = new AttachmentList(element.querySelector<HTMLElement>('.dZonePreloadFiles')!, {
            url: `${protocols}/files/add`,
            download: `${protocols}/files/download`,
            remove: `${protocols}/files/remove`,
            isDirect: true,
            canEdit: false,
            fields: () => ({ id }),
          })
          // The list starts with the files that the record held when the panel was built.
          list.show(record.files || [], id)
        },
      },
      visit,
    ),
  )
