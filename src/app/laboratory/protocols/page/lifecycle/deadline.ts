import type { Fields } from '../../../../../lib/server/fields.ts'
import { post, quietly } from '../../../../../lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { setDeadline } from '../../document/act/partial.ts'
import { isRecord } from '../../document/document.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/**
 * The act of a partial inspection names a deadline that follows from the date of approval, and that may come only with
 * the approval itself. So the deadline is saved just before, and taken back when the lift was not approved after all.
 */
export async function withDeadline(
  page: ProtocolPage,
  { pdate }: Fields,
  approve: () => Promise<boolean>,
): Promise<boolean> {
  const { protocol } = page
  const { record, document, saving } = protocol
  const { act } = document
  if (record.mname !== 'chast1' || !isRecord(act) || act.deftime) return approve()
  protocol.change(() => setDeadline(act, String(pdate || record.pdate)))
  let isApproved = false
  try {
    await page.whileBlocked(saving.savedata())
    isApproved = await approve()
    return isApproved
  } finally {
    const status = isApproved ? Status.approved : await page.whileBlocked(storedStatus(page))
    if (!(status >= Status.approved)) protocol.change(() => delete act.deftime)
    // While nobody can tell, the stored deadline may belong to an approved act.
    if (status < Status.approved) await quietly(page.whileBlocked(saving.savedata()))
  }
}

/** An answer may be lost although the protocol was approved. */
async function storedStatus({ protocol: { id, visit } }: ProtocolPage): Promise<number> {
  const reply = await quietly(post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, { visit }))
  return Number(reply?.res?.status)
}
