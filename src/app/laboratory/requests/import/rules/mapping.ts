import type { Fields } from '#lib/server/fields.ts'
import { lg } from '#lib/text/dates.ts'
import { parentOf } from '../../../lifts/fields.ts'
import { type ImportKey, importKeys } from './fields.ts'
import { fieldOfHeader, findHeaderRow } from './headers.ts'
import { type Cell, isBlank, largestSheet, rowsOf, samplesOf, type Workbook } from './workbook.ts'

interface SheetColumn {
  /** Its place in the row, from 0. */
  id: number
  title: string
}

/** An entry of a field's list. */
interface Chosen {
  id: string
  title: string
}

const dateKeys: ImportKey[] = ['mtn', 'plandat', 'ystart']

export const monthEntry = (month: number): Chosen => ({
  id: String(month),
  title: String(lg.FullMonth(month)),
})

/** This month until the 15th, then the next one. */
const comingMonth = (today: Date) =>
  new Date(today.getFullYear(), today.getMonth() + (today.getDate() > 15 ? 1 : 0))

/** Which column of which sheet feeds which field of a lift, and which fields take one value from a list. */
export class Mapping {
  workbook: Workbook | undefined
  sheet = ''
  /** From 1. */
  headerRow = 1
  addsCity = true
  city: string
  isFrontInAddress = false
  /** Goes with the month from the list. */
  year = 0
  readonly #held = new Map<ImportKey, { id: number; asDates: boolean }>()
  /** The fields that take their value from a list, chosen or not yet. */
  readonly #listed = new Map<ImportKey, Chosen | undefined>()

  constructor(city: string) {
    this.city = city
  }

  load(workbook: Workbook): void {
    this.workbook = workbook
    this.sheet = largestSheet(workbook)
    this.setHeaderRow(findHeaderRow(this.#rows, this.headerRow))
  }

  setSheet(key: string): void {
    this.sheet = key
    this.#assignByKeywords()
  }

  setHeaderRow(row: number): void {
    if (!Number.isInteger(row) || row < 1) return
    this.headerRow = row
    this.#assignByKeywords()
  }

  #assignByKeywords(): void {
    this.#held.clear()
    for (const [id, header] of this.#headers.entries()) {
      const key = fieldOfHeader(header)
      if (key && !this.isListed(key)) this.#held.set(key, { id, asDates: dateKeys.includes(key) })
    }
    if (this.#held.has('front')) this.isFrontInAddress = false
  }

  get #rows(): Cell[][] {
    return rowsOf(this.workbook?.list[this.sheet])
  }

  get #headers(): Cell[] {
    return this.#rows[this.headerRow - 1] ?? []
  }

  get columns(): SheetColumn[] {
    return this.#headers.flatMap((header, id) =>
      isBlank(header) ? [] : { id, title: String(header ?? `Столбец ${id + 1}`) },
    )
  }

  /** The columns that no field uses. */
  get freeColumns(): SheetColumn[] {
    const taken = new Set([...this.#held.values()].map(({ id }) => id))
    return this.columns.filter(({ id }) => !taken.has(id))
  }

  columnOf(key: ImportKey): SheetColumn | undefined {
    return this.columns.find(({ id }) => id === this.#held.get(key)?.id)
  }

  setColumn(key: ImportKey, id: number | undefined): void {
    if (id === undefined) this.#held.delete(key)
    else this.#held.set(key, { id, asDates: false })
  }

  /** Day numbers show as dates where the keywords have found a date column, unless the caller knows better. */
  samples(key: ImportKey, asDates?: boolean): string[] {
    const held = this.#held.get(key)
    return held ? samplesOf(this.#rows.slice(this.headerRow), held.id, asDates ?? held.asDates) : []
  }

  isListed(key: ImportKey): boolean {
    return this.#listed.has(key)
  }

  chosen(key: ImportKey): Chosen | undefined {
    return this.#listed.get(key)
  }

  /** Replaces the field's column by a list. False for a representative whose organisation isn't chosen from its list. */
  useList(key: ImportKey, today = new Date()): boolean {
    this.#held.delete(key)
    const parent = parentOf(key)
    if (parent && !this.chosen(parent)) return false
    const month = comingMonth(today)
    if (key === 'mtn') this.year = month.getFullYear()
    this.#listed.set(key, key === 'mtn' ? monthEntry(month.getMonth() + 1) : undefined)
    return true
  }

  /** Also drops the list of the representatives of that organisation. */
  dropList(key: ImportKey): void {
    for (const dropped of [key, ...this.#listedBelow(key)]) this.#listed.delete(dropped)
  }

  choose(key: ImportKey, entry: Chosen): void {
    this.#listed.set(key, entry)
    for (const representative of this.#listedBelow(key)) this.#listed.set(representative, undefined)
  }

  #listedBelow(key: ImportKey): ImportKey[] {
    return [...this.#listed.keys()].filter((listed) => parentOf(listed) === key)
  }

  /** What the server's check is sent. */
  get fields(): Fields {
    const fields: Fields = {
      procedure: this.workbook?.rid,
      elist: this.sheet,
      indx: this.headerRow,
      address_city: this.city,
      ...(this.addsCity && { address_city_man: 1 }),
      ...(this.isFrontInAddress && { front_inaddress: 1 }),
      ...(this.isListed('mtn') && { mtn_y_id: this.year }),
    }
    for (const key of importKeys) fields[key] = this.#held.get(key)?.id ?? ''
    for (const [key, entry] of this.#listed)
      Object.assign(fields, { [key]: '-', [`${key}_set`]: 1 }, entry && { [`${key}_id`]: entry.id })
    return fields
  }
}
