/*
 * Draws laid-out pages with PDFKit and reads them back from the finished file. Reading does not
 * interpret the drawing: it searches the bytes for the marked text in the document's info and
 * unpacks that.
 */
import { deflateSync, inflateSync } from 'node:zlib'
import { type Block, sampleNote } from './content.ts'
import { fonts, newPdf } from './fonts.ts'
import { a4, type Line, laidOut, type Page } from './layout.ts'

export const pdf = (blocks: Block[]): Buffer => pdfOfPages(laidOut(blocks))

/**
 * Pages are laid out in A4 points. A5 has half the area, so each side shrinks by √½: 595.28
 * becomes about 420.9.
 */
const scales = { a4: 1, a5: Math.SQRT1_2 }

/** The file also holds its pages as JSON, for `pagesOf`. */
export function pdfOfPages(pages: Page[], size: keyof typeof scales = 'a4'): Buffer {
  // Base64 has no brackets or backslashes, which a PDF string would escape, so the pattern in
  // `pagesOf` can match it whole.
  const told = deflateSync(JSON.stringify(pages)).toString('base64')
  const document = newPdf()
  Object.assign(document.info, { KorvimPages: mark + told })
  for (const page of pages) {
    document.addPage({ size, margin: 0 }).scale(scales[size])
    // The note is only drawn. It is not among the stored pages, so `pagesOf` gives back just what
    // was passed in.
    const note: Line = { text: sampleNote, x: a4.left, y: a4.height - 30, width: 0, size: 7 }
    for (const { text, x, y, width, size, font = 'regular' } of [...page, note])
      if (text)
        document
          .font(fonts[font])
          .fontSize(size)
          .text(text, x, y, { lineBreak: false, baseline: 'alphabetic' })
      else
        document
          .lineWidth(size)
          .moveTo(x, y)
          .lineTo(x + width, y)
          .stroke('#999')
  }
  document.end()
  return document.read()
}

const mark = 'korvim-pages:'

/** The pages of a file that `pdfOfPages` has written; other files give none. */
export function pagesOf(file: Buffer): Page[] {
  // Latin-1 turns each byte into one character, so binary parts do not disturb the search.
  const told = new RegExp(`\\(${mark}([\\w+/=]+)\\)`).exec(file.toString('latin1'))?.[1]
  return told ? JSON.parse(inflateSync(Buffer.from(told, 'base64')).toString()) : []
}

/** The text of a page, line by line. */
export const textOfPage = (page: Page): string =>
  page
    .filter(({ text }) => text)
    .map(({ text }) => text)
    .join('\n')
