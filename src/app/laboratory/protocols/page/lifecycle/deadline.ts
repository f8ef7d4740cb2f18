import type { Fields } from '#lib/server/fields.ts'
import { post, quietly } from '#lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { deadlineFrom } from '../../document/act/partial.ts'
import { isRecord } from '../../document/document.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/**
 * Only the act of a partial inspection names one. A stored one may belong to another date: to that of an approval which
 * was broken off or taken back.
 */
export const lacksDeadline = ({ record, document: { act } }: OpenProtocol): boolean =>
  record.mname === 'chast1' && isRecord(act) && (!record.pdate || act.deftime !== deadlineFrom(record.pdate))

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
  const deftime = deadlineFrom(String(pdate || protocol.record.pdate))
  protocol.change(({ act }) => Object.assign(act ?? {}, { deftime }))
  return protocol.saving.savedata()
}

/** It stays where the protocol may have been approved although the answer was lost. The next approval looks at it. */
export async function takeDeadlineBack(protocol: OpenProtocol): Promise<void> {
  if (!((await storedStatus(protocol)) < Status.approved)) return
  protocol.change(({ act }) => delete act?.deftime)
  await quietly(protocol.saving.savedata())
}

async function storedStatus({ id, visit }: OpenProtocol): Promise<number> {
  const reply = await quietly(post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, { visit }))
  return Number(reply?.res?.status)
}
