import { data } from '../../data/settings.ts'
import type { Fields } from '../../server/fields.ts'
import { withQuery } from '../../server/files/download.ts'
import { TransFromSQL } from '../../text/dates.ts'

/** A file that a record keeps. */
export interface StoredFile {
  /** Its name on the server. */
  file: string
  /** Its name as users see it. */
  name: string
  /** Who added it, and when. */
  uid?: number | string
  date?: string
  /** The server can give a small picture of it. */
  mini?: boolean
}

export interface AttachmentOptions {
  /** The path that gives a stored file. */
  download?: string
  /** The path that removes a stored file at once. Without it the file is removed when the form is saved. */
  remove?: string
  /** The path that takes new files. */
  url?: string
  /** New files join the record at once, not when the form is saved. */
  isDirect?: boolean
  /** Sent along with each new file. */
  fields?: () => Fields
  title?: string | Node | false
  /** The path that a changed name is saved to at once. */
  autosave?: string
  /** False when the names of stored files can't be changed. */
  canEdit?: boolean
  /** The files can only be downloaded. */
  isReadOnly?: boolean
  /** An element that opens the file chooser instead of the list's own button. */
  button?: HTMLElement
}

export const temporary = { keep: 'system/preloadfile', download: 'system/preloadfiledownload' }

export const accepted = 'image/*,application/pdf,.psd,.zip,.rar,.xlsx,.xls,.docx,.doc,.rtf'

/** The name of a stored file in forms: without its dots. */
export const rowKey = (file: string) => file.replaceAll('.', '')

/** A path of the record's file; empty where there is no such path. */
export const pathOf = (path: string | undefined, id: string | number, file: string, more: Fields = {}) =>
  path ? withQuery(path, { id, file, ...more }) : ''

/** Who placed a file, and when. */
export function placedBy({ uid, date }: StoredFile): string {
  if (!uid && !date) return ''
  const person = data.sets.usersList?.[String(uid)]
  const name = person ? `${person.fname ?? ''} ${person.name ?? ''}`.trim() : String(uid ?? '')
  return `Разместил: ${name} ${TransFromSQL.dateTime(date, '', ' в ')}`.trim()
}
