/*
 * Sets up four list panels: the user's tasks, the company news, his time entries and the staff
 * documents whose term ends soonest. Each is a set of options for startPanel, saying where the
 * rows come from, how a row is drawn and what a click on it does. Rows of the time panel open an
 * editor, whose saving reloads the panel; the other three lead to a page.
 */
import { html, nothing } from 'lit-html'
import { sysRegMyTimeMod } from '#app/registers/public.ts'
import { priorities, statuses, tasksPage } from '#app/system/tasks/public.ts'
import { dateBadge, validity } from '#app/system/users/public.ts'
import { type Code, codeIcon, codeTable } from '#lib/data/codes.ts'
import { firstRows } from '#lib/grid/source.ts'
import { _sqlToDate, format, fromDB, TransFromSQL } from '#lib/text/dates.ts'
import type { ListPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { linked, soonestEnding, startPanel } from './common.ts'
import { urgencyOf } from './deadline.ts'

interface Task {
  id: number
  title: string
  deadline?: string
  priority: number
  status: number
  viewed: number
}

const viewedMarks = codeTable({
  0: { label: 'Не просмотрено', icon: 'fas fa-envelope fa-fade', color: 'text-danger' },
  1: { label: 'Просмотрено', icon: 'fas fa-envelope-open', color: 'opacity-25' },
})

/**
 * A code missing from its table leaves an empty span, so each task keeps three marks in the same
 * places.
 */
const mark = (code?: Code) => html`<span>${code ? codeIcon(code) : nothing}</span>`

function deadlineOf({ deadline }: Task) {
  const date = _sqlToDate(deadline)
  // Written as a negated comparison to catch an invalid date too: its time is NaN, for which every
  // comparison is false.
  if (!(date.getTime() > 0)) return ''
  // No urgency comes back for a deadline between 3 and 30 days away; the badge then has neither
  // class nor title.
  const { label, color } = urgencyOf(date) ?? {}
  return html`<span class=${color ?? nothing} title=${label ?? nothing}>${format('d.m.Y', date)} <sup>${format('H:i', date)}</sup></span>`
}

export const MyTasks = startPanel<Task>({
  id: 'DashboardMyTasks',
  title: linked('Мои задачи', tasksPage),
  icon: 'fas fa-list-check',
  path: 'system/tasks/list',
  // Asks for 30 tasks, the highest priority first and, within one priority, the earliest deadline
  // first.
  data: () => ({ ...firstRows(30, { priority: 'desc', deadline: 'asc' }), list: 'main' }),
  columns: [
    {
      cell: ({ viewed, priority, status }) =>
        html`<span class="task-marks">${[viewedMarks.get(viewed), priorities.get(priority), statuses.get(status)].map(mark)}</span>`,
    },
    { cell: ({ title }) => title, main: true },
    { cell: deadlineOf, align: 'end' },
  ],
  link: ({ id }) => `${tasksPage}/${id}`,
  removedWhen: ['empty', 'failed'],
})

interface NewsItem {
  /** Worded by the server. */
  time: string
  title: string
}

export const News = startPanel<NewsItem>({
  id: 'DashboardNewsList',
  title: 'Новости компании',
  icon: 'fas fa-newspaper',
  path: 'system/news/list',
  // The count may come as text. A missing one becomes NaN, which is not above 0, and gives no
  // rows.
  rows: ({ count, rows }: { count?: unknown; rows?: unknown }) =>
    Number(count) > 0 && Array.isArray(rows) ? rows : [],
  columns: [
    { heading: 'Дата', cell: ({ time }) => dateBadge(time) },
    { heading: 'Новость', cell: ({ title }) => title, main: true },
  ],
  link: () => '#/system/news',
  removedWhen: ['empty'],
})

interface TimeEntry {
  id: number
  start_date?: string
  start_time?: string
  end_date?: string
  end_time?: string
  taskinfo?: string
}

/**
 * Only the time is visible and the date is in the tooltip; each shows "--" when it is empty.
 */
const moment = (date?: string, time?: string) =>
  html`<span title=${fromDB(date) || '--'}>${time || '--'}</span>`

/**
 * Reads MyTime only when called, which is why it may stand above that constant. An id of 0 is used
 * for a new entry.
 */
const editTime = (id: number) => sysRegMyTimeMod.edit(id, { onSaved: MyTime.reload })

/**
 * The written type is needed: editTime refers to this panel and the panel's options to editTime,
 * so neither type could be inferred from the other.
 */
export const MyTime: ListPanel = startPanel<TimeEntry>({
  id: 'DashboardMyTime',
  title: 'Мое Время',
  icon: 'fas fa-business-time',
  path: 'registers/myTime/list',
  columns: [
    { heading: 'Начало', cell: ({ start_date, start_time }) => moment(start_date, start_time) },
    { heading: 'Окончание', cell: ({ end_date, end_time }) => moment(end_date, end_time) },
    { heading: 'Описание', cell: ({ taskinfo }) => taskinfo || '--', main: true },
  ],
  open: ({ id }) => editTime(id),
  add: { hint: 'Новая задача', open: () => editTime(0) },
  empty: 'Сегодня еще не заполняли',
})

interface StaffDocument {
  id: number
  /** Its owner, and his surname with initials. */
  uid: number
  fio: string
  /** The document's name. */
  fname: string
  /** Valid until; `test` says how near that is. */
  eday?: string
  test?: number
}

/**
 * Has only the two states that need attention; a document with another code is shown as valid.
 */
const documentStates = codeTable({ 1: validity.ending, 2: validity.expired })

export const UserDocs = startPanel<StaffDocument>({
  id: 'DashUsersDocs',
  title: 'Документы сотрудников',
  icon: 'fas fa-id-card',
  path: 'system/users/docs/list',
  data: soonestEnding,
  // The total is named records here, not count as in the news.
  rows: ({ records, rows }: { records?: unknown; rows?: unknown }) =>
    Number(records) > 0 && Array.isArray(rows) ? rows : [],
  columns: [
    { heading: 'Фамилия ИО', cell: ({ fio }) => fio },
    { heading: 'Документ', cell: ({ fname }) => fname, main: true },
    {
      heading: 'Срок действия',
      cell: ({ eday, test }) =>
        dateBadge(TransFromSQL.date(eday, '-'), documentStates.get(test) ?? validity.valid),
      align: 'end',
    },
  ],
  // A row without a positive id gets no link.
  link: ({ id, uid }) => (id > 0 ? `#/system/users/id/${uid}?page=docs&doc=${id}` : undefined),
  empty: 'Документов с истекающим сроком нет',
})
