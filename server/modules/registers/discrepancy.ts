/*
 * Defines the journal of nonconformities, from the finding through its cause and measures to the
 * verification. It builds on the shared journal settings. In the samples one flag decides whether
 * a case is closed, and the closing fields follow it together.
 */
import { attached, date, entity, reference, text } from '#server/authoring.ts'
import { person, shortName } from '#server/samples/people.ts'
import { journal } from './journal.ts'

/**
 * Finding, cause and measure are picked as one object, so that they fit each other.
 */
const cases = [
  {
    descrt: 'Протокол выдан без подписи технического руководителя',
    reason: 'Не проверен комплект документов перед выдачей',
    events: 'Ввести лист проверки комплекта',
  },
  {
    descrt: 'Просрочена поверка мегаомметра',
    reason: 'Прибор не внесён в график поверки',
    events: 'Сверить график с перечнем средств измерений',
  },
  {
    descrt: 'В журнале условий нет записи за день испытаний',
    reason: 'Замену отсутствующего инженера не назначили',
    events: 'Назначить замещающих приказом',
  },
  {
    descrt: 'Использована отменённая редакция методики',
    reason: 'Копия не изъята с рабочего места',
    events: 'Изъять копии, ознакомить персонал под роспись',
  },
]

/**
 * Lets `Date` carry over month ends: 30 days after 2026-01-20 is 2026-02-19. The local `date`
 * hides the imported field type inside this function.
 */
const later = (day: string, days: number) => {
  const date = new Date(day)
  date.setDate(date.getDate() + days)
  return date.toISOString().slice(0, 10)
}

export const discrepancy = entity({
  ...journal,
  path: 'registers/discrepancy',
  fields: {
    status: text(),
    dindf: date(),
    pindf: text(),
    descrt: text(),
    reason: text(),
    significance: text(),
    events: text(),
    respon: reference('system/users'),
    startdate: date(),
    enddate: date(),
    numb: text(),
    sidverif: reference('system/users'),
    comments: text(),
  },
  // The status is text, so it is compared as `'0'` for open and `'1'` for done, not as a number.
  initially: () => ({ status: '0' }),
  samples: {
    count: 120,
    make(random) {
      const found = random.day(2021, 2027)
      // Days compare as strings: `2026-08-31` sorts before `2026-09`, but `2026-09-01` sorts after
      // it. Findings from September 2026 on are closed only by chance; an open one keeps an empty
      // `enddate` and `numb` and a `sidverif` of 0.
      const isDone = found < '2026-09' || random.chance(30)
      return {
        ...random.pick(cases),
        status: isDone ? '1' : '0',
        dindf: found,
        pindf: shortName(person(random)),
        significance: random.pick(['Низкий', 'Средний', 'Средний', 'Высокий']),
        respon: random.whole(1, 60),
        startdate: later(found, 30),
        enddate: isDone ? later(found, random.whole(5, 40)) : '',
        numb: isDone ? random.pick(['Результативно', 'Результативно', 'Повторить через год']) : '',
        sidverif: isDone ? random.whole(1, 60) : 0,
        ufiles: random.chance(25) ? [attached('Акт о несоответствии.pdf', found)] : [],
      }
    },
  },
})
