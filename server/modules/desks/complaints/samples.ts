/*
 * Generates forty sample complaints for a desk and holds the list of measures offered as typing
 * tips. Each complaint is placed on a generated lift or intercom and dated backwards from its
 * position, so that the last ones are recent and open while the earlier ones are answered and
 * closed.
 */
import { sampleDay } from '#server/samples/days.ts'
import { phone } from '#server/samples/people.ts'
import { Random } from '#server/samples/random.ts'
import { times } from '#server/samples/records.ts'
import type { DeskName } from '../codes.ts'
import { sampleIntercoms, sampleLifts } from '../served/samples.ts'

/**
 * Kept out of the grievance lists, so random picking can't produce it.
 */
const certificate = 99

const grievances: Record<DeskName, [type: number, text: string][]> = {
  maintenance: [
    [4, 'Лифт сильно шумит при движении, по ночам слышно в квартирах верхнего этажа.'],
    [2, 'В кабине вторую неделю горит одна лампа из трёх, кнопок не видно.'],
    [3, 'Между пятым и седьмым этажами кабину трясёт, пожилые жильцы боятся ездить.'],
    [30, 'В кабине треснуло зеркало, линолеум у порога отошёл.'],
    [1, 'Двери закрываются слишком быстро, с коляской не успеть войти.'],
  ],
  intercom: [
    [1, 'Домофон не открывает дверь из квартиры, приходится спускаться.'],
    [2, 'Не горит подсветка вызывной панели.'],
  ],
}

const names = [
  'Соколова Анна Петровна',
  'Громов Илья Сергеевич',
  'Белова Мария Ивановна',
  'Ершов Павел Олегович',
]

export const measures = [
  'Замена ламп освещения',
  'Регулировка привода дверей',
  'Смазка направляющих',
  'Замена вкладышей башмаков',
]

const count = 40
const open = 6

/** The last six are open: the newest has no answer yet, and the one before it asks for a certificate. */
export function sampleComplaints(desk: DeskName) {
  // Created anew in each call with the same argument, so both desks start from the same generator
  // state.
  const random = new Random(20)
  const units = desk === 'maintenance' ? sampleLifts() : sampleIntercoms()
  return times(count, (place) => {
    // Counts down to the newest: 39 for the first complaint and 0 for the last, which has number
    // 340.
    const left = count - 1 - place
    // Steps through the units three at a time and wraps round at the end, so neighbouring
    // complaints fall on different units when there are enough of them.
    const { id: lift, address_id, front, foreman } = units[(left * 3) % units.length]!
    const [typecomplaint, complaint] = left === 1 ? [certificate, ''] : random.pick(grievances[desk])
    // Open complaints lie one day apart and closed ones four: `left` 5 was received 5 days ago,
    // `left` 6 was received 24 days ago and `left` 39 was received 156 days ago. With four days to
    // answer, the one with `left` 5 was due yesterday.
    const received = -left * (left < open ? 1 : 4)
    return {
      ...{ lift, address_id, front, typecomplaint, complaint },
      num: 301 + place,
      begindat: sampleDay(received),
      resptime: sampleDay(received + 4),
      enddat: left < open ? '' : sampleDay(received + 2),
      agtp: 4,
      agname: random.pick(names),
      phone: phone(random),
      email: `resident${place + 1}@mail.example`,
      whoresponsible: left ? foreman : 0,
      answer: left < 2 ? '' : '<p>Ваше обращение рассмотрено. Проведена проверка, замечания устранены.</p>',
    }
  })
}
