/*
 * Stores, removes and serves the two scans of a protocol, and keeps its other attachments. An
 * upload is first put in the firm's file store, and the name returned from there is what the
 * protocol's record holds. Both adding and removing a scan go through setScan, so that the lift's
 * flag follows the act.
 */
import { extname } from 'node:path'
import { attached, type Call, FileReply, pdf, Refusal, takes, textOf, today } from '#server/authoring.ts'
import { Status } from '../../codes.ts'
import { lifts } from '../../requests/lifts.ts'
import { protocolOf, protocols, refusal } from '../protocols.ts'

const names = { scan_prot: 'Протокол', scan_act: 'Акт' }

/**
 * Only these two names pass, which matters because the result is used as a column name. Callers
 * differ in what they send: addscan and scandown add the "scan_" prefix, while removefile expects
 * the full name in tp.
 */
function scanField(name: string): keyof typeof names {
  if (name === 'scan_prot' || name === 'scan_act') return name
  throw refusal('Неизвестный вид скана')
}

function keepUpload({ files: [file], firm }: Pick<Call, 'files' | 'firm'>) {
  if (!file) throw new Refusal(400, { title: 'Ошибка', mess: 'Файл не пришёл' })
  return { name: file.name, stored: firm.files.keep(file.name, file.bytes) }
}

export function setScan(
  { firm }: Pick<Call, 'firm'>,
  id: number,
  field: keyof typeof names,
  stored: string,
): void {
  firm.table(protocols).change(id, { [field]: stored })
  // An empty name means the scan was removed, so has_act goes back to 0.
  if (field === 'scan_act') firm.table(lifts).change(id, { has_act: stored ? 1 : 0 })
}

export const addscan = takes(['id', 'tp'], (call) => {
  const { id, status } = protocolOf(call)
  if (status <= Status.onApproval) throw refusal('Протокол еще не утвержден')
  const field = scanField(`scan_${textOf(call.fields.tp)}`)
  const { stored } = keepUpload(call)
  setScan(call, id, field, stored)
  return { scan: stored }
})

export const removefile = takes(['id', 'tp'], (call) => {
  setScan(call, protocolOf(call).id, scanField(textOf(call.fields.tp)), '')
  return { ok: true }
})

export const scandown = takes(['id', 'tp'], (call) => {
  const { protocol, lift } = protocolOf(call)
  const field = scanField(`scan_${textOf(call.fields.tp)}`)
  const stored = protocol[field]
  if (!stored) throw new Refusal(404, { title: 'Файл не найден' })
  const name = `${names[field]} ${lift.prnum.replaceAll('/', '-')}`
  // When the store has no such file, a PDF made from the title alone is sent; the extension still
  // comes from the stored name.
  return new FileReply(name + extname(stored), call.firm.files.read(stored)?.bytes ?? pdf([name]))
})

/** An attached file belongs to the protocol at once. */
export const addFile = takes(['id'], (call) => {
  const { id } = protocolOf(call)
  const { name, stored } = keepUpload(call)
  const table = call.firm.table(protocols.path)
  const before = table.find(id)?.ufiles
  const file = { ...attached(name, today(), call.uid), file: stored }
  // The list is replaced by a longer copy, and starts empty if the record holds no array yet.
  table.change(id, { ufiles: [...(Array.isArray(before) ? before : []), file] })
  return { file: stored }
})
