/*
 * Handles the papers of an instrument: its attached files, those shared with a holder, and its QR
 * code. The attachments are described by a JSON list in the record's files field, while their
 * bytes go to the firm's file store; a change rewrites the entire list and returns it. A request
 * first finds its instrument or is refused with 404.
 */
import qrcode from 'qrcode-generator'
import {
  FileReply,
  type Firm,
  isTicked,
  numberOf,
  Refusal,
  type Sent,
  takes,
  textOf,
} from '#server/authoring.ts'
import { publicAddress } from '../../getinfo/codes.ts'
import { recordFile } from '../settings/files.ts'
import { instruments } from './instruments.ts'

type Entry = { file: string; name: string; share: boolean }

function instrumentOf(firm: Firm, id: Sent | undefined) {
  const instrument = firm.table(instruments).find(numberOf(id))
  if (!instrument) throw new Refusal(404, { title: 'Средство измерения не найдено' })
  return instrument
}

export const files = takes(['id', 'do', 'file', 'fname', 'share'], ({ fields, files: [sent], firm }) => {
  const instrument = instrumentOf(firm, fields.id)
  // An empty field would make JSON.parse throw, so it is read as an empty list.
  const entries: Entry[] = JSON.parse(instrument.files || '[]')
  const named = entries.find(({ file }) => file === fields.file)
  const described = { name: textOf(fields.fname), share: isTicked(fields.share) }
  const keep = (list: Entry[]) => {
    const files = JSON.stringify(list)
    firm.table(instruments).change(instrument.id, { files })
    return { ok: true, files }
  }

  // An upload comes first because it has no entry to find yet; what follows needs one. Any value
  // of do other than download and remove updates the name and the share mark.
  if (sent) return keep([...entries, { file: firm.files.keep(sent.name, sent.bytes), ...described }])
  if (!named) throw new Refusal(404, { title: 'Файл не найден' })
  if (fields.do === 'download') return recordFile(firm, named.file)
  if (fields.do === 'remove') return keep(entries.filter((entry) => entry !== named))
  return keep(entries.map((entry) => (entry === named ? { ...entry, ...described } : entry)))
})

export function sharedFilesOf({ files }: { files: string }): Entry[] {
  const entries: Entry[] = JSON.parse(files || '[]')
  return entries.filter(({ share }) => share)
}

/** A file that is shared with whoever holds the instrument. */
export const sharedFile = takes(['id', 'file'], ({ fields, firm }) =>
  recordFile(
    firm,
    sharedFilesOf(instrumentOf(firm, fields.id)).find(({ file }) => file === fields.file)?.file,
  ),
)

export const qr = takes(['id', 'tp'], ({ fields, firm, origin }) => {
  const { id, invn } = instrumentOf(firm, fields.id)
  // Type 0 lets the library pick a size that holds the address, and M is the level of error
  // correction.
  const code = qrcode(0, 'M')
  code.addData(publicAddress(origin, 'si', id))
  code.make()
  const picture = Buffer.from(code.createSvgTag(10))
  if (fields.tp === 'preview') return { src: `data:image/svg+xml;base64,${picture.toString('base64')}` }
  return new FileReply(`QR ${invn}.svg`, picture)
})
