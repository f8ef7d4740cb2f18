import { expose } from '#lib/registry.ts'
import { post, quietly, send } from '#lib/server/request.ts'
import { Assessment, Status } from '../../codes.ts'
import type { TestDocument } from '../document/document.ts'
import { Criticality } from '../document/requirements.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { type ProtocolRecord, protocols } from '../record.ts'
import { loadedHints } from '../tables/requirements/lists.ts'
import { linkByHints, repairDefects } from './repairs.ts'
import { zams } from './typed-texts.ts'

/** The old acts follow this parameter set, were written by testers up to this id, and end with this protocol. */
const [oldSet, lastTester, lastProtocol] = [3, 1010, 3644]

/** By tester: the texts without a requirement that have a hint, those that have none, and the number of such defects. */
const winf: Record<string, { www: string[]; wwwN: string[]; wwerr: number }> = {}

/** By protocol: the places of the defects whose hint is unknown. */
const unknownHints: Record<number, number[]> = {}

let current: OpenProtocol
/** The protocol whose page the walk is waiting for. */
let awaited: number | undefined

const defectHints = () => loadedHints(oldSet)?.filter(({ crit }) => Number(crit) === Criticality.def)

const read = async (id: number) =>
  (await quietly(post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id })))?.res

const save = (id: number, document: TestDocument) =>
  quietly(send(`${protocols}/edit`, { id, pdata: JSON.stringify(document) }))

/** Repairs the protocols from the first id up to, not including, the end; the first one in any case. */
async function addrid(id = 1, end = 0): Promise<void> {
  if (id <= 0) return
  const hints = defectHints()
  if (!hints) return console.info('No Hint')
  if (id % 50 === 0) console.info(id)
  const { ptp, rksid, sip, pdata } = (await read(id)) ?? {}
  const isOldAct =
    Number(ptp) === Assessment.periodic && Number(rksid) === oldSet && !(Number(sip) > lastTester)
  if (isOldAct && pdata?.act) {
    const before = JSON.stringify(pdata)
    for (const { text, hasHint } of repairDefects(pdata, hints)) note(String(sip), text, hasHint)
    if (JSON.stringify(pdata) !== before) await save(id, pdata)
  }
  await addridNext(id + 1, end)
}

const addridNext = async (id: number, end: number) =>
  id < end ? addrid(id, end) : console.info('Was Finished', winf)

function note(tester: string, text: string, hasHint: boolean): void {
  winf[tester] ??= { www: [], wwwN: [], wwerr: 0 }
  const texts = winf[tester][hasHint ? 'www' : 'wwwN']
  if (!texts.includes(text)) texts.push(text)
  winf[tester].wwerr++
}

/** Repairs the open protocol, and goes on with the page of the next one. */
async function retester(): Promise<void> {
  const { id, record, document, saving } = current
  if (id > lastProtocol) return console.info('Finish', unknownHints)
  const defects = document.act?.def
  if (record.ptp === Assessment.periodic && Array.isArray(defects) && defects.length) {
    const hints = defectHints()
    if (!hints) return console.info('No Hint')
    await quietly(saving.savedata(true))
    // A copy, so that a failed save leaves nothing on the page that would keep it from being left.
    const repaired: TestDocument = structuredClone(document)
    const unknown = linkByHints(repaired, hints)
    if (unknown.length) unknownHints[id] = unknown
    const reply = await save(id, repaired)
    if (reply && !reply.ok) return
    if (reply) {
      linkByHints(document, hints)
      // During a slow save the tables may have saved their defaults, without the repair.
      const isOvertaken =
        record.status < Status.onApproval && JSON.stringify(document) !== JSON.stringify(repaired)
      if (isOvertaken) await quietly(saving.savedata())
      saving.accept()
    }
  }
  await nextretester()
}

/** An id without a protocol is passed over: its page would offer to create one. */
async function nextretester(): Promise<void> {
  const from = current
  let id = from.id + 1
  while (id <= lastProtocol && !(await read(id))?.id) id++
  if (id > lastProtocol) return console.info('Finish', unknownHints)
  await quietly(from.saving.savedata(true))
  awaited = id
  location.hash = `#/laboratory/protocols/${id}`
}

/** An administrator starts these from the console, on the page of a protocol. */
export function offerFixUp(protocol: OpenProtocol): void {
  current = protocol
  expose('LabProt', { gotored: addrid, addrid, addridNext, zams, winf, retester, nextretester, unknownHints })
  const isAwaited = awaited === protocol.id
  awaited = undefined
  if (isAwaited) retester()
}
