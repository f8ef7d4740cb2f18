import type { Fields } from '#lib/server/fields.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { longWork, post, type Row } from '#lib/server/request.ts'
import type { PopupItem } from '#lib/widgets/popup-menu.ts'
import type { Exchanged } from '../exchange/menus.ts'

/** A row of the acts or of the invoices. */
export type BillingRow = Exchanged & {
  id: number | string
  /** The counterparty and the contract. */
  cid?: number
  aid?: number
  /** The day of an invoice's payment; empty or "--" before it. */
  paid?: string | null
  /** How many lines it has, and their total as the server works it out. */
  c_list?: number | string
  i_price?: number | string
}

interface Format {
  /** Ends the name of a menu item. */
  name: string
  icon: string
  query?: string
  fields?: Fields
}

export interface DocumentKind {
  type: 'act' | 'invoice'
  /** Base of the paths. */
  path: string
  formats: Format[]
}

const inWord = { name: 'в Word', icon: 'far fa-file-word' }
const inPdf = { name: 'в PDF', icon: 'far fa-file-pdf' }

export const act: DocumentKind = {
  type: 'act',
  path: 'customers/acts',
  formats: [inWord, { ...inPdf, query: '?pdf=true' }],
}

export const invoice: DocumentKind = {
  type: 'invoice',
  path: 'customers/invoice',
  formats: [
    { ...inWord, fields: { sign: 0, pdf: 0 } },
    { ...inPdf, fields: { sign: 0, pdf: 1 } },
    { name: 'в PDF с подписью', icon: 'fas fa-file-signature', fields: { sign: 1, pdf: 0 } },
  ],
}

/** A menu item for each format: "Счет в Word", "Счет в PDF". */
export const downloadItems = (
  { path, formats }: DocumentKind,
  list: Row['id'][],
  noun: string,
): PopupItem[] =>
  formats.map((format) => ({
    name: `${noun} ${format.name}`,
    icon: format.icon,
    access: `${path}/download`,
    action: () => downloadAs(format, `${path}/download`, list),
  }))

async function downloadAs({ query = '', fields }: Format, path: string, list: Row['id'][]): Promise<void> {
  const { file, fileName } = await post<{ file?: string; fileName?: string }>(
    path + query,
    {
      list,
      ...fields,
    },
    longWork,
  )
  if (file && fileName) await download(withQuery(path, { file }), { name: fileName })
}
