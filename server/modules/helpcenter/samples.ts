/*
 * Builds the starting records for help sections and devices from short lists. Ids are given in
 * list order, and the parents written in the lists are those ids, so inserting or moving a
 * category means adjusting the numbers that point at it and at those after it.
 */
import { sampleDay } from '#server/samples/days.ts'
import { numbered } from '#server/samples/records.ts'

/**
 * Position is the index in the entire list, which still orders siblings: Заявки gets 2 and
 * Протоколы 3 under parent 2.
 */
const categories = (list: [title: string, parent: number][]) =>
  numbered(list.map(([title, parent], position) => ({ title, parent, position })))

/**
 * Figures derive from the index: the fourth page gets day -30, hour 13, 211 views and 13 thanks.
 * Beyond six pages the thanks would turn negative, and beyond ten the hour would be malformed.
 */
const pages = (list: [parent: number, title: string, text: string, tags: string][]) =>
  numbered(
    list.map(([parent, title, text, tags], index) => ({
      parent,
      title,
      tags,
      html: `<p>${text}</p>`,
      user: 1,
      edate: `${sampleDay(-3 - index * 9)} 1${index}:25:00`,
      seen: 412 - index * 67,
      thank: 31 - index * 6,
      nothelp: index % 3,
    })),
  )

export const sectionSamples = {
  knowbase: {
    categories: categories([
      ['Начало работы', 0],
      ['Лаборатория', 0],
      ['Заявки', 2],
      ['Протоколы', 2],
      ['Диспетчерская', 0],
    ]),
    // A function, so the dates are reckoned when the samples are asked for and not at import.
    pages: () =>
      pages([
        [1, 'Первый вход в систему', 'Введите логин и пароль, которые выдал администратор.', 'вход,пароль'],
        [1, 'Как добавить сотрудника', 'Откройте список сотрудников и нажмите «Добавить».', 'сотрудники'],
        [3, 'Загрузка лифтов из таблицы', 'Откройте заявку и выберите файл со списком лифтов.', 'импорт'],
        [4, 'Подписание протокола', 'Проверьте протокол и выберите свой сертификат.', 'подпись'],
      ]),
  },
  faq: {
    categories: categories([
      ['Учётная запись', 0],
      ['Электронная подпись', 0],
      ['Оплата', 0],
    ]),
    pages: () =>
      pages([
        [1, 'Что делать, если забыт пароль?', 'Новый пароль выдаст администратор вашей компании.', 'пароль'],
        [2, 'Почему не виден сертификат?', 'Проверьте, что носитель подключён, а плагин установлен.', ''],
      ]),
  },
}

export const deviceSamples = numbered([
  { pname: 'ВА47-29', nt: 16, tp: 'C', tr: '160', sinn: 10, ts: 0.1, drange: '5–10' },
  { pname: 'ВА47-100', nt: 63, tp: 'D', tr: '1260', sinn: 20, ts: 0.1, drange: '10–20' },
  { pname: 'АЕ2046', nt: 25, tp: 'МД', tr: '300', sinn: 12, ts: 0.04, drange: '10–14', status: 1 },
  { pname: 'АП50Б', nt: 40, tp: 'МТ', tr: '400', sinn: 10, ts: 0.02, n_tp: 'М', n_tr: '140', status: 2 },
])
