/*
 * Answers with generated maintenance entries for a lift, built from its outId. The number of
 * entries is drawn first, then their days, then a fault for each, so changing the order of the
 * draws changes the data.
 */
import { russianDate, takes } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { times } from '#server/samples/records.ts'
import { protocolOf } from '../protocols.ts'

const faults = [
  ['Не закрываются двери кабины', 'Очищен порог, отрегулирован привод дверей'],
  ['Не работает кнопка вызова', 'Кнопка заменена'],
  ['Нет света в кабине', 'Заменена лампа'],
  ['Кабина останавливается не вровень с этажом', 'Отрегулирован тормоз'],
]

const period = 180

/** What the maintenance desk knows of the lift: its requests ("r") or the complaints about it ("c"). */
export const outinf = takes(['id', 'type'], (call) => {
  const { outId } = protocolOf(call).protocol
  // A lift without an outId gets an empty object, with no month count or list.
  if (!outId) return {}
  const random = new Random(outId)
  const count = call.fields.type === 'r' ? random.whole(3, 7) : random.whole(0, 1)
  // Days are counted back from today, so ascending order puts the newest entry first.
  const days = times(count, () => random.whole(1, period)).sort((one, other) => one - other)
  const dayText = (ago: number) => russianDate(sampleDay(-ago))
  return {
    month: days.filter((ago) => ago <= 30).length,
    from: dayText(period),
    to: dayText(0),
    list: days.map((ago) => {
      const [complaint, answer] = random.pick(faults)
      return { start: `${dayText(ago)} 10:20`, finish: `${dayText(ago)} 11:05`, complaint, answer }
    }),
  }
})
