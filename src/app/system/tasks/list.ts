/*
 * Sets up the grid of tasks and the dialog that adds or edits one. The two refer to each other:
 * the grid's add button opens taskForm, and the form names the grid as the place for saved rows.
 * The task card opens the same form with an id and its own onSaved. The variable showsDone picks
 * which of two lists the grid asks for.
 */
import { codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { formatName } from '#lib/text/names.ts'
import { editorButtons, priorities, statuses, type Task, tasksPage } from './task.ts'

/**
 * Options common to the staff fields. executor sets its width after the spread, so its 5 wins over
 * the 6 here.
 */
const staffList = { width: 6, d: { null: '' } }

/** A select names its entries by `title`. */
const titled = ({ executors }: Task) =>
  Object.fromEntries(
    Object.entries(executors ?? {}).map(([id, person]) => [id, { ...person, title: formatName(person) }]),
  )

/**
 * The type covers two shapes: the fields are flat, while a loaded reply nests them under task. The
 * grid is named through a function because tasks is declared further down and has no value yet
 * when this call runs.
 */
export const taskForm = dialogForm<Partial<Task> & { task?: Task }>({
  area: 'system/tasks',
  id: 'FormAddMyTask',
  title: { add: 'Новая задача', edit: 'Редатировать задачу' },
  path: 'system/tasks',
  size: 'lg',
  // A reply without a task gives undefined instead of a record. executors follows the spread so
  // that the entries with a title replace those that came without one.
  reads: ({ task }) => task && { ...task, executors: titled(task) },
  missing: 'Задача не найдена',
  fields: [
    field.text('title', 'Название задачи', { required: true }),
    field.formatted('description', 'Описание', {
      buttons: editorButtons,
      minHeight: 120,
      placeholder: 'Опишите здесь более подробно суть задачи...',
    }),
    field.staff('executor', 'Исполнитель', { ...staffList, width: 5, required: true }),
    field.select('priority', 'Приоритет', priorities, { width: 3, value: 3 }),
    field.dateTime('deadline', 'Срок', { width: 4 }),
    field.staff('executors', 'Со-исполнители', { ...staffList, multiple: true }),
    field.staff('observed', 'Наблюдатели', { ...staffList, multiple: true }),
    field.text('comment', 'Комментарий'),
    field.attachments(),
  ],
  saved: { rows: () => tasks },
  more: { after: 700 },
})

const viewed = codeTable({
  0: { label: 'Не просмотрено', icon: 'fas fa-envelope fa-fade', color: 'text-danger' },
  1: { label: 'Просмотрено', icon: 'fas fa-envelope-open opacity-50', color: 'text-secondary' },
})

/**
 * Kept by the module and not by a visit, so the choice is still there when the user returns to the
 * list.
 */
let showsDone = false

const tasks: List = gridScreen({
  id: 'sysMyTasks',
  path: 'system/tasks/list',
  // A function and not a plain object, so that the flag is read at the call and not once at start.
  data: () => ({ list: showsDone ? 'done' : 'main' }),
  columns: [
    column.coded('viewed', ' ', viewed, { show: 'icon' }),
    column.coded('status', 'Статус', statuses, { show: 'icon', width: 75 }),
    column.coded('priority', 'Приоритет', priorities, { show: 'icon', width: 125 }),
    column.text('title', 'Название задачи', { width: 260, grows: true }),
    column.date('deadline', 'Срок'),
    column.reference('whoadd', 'Постановщик', { width: 140 }),
    column.reference('executor', 'Исполнитель', { width: 140 }),
    column.reference('executors', 'Со-исполнители', { width: 140 }),
    column.reference('observed', 'Наблюдатели', { width: 140 }),
    column.text('comment', 'Комментарий', { width: 150 }),
  ],
  sort: { priority: 'desc', deadline: 'asc' },
  select: 'many',
  groupEdit: true,
  link: `${tasksPage}/`,
  add: { label: 'Задачу', hint: 'Добавить задачу', open: () => taskForm.open() },
  buttons: () => [
    {
      name: 'Выполненные',
      label: 'Выполненные',
      isCompact: true,
      icon: 'fas fa-check',
      pressed: showsDone,
      action(list) {
        // The flag has to change first: drawing the tools shows it in pressed, and the reload
        // needs it to ask for the right list.
        showsDone = !showsDone
        list.drawTools()
        list.reload()
      },
    },
  ],
  menu: () => [],
})

export default tasks
