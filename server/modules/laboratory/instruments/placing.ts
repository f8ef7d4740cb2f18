/*
 * Serves the handing over of instruments: paging through their history, adding and changing
 * handovers, and filling in those that protocols imply. The records live in the issues table. Sent
 * fields are shaped into an issue and checked before they are stored; a new handover then closes
 * the open ones it replaces, whereas the edit and the fill here do not call for that.
 */
import {
  type Endpoint,
  type Firm,
  isRecord,
  numberOf,
  type SentRecord,
  takes,
  textOf,
  today,
} from '#server/authoring.ts'
import { documentOf } from '../protocols/documents.ts'
import { lifts } from '../requests/lifts.ts'
import { checkIssue, covers, holderName, issues, withdrawFromOthers } from './holders.ts'
import { notReturned } from './samples.ts'

const perPage = 5

const page = takes(['id', 'page'], ({ fields, firm }) => {
  const all = [...firm.table(issues).pointingAt('mid', numberOf(fields.id))]
  // Newest first, the higher id leading within a day; year-first dates sort correctly as text.
  all.sort((one, other) => other.dplace.localeCompare(one.dplace) || other.id - one.id)
  // Page 2 starts at index 5; a page of 0 or less is read as page 1.
  const first = (Math.max(numberOf(fields.page), 1) - 1) * perPage
  const res = all
    .slice(first, first + perPage)
    .map((issue) => ({ ...issue, dto: holderName(issue.dto, firm) }))
  return { count: all.length, res }
})

const sentIssue = ({ mid, dto, dplace, eplace, comment }: Partial<SentRecord>) => ({
  mid: numberOf(mid),
  dto: numberOf(dto),
  dplace: textOf(dplace) || today(),
  eplace: textOf(eplace) || notReturned,
  comment: textOf(comment),
})

const edit = takes(['id', 'mid', 'dto', 'dplace', 'eplace', 'comment'], ({ fields, firm }) => {
  const issue = sentIssue(fields)
  checkIssue(issue)
  return { ok: firm.table(issues).change(numberOf(fields.id), issue) !== undefined }
})

/** An instrument's card sends `mid`, the form for several instruments `mid_1`, `mid_2` and so on. */
const isInstrument = (name: string) => /^mid(_\d+)?$/.test(name)

const add: Endpoint = {
  handle({ fields, firm }) {
    const named = Object.keys(fields).filter((name) => isInstrument(name) && numberOf(fields[name]))
    // The Set drops an instrument that was sent twice. With none sent, first is undefined and
    // still makes one issue, which checkIssue then refuses for lack of an instrument.
    const [first, ...others] = new Set(named.map((name) => fields[name]))
    const handed = [first, ...others].map((mid) => sentIssue({ ...fields, mid }))
    // All are checked before the first is stored, so a refusal here leaves the table as it was.
    handed.forEach(checkIssue)
    // The issue is added first because withdrawFromOthers needs its id to spare it.
    for (const issue of handed) withdrawFromOthers(firm.table(issues).add(issue), firm)
    return { ok: true }
  },
  unknown: ({ fields }) =>
    Object.keys(fields)
      .filter((name) => !isInstrument(name) && !['dto', 'dplace', 'comment', 'limit'].includes(name))
      .map((name) => `field "${name}": a handover doesn't take it`),
}

/** Adds a missing handover: the tester of a protocol had its instruments on the day of the tests. */
function addFromProtocol(
  { id, sip: dto, tdate }: { id: number; sip: number; tdate: string },
  firm: Firm,
): void {
  const document = documentOf(firm, id)
  const used = isRecord(document) && isRecord(document.pribors) ? document.pribors : {}
  const table = firm.table(issues)
  // A list of { 31: true, 32: false } concerns 31 alone. The new record covers tdate for the same
  // holder, so a second run adds nothing.
  for (const mid of Object.keys(used)
    .filter((mid) => used[mid] === true)
    .map(Number))
    if (!table.pointingAt('mid', mid).some((issue) => issue.dto === dto && covers(issue, tdate)))
      table.add({ mid, dto, dplace: tdate, eplace: tdate, comment: `По протоколу ${id}` })
}

/** Here `mid` is the lowest status of the protocols to read. */
const quickFill = takes(['dplace', 'eplace', 'mid'], ({ fields, firm, job }) => {
  // Both ends of the period count, and the dates compare as text.
  const taken = [...firm.table(lifts)].filter(
    ({ pstat, tdate }) =>
      pstat >= numberOf(fields.mid) && tdate >= textOf(fields.dplace) && tdate <= textOf(fields.eplace),
  )
  for (const protocol of taken) addFromProtocol(protocol, firm)
  // The records are written by now: the steps just report progress, with fixed percentages.
  const steps = [
    { action: 'start' },
    { action: 'prepare', p: 30 },
    { action: 'prepare', p: 80, title: `Протоколов: ${taken.length}` },
    { action: 'finish' },
  ]
  return job({
    reply: (session) => ({ ok: true, session }),
    reports: (sid) => steps.map((step) => ({ cmd: 'formLabMagicPlace', sid, ...step })),
  })
})

export const placing = {
  'laboratory/measuring/place/info': page,
  'laboratory/measuring/place/inf': takes(['id'], ({ fields, firm }) => ({
    res: firm.table(issues).shown(numberOf(fields.id)),
  })),
  'laboratory/measuring/place/add': add,
  'laboratory/measuring/place/edit': edit,
  'laboratory/measuring/replace/auto': quickFill,
}
