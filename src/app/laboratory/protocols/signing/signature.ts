import { jsonBody } from '#lib/server/fields.ts'
import { transfer } from '#lib/server/files/transfer.ts'
import { longWork, parsed, post, RequestFailure } from '#lib/server/request.ts'
import { type Certificate, CryptoEDS } from '#lib/signing/signatures.ts'
import type { Visit } from '#lib/visit.ts'
import { protocols } from '../record.ts'

/** Fetches a protocol's document, signs it and hands the signature in. Throws unless the server has taken it. */
export async function signOne(id: string, certificate: Certificate, visit: Visit): Promise<void> {
  const file = await visit.keep(getFile(id))
  const sign = await visit.keep(CryptoEDS.sign(certificate, [file], 'CADES_BES'))
  const { subject, issuer, version, serialNumber, thumbprint, validFrom, validTo, hasPrivate, isValid } =
    certificate
  const names = { subject: { ...subject }, issuer: { ...issuer } }
  const cert = { ...names, version, serialNumber, thumbprint, validFrom, validTo, hasPrivate, isValid }
  await visit.keep(post(`${protocols}/sign/saveCert`, { sign, id, cert }, { ...longWork, isChange: true }))
}

async function getFile(id: string): Promise<File> {
  const { data } = await transfer(`${protocols}/sign/getProt`, { body: jsonBody({ id }) })
  return new File([await asPdf(data)], 'Protocol.pdf')
}

const headerReach = 1024

/** Makes sure that the reply is a PDF: a refusal or an error page may also come with the status 200. */
export async function asPdf(data: Blob): Promise<Blob> {
  const beginning = await data.slice(0, headerReach).text()
  if (beginning.trimStart().startsWith('%PDF-')) return new Blob([data], { type: 'application/pdf' })
  const { title = 'Сервер не прислал документ', mess } = parsed(await data.text()) ?? {}
  throw new RequestFailure(200, '', { title, mess })
}

/** What the entry of a protocol that was not signed says. */
export function reasonOf(failure: unknown): string {
  const fallback = 'Не удалось подписать протокол'
  if (!(failure instanceof RequestFailure)) return (failure instanceof Error && failure.message) || fallback
  if (!failure.status) return 'Отсутствует подключение к интернету! Или сервер недоступен'
  return [failure.reply?.title, failure.reply?.mess].filter(Boolean).join(' ') || fallback
}
