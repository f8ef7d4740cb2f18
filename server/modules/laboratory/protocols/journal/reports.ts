/*
 * Builds three downloads from protocols chosen in the journal: a sheet grouped by one column, a
 * sheet of act entries of one kind, and a Word file of technical records. Each takes its rows
 * through chosenRows, stores the result with the firm's files and replies with the stored name.
 * The same endpoints return a stored file when asked to download, and check that first, since such
 * a call needs no selection.
 */
import {
  type Block,
  type Call,
  listOf,
  russianDate,
  type Sent,
  sheet,
  storedFile,
  takes,
  textOf,
  word,
} from '#server/authoring.ts'
import { documentOf } from '../documents.ts'
import { actEntries } from '../printed/conclusion.ts'
import { stopsText } from '../printed/document.ts'
import { written } from '../printed/values.ts'
import { refusal } from '../protocols.ts'
import { journalRow } from './list.ts'

/**
 * An empty selection is refused here, so the reports below can rely on at least one row.
 */
function chosenRows({ firm }: Pick<Call, 'firm'>, ids: Sent | undefined) {
  const rows = listOf(ids).map((id) => journalRow(firm, Number(id)))
  if (!rows.length) throw refusal('Не выбраны протоколы')
  return rows
}

const headings = ['№ протокола', 'Дата испытаний', 'Адрес', 'Рег/зав №']

/**
 * The order of these cells must match headings, as both are laid into the same sheet.
 */
const cellsOf = ({ prnum = '', tdate = '', address_txt = '', idnum = '' }: ReturnType<typeof journalRow>) => [
  prnum,
  russianDate(tdate),
  address_txt,
  idnum,
]

/**
 * Maps the grouping sent as tp to the caption column of a journal row; cid groups by scid_txt.
 */
const groupings: Record<string, string> = {
  foreman: 'prorab_txt',
  address: 'address_txt',
  owner: 'owner_txt',
  cid: 'scid_txt',
  sip: 'sip_txt',
}

export const groupedReport = takes(['id', 'tp', 'download'], (call) => {
  const { firm, fields } = call
  if (fields.download) return storedFile(firm, textOf(fields.download))
  const column = groupings[textOf(fields.tp)]
  if (!column) throw refusal('Неизвестная группировка')
  const rows = chosenRows(call, fields.id)
  // Groups are the distinct captions in sorted order. An empty caption sorts first and is shown as
  // "Не указано".
  const lines = [...new Set(rows.map((row) => row[column]))].sort().flatMap((group) => {
    const own = rows.filter((row) => row[column] === group)
    // Each group gives a line with its name and size, its protocols, and an empty line as a
    // divider: two protocols take four lines.
    return [[group || 'Не указано', own.length], ...own.map(cellsOf), []]
  })
  return { file: firm.files.keep('Отчет по протоколам.xlsx', sheet([headings, ...lines])) }
})

const entryKinds = [
  ['notes', 'Заметки'],
  ['violations', 'Недопустимые нарушения'],
  ['defects', 'Выявленные дефекты'],
] as const

export const entriesReport = takes(['id', 'tp', 'download'], (call) => {
  const { firm, fields } = call
  if (fields.download) return storedFile(firm, textOf(fields.download))
  // tp counts from 1, so "2" selects violations; a missing or unknown number falls back to notes.
  const [kind, title] = entryKinds[Number(fields.tp) - 1] ?? entryKinds[0]
  // One line for each entry, not for each protocol: three defects repeat the protocol's cells
  // three times, and a protocol without entries of this kind does not appear.
  const lines = chosenRows(call, fields.id).flatMap((row) =>
    actEntries(documentOf(firm, Number(row.id)), row)[kind].map(({ text, gost }) => [
      ...cellsOf(row),
      `${written(text)} ${written(gost)}`.trim(),
    ]),
  )
  // The title of the kind heads the fifth column and also names the file.
  return { id: firm.files.keep(`${title}.xlsx`, sheet([[...headings, title], ...lines])) }
})

export const technicalRecords = takes(['action', 'items', 'id'], (call) => {
  const { firm, fields } = call
  if (fields.action === 'download') return storedFile(firm, textOf(fields.id))
  // Empty cells are left out of the heading, so it has no stray commas.
  const text = chosenRows(call, fields.items).flatMap((row): Block[] => [
    { heading: `Техническая запись: ${cellsOf(row).filter(Boolean).join(', ')}` },
    ...stopsText(firm, Number(row.id)),
  ])
  // The document is stored before the job begins, so its id can go into the reply and into both
  // reports.
  const id = firm.files.keep('Технические записи.docx', word(text))
  const report = (status: object) => ({ cmd: 'LabProtDrafts', id, ...status })
  return call.job({
    reply: () => ({ task: id }),
    reports: () => [
      report({ mod: 'preparing', mess: 'Заполнение бланков', progress: 50 }),
      report({ mod: 'finish', mess: 'Файл готов', progress: 100 }),
    ],
    pace: 250,
  })
})
