/*
 * Lets staff record what they spent time on. One dialog adds and edits tasks, two grids built by
 * the same function show the current tasks and the archive, and a third tab holds the settings of
 * the report. A save reloads the current grid.
 */
import { codeTable } from '#lib/data/codes.ts'
import { mailServers } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { settingsTab } from '#lib/form/settings.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { settingsHead } from '#lib/page/tabs.ts'

/**
 * The keys are stored in `tasktype`, so keep a number with its meaning. JavaScript lists
 * whole-number keys in ascending order, which leaves 50 last wherever it is written.
 */
const taskTypes = codeTable({
  1: { label: 'Подготовка документа/отчета' },
  2: { label: 'Работа в 1С' },
  3: { label: 'Работа в Korvim' },
  4: { label: 'Работа с архивом' },
  5: { label: 'Входящий звонок' },
  6: { label: 'Звонок в адрес' },
  7: { label: 'Дорога от/до' },
  8: { label: 'Посещение поставщика, госоргана' },
  9: { label: 'Посещение заказчика' },
  10: { label: 'Внутреннее совещание ' },
  11: { label: 'Образование' },
  12: { label: 'Письмо в адрес' },
  13: { label: 'Сканирование / копирование документов' },
  14: { label: 'Наставничество' },
  50: { label: 'Другое' },
})

/**
 * `followStart` can be named before its declaration because functions are hoisted. `current` is a
 * constant set further down, so `reload` has to read it late.
 */
const task = dialogForm({
  area: 'registers/myTime',
  id: 'FormMyTimeEdit',
  title: { add: 'Новая задача', edit: 'Редактирование задачи' },
  path: 'registers/myTime',
  add: 'registers/myTime/edit',
  fields: [
    field.date('start_date', 'Начало', { width: 6, value: field.today }),
    field.time('start_time', 'Время', { width: 6 }),
    field.date('end_date', 'Окончание', { width: 6, value: field.today }),
    field.time('end_time', 'Время', { width: 6 }),
    field.select('tasktype', 'Тип задачи', taskTypes),
    field.area('taskinfo', 'Краткое описание', { focus: true }),
  ],
  ready: followStart,
  saved: { reload: () => current },
  more: { name: 'addMore', after: 0 },
})

/** The end moves with the start, unless it is on another day. */
function followStart(form: Form): void {
  // Holds the start date before the change, as the handler is given just the new one.
  let start = form.text('start_date')
  form.on('start_date', ({ value }) => {
    // With start and end both on the 3rd, moving the start to the 5th moves the end to the 5th.
    // Had the end been on the 4th, it would stay there.
    if (form.text('end_date') === start) form.set('end_date', value)
    // Updated even when the end stayed put; otherwise the next change would be compared with an
    // outdated start.
    start = value
  })
}

/**
 * Taken off its object, so `open` is called here without `task` as its `this`.
 */
export const edit = task.open

/**
 * An empty `tab` gives the current list, with id `myTaskList`, hidden date columns and an add
 * button. 'Archive' gives `myTaskListArchive`, with the dates shown and no button, since spreading
 * `false` adds no key.
 */
const tasks = (tab: '' | 'Archive') =>
  gridScreen({
    id: `myTaskList${tab}`,
    path: 'registers/myTime/list',
    // The two grids ask the same address, and `archive` is what tells their requests apart.
    data: () => (tab ? { archive: true } : {}),
    sort: { start_date: 'desc', start_time: 'desc' },
    groupEdit: true,
    columns: [
      column.id(),
      column.group('Начало', [
        column.date('start_date', 'Дата', { hidden: !tab }),
        column.text('start_time', 'Время', { width: 110 }),
      ]),
      column.group('Окончание', [
        column.date('end_date', 'Дата', { hidden: !tab }),
        column.text('end_time', 'Время', { width: 110 }),
      ]),
      column.coded('tasktype', 'Тип задачи', taskTypes, { width: 250 }),
      column.text('taskinfo', 'Краткое описание', { grows: true, width: 250 }),
      column.quantity('min', 'Мин', { width: 80 }),
      column.text('whoadd_txt', 'Сотрудник', { width: 170 }),
    ],
    // With an id the dialog opens that task; the add button calls it without one for a new task.
    open: ({ id }) => task.open(id),
    ...(!tab && { add: { label: 'Задача', hint: 'Новая задача', open: () => task.open() } }),
  })

/**
 * Created once at module level, so the tab and the dialog's `reload` refer to the same grid.
 */
const current = tasks('')
const archive = tasks('Archive')

export default {
  tabs: [
    { id: 'list-tasks', title: 'Сегодня', view: current.view, show: current.enter },
    { id: 'list-archive', title: 'Архив', view: archive.view, show: archive.enter },
    {
      id: 'list-tSettings',
      ...settingsHead,
      ...settingsTab({
        path: 'registers/myTime',
        parts: [
          field.select('lab_smtp_conf', 'Сервер для отправки отчётов', mailServers, {
            width: 6,
            value: -1,
          }),
          field.staff('report_users', 'Кому отправлять', { multiple: true, entries: 'system/users/list' }),
          field.departments('report_departments', 'Отделы в отчёте', {
            multiple: true,
            entries: 'system/departments/list',
          }),
        ],
      }),
    },
  ],
} satisfies Page
