/*
 * Defines the journal of orders on top of the shared journal settings, which bring the actions,
 * attachments and engineers' read right, and generates sample orders for it.
 */
import { attached, date, entity, reference, text } from '#server/authoring.ts'
import { journal } from './journal.ts'

const subjects = [
  'О назначении ответственного за учёт протоколов',
  'О проведении внутреннего аудита',
  'Об утверждении графика поверки средств измерений',
  'О направлении инженеров на обучение',
  'О вводе в действие руководства по качеству',
  'О назначении ответственного за охрану труда',
  'О проведении инвентаризации оборудования',
  'Об утверждении графика отпусков',
]

export const decree = entity({
  ...journal,
  path: 'registers/decree',
  fields: { dat: date(), num: text(), title: text(), comments: text(), respon: reference('system/users') },
  samples: {
    count: 260,
    // Date and number are settled before the record because the attachment repeats them: id 17 may
    // become `17-ОД` with the file `Приказ 17-ОД.pdf`. Days are drawn without regard to the id, so
    // numbers do not follow the dates.
    make(random, id) {
      const [dat, title] = [random.day(2017, 2027), random.pick(subjects)]
      const num = `${id}-${random.pick(['П', 'ОД', 'К'])}`
      return {
        dat,
        num,
        title,
        comments: random.chance(20) ? random.pick(['Под роспись', 'Отменяет прежний приказ']) : '',
        respon: random.whole(1, 60),
        ufiles: random.chance(70) ? [attached(`Приказ ${num}.pdf`, dat)] : [],
      }
    },
  },
})
