/*
 * Adds a note to a protocol by copying its stored notes, extending today's group and writing the
 * whole record back. Trimming and the refusal of empty text happen in the handler, so other
 * callers of addNote must do that themselves.
 */
import { type Call, isRecord, now, takes, textOf, today, type Values } from '#server/authoring.ts'
import { protocolOf, protocols, refusal } from '../protocols.ts'

const entriesIn = (value: unknown): Values => (isRecord(value) ? value : {})

/** Notes are grouped by day. The key of each contains its author and its time. */
export function addNote({ firm, uid }: Pick<Call, 'firm' | 'uid'>, id: number, text: string): Values {
  const before = entriesIn(firm.table(protocols).find(id)?.notes)
  const ofToday = entriesIn(before[today()])
  // The running number keeps two notes by one author in the same minute apart; after two notes
  // today the next key starts with "3. ".
  const key = `${Object.keys(ofToday).length + 1}. ${firm.captionOf('system/users', uid)}, ${now().slice(11, 16)}`
  const notes = { ...before, [today()]: { ...ofToday, [key]: text } }
  firm.table(protocols).change(id, { notes })
  return notes
}

export const notesAdd = takes(['id', 'value'], (call) => {
  const text = textOf(call.fields.value).trim()
  if (!text) throw refusal('Заметка пуста')
  return { res: { notes: addNote(call, protocolOf(call).id, text) } }
})
