import type { Fields } from '#lib/server/fields.ts'
import { post, quietly } from '#lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { setDeadline } from '../../document/act/partial.ts'
import { isRecord } from '../../document/document.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/**
 * Only the act of a partial inspection names one. Where the protocol has no date yet, a stored one is left over from an
 * approval that was broken off.
 */
export const lacksDeadline = ({ record, document: { act } }: OpenProtocol): boolean =>
  record.mname === 'chast1' && isRecord(act) && !(act.deftime && record.pdate)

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
  if (!lacksDeadline(protocol)) return approve()
  let isApproved = false
  try {
    await page.whileBlocked(saveDeadline(protocol, pdate))
    isApproved = await approve()
    return isApproved
  } finally {
    if (!isApproved) await page.whileBlocked(takeDeadlineBack(protocol))
  }
}

export function saveDeadline(protocol: OpenProtocol, pdate: Fields[string]): Promise<void> {
  protocol.change(({ act }) => {
    if (!act) return
    delete act.deftime
    setDeadline(act, String(pdate || protocol.record.pdate))
  })
  return protocol.saving.savedata()
}

/** Does nothing when the protocol was approved although the answer was lost. */
export async function takeDeadlineBack(protocol: OpenProtocol): Promise<void> {
  const status = await storedStatus(protocol)
  if (!(status >= Status.approved)) protocol.change(({ act }) => delete act?.deftime)
  // While nobody can tell, the stored deadline may belong to an approved act.
  if (status < Status.approved) await quietly(protocol.saving.savedata())
}

async function storedStatus({ id, visit }: OpenProtocol): Promise<number> {
  const reply = await quietly(post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, { visit }))
  return Number(reply?.res?.status)
}
