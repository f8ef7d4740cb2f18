/*
 * Serves scans of protocols and acts in both directions: chosen scans leave as a zip, and a PDF
 * package of many scanned documents comes in and is split among its protocols. An import starts
 * with an upload, whose id the later calls send back as `sid`. Showing, saving and attaching each
 * read the package and find its documents anew, so the split itself is not stored; a document's
 * first page, `start`, ties a shown row to a ticked one.
 */
import { extname } from 'node:path'
import {
  type Call,
  FileReply,
  listOf,
  pagesOf,
  pdf,
  pdfOfPages,
  Refusal,
  recordOf,
  type Sent,
  storedFile,
  takes,
  textOf,
  textOfPage,
} from '#server/authoring.ts'
import { idOfPublicCode } from '../../../getinfo/codes.ts'
import { Status } from '../../codes.ts'
import { setScan } from '../panels/scans.ts'
import { protocols, refusal } from '../protocols.ts'
import { journalRow } from './list.ts'
import { archive, keep } from './printing.ts'

export const scanArchive = takes(['tp', 'list', 'download', 'getId'], (call) => {
  const { firm, fields } = call
  if (fields.download) return storedFile(firm, textOf(fields.getId))
  const [field, title] =
    fields.tp === 'p' ? (['scan_prot', 'Протокол'] as const) : (['scan_act', 'Акт'] as const)
  const scans = listOf(fields.list).flatMap((id) => {
    const stored = firm.table(protocols).find(Number(id))?.[field]
    if (!stored) return []
    // A slash in the number would act as a folder separator inside the zip, so `12/24` becomes
    // `12-24`.
    const name = `${title} ${journalRow(firm, Number(id)).prnum?.replaceAll('/', '-')}`
    // A scan whose bytes cannot be read is replaced by a PDF that carries just its name.
    return new FileReply(name + extname(stored), firm.files.read(stored)?.bytes ?? pdf([name]))
  })
  if (!scans.length) throw refusal('У выбранных протоколов нет сканов')
  return { res: keep(call, archive('Сканы.zip', scans)) }
})

type ImportCall = Call<Partial<Record<string, Sent>>>

/** The package is kept under the job's id. */
const packageOf = ({ firm, fields }: ImportCall) => pagesOf(storedFile(firm, textOf(fields.sid)).bytes)

/**
 * The kind was noted at upload; whatever is not '1' counts as an act.
 */
const scanField = ({ firm, fields }: ImportCall) =>
  firm.note(`kind of package ${fields.sid}`) === '1' ? 'scan_prot' : 'scan_act'

/** Documents printed by the stand-in begin with their address, which is read in place of the QR code. */
function documentsIn(call: ImportCall) {
  const pages = packageOf(call)
  const firstPages = pages.flatMap((page, place) => {
    const id = idOfPublicCode('pr', /#\/gi\/pr\/(\S+)/.exec(textOfPage(page))?.[1] ?? '')
    return id ? { id, start: place + 1 } : []
  })
  // A document runs up to the page before the next one: with addresses on pages 1 and 4 of 5, the
  // ranges are 1–3 and 4–5. The status filter comes after this, so the pages of a protocol not yet
  // approved are dropped and do not fall to the document before.
  return firstPages
    .map((first, place) => ({ ...first, end: (firstPages[place + 1]?.start ?? pages.length + 1) - 1 }))
    .filter(({ id }) => Number(journalRow(call.firm, id).status) >= Status.approved)
}

function upload(call: ImportCall) {
  const [file] = call.files
  if (file?.bytes.toString('latin1', 0, 5) !== '%PDF-')
    throw new Refusal(400, { title: 'Ошибка загрузки', mess: 'Это не файл PDF' })
  const id = call.firm.files.keep('Пакет.pdf', file.bytes)
  call.firm.writeNote(`kind of package ${id}`, textOf(call.fields.fType))
  const total = pagesOf(file.bytes).length
  const report = (data: object) => ({ cmd: 'docLabScanImport', data: { id, ...data } })
  return call.job({
    reply: () => ({ id }),
    reports: () => [
      report({ title: 'Поиск QR кодов', process: { percentage: 100, page: total, total } }),
      report({ finish: true }),
    ],
    pace: 250,
  })
}

function result(call: ImportCall) {
  const found = documentsIn(call).map(({ id, start, end }) => {
    const { prnum, pdate, address_txt, sip_txt } = journalRow(call.firm, id)
    const scan = call.firm.table(protocols).find(id)?.[scanField(call)] || false
    return { id, start, end, count: end - start + 1, prnum, pdate, address_txt, sip_txt, scan }
  })
  // `round` is the middle page count, the upper one of two: 1, 2, 3, 5 gives 3.
  const counts = found.map(({ count }) => count).sort((one, other) => one - other)
  return {
    res: Object.fromEntries(found.map((one) => [one.start, one])),
    round: counts[counts.length >> 1] ?? 0,
  }
}

/**
 * A key in `reslist` is enough to tick a document; its value is not looked at.
 */
const ticked = (call: ImportCall) =>
  documentsIn(call).filter(({ start }) => start in recordOf(call.fields.reslist))

const cutOut = (call: ImportCall, documents: { start: number; end: number }[]) => {
  // `start` and `end` count from 1 and are both included, so pages 4–5 are `slice(3, 5)`.
  const pages = packageOf(call)
  return call.firm.files.keep(
    'Скан.pdf',
    pdfOfPages(documents.flatMap(({ start, end }) => pages.slice(start - 1, end))),
  )
}

function attach(call: ImportCall) {
  // Unless `hasFile` is '1', protocols that already have a scan of this kind keep it and are left
  // out of the count.
  const field = scanField(call)
  const attached = ticked(call).filter(
    ({ id }) => call.fields.hasFile === '1' || !call.firm.table(protocols).find(id)?.[field],
  )
  for (const document of attached) setScan(call, document.id, field, cutOut(call, [document]))
  return { count: attached.length, res: Object.fromEntries(attached.map(({ start }) => [start, true])) }
}

export const scanImport = takes(
  ['fType', 'hasFile', 'sid', 'save', 'action', 'reslist', 'd', 'file'],
  (call) => {
    const { firm, fields } = call
    // The order decides: a download needs no `sid`, and a missing `sid` means that the package is
    // still to be uploaded.
    if (fields.d) return storedFile(firm, textOf(fields.file))
    if (!fields.sid) return upload(call)
    if (fields.action === 'show') return result(call)
    return fields.save ? { file: cutOut(call, ticked(call)) } : attach(call)
  },
)
