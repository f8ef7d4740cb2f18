/*
 * Presents the lifts of all requests as tasks and prints their QR labels. Listing and editing pass
 * the call on to the routes of the lifts entity, with the filters rewritten before the one and a
 * fresh count pushed after the other. Labels take two calls: the first keeps a page and answers
 * with its id, the second brings that id as `sessID` and gets the page.
 */
import qrcode from 'qrcode-generator'
import {
  type Call,
  type Endpoint,
  escaped,
  type Firm,
  listOf,
  recordOf,
  type Sent,
  storedFile,
  takes,
  textOf,
} from '#server/authoring.ts'
import { counters } from './counters.ts'
import { lifts } from './lifts.ts'

/**
 * The `!` holds as long as `lifts` declares both the `list` and `edit` actions.
 */
const ofLifts = (firm: Firm, action: 'list' | 'edit') => firm.routes.get(`${lifts.path}/${action}`)!

/** The client's links filter by a specialist's id; "-" means no specialist and "--" no date. */
function understood(column: string, filter: Sent): Sent {
  const { type, filter: typed } = recordOf(filter)
  const text = type === 'contains' ? textOf(typed) : ''
  // A set compares whole values, so 2 does not find 12 as `contains` would.
  if (column === 'sip' && /^\d+$/.test(text)) return { filterType: 'set', values: [text] }
  if ((column === 'sip' && text === '-') || (column === 'plandat' && text === '--')) return { type: 'blank' }
  return filter
}

/** The tasks are the lifts of all requests. */
export const listTasks: Endpoint = {
  handle(call) {
    const filters = Object.entries(recordOf(call.fields.filterModel))
    const filterModel = Object.fromEntries(
      filters.map(([column, filter]) => [column, understood(column, filter)]),
    )
    return ofLifts(call.firm, 'list').handle({ ...call, fields: { ...call.fields, filterModel } })
  },
  unknown: (request) => ofLifts(request.firm, 'list').unknown(request),
}

export const editTask: Endpoint = {
  handle(call) {
    const reply = ofLifts(call.firm, 'edit').handle(call)
    // Counted after the edit, so that the number already reflects the new date.
    if (call.fields.field === 'plandat') call.push({ cmd: 'NullPlan', c: counters(call).nullplan }, call.uid)
    return reply
  },
  unknown: (request) => ofLifts(request.firm, 'edit').unknown(request),
}

function label({ firm }: Pick<Call, 'firm'>, id: string): string {
  const lift = firm.table(lifts).shown(Number(id))
  if (!lift) return ''
  const code = qrcode(0, 'M')
  code.addData(`p:${lift.id}`)
  code.make()
  const caption = escaped(`${lift.address_txt}, подъезд ${lift.front}, лифт ${lift.idnum}`)
  return `<figure style="display: inline-block; width: 5cm">${code.createSvgTag(6, 24)}<figcaption>${caption}</figcaption></figure>`
}

/** Makes a printable page of codes, and returns it by its id. */
export const qrCodes = takes(['list', 'sessID'], (call) => {
  if (call.fields.sessID) return storedFile(call.firm, textOf(call.fields.sessID))
  const labels = listOf(call.fields.list).map((id) => label(call, id))
  // An id without a lift gives an empty label; if all are empty, no file is kept.
  if (!labels.some(Boolean)) return {}
  const page = `<!doctype html><meta charset="utf-8"><title>QR коды</title>${labels.join('')}`
  return { id: call.firm.files.keep('qr.html', Buffer.from(page)) }
})
