/*
 * Writes requests for both desks: new ones from the add form, a new address for an open one, and
 * changes from the card. Changes to an existing request go through `openRequest` first, so a
 * closed request is refused before anything is written. After the table has changed, `announce`
 * pushes the row and the counters; it reads the stored row, so it has to come last.
 */
import {
  type Call,
  date,
  isTicked,
  now,
  numberOf,
  Refusal,
  type SentRecord,
  textOf,
} from '#server/authoring.ts'
import { announce, type Desk, type DeskRequest, openRequest } from './desk.ts'

type Sending = Call<Partial<SentRecord>>

/** A date and time of a form as the server writes it, with seconds. */
export const momentOf = (sent: SentRecord[string] | undefined) => {
  // `2024-03-05 14:30` has 16 characters and gets `:00`; a value of any other length is returned
  // as it was read.
  const moment = date().read(sent ?? '')
  return moment.length === 'YYYY-MM-DD HH:mm'.length ? `${moment}:00` : moment
}

export const callerOf = ({ fields }: Sending) => ({
  rtype: numberOf(fields.rtype),
  rrname: textOf(fields.rrname),
  rphone: textOf(fields.rphone),
})

/**
 * Gives the id only if the desk knows the address; the refusal carries the name of the form field
 * at fault.
 */
export function demandAddress(desk: Desk, { fields, firm }: Sending, field: string): number {
  const id = numberOf(fields[field])
  if (!desk.address(firm, id)) throw new Refusal(400, { title: 'Ошибка', mess: 'Не указан адрес', field })
  return id
}

export function addRequest<R extends DeskRequest>(
  desk: Desk<R>,
  call: Sending,
  values: Partial<R>,
): Readonly<R> {
  const table = desk.requests(call.firm)
  // One more than the highest number in use, or 1 in an empty table.
  const num = [...table].reduce((last, request) => Math.max(last, request.num), 0) + 1
  // The number and the adder come after the spread, so the passed values cannot replace them. An
  // empty start becomes the present moment.
  const request = table.add({ ...values, num, adder: call.uid, begindat: values.begindat || now() })
  announce(desk, call, 'add', request.id)
  return request
}

/** The add form: a new request, or with `edit` a new place for an open one. */
export function takeRequest<R extends DeskRequest>(
  desk: Desk<R>,
  call: Sending,
  place: Partial<R>,
  ofNew: Partial<R> = {},
) {
  const { fields, firm } = call
  if (fields.edit) {
    const { id } = openRequest(desk, firm, numberOf(fields.edit))
    // Only the place is changed; caller and complaint stay as they were, whatever the form says.
    desk.requests(firm).change(id, place)
    announce(desk, call, 'edit', id)
    return { ok: true, id, title: 'Адрес изменён' }
  }
  const told = { ...place, ...callerOf(call), complaint: textOf(fields.complaint).trim() }
  // Catches a form that is sent twice: an open request with the same place, caller and complaint
  // is returned with `was` instead of adding another. The start and the values of `ofNew` are not
  // compared.
  const isSame = (request: R) =>
    !request.enddat && Object.entries(told).every(([name, value]) => Reflect.get(request, name) === value)
  const same = [...desk.requests(firm)].find(isSame)
  if (same) return { ok: true, id: same.id, was: true }
  const { id, num } = addRequest(desk, call, { ...told, ...ofNew, begindat: momentOf(fields.begindat) })
  return { ok: true, id, title: `Заявка №${num} принята` }
}

export const cardFields = [
  'id',
  'address_id',
  'front',
  'tab_name',
  'complaint',
  'typecomplaint',
  'mechanic',
  'txtmechanic',
  'conveyed',
  'isClose',
  'enddat',
  'stopcode',
  'answer',
  'comments',
]

/** What only the card has; the form of a staff reply leaves it as it is. */
const assignment = ({ fields }: Sending) => ({
  complaint: textOf(fields.complaint),
  mechanic: numberOf(fields.mechanic),
  txtmechanic: numberOf(fields.mechanic) ? '' : textOf(fields.txtmechanic),
  conveyed: Number(isTicked(fields.conveyed)),
})

/** The closing fields are also sent while they are hidden, so they only count when the box is ticked. */
function closing({ fields, uid }: Sending) {
  if (!isTicked(fields.isClose)) return {}
  // The end may be typed in, while `closeTime` always records when the card was saved.
  const enddat = momentOf(fields.enddat) || now()
  return { enddat, stopcode: numberOf(fields.stopcode), closeBy: uid, closeTime: now() }
}

export function saveCard<R extends DeskRequest>(desk: Desk<R>, call: Sending, own: Partial<R> = {}) {
  const { fields, firm } = call
  const before = openRequest(desk, firm, numberOf(fields.id))
  // Later entries win, so `own` cannot override the shared fields. A new comment goes on a line of
  // its own below the earlier ones, and an empty one adds no line.
  desk.requests(firm).change(before.id, {
    ...own,
    ...(!fields.mcid && assignment(call)),
    ...closing(call),
    typecomplaint: numberOf(fields.typecomplaint),
    answer: textOf(fields.answer),
    comments: [before.comments, textOf(fields.comments).trim()].filter(Boolean).join('\n'),
  })
  announce(desk, call, 'edit', before.id)
  return { ok: true, id: before.id, title: 'Заявка сохранена' }
}
