/*
 * Makes sample requests for the lift and intercom desks, and the appeals and staff replies that go
 * with the lift requests. `request` builds the part that both desks share from a place in a
 * timeline, and the two request lists add the lift or intercom and its address. Appeals and
 * replies pick lift requests by their distance from the end, so a change to the timeline or to the
 * order also changes what they are about.
 */
import { person, phone } from '#server/samples/people.ts'
import { Random } from '#server/samples/random.ts'
import { numbered, once, times } from '#server/samples/records.ts'
import { staffAs } from '../../staff/samples.ts'
import { Caller, ReplyStatus, RequestType, rejectedAppeal } from '../codes.ts'
import { sampleIntercoms, sampleLifts } from '../served/samples.ts'
import { sampleMoment } from '../time.ts'

/**
 * The last element is 0 when the lift stands because of the fault; left out, it is read as 1, the
 * lift works.
 */
type Story = [typecomplaint: number, complaint: string, answer: string, stopcode: number, work?: 0]

const stuck: Story = [
  RequestType.stuck,
  'Застрял пассажир между 5 и 6 этажами',
  'Пассажир освобождён, замок отрегулирован',
  3,
  0,
]

const liftStories: Story[] = [
  [RequestType.technical, 'Не закрываются двери на первом этаже', 'Очищен порог', 4, 0],
  [RequestType.technical, 'Не работает кнопка вызова на 7 этаже', 'Заменена кнопка', 6],
  [RequestType.link, 'Нет связи с диспетчером из кабины', 'Восстановлена линия связи', 8],
  [RequestType.notTechnical, 'Не горит свет в кабине', 'Заменён светильник', 9],
  [RequestType.plannedStop, 'Замена тяговых канатов по графику', 'Канаты заменены', 7, 0],
  [RequestType.technical, 'Сильный стук при движении вверх', 'Отрегулированы башмаки кабины', 7],
  [RequestType.droppedObject, 'Ключи упали в шахту', 'Ключи возвращены владельцу', 0],
  [RequestType.technical, 'Кабина останавливается ниже этажа', 'Настроен датчик точной остановки', 5],
  [RequestType.emergencyStop, 'Лифт стоит, запах гари из машинного помещения', 'Заменён контактор', 5, 0],
  [RequestType.replacement, 'Замена ремня привода дверей', 'Ремень заменён', 2],
  [RequestType.other, 'Скрип дверей при открывании', 'Смазаны направляющие', 2],
]

const intercomStories: Story[] = [
  [RequestType.technical, 'Не работает домофон', 'Заменён блок вызова', 4],
  [RequestType.technical, 'Не притягивает магнит', 'Отрегулирован замок', 3],
  [RequestType.link, 'Не работает трубка', 'Заменена трубка', 5],
  [RequestType.notTechnical, 'Нужен магнитный ключ', 'Ключ выдан', 1],
  [RequestType.replacement, 'Не работает доводчик', 'Доводчик заменён', 2],
]

/**
 * The first request gets this number plus one, 1201.
 */
const firstNumber = 1200

/**
 * Both are counts of requests, not times.
 */
interface Timeline {
  closed: number
  open: number
}

/** Closed requests over the last months, then the open ones of the last hours; the last is the newest. */
function request(random: Random, place: number, { closed, open }: Timeline, story: Story, mechanic: number) {
  // The fifth element is not taken here, since only lift requests have `work`.
  const [typecomplaint, complaint, answer, stopcode] = story
  const isOpen = place >= closed
  // Counts down to 1 for the newest request.
  const left = closed + open - place
  // Age in minutes. The newest open request is 1 * 47 - 24 = 23 minutes old, and the oldest of 24
  // is 1104. Closed ones are 190 minutes apart with at most 150 added, so the random part cannot
  // change their order.
  const minutes = isOpen ? left * 47 - 24 : left * 190 + random.whole(0, 150)
  // Fewer minutes ago means later, so a job ends 35 to 170 minutes after it began. For an open
  // request the result is dropped below; its end could even lie in the future.
  const enddat = sampleMoment(minutes - random.whole(35, 170))
  const caller = person(random, 60)
  // The three newest have not been passed on yet, and so have no mechanic.
  const conveyed = left > 3 ? 1 : 0
  return {
    num: firstNumber + place + 1,
    begindat: sampleMoment(minutes),
    rtype: random.pick([Caller.resident, Caller.resident, Caller.dispatchOffice, Caller.customer]),
    rrname: `${caller.name} ${caller.oname}`,
    rphone: phone(random),
    typecomplaint,
    complaint,
    conveyed,
    mechanic: conveyed ? mechanic : 0,
    adder: random.pick(staffAs('dispatcher')),
    comments: place % 6 ? '' : 'Просят перезвонить после выполнения',
    ...(!isOpen && {
      enddat,
      answer,
      stopcode,
      closeBy: random.pick(staffAs('dispatcher')),
      closeTime: enddat,
    }),
  }
}

