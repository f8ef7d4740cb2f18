/*
 * Handles certificate binding, certificate challenges and the decoding of scanned codes. Binding
 * writes to the user's own row, taking the uid from the call and not from the fields.
 */
import { defineModule, Refusal, takes, textOf } from '#server/authoring.ts'
import { certificateWith, challengeFor } from '#server/outside/signature.ts'
import { idOfPublicCode } from './getinfo/codes.ts'
import { users } from './staff/users.ts'

/** The user proves with a signature that the certificate is his own. */
const bindCertificate = takes(['add', 'sign', 'remove'], ({ fields, firm, uid }) => {
  // A removal is settled first, whatever else was sent; ok is false when change returns undefined.
  if (fields.remove) return { ok: firm.table(users).change(uid, { certs: '', certid: '' }) !== undefined }
  // The decoded text is split at colons and its second part is the thumbprint; without a colon it
  // is empty.
  const [, thumbprint = ''] = Buffer.from(textOf(fields.add), 'base64').toString('utf8').split(':')
  const certificate = certificateWith('thumbprint', thumbprint)
  if (!certificate || !fields.sign) throw new Refusal(400, { title: 'Сертификат не привязан' })
  firm.table(users).change(uid, { certs: certificate.serialNumber.toUpperCase(), certid: '1' })
  return { ok: true }
})

/** Instruments and printed protocols carry the address of their public page, a lift's label reads `p:34`. */
function decoded(code: string) {
  // A page address ending in #/gi/si/ and a code gives type m, one with pr gives p; any other text
  // must be a letter, a colon and digits, so p:34 gives type p and id 34.
  const [, page, publicCode = ''] = /#\/gi\/(pr|si)\/(.+)$/.exec(code) ?? []
  const [, type, id] =
    page === 'pr' || page === 'si'
      ? [code, page === 'si' ? 'm' : 'p', idOfPublicCode(page, publicCode)]
      : (/^([a-z]):(\d+)$/.exec(code) ?? [])
  if (!id) throw new Refusal(404, { title: 'Код не распознан' })
  return { type, id: Number(id) }
}

export default defineModule({
  everybodyMay: ['system/qr_decode', 'system/etp'],
  rights: { 'system/ats/blacklist': { rx: { add: 'Добавление номера' } } },
  openHandlers: {
    'auth/certAuth': takes(['sn'], ({ fields }) => ({ code: challengeFor(textOf(fields.sn)) })),
  },
  handlers: {
    'system/qr_decode': takes(['data'], ({ fields }) => decoded(textOf(fields.data))),
    'system/etp': bindCertificate,
  },
})
