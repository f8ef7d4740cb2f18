import type { ProtocolRecord } from '../../record.ts'
import { struct, structEnd, structInfo } from '../../record.ts'

const captions: Record<string, string | undefined> = structInfo
const units: Record<string, string | undefined> = structEnd

export const captionOf = (name: string) => captions[name]
export const unitOf = (name: string) => units[name]

/** The field that a key or a display text belongs to: `sip_txt` → `sip`. */
export const fieldOf = (key: string) => key.replace(/_txt$/, '')

/** The key of a field's display text, or of the field itself where it has none. */
export const shownKey = (record: ProtocolRecord, name: string) =>
  `${name}_txt` in record ? `${name}_txt` : name

/** What a field shows; empty when it has no value. 0 is one. */
export function shownValue(record: ProtocolRecord, name: string): string {
  const text = String(Reflect.get(record, shownKey(record, name)) ?? '').trim()
  return text === '--' || text === 'Не указано' ? '' : text
}

const notAskedOfDrafts = ['prnum', 'pdate']

/** The first field that keeps a new protocol from becoming a draft. */
export function firstEmptyField(record: ProtocolRecord): string | undefined {
  const isAbsent = (key: string) => (Reflect.get(record, key) ?? null) === null
  // The address is asked for by its id alone.
  const keys = Object.keys(struct).filter((key) => key !== 'address_txt' && !notAskedOfDrafts.includes(key))
  return keys.filter(isAbsent).map(fieldOf).find(captionOf)
}
