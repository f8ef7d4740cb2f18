/*
 * Works out what a header line shows and whether it can be edited, and runs the edit. `editField`
 * picks a dialog by the editor's type, and the text, number and list dialogs hand their reply to
 * `success`. That updates the record and opens the next empty field of the panel, so a user fills
 * a panel in one go. The two date dialogs deal with their own replies and don't continue the
 * chain.
 */
import { anyOpen } from '#lib/dialog/layer.ts'
import type { ProtocolRecord } from '../../record.ts'
import type { MainTab } from '../../running-kind.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import { newpdate, newtdate } from './dates.ts'
import { type EditReply, inp, sel } from './editors.ts'
import { type FieldName, headerFields, isHeaderField, panels } from './fields.ts'
import { fieldOf, shownValue } from './values.ts'

export function textOf(record: ProtocolRecord, name: FieldName): string {
  const { text, editor } = headerFields[name]
  const shown = text?.(record) ?? shownValue(record, name)
  // Numbers are shown with a decimal comma: 0.63 becomes "0,63".
  return editor?.type === 'number' ? shown.replace('.', ',') : shown
}

export function isShown({ protocol, revealed }: ProtocolPage, name: FieldName, ofKind: MainTab): boolean {
  const { shown } = headerFields[name]
  return !shown || revealed.has(name) || Boolean(shown(protocol.record, ofKind))
}

export function isEditable({ protocol }: ProtocolPage, name: FieldName): boolean {
  const { editor, editable } = headerFields[name]
  // A field's own `editable` replaces the lift rule instead of adding to it.
  return Boolean(editor) && (editable ? editable(protocol.record) : protocol.isLiftEditable)
}

export async function editField(page: ProtocolPage, name: FieldName): Promise<unknown> {
  const { protocol } = page
  const { editor } = headerFields[name]
  if (!editor) return
  const saved = (reply: EditReply) => success(page, name, reply)
  switch (editor.type) {
    case 'testDate':
      return newtdate(protocol)
    case 'approvalDate':
      return newpdate(protocol)
    case 'search':
    case 'codes':
      return sel(protocol, name, editor, saved)
    default:
      return inp(protocol, name, editor, saved)
  }
}

/** The record takes new values only from the server's reply. */
function success(page: ProtocolPage, edited: FieldName, reply: EditReply): void {
  const { protocol } = page
  if (!protocol.visit.alive) return
  const upd = Object.fromEntries(Object.entries(reply.upd ?? {}).filter(([key]) => key in protocol.record))
  // Another standard affects more than the header, so nothing is taken and the page is declared
  // outdated.
  if ('gost' in upd) return void protocol.outdated.tell()
  protocol.take(upd)
  // `sip` and `sip_txt` both lead to `sip`; keys that have no header line drop out.
  const changed = Object.keys(upd).map(fieldOf).filter(isHeaderField)
  for (const name of changed) page.refused.delete(name)
  const next = changed.map((name) => findNext(page, name, edited)).find(Boolean)
  if (next && !anyOpen()) editField(page, next)
}

/** The first empty field in a field's panel that the user can fill; never the one that was just left empty. */
function findNext(page: ProtocolPage, name: FieldName, edited: FieldName): FieldName | undefined {
  const { record, kind } = page.protocol
  const ofKind = kind?.main() ?? {}
  const passedOver = [edited, 'ex_date']
  const isWanted = (one: FieldName) =>
    !passedOver.includes(one) && !headerFields[one].optional && !textOf(record, one)
  // The search starts at the top of the panel: after `scid` is set, an empty `prorab` opens, then
  // an empty `uowner` once `owner` is filled.
  return panels
    .find(({ names }) => names.includes(name))
    ?.names.find((one) => isWanted(one) && isShown(page, one, ofKind) && isEditable(page, one))
}
