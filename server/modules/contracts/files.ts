/*
 * Handles files that are attached to a record or belong to a contract, outside the normal editing
 * form. Bytes go to the firm's file store, which returns the stored name that the record then
 * keeps. `directFiles` builds its handlers for whichever entity it is given, while `contractFiles`
 * deals with a contract's scan and its own act form, where `tp` equal to 'u' uploads and other
 * values download.
 */
import {
  attachedFiles,
  attachmentFields,
  type Call,
  type Entity,
  FileReply,
  now,
  numberOf,
  Refusal,
  type Row,
  recordOf,
  type Sent,
  sampleFile,
  takes,
  textOf,
} from '#server/authoring.ts'
import { contracts } from './contracts.ts'

type WithId = Pick<Call<{ id?: Sent }>, 'fields' | 'firm'>

/**
 * Finds the record named by the request's `id` or refuses with 404, so callers always get a row.
 */
function stored(path: string, { fields, firm }: WithId): Row {
  const record = firm.table(path).find(numberOf(fields.id))
  if (!record) throw new Refusal(404, { title: 'Ошибка', mess: 'Запись не найдена' })
  return record
}

/**
 * Only the first uploaded file is taken. `file` is the name given by the store, `name` the one it
 * was uploaded under.
 */
function keepUpload({ files: [file], firm }: Pick<Call, 'files' | 'firm'>) {
  if (!file) throw new Refusal(400, { title: 'Ошибка', mess: 'Файл не пришёл' })
  return { file: firm.files.keep(file.name, file.bytes), name: file.name }
}

/** Attachments that join a record and change their names at once, without its form. */
export const directFiles = ({ path }: Entity) => ({
  [`${path}/addFile`]: takes(['id'], (call) => {
    // The record is looked up before the upload is kept, so a wrong id leaves no stray file.
    const record = stored(path, call)
    const added = { ...keepUpload(call), uid: call.uid, date: now(), mini: false }
    call.firm.table(path).change(record.id, { ufiles: [...attachedFiles(record), added] })
    return { ok: true, file: added.file }
  }),
  [`${path}/editFile`]: takes(['id', ...attachmentFields], (call) => {
    const record = stored(path, call)
    const { newFName, tmpFile, tmpName } = call.fields
    // A name in `newFName` comes first, keyed by the stored name without its dots: 'k7.pdf' is
    // looked up as 'k7pdf'. Failing that, `tmpFile` tells under which key the file was uploaded,
    // and `tmpName` holds the name for that key.
    const newNameOf = (file: string) => {
      const [upload = ''] = Object.entries(recordOf(tmpFile)).find(([, kept]) => kept === file) ?? []
      return textOf(recordOf(newFName)[file.replaceAll('.', '')] ?? recordOf(tmpName)[upload])
    }
    // An empty new name leaves the old one in place.
    const ufiles = attachedFiles(record).map((one) => ({ ...one, name: newNameOf(one.file) || one.name }))
    call.firm.table(path).change(record.id, { ufiles })
    return { ok: true }
  }),
})

function change(call: WithId, values: Record<string, string>) {
  call.firm.table(contracts.path).change(stored(contracts.path, call).id, values)
  return { ok: true }
}

function keptIn(field: string, call: WithId, missing: string): FileReply {
  const file = String(stored(contracts.path, call)[field])
  if (!file) throw new Refusal(404, { title: 'Файл не найден', mess: missing })
  // If the store lacks the file, a sample is generated under the recorded name, which lets sample
  // contracts that merely mention 'scan.pdf' be downloaded.
  return call.firm.files.read(file) ?? new FileReply(file, sampleFile(file))
}

export const contractFiles = {
  'customers/contracts/scan/upload': takes(['id'], (call) =>
    change(call, { scan_file: keepUpload(call).file }),
  ),
  'customers/contracts/scan/remove': takes(['id'], (call) => change(call, { scan_file: '' })),
  'customers/contracts/scan/download': takes(['id'], (call) =>
    keptIn('scan_file', call, 'У договора нет скана'),
  ),
  'customers/contracts/actForm': takes(['id', 'tp'], (call) =>
    call.fields.tp === 'u'
      ? change(call, { act_form: keepUpload(call).file })
      : keptIn('act_form', call, 'У договора нет своей формы акта'),
  ),
}
