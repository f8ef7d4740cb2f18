const paper = {
  a4: { box: '595 842', start: '/F1 11 Tf 16 TL 56 780 Td' },
  a5: { box: '420 595', start: '/F1 8 Tf 11 TL 36 550 Td' },
}

/** A page of text lines. */
export const pdf = (lines: string[]): Buffer => pdfOfPages([lines])

/** The font is the reader's own, so that the file stays small. */
export function pdfOfPages(pages: string[][], size: keyof typeof paper = 'a4'): Buffer {
  const { box, start } = paper[size]
  const pageObject = (index: number) => 6 + index * 2
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, index) => `${pageObject(index)} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    '<< /Type /Font /Subtype /TrueType /BaseFont /Arial /Encoding 4 0 R /FontDescriptor 5 0 R >>',
    `<< /Type /Encoding /BaseEncoding /WinAnsiEncoding /Differences [168 /afii10023 184 /afii10071 185 /afii61352 192 ${cyrillicNames()}] >>`,
    '<< /Type /FontDescriptor /FontName /Arial /Flags 32 /FontBBox [-665 -325 2000 1040] /ItalicAngle 0 /Ascent 905 /Descent -212 /CapHeight 716 /StemV 80 >>',
    ...pages.flatMap((lines, index) => {
      const content = `BT ${start}\n${lines.map((line) => `<${codes(line)}> Tj T*`).join('\n')}\nET`
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${box}] /Contents ${pageObject(index) + 1} 0 R /Resources << /Font << /F1 3 0 R >> >> >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ]
    }),
  ]
  let text = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = text.length
    text += `${index + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map((place) => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  const count = objects.length + 1
  return Buffer.from(
    `${text}xref\n0 ${count}\n0000000000 65535 f \n${table}trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`,
    'latin1',
  )
}

/** The lines of each page of a file that was written here; any other file has no pages. */
export function pagesOf(file: Buffer): string[][] {
  const russian = new TextDecoder('windows-1251')
  const pages = file.toString('latin1').matchAll(/stream\nBT .*\n([\s\S]*?)ET\nendstream/g)
  return Array.from(pages, ([, page = '']) =>
    Array.from(page.matchAll(/<(\w*)> Tj/g), ([, hex = '']) => russian.decode(Buffer.from(hex, 'hex'))),
  )
}

/** The letters' places in the Windows code page for Russian, in hexadecimal. */
const codes = (line: string) =>
  [...line].map((letter) => place(letter).toString(16).padStart(2, '0')).join('')

function place(letter: string): number {
  const code = letter.charCodeAt(0)
  if (letter >= 'А' && letter <= 'я') return code - 'А'.charCodeAt(0) + 192
  return (
    { Ё: 168, ё: 184, '№': 185, '«': 171, '»': 187, '—': 151, '–': 150 }[letter] ?? (code < 128 ? code : 63)
  )
}

/** Fonts name the letters by number, from А and from а on; Ё and ё stand among them after the sixth. */
const cyrillicNames = () =>
  [10017, 10065]
    .flatMap((first) =>
      Array.from({ length: 32 }, (_, index) => `/afii${first + index + (index > 5 ? 1 : 0)}`),
    )
    .join(' ')
