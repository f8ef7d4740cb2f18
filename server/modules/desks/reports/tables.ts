/*
 * Turns a firm's lifts and their requests into report tables: a heading row, then rows that begin
 * with the same four naming columns. An exported function first narrows the lifts with `liftsFor`,
 * then adds its own columns, counting or listing requests through `requestsOf` where the report is
 * about requests. Dates are compared as text, which works because they are written year first.
 * Nothing here changes the firm's data.
 */
import { type Firm, numberOf, russianDate, type SentRecord, textOf } from '#server/authoring.ts'
import { RequestType } from '../codes.ts'
import { type LiftRequest, liftRequests } from '../lift-desk/requests.ts'
import { liftAddresses, servedLifts } from '../served/lifts.ts'

type Asked = Partial<SentRecord>

export type Table = (string | number)[][]

/** The served lifts that pass a report's filters. */
function liftsFor(firm: Firm, asked: Asked) {
  // A filter that comes to 0 lets every lift pass. The default of 0 serves lifts whose address is
  // not found: they have no `chief` or `ids`, so they fail as soon as one of these is asked for.
  const fits = (name: string, value = 0) => !numberOf(asked[name]) || numberOf(asked[name]) === value
  return [...firm.table(servedLifts)].filter(
    ({ actual, address_id, foreman, mechanic, client, agreement }) => {
      // These two belong to the address, not to the lift, and the filter named `contract` is
      // compared with the lift's `agreement`.
      const { chief, ids } = firm.table(liftAddresses).find(address_id) ?? {}
      const own = Object.entries({ chief, ids, foreman, mechanic, client, contract: agreement })
      return actual && own.every(([name, value]) => fits(name, value))
    },
  )
}

const heading = ['Адрес', 'Лифт', 'Рег. №', 'Механик']

type Lift = ReturnType<typeof liftsFor>[number]

const naming = (firm: Firm, { id, address_id, regnum, mechanic }: Lift) => [
  firm.captionOf(liftAddresses.path, address_id),
  firm.captionOf(servedLifts.path, id),
  regnum,
  firm.captionOf('system/users', mechanic),
]

/** The bounds are days or months. */
const requestsOf = (firm: Firm, { id }: Lift, start: string, end: string) =>
  firm
    .table(liftRequests)
    .pointingAt('lift', id)
    .filter(({ begindat }) => begindat >= start && begindat.slice(0, end.length) <= end)

/**
 * An empty moment counts as now, so a request that is still open has been running up to the
 * present.
 */
const timeOf = (moment: string) => (moment ? Date.parse(moment.replace(' ', 'T')) : Date.now())

export const problems = (firm: Firm, asked: Asked): Table => [
  [...heading, 'Заявок'],
  ...liftsFor(firm, asked).flatMap((lift) => {
    const { length } = requestsOf(firm, lift, textOf(asked.start), textOf(asked.end))
    // A lift without requests is left out even when the asked count is 0; otherwise reaching the
    // count is enough.
    return length && length >= numberOf(asked.count) ? [[...naming(firm, lift), length]] : []
  }),
]

const stops: number[] = [RequestType.plannedStop, RequestType.emergencyStop]

/** The lift runs again when a request is closed, so then only the type says that it stood. */
const isStop = ({ work, typecomplaint }: LiftRequest) => !work || stops.includes(typecomplaint)

export const downtime = (firm: Firm, asked: Asked): Table => [
  [...heading, 'Заявка', 'Поступила', 'Часов'],
  ...liftsFor(firm, asked).flatMap((lift) =>
    requestsOf(firm, lift, textOf(asked.start), textOf(asked.end)).flatMap((request) => {
      const { num, begindat, enddat } = request
      // Rounded before it is compared: with a count of 4, a stop of 4 h 20 min becomes 4 and is
      // left out, while 4 h 40 min becomes 5 and is listed.
      const hours = Math.round((timeOf(enddat) - timeOf(begindat)) / 3_600_000)
      const isLong = hours > numberOf(asked.count)
      return isStop(request) && isLong ? [[...naming(firm, lift), num, russianDate(begindat), hours]] : []
    }),
  ),
]

/** Every lift is looked after monthly, more thoroughly each quarter, and most of all once a year. */
export function plan(firm: Firm, asked: Asked): Table {
  // A period of `2024-03` gives 3 and one column; a bare `2024` leaves nothing after the slice,
  // gives 0 and so yields all twelve months.
  const month = Number(textOf(asked.period).slice(5))
  const months = month ? [month] : Array.from({ length: 12 }, (_, place) => place + 1)
  // The largest step that divides the turn wins, so the order 12, 6, 3, 1 matters. The turn is
  // month plus lift id, which spreads the yearly service over the lifts: lift 5 has ТО-12 in July
  // (12), ТО-6 in January (6), ТО-3 in April (9) and ТО-1 in February (7).
  const kindOf = (turn: number) => `ТО-${[12, 6, 3, 1].find((step) => turn % step === 0)}`
  return [
    [
      ...heading,
      ...months.map((one) => `${String(one).padStart(2, '0')}.${textOf(asked.period).slice(0, 4)}`),
    ],
    ...liftsFor(firm, asked).map((lift) => [
      ...naming(firm, lift),
      ...months.map((one) => kindOf(one + lift.id)),
    ]),
  ]
}

/**
 * The start serves as both bounds: `2024-03` keeps the requests whose first seven characters are
 * that month.
 */
export const consolidated = (firm: Firm, asked: Asked): Table => [
  [...heading, 'Заявок за месяц'],
  ...liftsFor(firm, asked).map((lift) => [
    ...naming(firm, lift),
    requestsOf(firm, lift, textOf(asked.start), textOf(asked.start)).length,
  ]),
]

/** A lift is examined every year, in the month of its last examination. */
export const forLaboratory = (firm: Firm, asked: Asked): Table => [
  [...heading, 'Прошлое освидетельствование'],
  ...liftsFor(firm, asked)
    .filter(({ examindate }) => examindate.slice(5, 7) === textOf(asked.month).slice(5))
    .map((lift) => [...naming(firm, lift), russianDate(lift.examindate)]),
]
