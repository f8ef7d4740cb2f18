import { type Block, type Column, shareOf, type Table } from './content.ts'
import { type Font, widthOf } from './fonts.ts'

/** A line of text and its place on the page, in points. Without a text it is a rule. */
export interface Line {
  text: string
  x: number
  /** The baseline of the letters. */
  y: number
  width: number
  size: number
  font?: Font
}

export type Page = Line[]

/** An A4 sheet, in points, with its margins. */
export const a4 = { width: 595.28, height: 841.89, left: 48, right: 40, top: 48, bottom: 60 }

const textWidth = a4.width - a4.left - a4.right
const lowest = a4.height - a4.bottom

interface Cell {
  text: string
  /** Distance from the left edge of the text. */
  at: number
  width: number
  font?: Font
}

interface RowLook {
  size: number
  /** The space above. */
  gap?: number
  /** Space that must be left below it on the same page, or else it starts a new one. */
  keep?: number
  isRuled?: boolean
}

const leading = 1.3

/** Lays a document out on pages. */
export function laidOut(blocks: Block[]): Page[] {
  const pages: Page[] = [[]]
  let y = a4.top
  let head: (() => void) | undefined

  function turnPage(): void {
    pages.push([])
    y = a4.top
    head?.()
  }

  function row(cells: Cell[], { size, gap = 0, keep = 0, isRuled }: RowLook): void {
    const height = size * leading
    const wrapped = cells.map(({ text, width, font }) => wrap(text, width, size, font))
    const count = Math.max(...wrapped.map((lines) => lines.length))
    const needed = gap + count * height + keep
    // A row moves to the next page as a whole, unless that would leave half of this page empty.
    if (y + needed > lowest && needed < (lowest - a4.top) / 2) turnPage()
    else y += gap
    for (let place = 0; place < count; place++) {
      if (y + height > lowest) turnPage()
      y += height
      for (const [column, { at, font }] of cells.entries()) {
        const text = wrapped[column]![place]
        if (text)
          pages.at(-1)!.push({
            text,
            x: a4.left + at,
            y: y - size * 0.3,
            width: widthOf(text, size, font),
            size,
            font,
          })
      }
    }
    if (!isRuled) return
    pages.at(-1)!.push({ text: '', x: a4.left, y: y + 2, width: textWidth, size: 0.4 })
    y += 3
  }

  function table({ columns, rows }: Table): void {
    const size = columns.length > 8 ? 6.5 : 8
    const cellsOf = (texts: string[], font?: Font) =>
      placed(columns).map((place, column) => ({ ...place, text: texts[column] ?? '', font }))
    const headings = cellsOf(
      columns.map(({ heading }) => heading),
      'bold',
    )
    const drawHead = () => row(headings, { size, gap: 4, keep: 2 * size, isRuled: true })
    drawHead()
    head = drawHead
    for (const texts of rows) row(cellsOf(texts), { size, gap: 1, isRuled: true })
    head = undefined
  }

  for (const block of blocks) {
    if (typeof block === 'string') row([{ text: block, at: 0, width: textWidth }], { size: 9, gap: 3 })
    else if (Array.isArray(block)) {
      const [caption, value] = block
      const cells = [
        { text: caption, at: 0, width: 160 },
        { text: value, at: 170, width: textWidth - 170 },
      ]
      row(cells, { size: 9, gap: 2 })
    } else if ('heading' in block) {
      const [size, gap] = block.level === 1 ? [15, 0] : [10.5, 12]
      row([{ text: block.heading, at: 0, width: textWidth, font: 'bold' }], { size, gap, keep: 50 })
    } else table(block)
  }
  return pages.length > 1 ? pages.map(numbered) : pages
}

const gutter = 6

function placed(columns: Column[]) {
  const shares = columns.reduce((total, column) => total + shareOf(column), 0)
  let at = 0
  return columns.map((column) => {
    const place = { at, width: (textWidth * shareOf(column)) / shares - gutter }
    at += place.width + gutter
    return place
  })
}

function numbered(page: Page, place: number, pages: Page[]): Page {
  const text = `${place + 1} из ${pages.length}`
  const [size, y] = [8, a4.height - 30]
  const width = widthOf(text, size)
  return [...page, { text, x: a4.width - a4.right - width, y, width, size }]
}

/** Breaks a text between words, and within a word only when it is longer than a line. */
function wrap(text: string, width: number, size: number, font?: Font): string[] {
  const fits = (line: string) => widthOf(line, size, font) <= width
  return text.split('\n').flatMap((paragraph) => {
    const lines = ['']
    for (const word of paragraph.split(/\s+/)) {
      const joined = `${lines.at(-1)} ${word}`.trim()
      if (fits(joined)) lines[lines.length - 1] = joined
      else lines.push(...(fits(word) ? [word] : pieces(word, fits)))
    }
    return lines.filter((line, place) => line || (place === 0 && lines.length === 1))
  })
}

function pieces(word: string, fits: (text: string) => boolean): string[] {
  const found = ['']
  for (const letter of word) {
    const longer = found.at(-1) + letter
    if (fits(longer)) found[found.length - 1] = longer
    else found.push(letter)
  }
  return found
}

/** The page with further lines below its text, such as the stamp of a signature. */
export function stamped(page: Page, texts: string[]): Page {
  const size = 8
  const height = size * leading
  const textEnd = Math.max(a4.top, ...page.map(({ y }) => y).filter((y) => y <= lowest))
  const first = Math.min(textEnd + 2 * height, lowest + 2 * height - texts.length * height)
  return [
    ...page,
    ...texts.map((text, place) => ({
      text,
      x: a4.width / 2,
      y: first + place * height,
      width: widthOf(text, size),
      size,
    })),
  ]
}

const smallestScale = 0.6

/** The pages of several documents; two that are short enough share a page. */
export function oneAboveTheOther(documents: Page[][]): Page[] {
  const pages = documents.flat()
  const half = a4.height / 2
  const scale = Math.min(Math.SQRT1_2, (half - 40) / Math.max(...pages.flat().map(({ y }) => y)))
  if (documents.length !== 2 || pages.length !== 2 || scale < smallestScale) return pages
  const placed = (page: Page, top: number) =>
    page.map((line) => ({
      ...line,
      x: line.x * scale,
      y: line.y * scale + top,
      width: line.width * scale,
      size: line.size * scale,
    }))
  return [pages.flatMap((page, place) => placed(page, place * half))]
}