const liftTimeline = { closed: 400, open: 24 }

/** The newest request is that of a passenger who is still stuck in lift 1, which has had four requests before. */
export const sampleLiftRequests = once(() => {
  const random = new Random(20)
  // Lift 1 is kept out of the random choice, so that it gets only the requests given to it on
  // purpose.
  const served = sampleLifts().filter(({ actual, id }) => actual && id > 1)
  const count = liftTimeline.closed + liftTimeline.open
  return numbered(
    times(count, (place) => {
      const isNewest = place === count - 1
      const isClosed = place < liftTimeline.closed
      // Places 99, 199, 299 and 399 are the four earlier requests of lift 1, and place 423 is the
      // newest.
      const lift = isNewest || (isClosed && place % 100 === 99) ? sampleLifts()[0]! : random.pick(served)
      // Among the closed requests every 17th, from place 0, is a stuck passenger. `liftStories`
      // has no such story, so of the open requests only the newest is one.
      const isStuck = isNewest || (isClosed && place % 17 === 0)
      const story = isStuck ? stuck : liftStories[place % liftStories.length]!
      const made = request(random, place, liftTimeline, story, lift.mechanic)
      return {
        ...made,
        address_id: lift.address_id,
        front: lift.front,
        lift: lift.id,
        work: isClosed ? 1 : (story[4] ?? 1),
        outtime: (isStuck && made.enddat) || '',
        ids_num: made.rtype === Caller.dispatchOffice ? String(5000 + (place % 300)) : '',
      }
    }),
  )
})

const intercomTimeline = { closed: 150, open: 12 }

export const sampleIntercomRequests = once(() => {
  const random = new Random(21)
  const served = sampleIntercoms().filter(({ status }) => !status)
  return numbered(
    times(intercomTimeline.closed + intercomTimeline.open, (place) => {
      // Place 150 is the first open request; it goes to the first served intercom, which is
      // therefore sure to have one open.
      const { id, address_id, front, mechanic, flatStart, flatEnd } =
        place === intercomTimeline.closed ? served[0]! : random.pick(served)
      // The flat lies within the range that the intercom serves, and the code below starts with
      // it.
      const flat = String(random.whole(Number(flatStart), Number(flatEnd)))
      const story = intercomStories[place % intercomStories.length]!
      return {
        ...request(random, place, intercomTimeline, story, mechanic),
        ...{ address_id, front, flat },
        intercom: id,
        cod: `${flat}К${random.whole(1000, 9999)}`,
      }
    }),
  )
})

/**
 * Place 1 is the newest request. Places 4 to 24 are open and already passed on, which is why
 * appeals and replies use 4 to 9.
 */
const fromEnd = (place: number) => sampleLiftRequests().at(-place)!

/** One taken, one rejected, two waiting. */
export const sampleAppeals = once(() => {
  const [taken, repeated] = [fromEnd(6), fromEnd(4)]
  const fromResident = { tp: Caller.resident, work: 1 }
  // The state follows from the fields: a taken appeal has the `rid` and number of its request, a
  // rejected one has `rejectedAppeal` as its number, and waiting ones have neither.
  return [
    {
      ...fromResident,
      lift: taken.lift,
      rid: taken.id,
      num: taken.num,
      complaint: taken.complaint,
      name: taken.rrname,
      creatdat: taken.begindat,
    },
    {
      ...fromResident,
      lift: 3,
      num: rejectedAppeal,
      complaint: 'Не работает свет на лестнице',
      comment: 'Не относится к лифту',
      name: 'Олег',
      creatdat: sampleMoment(130),
    },
    {
      tp: Caller.dispatchOffice,
      lift: repeated.lift,
      complaint: 'Жители повторно жалуются на лифт',
      name: 'Диспетчер ОДС',
      creatdat: sampleMoment(4),
    },
    {
      ...fromResident,
      lift: 2,
      complaint: 'Лифт дёргается при остановке на 9 этаже',
      name: 'Анна Сергеевна',
      talkMe: 'anna_s',
      creatdat: sampleMoment(1),
    },
  ]
})

/** One is used, and two wait: one about a finished job, one about a job that continues. */
export const sampleReplies = once(() => {
  // The minutes must be fewer than the age of the request, or the reply would come before it: the
  // request at place 9 is 9 * 47 - 24 = 399 minutes old, and its reply 300.
  const reply = (place: number, answer: string, minutes: number) => ({
    rid: fromEnd(place).id,
    staff: fromEnd(place).mechanic,
    answer,
    creatdat: sampleMoment(minutes),
  })
  return [
    { ...reply(9, 'Выехал на адрес', 300), status: ReplyStatus.used },
    reply(7, 'Нужна запчасть, буду завтра к 10:00', 9),
    { ...reply(5, 'Неисправность устранена, лифт запущен', 3), fin: 1 },
  ]
})
