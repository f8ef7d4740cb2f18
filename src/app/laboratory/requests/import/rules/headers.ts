import type { ImportKey } from './fields.ts'
import type { Cell } from './workbook.ts'

/** The first rule whose patterns all fit decides. */
const keywords: [ImportKey, ...RegExp[]][] = [
  ['address', /адрес/],
  ['mtn', /месяц|мес\./],
  ['plandat', /план|проведен/],
  ['factory', /завод|изготовитель/, /^[^№#]*$/],
  ['ltp', /назначение/],
  ['ltp', /тип/, /лифт/],
  ['speed', /скорость/],
  ['stops', /остан/],
  ['ystart', /год|дата/, /введен|эксплуатац|установ/],
  ['comment', /коммент/],
  ['prorab', /прораб/],
  ['prorab', /производитель/, /работ/],
  ['sip', /специалист|назначен/],
  ['owner', /владелец/],
  ['scid', /орг/, /спец/],
  ['gp', /г[/\\]п|грузопод/],
  ['idnum', /[№#]/, /рег|зав/],
  ['price', /цена|сумма|руб/],
  ['front', /подъезд|подьезд|^п$/],
  ['stops', /этаж/],
  ['prorab', /проивзодитель/, /работ/],
  ['uowner', /владел/, /предст/],
]

export function fieldOfHeader(header: Cell): ImportKey | undefined {
  if (typeof header !== 'string') return undefined
  const title = header.toLowerCase().replace(/\s+/g, ' ').trim()
  return keywords.find(([, ...patterns]) => patterns.every((pattern) => pattern.test(title)))?.[0]
}

const enoughMatches = 5

/** The search looks no further down. */
export const lastHeaderRow = 41

/** The number of the first row that looks like a header, or else of the best one before the search ended. */
export function findHeaderRow(rows: Cell[][], from = 1): number {
  let best = { row: 1, matches: 0 }
  for (let row = from; ; row++) {
    const matches = rows[row - 1]?.filter(fieldOfHeader).length ?? 0
    if (matches >= enoughMatches) return row
    if (row >= lastHeaderRow || row >= rows.length) return best.row
    if (matches > best.matches) best = { row, matches }
  }
}
