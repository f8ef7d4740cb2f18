/*
 * Holds the shared parts of document signing: choosing an endpoint by action, keeping an uploaded
 * file and drawing a page as SVG. An upload gets a sid, the stored file is split into pages by
 * pagesIn, and pagePicture draws one of them as a data address. The pixel size of a page is four
 * times its millimetres, 210 × 4 = 840 and 297 × 4 = 1188, so both must change together.
 */
import { extname } from 'node:path'
import {
  type Call,
  type Endpoint,
  escaped,
  type FileReply,
  laidOut,
  type Page,
  pagesOf,
  Refusal,
  textOf,
} from '#server/authoring.ts'
import { a4 } from '#server/documents/layout.ts'

/** A page in millimetres, and its picture in pixels. */
export const page = { width: 210, height: 297, mw: 840, mh: 1188 }

/** One path that does what its `action` says. */
export const byAction = (actions: Record<string, Endpoint>): Endpoint => ({
  handle(call) {
    const endpoint = actions[textOf(call.fields.action)]
    if (!endpoint) throw new Refusal(400, { title: 'Неизвестное действие' })
    return endpoint.handle(call)
  },
  // Takes action out before asking the chosen endpoint, which would otherwise report it as a field
  // it does not know. If the action itself is unknown, that is what gets reported.
  unknown({ fields: { action, ...fields }, firm }) {
    return actions[textOf(action)]?.unknown({ fields, firm }) ?? [`action "${textOf(action)}"`]
  },
})

export function keepUpload({ files: [file], firm }: Pick<Call, 'files' | 'firm'>, formats?: string[]) {
  // The extension keeps its dot and is lower-cased, so "A.PDF" gives ".pdf" and the formats must
  // be written that way. Without formats, any file is accepted.
  const rz = extname(file?.name ?? '').toLowerCase()
  if (!file || (formats && !formats.includes(rz)))
    throw new Refusal(200, { title: 'Файл не принят', mess: 'Этот формат не поддерживается' })
  return { sid: firm.files.keep(file.name, file.bytes), rz, name: file.name }
}

/** The stand-in reads only its own PDF files; any other document gets two pages with its name. */
export function pagesIn({ name, bytes }: FileReply): Page[] {
  const pages = pagesOf(bytes)
  return pages.length ? pages : [1, 2].flatMap((number) => laidOut([name, `Страница ${number}`]))
}

export const svgAddress = (width: number, height: number, content: string) =>
  `data:image/svg+xml;base64,${Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="sans-serif">${content}</svg>`,
  ).toString('base64')}`

export function pagePicture(file: FileReply, number: number): string {
  // Pages count from 1, and a number outside the document gives an empty picture. An item without
  // text is drawn as a horizontal line with size as its thickness.
  const drawn = (pagesIn(file)[number - 1] ?? []).map(({ text, x, y, width, size, font }) =>
    text
      ? `<text x="${x}" y="${y}" font-size="${size}" font-weight="${font ?? 'normal'}" textLength="${width}" lengthAdjust="spacingAndGlyphs">${escaped(text)}</text>`
      : `<path d="M${x} ${y}h${width}" stroke="#999" stroke-width="${size}"/>`,
  )
  // Items are placed in layout units, so the group is scaled to the pixel width.
  return svgAddress(page.mw, page.mh, `<g transform="scale(${page.mw / a4.width})">${drawn.join('')}</g>`)
}
