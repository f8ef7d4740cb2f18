/*
 * Finds the font files, creates PDF documents and measures text with the same fonts that later
 * draw it, so the layout can rely on the widths. Measuring goes through one PDF document, made at
 * first use and kept for later calls.
 */
import { createRequire } from 'node:module'
import type PDFKit from 'pdfkit'

const load = createRequire(import.meta.url)

const golos = '@expo-google-fonts/golos-text'

export const fonts = {
  regular: load.resolve(`${golos}/400Regular/GolosText_400Regular.ttf`),
  bold: load.resolve(`${golos}/700Bold/GolosText_700Bold.ttf`),
}

export type Font = keyof typeof fonts

/** Loaded with the first document, because most runs print none. */
export function newPdf(options: PDFKit.PDFDocumentOptions = {}) {
  const Pdf: typeof PDFKit = load('pdfkit')
  return new Pdf({ autoFirstPage: false, font: fonts.regular, ...options })
}

let ruler: ReturnType<typeof newPdf> | undefined
const widths = { regular: new Map<string, number>(), bold: new Map<string, number>() }

/** In points. Remembered, because measuring is slow and words repeat. */
export const widthOf = (text: string, size: number, font: Font = 'regular'): number =>
  text.split(/(?= )/).reduce((total, word) => total + wordWidth(word, font), 0) * size

/**
 * A word comes with the space before it, so the same word with and without one has two entries.
 * Widths are kept for size 1 and multiplied in `widthOf`: 0.5 at size 8 gives 4 points.
 */
function wordWidth(word: string, font: Font): number {
  ruler ??= newPdf()
  const width = widths[font].get(word) ?? ruler.font(fonts[font]).fontSize(1).widthOfString(word)
  widths[font].set(word, width)
  return width
}
