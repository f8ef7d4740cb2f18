/*
 * Turns the blocks of a document into a Word file: each becomes a paragraph or a table in XML, and
 * the parts are zipped together. Breaking lines and pages is left to the program that opens it, so
 * nothing is measured here. The footer is a part of its own, which the body refers to by an id.
 */
import { type Block, sampleNote, shareOf, type Table } from './content.ts'
import { escaped, head, officeParts, relations } from './xml.ts'
import { zip } from './zip.ts'

/** A Word document. */
export function word(blocks: Block[]): Buffer {
  // This id must be the key given to `relations` below, which leads it to `footer.xml`.
  const footer = '<w:footerReference w:type="default" r:id="rId1"/>'
  const body = `${blocks.map(drawn).join('')}<w:sectPr>${footer}<w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:top="960" w:right="800" w:bottom="960" w:left="960" w:header="400" w:footer="400" w:gutter="0"/></w:sectPr>`
  return zip({
    ...officeParts('word/document.xml', {
      'word/document.xml': 'wordprocessingml.document.main',
      'word/footer.xml': 'wordprocessingml.footer',
    }),
    'word/_rels/document.xml.rels': relations({ rId1: ['footer', 'footer.xml'] }),
    'word/document.xml': `${head}<w:document ${namespaces}><w:body>${body}</w:body></w:document>`,
    'word/footer.xml': `${head}<w:ftr ${namespaces}>${paragraph(sampleNote, { size: 7 })}</w:ftr>`,
  })
}

const namespaces =
  'xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main" xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"'

/**
 * The page's width less its side margins, in twentieths of a point: 11906 − 960 − 800. It must
 * change with them.
 */
const textWidth = 10_146

/** The size is in points. */
function paragraph(text: string, { size = 10, isBold = false, isHeading = false } = {}): string {
  // Word counts font sizes in half points, so 6.5 becomes 13. A size must be a multiple of 0.5 to
  // stay whole.
  const look = `<w:rPr>${isBold ? '<w:b/>' : ''}<w:sz w:val="${size * 2}"/></w:rPr>`
  const lines = text.split('\n').map((line) => `<w:t xml:space="preserve">${escaped(line)}</w:t>`)
  return `<w:p><w:pPr>${isHeading ? '<w:keepNext/>' : ''}<w:spacing w:after="40"/></w:pPr><w:r>${look}${lines.join('<w:br/>')}</w:r></w:p>`
}

function drawn(block: Block): string {
  if (typeof block === 'string') return paragraph(block)
  if (Array.isArray(block)) return paragraph(block.join(': '))
  // Texts must be dealt with before this, because `in` throws on a string.
  if ('heading' in block)
    return paragraph(block.heading, { size: block.level === 1 ? 16 : 12, isBold: true, isHeading: true })
  return table(block)
}

function table({ columns, rows }: Table): string {
  const shares = columns.reduce((total, column) => total + shareOf(column), 0)
  // Shares of 3 and 1 give 7610 and 2537. Rounding can put the sum slightly off `textWidth`, here
  // by one.
  const widths = columns.map((column) => Math.round((textWidth * shareOf(column)) / shares))
  const size = columns.length > 8 ? 6.5 : 8
  const row = (texts: string[], isBold: boolean) => {
    // Cells follow the columns, not the texts: a short row is filled up with empty cells, and
    // surplus texts are left out.
    const cells = widths.map(
      (width, place) =>
        `<w:tc><w:tcPr><w:tcW w:w="${width}" w:type="dxa"/></w:tcPr>${paragraph(texts[place] ?? '', { size, isBold })}</w:tc>`,
    )
    // Bold also marks the heading row, which `tblHeader` repeats on each page the table reaches.
    return `<w:tr>${isBold ? '<w:trPr><w:tblHeader/></w:trPr>' : ''}${cells.join('')}</w:tr>`
  }
  const headings = columns.map(({ heading }) => heading)
  const borders = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
    .map((side) => `<w:${side} w:val="single" w:sz="4" w:color="999999"/>`)
    .join('')
  const look = `<w:tblPr><w:tblW w:w="${textWidth}" w:type="dxa"/><w:tblBorders>${borders}</w:tblBorders><w:tblLayout w:type="fixed"/></w:tblPr>`
  const grid = `<w:tblGrid>${widths.map((width) => `<w:gridCol w:w="${width}"/>`).join('')}</w:tblGrid>`
  // The empty paragraph keeps two tables in a row apart; Word would otherwise join them into one.
  return `<w:tbl>${look}${grid}${row(headings, true)}${rows.map((texts) => row(texts, false)).join('')}</w:tbl>${paragraph('')}`
}
