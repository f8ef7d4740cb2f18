/*
 * Draws three charts of lift work: failed clauses, progress by kind of assessment, and the daily
 * load of each specialist. All go through `chart`, which reads the period and the filters from the
 * call, joins each lift with its request and hands those that pass to a drawing function. The
 * drawing functions therefore see neither cancelled lifts nor lifts without a day.
 */
import { type Firm, isRecord, numberOf, Refusal, takes, textOf, type Value } from '#server/authoring.ts'
import { assessments, Status } from '../codes.ts'
import { documentOf } from '../protocols/documents.ts'
import { lifts } from '../requests/lifts.ts'
import { requests } from '../requests/requests.ts'

const filterKeys = ['cid', 'aid', 'owner', 'uowner', 'scid', 'prorab', 'sip'] as const

const day = 86_400_000
/**
 * Bounds the loop below: a period with a distant end stops after this many days, about ten years.
 */
const mostDays = 3660

/** The days of a year, of a month, or from one date to another. */
function daysOf(period: string): string[] {
  const [first = '', last = first] = period.split(' - ')
  const days: string[] = []
  // Dates are parsed and printed in UTC, so steps of 24 hours never skip or repeat a day. An
  // unreadable start skips the loop and ends in the refusal below.
  for (let time = Date.parse(first); !Number.isNaN(time) && days.length < mostDays; time += day) {
    const date = new Date(time).toISOString().slice(0, 10)
    // Cutting the date to the length of `last` lets a short period cover its whole span. For
    // '2024-02' both ends are '2024-02': the loop starts on 1 February, and 1 March, cut to
    // '2024-03', ends it after 29 days.
    if (date.slice(0, last.length) > last) break
    days.push(date)
  }
  if (!days.length) throw new Refusal(400, { title: 'Ошибка', mess: 'Период указан неверно' })
  return days
}

/** Every lift with its request's parties and its day: that of the tests, or else the planned one. */
const works = (firm: Firm) =>
  [...firm.table(lifts)].map((lift) => {
    const { cid = 0, aid = 0, tp = 0 } = firm.table(requests).find(lift.zid) ?? {}
    return { ...lift, cid, aid, tp, day: lift.tdate || lift.plandat }
  })

type Work = ReturnType<typeof works>[number]

/** A chart of the lifts that fall into the period and pass the filters. */
const chart = (draw: (found: Work[], asked: { firm: Firm; date: string; days: string[] }) => object) =>
  takes(['date', ...filterKeys], ({ fields, firm }) => {
    const date = textOf(fields.date)
    const days = daysOf(date)
    const within = new Set(days)
    const passes = (work: Work) =>
      filterKeys.every((key) => !fields[key] || work[key] === numberOf(fields[key]))
    const found = works(firm).filter(
      (work) => within.has(work.day) && work.pstat !== Status.cancelled && passes(work),
    )
    return draw(found, { firm, date, days })
  })

const membersOf = (value: Value | undefined): Value[] =>
  typeof value === 'object' && value ? Object.values(value) : []

/**
 * Joins the entries under `crit` and `def` of the act; a lift without a document or an act yields
 * an empty list.
 */
function findingsOf(firm: Firm, id: number) {
  const document = documentOf(firm, id)
  const act = isRecord(document) && isRecord(document.act) ? document.act : {}
  return [act.crit, act.def].flatMap(membersOf).filter(isRecord)
}

/** How many lifts fail each clause. */
export const problemsStat = chart((found, { firm, date }) => {
  // The set counts a lift once per clause: two findings on lift 7 and one on lift 9 make 2. The
  // text is that of the first finding met.
  const clauses = new Map<string, { text: string; lifts: Set<number> }>()
  for (const { id } of found)
    for (const { gost, text } of findingsOf(firm, id)) {
      const name = String(gost || 'Без ссылки на норматив')
      const clause = clauses.get(name) ?? { text: String(text), lifts: new Set() }
      clauses.set(name, clause)
      clause.lifts.add(id)
    }
  const data = [...clauses].map(([name, { text, lifts }]) => ({ name, value: lifts.size, text }))
  return { date, data: data.sort((one, other) => other.value - one.value) }
})

/**
 * Revoked lifts belong to no stage, so a kind that has nothing else still gets its name, with
 * zeros in the bars.
 */
const stages: Record<string, number[]> = {
  Запланировано: [Status.notCreated],
  'В работе': [Status.new, Status.draft, Status.inWork],
  'На утверждении': [Status.onApproval],
  Утверждено: [Status.approved, Status.sent, Status.published],
}

export const workProgress = chart((found) => {
  const kinds = Object.entries(assessments).filter(([kind]) => found.some(({ tp }) => tp === Number(kind)))
  const count = (kind: string, statuses: number[]) =>
    found.filter(({ tp, pstat }) => tp === Number(kind) && statuses.includes(pstat)).length
  return {
    names: kinds.map(([, name]) => name),
    resource: Object.entries(stages).map(([name, statuses]) => ({
      name,
      type: 'bar',
      stack: 'all',
      data: kinds.map(([kind]) => count(kind, statuses)),
    })),
  }
})

/**
 * Each line holds one number per day, zeros included, in the order of `days`. Lifts without a
 * specialist are left out.
 */
export const workloadOnStaff = chart((found, { firm, days }) => ({
  days,
  source: [...new Set(found.map(({ sip }) => sip))].filter(Boolean).map((sip) => {
    const own = found.filter((work) => work.sip === sip)
    return {
      name: firm.captionOf('system/users', sip),
      type: 'line',
      data: days.map((date) => own.filter((work) => work.day === date).length),
    }
  }),
}))
