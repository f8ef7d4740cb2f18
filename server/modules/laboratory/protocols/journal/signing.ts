/*
 * Runs the electronic signing of approved protocols, from the preview to the stamped print.
 * `getProt` must come before `saveCert`: it keeps the document it hands out and notes where, for
 * that user and protocol, and the signature is then checked against those very bytes. `saveCert`
 * first marks the user's signatures as being checked, and a timer later turns them into signed or
 * failed, with pushes that report each change.
 */
import {
  type Call,
  FileReply,
  laidOut,
  listOf,
  pdfOfPages,
  Refusal,
  recordOf,
  type Sent,
  stamped,
  storedFile,
  takes,
  textOf,
} from '#server/authoring.ts'
import { isSignatureOf } from '#server/outside/certificates.ts'
import { certificateWith } from '#server/outside/signature.ts'
import { Status } from '../../codes.ts'
import { path, protocolOf, protocols } from '../protocols.ts'
import { countToSign } from './list.ts'
import { paperOf } from './papers.ts'
import { keep } from './printing.ts'
import { Signature, signersOf } from './signers.ts'

type SignCall = Call<{ id?: Sent }>

const checkingTime = 800

function approved(call: SignCall) {
  const found = protocolOf(call)
  if (found.status < Status.approved)
    throw new Refusal(400, { title: 'Протокол не готов', mess: 'Он еще не утвержден' })
  return found
}

function printable(call: SignCall, stamps: string[] = []): FileReply {
  const { title, text } = paperOf(call, approved(call).id, 'prot')
  const pages = laidOut(text)
  // Stamps go on the last page only; the text must lay out to at least one page.
  return new FileReply(`${title}.pdf`, pdfOfPages([...pages.slice(0, -1), stamped(pages.at(-1)!, stamps)]))
}

/**
 * The key holds both ids, so two signers of one protocol do not overwrite each other's document.
 */
const givenOut = ({ uid }: Pick<Call, 'uid'>, id: number) => `document ${id} to be signed by ${uid}`

export const preview = takes(['id'], (call) => ({
  href: `${call.origin}/api/${path}/sign/view?file=${keep(call, printable(call))}`,
}))

export const prepare = takes(['list'], (call) => {
  const { length } = listOf(call.fields.list)
  const report = (id: number, status: object) => ({ cmd: 'lab_prot_prepare_for_sign', id, ...status })
  return call.job({
    reply: (session) => ({ session }),
    reports: (id) => [
      report(id, { action: 'working', ready: length, process: 100 }),
      report(id, { action: 'finish' }),
    ],
    pace: 250,
  })
})

export const getProt = takes(['id'], (call) => {
  const document = printable(call)
  call.firm.writeNote(givenOut(call, approved(call).id), keep(call, document))
  return document
})

/** Accepts the signature at once, and pushes the result of its check a moment later. */
export const saveCert = takes(['id', 'sign', 'cert'], (call) => {
  const { firm, fields, uid, push } = call
  const { id, status, lift, protocol } = approved(call)
  if (status === Status.revoked) throw new Refusal(400, { title: 'Протокол отозван' })
  // One user may hold several roles, and one signature then settles them all.
  const own = signersOf(lift, protocol).filter((signer) => signer.uid === uid)
  if (!own.length) throw new Refusal(400, { title: 'Вы не являетесь подписантом этого протокола' })
  const stored = String(firm.note(givenOut(call, id)) ?? '')
  const signer = certificateWith('thumbprint', textOf(recordOf(fields.cert).thumbprint))
  const signature = Buffer.from(listOf(fields.sign)[0] ?? '', 'base64')
  // Also false when the user has not fetched the document, since `stored` is then empty, or when
  // no certificate is found for the thumbprint.
  const isValid = Boolean(
    stored && signer && isSignatureOf(signature, signer, storedFile(firm, stored).bytes),
  )

  const table = firm.table(protocols)
  const states = (state: number) => Object.fromEntries(own.map(({ field }) => [field, state]))
  table.change(id, { ...states(Signature.beingChecked), cert_status: 1 })
  push({ cmd: 'ProtForSign', c: countToSign(call) }, uid)

  const { resets } = firm
  // `unref` keeps a pending check from holding the process open at shutdown.
  setTimeout(() => {
    // The result is dropped if `resets` has changed meanwhile or the signature is no longer being
    // checked, as after `removeSignatures`.
    if (firm.resets !== resets || table.find(id)?.[own[0]!.field] !== Signature.beingChecked) return
    const to = own.map(({ fn }) => ({ fn }))
    const mess = 'Подпись не соответствует документу'
    // The very document that was signed becomes the protocol's scan.
    if (isValid) table.change(id, { ...states(Signature.signed), scan_prot: stored })
    else table.change(id, { ...states(Signature.failed), cert_info: { [uid]: mess } })
    push(
      isValid ? { cmd: 'ProtForSignCheckSuccess', id, to } : { cmd: 'ProtForSignErrorCheck', id, to, mess },
    )
    push({ cmd: 'ProtForSign', c: countToSign(call) }, uid)
  }, checkingTime).unref()
  return { ok: true }
})

export const removeSignatures = takes(['id'], (call) => {
  // Clears all three roles, whoever signed, and the scan that a valid signature has set; `psucc`
  // stays, so the approver is still a signer.
  const unsigned = { signs1: 0, signs2: 0, signps: 0, cert_info: {}, scan_prot: '' }
  call.firm.table(protocols).change(approved(call).id, unsigned)
  call.push({ cmd: 'ProtForSign', c: countToSign(call) }, call.uid)
  return { ok: true }
})

/** The protocol with a stamp that names who has signed it. */
export const printVersion = takes(['id', 'remake'], (call) => {
  const { lift, protocol } = approved(call)
  const signed = signersOf(lift, protocol).filter(({ state }) => state === Signature.signed)
  return printable(
    call,
    signed.map(({ uid }) => `Подписано ЭЦП: ${call.firm.captionOf('system/users', uid)}`),
  )
})
