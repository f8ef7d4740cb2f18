/*
 * Turns the rows of a sheet into lifts, following a mapping from lift fields to columns or to
 * fixed values. `readRows` skips the header and empty rows, `readRow` runs the readers over the
 * cells, and `rejectionOf` decides whether the row can be taken. A cell that can't be read costs a
 * note, while a missing address or a missing or repeated number costs the whole row. `faultsOf`
 * tests the mapping alone, before any row matters.
 */
import {
  type Feed,
  type Firm,
  isTicked,
  matching,
  numberOf,
  type SentRecord,
  textOf,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { counterpartiesAs } from '../../../customers/counterparties.ts'
import { representatives } from '../../../customers/employees.ts'
import { presentStaff } from '../../../staff/users.ts'
import { liftTypeFeed } from '../../../value-lists.ts'
import { liftsIn } from '../adding.ts'
import type { Cell } from '../workbook.ts'
import { dateIn, monthIn, numberIn, withoutEntrance, yearIn } from './cells.ts'

/** One row of the sheet as the import understands it. */
export interface ReadRow {
  /** Its number in the sheet. */
  number: number
  address: string
  /**
   * Holds just the fields that were filled and understood, by their names in the lifts table.
   */
  lift: Values
  /** Why it is not imported. */
  rejection?: string
  /** Cells that are left out. */
  notes: string[]
}

interface Context {
  firm: Firm
  /** The year of the request. */
  year: string
  /** What has been read of the row so far. */
  lift: Values
}

/**
 * `undefined` from `read` means that the text was not understood and becomes a note with the
 * label.
 */
type Reader = [label: string, read: (text: string, context: Context) => Value | undefined]

const asText = (label: string): Reader => [label, (text) => text]

/** The entry with exactly this title, or the only one that holds all the words. */
const found =
  (feed: Feed, parent?: string): Reader[1] =>
  (text, { firm, lift }) => {
    // Quotes and full stops become spaces for the search by words, while the exact comparison
    // below uses the text as written.
    const words = text.replaceAll(/["«».]/g, ' ')
    // The parent is a field read earlier in the same row, so representatives are sought under the
    // organization already found.
    const entries = matching(feed, { parm1: String((parent && lift[parent]) ?? '') }, words, firm)
    const exact = entries.find(({ title }) => title.toLowerCase() === text.toLowerCase())
    // Several entries without an exact title count as not recognized, so that no wrong one is
    // picked.
    const entry = exact ?? (entries.length === 1 ? entries[0] : undefined)
    return entry && Number(entry.id)
  }

/**
 * The order matters: `scid` must come before `prorab` and `owner` before `uowner`, because the
 * later ones search by the earlier id. The keys are both lift fields and names in the mapping.
 */
const readers: Record<string, Reader> = {
  front: asText('подъезд'),
  idnum: asText('номер'),
  mtn: ['месяц готовности', (text, { year }) => monthIn(text, year)],
  plandat: ['плановая дата', dateIn],
  scid: ['спец.организация', found(counterpartiesAs('tp_sc'))],
  prorab: ['прораб', found(representatives, 'scid')],
  factory: ['изготовитель', found({ of: 'system/factory' })],
  ltp: ['назначение', found(liftTypeFeed)],
  gp: ['грузоподъёмность', numberIn],
  speed: ['скорость', numberIn],
  stops: ['число остановок', numberIn],
  ystart: ['год ввода', yearIn],
  owner: ['владелец', found(counterpartiesAs('tp_ow'))],
  uowner: ['представитель владельца', found(representatives, 'owner')],
  sip: ['специалист', found(presentStaff)],
  price: ['цена', numberIn],
  comment: asText('комментарий'),
  dop1: asText('доп.поле 1'),
  dop2: asText('доп.поле 2'),
  dop3: asText('доп.поле 3'),
  dopn: asText('доп.#'),
}

/**
 * `_set` ticks a fixed value for the whole sheet and `_id` holds it; the month also needs its year
 * in `mtn_y_id`.
 */
export const mappingFields = [
  ...[
    'procedure',
    'elist',
    'indx',
    'address',
    'address_city',
    'address_city_man',
    'front_inaddress',
    'mtn_y_id',
  ],
  ...Object.keys(readers),
  ...['mtn', 'scid', 'prorab', 'owner', 'uowner', 'sip'].flatMap((key) => [`${key}_set`, `${key}_id`]),
]

/**
 * Columns count from 0, so the text is tested for digits; a test for truth on the number would
 * lose the first column.
 */
const hasColumn = (mapping: SentRecord, key: string) => /^\d+$/.test(textOf(mapping[key]))

/** What makes a mapping useless. */
export const faultsOf = (mapping: SentRecord): string[] => [
  ...(hasColumn(mapping, 'address') ? [] : ['Не указан столбец с адресом установки']),
  ...(hasColumn(mapping, 'idnum') ? [] : ['Не указан столбец с регистрационным или заводским номером']),
  ...Object.entries(readers)
    .filter(([key]) => isTicked(mapping[`${key}_set`]) && !numberOf(mapping[`${key}_id`]))
    .map(([, [label]]) => `Не выбрано значение из списка: ${label}`),
]

/** The rows below the header that hold anything, as lifts of a request. */
export function readRows(
  firm: Firm,
  request: { id: number; dsing: string },
  rows: Cell[][],
  mapping: SentRecord,
) {
  const known = new Set(liftsIn(firm, request.id).map(({ idnum }) => idnum))
  return rows.flatMap((cells, place): ReadRow[] => {
    // With `indx` 2 the places 0 and 1 are skipped and reading starts at row 3 of the sheet.
    if (place < numberOf(mapping.indx) || cells.every((cell) => cell === '')) return []
    const row = readRow(cells, mapping, { firm, year: request.dsing.slice(0, 4), lift: {} })
    const idnum = String(row.lift.idnum ?? '')
    const rejection = rejectionOf(row.address, idnum, known)
    // Only an accepted row claims its number. Of two good rows with one number the second is
    // rejected, but a row turned down for its address doesn't block a later one.
    if (!rejection) known.add(idnum)
    return [{ ...row, number: place + 1, rejection }]
  })
}

function rejectionOf(address: string, idnum: string, known: Set<string>): string | undefined {
  if (!address) return 'не указан адрес'
  if (!idnum) return 'не указан номер лифта'
  if (known.has(idnum)) return `лифт ${idnum} уже есть в заявке`
}

function readRow(cells: Cell[], mapping: SentRecord, context: Context): Omit<ReadRow, 'number'> {
  const { lift } = context
  const textIn = (key: string) =>
    hasColumn(mapping, key) ? String(cells[numberOf(mapping[key])] ?? '').trim() : ''
  const notes: string[] = []
  for (const [key, [label, read]] of Object.entries(readers)) {
    const text = textIn(key)
    // A fixed value wins over the cell. An empty cell skips the reader and leaves neither value
    // nor note, whereas "пять" as the number of stops gives a note and the lift goes on without
    // it.
    const value = listedValue(mapping, key) ?? (text && read(text, context))
    if (value === undefined) notes.push(`не распознано значение «${text}» (${label})`)
    else if (value !== '') lift[key] = value
  }
  const written = textIn('address')
  const [address, entrance] = isTicked(mapping.front_inaddress) ? withoutEntrance(written) : [written, '']
  // Done after the readers, so an entrance found in the address replaces one from its own column:
  // "ул Мира, д 5, подъезд 2" gives the entrance 2.
  if (entrance) lift.front = entrance
  // The city is added only to an address that isn't empty; otherwise it would hide that the row
  // has none.
  const city = address && isTicked(mapping.address_city_man) ? textOf(mapping.address_city).trim() : ''
  return { address: [city, address].filter(Boolean).join(', '), lift, notes }
}

function listedValue(mapping: SentRecord, key: string): Value | undefined {
  if (!isTicked(mapping[`${key}_set`])) return undefined
  const id = numberOf(mapping[`${key}_id`])
  // Gives a month the same form as `monthIn` does: year 2024 and id 3 become 2024-03.
  return key === 'mtn' ? `${textOf(mapping.mtn_y_id)}-${String(id).padStart(2, '0')}` : id
}
