/*
 * Lists the messages that users have sent and opens one in a dialog, where its status and comment
 * can be changed. A double click on a row hands its id to the dialog, which draws the letter into
 * a placeholder among its fields. List and dialog refer to each other, so `saved` names the list
 * inside a function, as the list is declared later.
 */
import { html, render } from 'lit-html'
import { codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { facts } from '#lib/record/fact-list.ts'
import * as fact from '#lib/record/facts.ts'
import { plainText, sanitised } from '#lib/text/sanitised.ts'

/** What a user of an installation has written to the maker. */
type Feedback = {
  id: number | string
  name?: string
  phone?: string
  email?: string
  html?: string
}

const path = 'LicenseView/feedback'

const icons = codeTable({
  0: { label: 'Не просмотрено', icon: 'fas fa-envelope fa-fade', color: 'text-danger' },
  1: { label: 'Просмотрено', icon: 'far fa-envelope-open', color: 'text-body-tertiary' },
  2: { label: 'В работе', icon: 'fas fa-cog fa-spin', color: 'text-info' },
  3: { label: 'В архиве', icon: 'fas fa-box-archive', color: 'text-secondary' },
  4: { label: 'Отработано', icon: 'fas fa-check', color: 'text-success' },
})

/**
 * The value is the position in the array, as text, and has to agree with the keys of `icons`: 'В
 * архив' stands at index 3 and gives '3', the code of the archive icon. Reordering the labels
 * would change the codes that get saved.
 */
const statusChoices = ['Новое', 'Прочитано', 'В работе', 'В архив', 'Отработано'].map((label, code) => ({
  value: String(code),
  label,
}))

const letter = (message: Feedback) =>
  facts(message, [
    fact.text('name', 'От:'),
    fact.phone('phone', 'Телефон:'),
    fact.text('email', 'E-Mail:'),
    fact.custom('html', 'Сообщение:', () => html`${sanitised(message.html)}`),
  ])

const editor = dialogForm<Feedback>({
  area: 'LicenseView',
  id: 'FormFeedbackEdit',
  title: 'Обратная связь',
  icon: 'fas fa-handshake',
  submit: 'Сохранить',
  size: 'lg',
  path,
  fields: [
    html`<div id="FeedbackLetter"></div>`,
    field.select('status', 'Статус', statusChoices, { width: 4 }),
    field.area('comment', 'Комментарий:'),
  ],
  reads: (message) => (message.id ? message : undefined),
  ready({ record, element }) {
    // Without a record there is no letter to draw. The `!` holds because the first entry of
    // `fields` supplies the element with this id.
    if (record) render(letter(record), element.querySelector<HTMLElement>('#FeedbackLetter')!)
  },
  saved: { rows: () => messages },
})

const messages: List<Feedback> = gridScreen<Feedback>({
  id: 'LicenseFeedbackTab',
  path: `${path}/list`,
  sort: { id: 'desc' },
  columns: [
    column.coded('status', 'Статус', icons, { show: 'icon', width: 80 }),
    column.id({ width: 50 }),
    column.text('name', 'От кого', { width: 200 }),
    // A row has one line, so paragraphs run on.
    column.text('html', 'Сообщение', {
      width: 400,
      grows: true,
      // Puts a space before line breaks and before closing p, div, li and td tags, so that words
      // don't run together once the markup is gone: paragraphs «Да» and «Нет» give «Да Нет», not
      // «ДаНет». The lookahead leaves the tag itself whole.
      text: (message) => plainText(String(message.html ?? '').replace(/<(?=br|\/(?:p|div|li|td)\b)/gi, ' <')),
    }),
    column.group('Контакты', [
      column.text('phone', 'Телефон', { width: 120 }),
      column.text('email', 'Email', { width: 150 }),
    ]),
    column.group('Доп.информация', [
      column.text('domain', 'Домен', { width: 100, hidden: true }),
      column.number('uid', 'UserID', { width: 50, hidden: true }),
    ]),
  ],
  open: ({ id }) => editor.open(id),
  byDoubleClick: true,
})

export default {
  title: 'Обратная связь',
  crumb: 'Feedback',
  description: 'Сообщения от пользователей Korvim',
  tabs: [messages.tab('Обратная связь', { id: 'list-feedback', icon: 'fas fa-scale-balanced' })],
} satisfies Page
