/*
 * Reads protocols from the registry and brings them together with our server's data. `getFGIS`
 * fetches the drafts and merges in what our server knows of them; `impfid` walks through the
 * protocols page by page and hands their numbers and dates to our server. Both search through
 * `searchProtocols` but read a missing list differently: the first as a failure, the second as the
 * end of the pages.
 */
import { progressNotice } from '#lib/dialog/notice.ts'
import { confirmed } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import { longWork, post } from '#lib/server/request.ts'
import type { Draft } from '../../shared/drafts.ts'
import { FSASync } from '../connection/client.ts'
import { notConnected, RelayFailure, tryLater } from '../connection/failure.ts'
import { relayRuns, serverPath } from '../run.ts'

interface RegistryProtocol {
  id: number | string
  protocolNumber: string
  protocolDate: string
  customerName: string
}

/**
 * Resolves with `undefined` when the reply is empty or has no `items`.
 */
async function searchProtocols(data: object): Promise<RegistryProtocol[] | undefined> {
  const url = 'api/v1/rpi/common/showcases/get'
  return (await FSASync.send<{ items?: RegistryProtocol[] }>({ url, data }))?.items
}

/** The registry wants its record of the status whole. */
const draftStatus = {
  maleName: 'Черновик',
  masterId: '20',
  'FDM-54246': '23.10.2017 00:00:00',
  isActual: true,
  'FDM-56110': 0,
  averageName: 'Черновик',
  displayName: '20 Черновик',
  femaleName: 'Черновик',
  'FDM-54249': 'system',
  'FDM-54248': '23.10.2017 00:00:00',
  'FDM-1000129': 0,
  id: 20,
  name: 'Черновик',
}

const draftsSearch = {
  limit: 1000,
  offset: 0,
  protocolNumber: null,
  protocolDate: null,
  protocolSendDate: null,
  dataStatus: draftStatus,
  protocolRedacted: null,
  hardwareNumber: null,
  ALRegisterNumber: null,
  ALName: null,
  objectType: null,
  fullObjectName: null,
  statementDate: null,
  clientType: null,
  status: null,
  clientName: null,
  columns: [],
}

const numberAndDate = ({ id, protocolNumber, protocolDate }: RegistryProtocol) => ({
  id,
  prnum: protocolNumber,
  pdate: protocolDate,
})

/** The laboratory's drafts: those that our server knows with its own data, then the others. */
export async function getFGIS(): Promise<Draft[]> {
  if (!FSASync.isConnected()) throw new RelayFailure(notConnected, false)
  const items = await searchProtocols(draftsSearch)
  if (!items) throw new RelayFailure(tryLater, false)
  // With no drafts there are no ids to ask our server about.
  if (!items.length) return []
  // Our server splits the ids: `list` has the drafts it knows, `nf` the ids it doesn't. Either may
  // be missing or null.
  const { list, nf } = await post<{ list?: Draft[] | null; nf?: Draft['id'][] | null }>(
    `${serverPath}/getinfobyfid`,
    { list: items.map(({ id }) => id) },
    longWork,
  )
  // Ids are compared as text, since either side may hold numbers or strings. For an `nf` of 7 and
  // 9, where only 7 is among the items, one draft results: an id without an item is dropped.
  const unknown = (nf ?? []).flatMap((id) => items.find((item) => String(item.id) === String(id)) ?? [])
  return [
    ...(list ?? []),
    ...unknown.map((item) => ({ ...numberAndDate(item), cname: item.customerName, addr: '-' })),
  ]
}

const alone = relayRuns()

/** Sends the registry's protocols to our server page by page, which finds their ids by number and date. */
export const impfid = (drafts: ListFace<Draft>) =>
  alone(async (signedIn) => {
    const title = 'Связать протоколы с ФГИС по номеру и дате?'
    const text = 'Сервер получит список всех протоколов лаборатории во ФГИС и запишет их ID своим протоколам.'
    if (!(await confirmed({ title, text, visit: signedIn }))) return
    const notice = progressNotice('Связывание протоколов с ФГИС')
    try {
      // Only a page with nothing in it ends the loop, not a short one: after pages of 200, 200 and
      // 35 protocols the count is 435, and a fourth search finds the end.
      for (let offset = 0, count = 0; ; offset++) {
        notice.message(`Передано протоколов: ${count}`)
        const items = await searchProtocols({ limit: 200, offset })
        if (!items?.length) break
        // Awaited before the next search, so the count shown covers only pages that our server has
        // accepted.
        await post(
          `${serverPath}/impfid`,
          { list: items.map(numberAndDate) },
          { ...longWork, isChange: true },
        )
        count += items.length
      }
    } catch (failure) {
      // Closes the notice and passes the failure on. Pages already handed over are not taken back.
      notice.close()
      throw failure
    }
    notice.done()
    // Loads the drafts again, since our server may now know some that it didn't before.
    drafts.reload()
  })
