/** A page of text lines. The font is the reader's own, so that the file stays small. */
export function pdf(lines: string[]): Buffer {
  const written = lines.map((line) => `<${codes(line)}> Tj T*`).join('\n')
  const page = `BT /F1 12 Tf 16 TL 56 780 Td\n${written}\nET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${page.length} >>\nstream\n${page}\nendstream`,
    '<< /Type /Font /Subtype /TrueType /BaseFont /Arial /Encoding 6 0 R /FontDescriptor 7 0 R >>',
    `<< /Type /Encoding /BaseEncoding /WinAnsiEncoding /Differences [168 /afii10023 184 /afii10071 185 /afii61352 192 ${cyrillicNames()}] >>`,
    '<< /Type /FontDescriptor /FontName /Arial /Flags 32 /FontBBox [-665 -325 2000 1040] /ItalicAngle 0 /Ascent 905 /Descent -212 /CapHeight 716 /StemV 80 >>',
  ]
  let text = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = text.length
    text += `${index + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map((place) => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  const size = objects.length + 1
  return Buffer.from(
    `${text}xref\n0 ${size}\n0000000000 65535 f \n${table}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`,
    'latin1',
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
