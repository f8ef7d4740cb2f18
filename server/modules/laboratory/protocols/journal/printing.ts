/*
 * Turns protocols and acts into DOCX or PDF files, stores them and hands them out. printAtOnce
 * makes everything in one call and reports through a job. printStepByStep expects separate calls:
 * first one for each document, then one that packs the returned names, then one that downloads the
 * archive. Both build their documents through printed and store them through keep.
 */
import {
  type Call,
  FileReply,
  isTicked,
  laidOut,
  listOf,
  oneAboveTheOther,
  pagesOf,
  pdfOfPages,
  type Sent,
  storedFile,
  takes,
  textOf,
  word,
  zip,
} from '#server/authoring.ts'
import { Status } from '../../codes.ts'
import { protocolOf, protocols, refusal } from '../protocols.ts'
import { paperOf } from './papers.ts'
import { Signature, signersOf } from './signers.ts'

type PrintCall = Call<Partial<Record<string, Sent>>>

/** One document: of one protocol, or of two acts that share a sheet. */
function printed(call: PrintCall, ids: number[]): FileReply {
  const { firm, fields } = call
  // Anything but "prot" means an act, including "act2".
  const paper = fields.file === 'prot' ? 'prot' : 'act'
  const papers = ids.map((id) => paperOf(call, id, paper))
  // Producing an act marks its protocols as printed; protocols themselves leave no such mark.
  if (paper === 'act') for (const id of ids) firm.table(protocols).change(id, { w_print: 1 })
  const name = papers.map(({ title }) => title).join(', ')
  const texts = papers.map(({ text }) => text)
  // Returns before the layout, so duplex and the page size affect only PDF output.
  if (fields.type === 'doc') return new FileReply(`${name}.docx`, word(texts.flat()))
  const pages = oneAboveTheOther(texts.map((text) => laidOut(text)))
  // An odd document gets a blank page, 3 pages becoming 4, so that the next one in a joined file
  // starts on a new sheet.
  if (isTicked(fields.duplex) && pages.length % 2) pages.push([])
  return new FileReply(`${name}.pdf`, pdfOfPages(pages, isTicked(fields.format_a5) ? 'a5' : 'a4'))
}

/**
 * Takes the finished files apart into pages again, so its input has to be PDF.
 */
const joined = ({ fields }: PrintCall, files: FileReply[]) =>
  new FileReply(
    'Документы.pdf',
    pdfOfPages(
      files.flatMap(({ bytes }) => pagesOf(bytes)),
      isTicked(fields.format_a5) ? 'a5' : 'a4',
    ),
  )

/**
 * Entries are keyed by file name, so the names within one archive have to differ.
 */
export const archive = (name: string, files: FileReply[]) =>
  new FileReply(name, zip(Object.fromEntries(files.map((file) => [file.name, file.bytes]))))

export const keep = ({ firm }: Pick<Call, 'firm'>, { name, bytes }: FileReply) => firm.files.keep(name, bytes)

const layout = ['type', 'file', 'duplex', 'double', 'format_a5', 'one', 'email']

/** All documents in one job. */
export const printAtOnce = takes([...layout, 'list', 'action', 'for_etp', 'download'], (call) => {
  const { firm, fields } = call
  if (fields.download) return storedFile(firm, textOf(fields.download))
  const ids = listOf(fields.list).map(Number)
  if (!ids.length) throw refusal('Не выбраны протоколы')
  const step = fields.file === 'act2' ? 2 : 1
  // Acts go in pairs for act2: ids 7, 8, 9 give one file for 7 and 8 and another for 9. Places
  // that are not the start of a pair yield nothing.
  const files = ids.flatMap((_, place) => (place % step ? [] : printed(call, ids.slice(place, place + step))))
  // A single file is returned as it is; several become one PDF if "one" is ticked, otherwise a
  // zip.
  const result =
    files.length === 1
      ? files[0]!
      : isTicked(fields.one)
        ? joined(call, files)
        : archive('Документы.zip', files)
  // The file is complete and stored before the job starts; the reports only announce it under this
  // sid.
  const sid = keep(call, result)
  const report = (status: object) => ({ cmd: 'LabProtPrintStatus', sid, ...status })
  return call.job({
    reply: () => ({ session: sid }),
    // For 5 protocols the texts say 2 of 5, then 5 of 5, because the half is rounded down.
    reports: () => [
      ...[50, 100].map((proc) =>
        report({ proc, text: `Готово ${Math.floor((ids.length * proc) / 100)} из ${ids.length}.` }),
      ),
      report({ finish: result.name }),
    ],
    pace: 250,
  })
})

/** A scan that somebody has signed is never replaced. */
function generatedScan(call: PrintCall): string {
  const { id, status, lift, protocol } = protocolOf(call)
  if (status < Status.approved) throw refusal('Протокол еще не утвержден')
  const isSigned = signersOf(lift, protocol).some(({ state }) => state === Signature.signed)
  // Both conditions are needed: a signed protocol without a stored scan still gets one made.
  if (isSigned && protocol.scan_prot) return protocol.scan_prot
  const stored = keep(call, printed(call, [id]))
  // Both fields receive the same stored name, so right after generation scan_prot equals
  // scan_made.
  call.firm.table(protocols).change(id, { scan_prot: stored, scan_made: stored })
  return stored
}

/** One path for three steps: it prints single documents, packs them into an archive, and returns the archive. */
export const printStepByStep = takes(
  [
    ...layout,
    'gen',
    'id',
    'id2',
    'remake',
    'sign',
    'prepare_to_sign',
    'compress',
    'files',
    'download',
    'zip',
  ],
  (call) => {
    const { firm, fields } = call
    // The order of these checks picks the step: download comes first, and gen with sign must
    // precede plain gen, which would otherwise catch it. Here the stored name arrives in zip,
    // while download is only a switch.
    if (fields.download) return storedFile(firm, textOf(fields.zip))
    if (fields.gen && fields.sign) return { file: generatedScan(call) }
    // An absent id2 is dropped, which leaves a document of one protocol.
    if (fields.gen)
      return { file: keep(call, printed(call, [fields.id, fields.id2].filter(Boolean).map(Number))) }
    const files = listOf(fields.files).map((token) => storedFile(firm, token))
    if (!files.length) return {}
    // With "one" ticked, the archive still is a zip, but holds a single joined PDF.
    return { zip: keep(call, archive('Документы.zip', isTicked(fields.one) ? [joined(call, files)] : files)) }
  },
)
