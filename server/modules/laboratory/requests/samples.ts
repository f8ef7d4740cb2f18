import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { numbered, once } from '#server/samples/records.ts'
import { type InstalledLift, largeCustomer, liftsByHouse } from '../../addresses/samples.ts'
import { assessmentTerms, conditionsOn, year } from '../../contracts/samples.ts'
import { sampleEngineerId, staffAs } from '../../staff/samples.ts'
import { Assessment, Status } from '../codes.ts'

// Days count from today, so that ids, links and statuses are the same on every day and only the dates move.

/** How many days ago a lift with this status was due for its tests, and how often that is the case. */
const stages = [
  { status: Status.notCreated, from: -60, to: 2, weight: 6 },
  { status: Status.new, from: 0, to: 3, weight: 1 },
  { status: Status.draft, from: 0, to: 8, weight: 2 },
  { status: Status.inWork, from: 0, to: 14, weight: 4 },
  { status: Status.onApproval, from: 3, to: 20, weight: 3 },
  { status: Status.approved, from: 7, to: 35, weight: 4 },
  { status: Status.sent, from: 14, to: 40, weight: 2 },
  { status: Status.published, from: 25, to: Infinity, weight: 60 },
  { status: Status.revoked, from: 45, to: Infinity, weight: 1 },
  { status: Status.cancelled, from: 45, to: Infinity, weight: 1 },
]

const statusFor = (random: Random, due: number) =>
  random.pick(
    stages
      .filter(({ from, to }) => from <= -due && -due <= to)
      .flatMap(({ status, weight }) => Array<number>(weight).fill(status)),
  )

interface Job {
  lift: InstalledLift
  due: number
  pstat: number
  sip: number
}

interface Order {
  cid: number
  aid: number
  tp: number
  received: number
  jobs: Job[]
}

/**
 * Requests 1 to 4, one of each kind, hold lifts 1 to 40, all the sample engineer's: ten a request, with the
 * statuses in the order of `stages`. So lift 4 is a periodic assessment in work, lift 24 a full one.
 */
function tour(): Order[] {
  const lifts = liftsByHouse(largeCustomer.id).flat()
  const { id: aid, cid } = assessmentTerms()[0]!
  return Object.values(Assessment).map((tp) => ({
    cid,
    aid,
    tp,
    received: -60,
    jobs: stages.map(({ status, from }, index) => ({
      lift: lifts[(tp - 1) * stages.length + index]!,
      due: status === Status.notCreated ? 1 : -from,
      pstat: status,
      sip: sampleEngineerId,
    })),
  }))
}

/** Under each contract a customer has his houses assessed two at a time; now and then one needs more than that. */
function everydayOrders(random: Random): Order[] {
  const testers = [sampleEngineerId, sampleEngineerId, ...staffAs('engineer')]
  const otherKinds = [Assessment.partial, Assessment.partial, Assessment.full, Assessment.examination]
  return assessmentTerms()
    .slice(1)
    .flatMap(({ id: aid, cid, start }) => {
      const order = (tp: number, houses: InstalledLift[][]): Order => {
        const received = random.whole(start, Math.min(start + year - 50, 0))
        const jobs = houses.flatMap((lifts) => {
          const due = received + random.whole(7, 45)
          const [pstat, tester] = [statusFor(random, due), random.pick(testers)]
          return lifts.map((lift) => ({ lift, due, pstat, sip: due > 20 ? 0 : tester }))
        })
        return { cid, aid, tp, received, jobs }
      }
      const houses = liftsByHouse(cid)
      const pairs = houses.flatMap((_, index) => (index % 2 ? [] : [houses.slice(index, index + 2)]))
      return [
        ...pairs.map((pair) => order(Assessment.periodic, pair)),
        ...(random.chance(45) ? [order(random.pick(otherKinds), [random.pick(houses)])] : []),
      ]
    })
    .sort((one, other) => one.received - other.received)
}

const orders = once(() => numbered([...tour(), ...everydayOrders(new Random(9))]))

const requestComments = ['Срочно, истекает срок', 'Выезд согласовать с диспетчерской', 'Оплата по факту']

export const sampleRequests = once(() => {
  const random = new Random(10)
  return orders().map(({ id, cid, aid, tp, received, jobs }) => {
    const dsing = sampleDay(received)
    const isAgreed = received < -6
    return {
      id,
      dsing,
      tp,
      cid,
      aid,
      agrid: conditionsOn(dsing, aid, tp).agrid,
      cnt: jobs.length,
      agid: isAgreed ? 5000 + id : 0,
      agdat: isAgreed ? sampleDay(received + 2) : '',
      comment: random.chance(10) ? random.pick(requestComments) : '',
    }
  })
})

const liftComments = ['Ключи у консьержа', 'Доступ по согласованию', 'Вход со двора']

export const sampleLifts = once(() => {
  const random = new Random(11)
  const [engineers, trainees, experts] = [staffAs('engineer'), staffAs('trainee'), staffAs('expert')]
  const jobs = numbered(
    orders().flatMap(({ id: zid, aid, tp, received, jobs }) => {
      const { price } = conditionsOn(sampleDay(received), aid, tp)
      return jobs.map((job, index) => ({ ...job, zid, tp, price, pnum: index + 1 }))
    }),
  )
  return jobs.map(({ id, lift, due, pstat, sip, zid, tp, price, pnum }) => {
    const day = sampleDay(due)
    const companion = (staff: number[]) => (sip ? staff[(lift.address + zid) % staff.length]! : 0)
    const isApproved = pstat >= Status.approved
    const pdate = isApproved ? sampleDay(due + 5) : ''
    return {
      id,
      zid,
      pnum,
      pstat,
      ...lift,
      mtn: day.slice(0, 7),
      plandat: due > 14 ? '' : day,
      sip,
      // With a second specialist, it is he who enters the readings. The sample engineer's open tasks have none, so that
      // he can finish them.
      sip2:
        sip === sampleEngineerId && !isApproved
          ? 0
          : companion(engineers.filter((engineer) => engineer !== sip)),
      trainee: zid % 9 === 0 ? companion(trainees) : 0,
      expr: tp === Assessment.examination ? companion(experts) : 0,
      price,
      comment: random.chance(6) ? random.pick(liftComments) : '',
      dop1: zid % 7 === 0 ? `ОДС-${(lift.address % 40) + 1}` : '',
      gost: lift.ystart >= 2020 ? 1 : 0,
      tdate: pstat >= Status.new ? day : '',
      pdate,
      prnum: isApproved ? `${id}/${pdate.slice(2, 4)}` : '',
      has_act: isApproved && random.chance(due < -60 ? 100 : 80) ? 1 : 0,
    }
  })
})
