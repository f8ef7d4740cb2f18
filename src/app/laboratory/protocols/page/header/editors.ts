/*
 * Holds the two dialogs that edit a header field: `inp` for a typed value and `sel` for a choice
 * from a list. Both send the change to the protocol's edit address and give the reply to `saved`,
 * which the caller supplies to update the record. `sel` can also lead to the creation of a missing
 * entry and be opened again afterwards.
 */
import { html } from 'lit-html'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import { ftch, prompt } from '../prompt.ts'
import { addfunc } from './create-missing.ts'
import { type Editor, type FieldName, headerFields } from './fields.ts'
import { captionOf, shownValue, unitOf } from './values.ts'

export interface EditReply {
  /** The fields that the server has changed. */
  upd?: Partial<ProtocolRecord>
  [field: string]: unknown
}

export type Saved = (reply: EditReply) => unknown

const inputs = { text: field.text, number: field.number, date: field.date }

/**
 * Where the record has no caption, the prefix serves without its colon: "Г/П: " gives "Г/П".
 */
const titleOf = (name: FieldName) => captionOf(name) ?? headerFields[name].prefix.replace(': ', '')

/** The prompt for a typed value. */
export async function inp(
  { id, record, visit }: OpenProtocol,
  name: FieldName,
  { type, ...limits }: Extract<Editor, { min?: number }>,
  saved: Saved,
): Promise<void> {
  // `limits` is what remains of the editor without its type, so min, max, step and maxLength reach
  // the input unchanged.
  const options = { ...limits, id: 'LabProtInpVal', after: unitOf(name), tip: titleOf(name) }
  const reply = await prompt(visit, {
    title: html`<i class="fas ${headerFields[name].icon} text-secondary" aria-hidden="true"></i> ${titleOf(name)}:`,
    fields: [inputs[type](name, '', { ...options, value: shownValue(record, name) })],
    yes: 'Сохранить',
    ready(form) {
      // This phone's number pad has no minus, and a machine room can be below 0 °C.
      if (name === 'temp' && /iPhone/.test(navigator.userAgent))
        form.field(name)?.setAttribute('inputmode', 'text')
    },
    send: (answer) => ftch<EditReply>('edit', { id, ...answer }),
  })
  // Without a reply nothing is saved, and the chain of empty fields stops here.
  if (reply) saved(reply)
}

/** The dialog for a value from a list. */
export async function sel(
  protocol: OpenProtocol,
  name: FieldName,
  editor: Extract<Editor, { type: 'search' | 'codes' }>,
  saved: Saved,
): Promise<void> {
  const { id, record } = protocol
  const own = { id: 'SelEditProtMainX', tip: titleOf(name) }
  // Fields without an entry in `addfunc` get no "Нет в списке" button.
  const createMissing = addfunc[name]
  const warning = editor.type === 'search' && editor.warning
  // A code table is at hand and needs no request. A search whose path begins with that of the
  // protocols also sends this protocol's id; other searches send no extra data.
  const select =
    editor.type === 'codes'
      ? field.select(name, '', editor.codes, { ...own, multiple: editor.multiple, required: 'checked' })
      : field.lookup(name, '', {
          ...own,
          path: editor.path,
          clearable: editor.clearable,
          d: editor.path.startsWith(protocols) ? { id } : {},
        })
  // The presets carry both the stored value and its text, so the present choice can be named
  // before any search has run. The button's `reopen` calls `sel` again with the same arguments,
  // and the record is then read afresh.
  const dialog = await openFor(
    {
      area: 'laboratory/protocols',
      id: 'FormLabProtMainSelEdit',
      title: titleOf(name),
      icon: `fas ${headerFields[name].icon}`,
      edit: `${protocols}/edit`,
      fields: warning ? [warningLine(warning), select] : [select],
      buttons: ({ close }) =>
        createMissing
          ? html`<button type="button" class="btn btn-link me-auto"
              @click=${() => createMissing({ protocol, saved, close, reopen: () => sel(protocol, name, editor, saved) })}>Нет в списке</button>`
          : html``,
    },
    id,
    {
      presets: {
        [name]: record[name],
        [`${name}_txt`]: headerFields[name].text?.(record) ?? shownValue(record, name),
      },
      onSaved: saved,
    },
  )
  dialog.open(name)
}

const warningLine = (text: string) =>
  html`<p class="text-danger mb-0"><i class="fas fa-triangle-exclamation" aria-hidden="true"></i> ${text}</p>`
