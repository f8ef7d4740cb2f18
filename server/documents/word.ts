import { escaped, head, officeParts } from './xml.ts'
import { zip } from './zip.ts'

/** A text document of plain paragraphs. */
export function word(paragraphs: string[]): Buffer {
  const body = paragraphs
    .map((text) => `<w:p><w:r><w:t xml:space="preserve">${escaped(text)}</w:t></w:r></w:p>`)
    .join('')
  return zip({
    ...officeParts('word/document.xml', { 'word/document.xml': 'wordprocessingml.document.main' }),
    'word/document.xml': `${head}<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${body}</w:body></w:document>`,
  })
}
