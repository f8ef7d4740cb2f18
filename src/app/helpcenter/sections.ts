/** The knowledge base and the FAQ are one section used twice; this is all that differs. */
export const sections = {
  knowbase: {
    path: 'helpcenter/knowbase',
    title: 'База знаний',
    shortTitle: 'База знаний',
    newPage: 'статья',
    pagesHeading: 'Статьи',
    firstPage: 'Создать статью',
    editor: {
      title: 'Новая страница',
      titleLabel: 'Заголовок',
      titlePlaceholder: 'Заголовок *',
      bodyLabel: 'Текст статьи',
      startingBody: '',
      urlLabel: 'URL ссылка',
      files: 'helpcenter/files',
    },
  },
  faq: {
    path: 'helpcenter/faq',
    title: 'Вопросы и ответы',
    shortTitle: 'FAQ',
    newPage: 'Вопрос/Ответ',
    pagesHeading: 'Вопросы',
    firstPage: 'Создать вопрос & ответ',
    editor: {
      title: 'Новая вопрос и ответ',
      titleLabel: 'Вопрос',
      titlePlaceholder: 'Вопрос *',
      bodyLabel: 'Ответ',
      startingBody: '<p>Напишите ответ</p>',
      urlLabel: 'URL название',
      files: undefined,
    },
  },
}

/**
 * Follows the object above, so a new section widens the type by itself. The keys also form the
 * routes, as in /helpcenter/faq, while links are built from path; the two have to agree for links
 * to lead anywhere.
 */
export type SectionKey = keyof typeof sections

/**
 * Shared by the section screens and the editors as their first crumb.
 */
export const supportCrumb = { a: '#/helpcenter', n: 'Поддержка' }
