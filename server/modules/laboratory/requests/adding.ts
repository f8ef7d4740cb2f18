/*
 * Puts lifts into a request in three ways: from a form, as a duplicate within the same request, or
 * as copies from another request. They all end in `appendLifts`, which numbers the lifts and fills
 * in missing prices. The key lists decide what a copy carries over; what they don't name, such as
 * the protocol's status, stays behind.
 */
import { type Firm, isTicked, numberOf, Refusal, takes, textOf, type Values } from '#server/authoring.ts'
import { addressIdOf } from '../../addresses/resolve.ts'
import { Status } from '../codes.ts'
import { lifts } from './lifts.ts'
import { requestOf } from './requests.ts'

type Key = keyof typeof lifts.fields

/**
 * `satisfies` checks the names against the lift's fields but keeps them literal, so `takes` and
 * `lifts.fields[key]` know exactly which keys are meant.
 */
const formKeys = [
  ...['front', 'idnum', 'mtn', 'ltp', 'scid', 'prorab', 'owner', 'factory', 'gp', 'speed', 'stops', 'ystart'],
  ...['comment', 'dop1', 'dop2', 'dop3', 'dopn'],
] as const satisfies Key[]

/** What belongs to the lift itself, and not to one assessment of it. */
const lastingKeys: Key[] = [
  ...formKeys.filter((key) => key !== 'mtn'),
  ...(['address', 'uowner', 'freq', 'grounding', 'maindrive', 'door', 'mr', 'has_lp'] as const),
]

/**
 * Carried over by a duplicate, which stays in its request, but not by clones into another request.
 */
const planKeys: Key[] = ['mtn', 'plandat', 'sip', 'sip2', 'trainee', 'expr', 'price']

const picked = (lift: Values, keys: Key[]) => Object.fromEntries(keys.map((key) => [key, lift[key] ?? null]))

export const liftsIn = (firm: Firm, zid: number) => firm.table(lifts).pointingAt('zid', zid)

/** What a lift costs under the request's agreement or, without one, its contract. */
function agreedPrice(firm: Firm, zid: number): number {
  const { tp, aid, agrid }: Values = firm.table('laboratory/requests').find(zid) ?? {}
  // The first record found supplies the price, so an agreement hides the contract even where its
  // own price is empty.
  const { price_per, price_cht, price_full, price_sur }: Values =
    firm.table('customers/contracts/agreement').find(Number(agrid)) ??
    firm.table('customers/contracts').find(Number(aid)) ??
    {}
  // `tp` counts from 1: 2 picks `price_cht`. A missing or unknown type gives 0.
  return Number([price_per, price_cht, price_full, price_sur][Number(tp) - 1] ?? 0)
}

/** Adds lifts without protocols at the end of a request. Those without a price get the agreed one. */
export function appendLifts(firm: Firm, zid: number, added: Values[]): number[] {
  // Goes by the highest number and not by the count, because numbers may have gaps: after 1, 2 and
  // 5 come 6 and 7. The 0 makes an empty request start at 1.
  const last = Math.max(0, ...liftsIn(firm, zid).map(({ pnum }) => pnum))
  const price = agreedPrice(firm, zid)
  return added.map(
    (lift, place) =>
      firm.table(lifts).add({ ...lift, price: Number(lift.price) || price, zid, pnum: last + place + 1 }).id,
  )
}

const wrong = (field: string, mess: string) => new Refusal(400, { title: 'Ошибка', mess, field })

export const addLift = takes(
  ['zid', 'address', 'dd-address', 'ignorindn', ...formKeys],
  ({ fields, firm }) => {
    const { id: zid } = requestOf(firm, fields.zid)
    const [address, idnum] = [textOf(fields.address).trim(), textOf(fields.idnum).trim()]
    if (!address) throw wrong('address', 'Укажите адрес установки')
    // The tick skips both checks, so a lift may then be added without a number or with one that
    // the request already has.
    if (!isTicked(fields.ignorindn)) {
      if (!idnum) throw wrong('idnum', 'Укажите регистрационный или заводской номер')
      if (liftsIn(firm, zid).some((lift) => lift.idnum === idnum))
        throw wrong('idnum', 'Лифт с таким номером уже есть в заявке')
    }
    // Fields that weren't sent are read as empty text. The trimmed number and the resolved address
    // are put over these values below, so the number is stored as it was compared.
    const values = Object.fromEntries(formKeys.map((key) => [key, lifts.fields[key].read(fields[key] ?? '')]))
    const [id] = appendLifts(firm, zid, [
      { ...values, idnum, address: addressIdOf(firm, address, fields['dd-address']) },
    ])
    return { ok: true, id, title: 'Лифт добавлен' }
  },
)

/**
 * Keeps the plan and the lift's own price; a price of 0 is replaced by the agreed one.
 */
export const duplicateLift = takes(['id'], ({ fields, firm }) => {
  const lift = firm.table(lifts).find(numberOf(fields.id))
  if (!lift) throw new Refusal(404, { title: 'Ошибка', mess: 'Лифт не найден' })
  const [id] = appendLifts(firm, lift.zid, [picked(lift, [...lastingKeys, ...planKeys])])
  return { ok: true, id }
})

/** Lifts whose numbers the request already has are left out; with `from`, so are those without a protocol. */
export const cloneLifts = takes(['id', 'tp', 'cid', 'request', 'from'], ({ fields, firm }) => {
  const { id } = requestOf(firm, fields.id)
  if (!numberOf(fields.request)) throw wrong('request', 'Выберите заявку')
  // Choosing the request itself as the source leaves nothing to copy, since all its numbers are
  // known.
  const known = new Set(liftsIn(firm, id).map(({ idnum }) => idnum))
  const copied = liftsIn(firm, requestOf(firm, fields.request).id).filter(
    ({ idnum, pstat }) => !known.has(idnum) && (!isTicked(fields.from) || pstat >= Status.new),
  )
  if (!copied.length) throw wrong('request', 'В выбранной заявке нет лифтов, которые можно скопировать')
  // The copies carry no price, so they get the one agreed for the receiving request.
  appendLifts(
    firm,
    id,
    copied.map((lift) => picked(lift, lastingKeys)),
  )
  return { ok: true, title: `Скопировано лифтов: ${copied.length}` }
})
