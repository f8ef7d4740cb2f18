/*
 * Signs one document in the browser and saves the result. Without a new document the uploaded file
 * itself is signed, and the server is asked only for enhancement. Otherwise the server first makes
 * a PDF, the signature is made over that PDF, and the server then returns an enhanced signature or
 * a file to download. Failures to sign or enhance are told to the user here; a missing PDF and the
 * end of the session are thrown to the caller.
 */
import { tell } from '#lib/dialog/question.ts'
import type { Fields } from '#lib/server/fields.ts'
import { download, saveFile, withQuery } from '#lib/server/files/download.ts'
import { transfer } from '#lib/server/files/transfer.ts'
import { isSessionEnd, longWork, parsed, post, RequestFailure } from '#lib/server/request.ts'
import { type Certificate, CryptoEDS } from '#lib/signing/signatures.ts'
import { fromBase64 } from '#lib/text/base64.ts'

export const path = 'system/etp_sign'

/** What is to be signed, and how. */
export interface Order {
  /** The upload's id and the file's extension, with its dot. */
  id: string
  rz: string
  file: File
  certificate: Certificate
  /** The server is to enhance the signature. */
  master: boolean
  /** The server first makes a new PDF; `pages` has the boxes' corners in page units. */
  newDocument?: {
    color: string
    to_pdf: boolean
    add_stamp: boolean
    pages: Record<string, { x: number; y: number }>
  }
}

export const signDocument = (order: Order) =>
  order.newDocument ? signNewDocument(order) : signAsUploaded(order)

async function signAsUploaded({ id, rz, file, certificate, master }: Order): Promise<unknown> {
  const sign = await signatureOf(file, certificate)
  // Undefined means that signing failed and the user has already been told.
  if (!sign) return
  // Without enhancement nothing is sent, and the first signature is saved as it is.
  if (!master) return saveSignature(sign[0] ?? '', file)
  const { newSign } = await enhanced(`${path}?action=sign`, {
    sign,
    id,
    rz,
    cert: sentPart(certificate),
    master,
  })
  return newSign ? saveSignature(newSign, file) : tellNotEnhanced()
}

/**
 * The order is fixed: the PDF must exist before it is signed, because a signature covers exact
 * bytes. The extension sent is `.pdf` whatever was uploaded, as the signed file is now the PDF.
 */
async function signNewDocument(order: Order): Promise<unknown> {
  const { id, file, certificate, master } = order
  const pdf = await fetchNewDocument(order)
  const sign = await signatureOf(pdf, certificate)
  if (!sign) return
  const fields = {
    sign,
    id,
    rz: '.pdf',
    cert: sentPart(certificate),
    zip: true,
    name: file.name,
    action: 'sign',
  }
  const reply = await enhanced(path, { ...fields, ...(master && { master }) })
  // For contract.docx this saves "contract (подписан).pdf" and "contract.docx.sig".
  if (reply.newSign) {
    // The signature fits only the new PDF, so the user needs both.
    await saveFile(pdf, `${file.name.replace(/\.[^.]+$/, '')} (подписан).pdf`)
    return saveSignature(reply.newSign, file)
  }
  return reply.file
    ? download(withQuery(path, { action: 'download', id, file: reply.file }))
    : tellNotEnhanced()
}

async function fetchNewDocument({ id, rz, certificate, newDocument }: Order): Promise<File> {
  const request = { action: 'getNewDoc', id, rz, ...newDocument, cert: sentPart(certificate) }
  const { data } = await transfer(path, {
    body: new Blob([JSON.stringify(request)], { type: 'application/json' }),
  })
  // The start of the content tells a PDF from an error reply. What is not a PDF is parsed, and its
  // fields replace the default message.
  if ((await data.slice(0, 1024).text()).includes('%PDF-'))
    return new File([data], 'file.pdf', { type: 'application/pdf' })
  const noDocument = { error: true, title: 'Ошибка!', mess: 'Сервер не прислал документ для подписи' }
  throw new RequestFailure(200, '', { ...noDocument, ...parsed(await data.text()) })
}

/** The plug-in's own handle stays in the page. */
const sentPart = ({ $original, subject, issuer, ...fields }: Certificate): Fields => ({
  ...fields,
  subject: { ...subject },
  issuer: { ...issuer },
})

/**
 * Turns a failure into a message and undefined, so callers need just one check.
 */
const signatureOf = (file: File, certificate: Certificate) =>
  CryptoEDS.sign(certificate, [file], 'CADES_BES').catch(
    () => void tell('error', 'Ошибка!', 'Не удалось подписать документ'),
  )

/**
 * An empty reply stands for a failed enhancement, which callers report themselves. The end of the
 * session is passed on, since it is not about the signature.
 */
async function enhanced(address: string, fields: Fields): Promise<{ newSign?: string; file?: string }> {
  try {
    return await post(address, fields, longWork)
  } catch (failure) {
    if (isSessionEnd(failure)) throw failure
    return {}
  }
}

const tellNotEnhanced = () => void tell('error', 'Ошибка!', 'Не удалось усилить подпись')

/**
 * The file gets the decoded bytes, not the base64 text, and `.sig` follows the full name with its
 * extension.
 */
function saveSignature(base64: string, { name }: File): Promise<void> {
  const bytes = fromBase64(base64)
  return saveFile(new Blob([bytes], { type: 'text/plain' }), `${name}.sig`)
}
