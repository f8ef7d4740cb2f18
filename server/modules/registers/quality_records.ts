/*
 * Defines the register of quality records on top of the common journal and generates 340 sample
 * rows for it. Each row draws a title with its matching description, a date, a version and a
 * responsible user.
 */
import { attached, date, entity, reference, text } from '#server/authoring.ts'
import { journal } from './journal.ts'

/**
 * The key is the title of a record and the value its description; Object.entries keeps them as
 * pairs, so a drawn title cannot get the description of another.
 */
const documents = Object.entries({
  'Журнал учёта заявок': 'Регистрация обращений заказчиков лаборатории',
  'Протокол внутреннего аудита': 'Проверка соответствия требованиям системы менеджмента',
  'Журнал поверки средств измерений': 'Сроки и результаты поверки',
  'Лист ознакомления персонала': 'Ознакомление с документами системы менеджмента',
  'План корректирующих действий': 'Устранение выявленных несоответствий',
  'Протокол анализа со стороны руководства': 'Итоги работы лаборатории за период',
  'Журнал выдачи протоколов': 'Учёт протоколов, переданных заказчикам',
  'Программа обучения': 'Повышение квалификации инженеров',
})

export const qualityRecords = entity({
  ...journal,
  path: 'registers/quality_records',
  fields: {
    dat: date(),
    title: text(),
    vrs: text(),
    description: text(),
    comments: text(),
    respon: reference('system/users'),
  },
  samples: {
    count: 340,
    make: (random) => {
      // One pick yields both texts; two separate picks would mix them.
      const [title, description] = random.pick(documents)
      // Drawn once and kept, because the attachment must bear the same date as the record.
      const dat = random.day(2018, 2026)
      return {
        dat,
        title,
        vrs: `${random.whole(1, 5)}.${random.whole(0, 9)}`,
        description,
        comments: random.chance(25)
          ? random.pick(['Хранится в архиве', 'Действует до замены', 'На согласовании'])
          : '',
        respon: random.whole(1, 60),
        ufiles: random.chance(40) ? [attached(`${title}.pdf`, dat)] : [],
      }
    },
  },
})
