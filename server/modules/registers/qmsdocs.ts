/*
 * Fills the register of quality documents with a fixed history of editions. Each pair of name and
 * code is expanded into six editions, whose dates, state and comment follow from the document's
 * place in the list and the edition number. The entity takes its common behaviour from journal and
 * uses these rows as samples.
 */
import { attached, date, entity, text } from '#server/authoring.ts'
import { journal } from './journal.ts'

const documents = Object.entries({
  'Руководство по качеству': 'РК-01',
  'Политика в области качества': 'ПК-01',
  'Управление документацией': 'ДП-01',
  'Управление записями': 'ДП-02',
  'Внутренний аудит': 'ДП-03',
  'Управление несоответствиями': 'ДП-04',
  'Управление рисками': 'ДП-05',
  'Работа с жалобами и апелляциями': 'ДП-06',
  'Подготовка и допуск персонала': 'ДП-07',
  'Управление оборудованием': 'ДП-08',
  'Анализ со стороны руководства': 'ДП-09',
  'Рабочая инструкция по испытаниям лифтов': 'РИ-01',
})

/** Every document has a new edition each second year; the newest edition of the last one is still to come. */
const editions = documents.flatMap(([dname, code], place) => {
  // The last document is at its fifth edition, the others at their sixth.
  const current = place === documents.length - 1 ? 5 : 6
  return [1, 2, 3, 4, 5, 6].map((edition) => {
    // Edition 1 falls in 2016 and edition 6 in 2026.
    const year = 2014 + edition * 2
    // The place gives the month, so the twelve documents fill the year; a thirteenth would produce
    // the invalid month 13.
    const month = String(place + 1).padStart(2, '0')
    const signdate = `${year}-${month}-12`
    // Here press is "9" for a replaced edition, "5" for the current one and "0" for a later one.
    // РИ-01 edition 6 is thus "0", signed 2026-12-12 and starting 2027-02-01.
    return {
      press: edition < current ? '9' : edition > current ? '0' : '5',
      dname,
      numb: `${code}-${year}, ред. ${edition}`,
      signdate,
      startdate: edition > current ? '2027-02-01' : `${year}-${month}-20`,
      comments: edition < current ? `Заменён редакцией ${edition + 1}` : '',
      ufiles: [attached(`${code} ред. ${edition}.pdf`, signdate)],
    }
  })
})

export const qmsdocs = entity({
  ...journal,
  path: 'registers/qmsdocs',
  fields: {
    press: text(),
    dname: text(),
    numb: text(),
    signdate: date(),
    startdate: date(),
    comments: text(),
  },
  samples: editions,
})
