/*
 * Maintains the list of files in a record's ufiles value. During an add or edit, filesAfterSave
 * works out the whole new list, which is stored with the other values; removeFile takes out one
 * file on its own. A download must find the file in the record's list before its content is read.
 */
import { listOf, numberOf, recordOf, textOf } from '../../http/fields.ts'
import { seedOf } from '../../samples/random.ts'
import { now } from '../definition/dates.ts'
import {
  type Call,
  type Endpoint,
  type Entity,
  FileReply,
  Refusal,
  type Row,
} from '../definition/definitions.ts'
import { takesOnly } from '../definition/takes.ts'
import { sampleFile } from '../files.ts'
import { type AttachedFile, attachedFiles } from './shown.ts'

export const attachmentFields = ['tmpFile', 'tmpName', 'newFName', 'renameFile', 'removeFile']

/** Removes, renames and adds the record's files as its form says. */
export function filesAfterSave(
  entity: Entity,
  { fields, uid }: Call,
  before?: Row,
): { ufiles?: AttachedFile[] } {
  // Without a ufiles key, spreading the result changes nothing in the record.
  if (!entity.attachments) return {}
  const removed = listOf(fields.removeFile)
  const names = recordOf(fields.newFName)
  const newNames = recordOf(fields.tmpName)
  // A new record has no earlier files, so its list holds just the uploads.
  const kept = before ? attachedFiles(before).filter((file) => !removed.includes(rowKey(file))) : []
  const renamed = kept.map((file) => ({ ...file, name: textOf(names[rowKey(file)]) || file.name }))
  const added = Object.entries(recordOf(fields.tmpFile)).map(([upload, file]): AttachedFile => {
    const stored = textOf(file)
    return {
      file: stored,
      name: textOf(newNames[upload]) || stored,
      uid,
      date: now(),
      mini: isPicture(stored),
    }
  })
  return { ufiles: [...renamed, ...added] }
}

/** One file of a record, or its small picture when `mini` is asked for. */
export const download = (entity: Entity): Endpoint => ({
  handle({ fields, firm }) {
    const record = firm.table(entity.path).find(numberOf(fields.id))
    // A stored name that isn't in this record's list ends in a 404.
    const file = record && attachedFiles(record).find(({ file }) => file === textOf(fields.file))
    if (!file) throw new Refusal(404, { title: 'Файл не найден' })
    return new FileReply(file.name, firm.files.read(file.file)?.bytes ?? sampleFile(file.file))
  },
  unknown: takesOnly(['id', 'file', 'mini'], entity),
})

export const removeFile = (entity: Entity): Endpoint => ({
  handle({ fields, firm }) {
    const table = firm.table(entity.path)
    const record = table.find(numberOf(fields.id))
    if (!record) return { error: 1, title: 'Ошибка', mess: 'Запись не найдена' }
    // The reply is ok even if no file has this name; the list then keeps its entries.
    table.change(record.id, {
      ufiles: attachedFiles(record).filter(({ file }) => file !== textOf(fields.file)),
    })
    return { ok: true }
  },
  unknown: takesOnly(['id', 'file'], entity),
})

/** An attached file of a sample record. */
export const attached = (name: string, date: string, uid = 1): AttachedFile => {
  // The part after the last dot counts: 'Акт.v2.pdf' gives 'pdf'.
  const extension = name.split('.').at(-1) ?? ''
  const file = `${seedOf(name).toString(36)}.${extension}`
  return { file, name, uid, date: `${date} 10:00:00`, mini: isPicture(file) }
}

/**
 * Forms refer to a file by its stored name without dots, so 'x1.png' is 'x1png' in removeFile and
 * newFName.
 */
const rowKey = ({ file }: AttachedFile) => file.replaceAll('.', '')

const isPicture = (name: string) => /\.(png|jpe?g|gif|webp|svg)$/i.test(name)
