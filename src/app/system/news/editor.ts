/*
 * Defines the page for writing or editing a news item, choosing its audience and scheduling its
 * notifications. A loaded record first passes through `formValues`, which derives the states of
 * radios and ticks that the record expresses in other ways. Those values then decide which fields
 * are shown, and the handlers in `ready` copy changes of the publication time to the notification
 * time. A reply with a true `ok` or a positive `id` leads back to the feed.
 */
import { formPage } from '#lib/form/dialog/form-page.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Values } from '#lib/form/values.ts'
import { filesPath } from './pictures.ts'

const feedPage = '#/system/news'

/** The bounds of the thumbnail that the server keeps of a picture. */
const uploadParams = { miniMaxW: 200, miniMaxH: 200, thumbnail: true }

const buttons = [
  ...['paragraph', 'bold', 'italic', 'underline', 'strikethrough', 'eraser', 'font', 'fontsize', 'brush'],
  ...['lineHeight', 'ul', 'ol', 'table', 'link', 'image', 'undo', 'redo', 'source'],
]

/**
 * A label's position becomes its value, as text: two labels get '0' and '1'. The order is
 * therefore binding, since `holds` and `formValues` refer to these numbers, and a label inserted
 * in front would shift the rest.
 */
const choices = (...labels: string[]) => labels.map((label, value) => ({ value: String(value), label }))

/**
 * Builds a condition for `shown`. The comparison is between texts, so the value has to be written
 * as '1' and not as a number.
 */
const holds = (name: string, value: string) => (form: Form) => form.text(name) === value

/** The record names its channels by letters, and tells what is timed only by its dates. */
function formValues(item: Values): Values | undefined {
  // A missing id becomes NaN, which fails this test just as 0 does.
  if (!(Number(item.id) > 0)) return undefined
  const channels = String(item.n_type ?? '')
  // Timed if `n_date_t` is anything but null or undefined, or if channels are named together with
  // an `n_date`. With `n_type` 'e' and an `n_date` the answer is yes; the same date without
  // channels gives no. A timed item that lacks `n_date` takes the publication date below.
  const isTimed = (item.n_date_t ?? null) !== null || Boolean(channels && item.n_date)
  return {
    ...item,
    whenpub: item.pubdate ? 1 : 0,
    notifications_email: channels.includes('e'),
    notifications_telegram: channels.includes('t'),
    notifications_time: isTimed ? 1 : 0,
    notifications_date: isTimed ? item.n_date || item.pubdate : '',
  }
}

export default formPage(
  {
    area: 'system/news',
    id: 'EditNewsPost',
    title: { add: 'Новая новость', edit: 'Редактирование новости' },
    path: 'system/news',
    reads: formValues,
    missing: 'Новость не найдена',
    submit: { add: 'Опубликовать', edit: 'Сохранить' },
    fields: [
      field.text('title', 'Заголовок', { required: true }),
      field.formatted('text', 'Текст', { buttons, minHeight: 260, long: true }),
      field.tags('tags', 'Теги'),
      field.radios('whenpub', 'Публикация', choices('Сразу', 'В назначенное время'), {
        width: 6,
        value: '0',
      }),
      field.dateTime('pubdate', 'Дата публикации', { width: 6, shown: holds('whenpub', '1') }),
      field.section('NewsAudience', {
        parts: [
          field.radios(
            'accesstype',
            'Кто увидит',
            choices('Все', 'Выбранные отделы', 'Выбранные сотрудники'),
            { width: 6, value: '0' },
          ),
          field.departments('accessDeps', 'Отделы', {
            width: 6,
            multiple: true,
            shown: holds('accesstype', '1'),
          }),
          field.staff('accessUsers', 'Сотрудники', {
            width: 6,
            multiple: true,
            shown: holds('accesstype', '2'),
          }),
        ],
      }),
      field.tick('notifications_email', 'Уведомить по почте', { width: 6 }),
      field.tick('notifications_telegram', 'Уведомить в Telegram', { width: 6 }),
      field.section('notifications_params', {
        // One channel is enough to make the timing matter; with neither ticked the whole section
        // is hidden.
        shown: (form) => form.isTicked('notifications_email') || form.isTicked('notifications_telegram'),
        parts: [
          field.radios('notifications_time', 'Когда уведомить', choices('Сразу', 'В назначенное время'), {
            width: 6,
            value: '0',
          }),
          field.dateTime('notifications_date', 'Дата уведомления', {
            width: 6,
            shown: holds('notifications_time', '1'),
          }),
        ],
      }),
      field.attachments({ download: filesPath, fields: () => uploadParams }),
    ],
    ready(form) {
      // The copying goes one way: a new publication date overwrites the notification's, while a
      // change made there stays there until the publication date changes again.
      form.on('pubdate', () => form.set('notifications_date', form.text('pubdate')))
      // Both radios list their choices in the same order, so '0' and '1' mean the same in each and
      // can be copied as they are.
      form.on('whenpub', () => form.set('notifications_time', form.text('whenpub')))
    },
    saved: { stays: true, goes: ({ ok, id }) => (Boolean(ok) || Number(id) > 0) && feedPage },
  },
  {
    crumbs: [
      { a: '#/system', n: 'Компания' },
      { a: feedPage, n: 'Новости' },
    ],
  },
)
