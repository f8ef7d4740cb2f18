/*
 * Lists the violations recorded under one normative document and edits them in a dialog. The grid
 * takes the document's id from the page's route parameters. Adding opens the dialog with id 0 and
 * that id locked in as `nid`, while a click or the row menu opens it with the row's own id. After
 * a save the dialog points back to the grid, through a function because the grid is declared after
 * it.
 */
import { clearFields } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { currentVisit } from '#lib/routes.ts'
import type { ServerEntry } from '#lib/widgets/select/server-select.ts'
import { area, withId } from '../common.ts'
import { criticalities, visibility } from './codes.ts'

const path = 'laboratory/nd/non'

const statuses = visibility('Доступен', 'Скрыт')

/**
 * Seeds a violation from the picked requirement without overwriting typed text. A filled `nlink`
 * stops everything, so the title and text are then left alone too. With the hint "Приложение 2" an
 * empty clause becomes "Прил. 2"; only the first occurrence is shortened.
 */
function startFromRequirement({ title = '', hint: clause }: ServerEntry, form: Form): void {
  if (!clause || form.text('nlink')) return
  form.set('nlink', clause.replace('Приложение', 'Прил.'))
  // Each name is tested by itself: a typed title survives while an empty `txt` still receives the
  // requirement's title.
  for (const name of ['title', 'txt']) if (!form.text(name)) form.set(name, title)
}

const editNon = dialogForm({
  area,
  id: 'FormNDReqNonEdit',
  title: { add: 'Добавление нарушения', edit: 'Редактирование нарушения' },
  size: 'lg',
  path,
  reads: withId,
  fields: [
    field.lookup('rid', 'Требование', {
      path: 'laboratory/nd/hint',
      input: 'require',
      // A function, so the document's id is read from the visit at the time of the call and not
      // when the module loads.
      d: () => ({ nid: currentVisit().params.id }),
      picked: startFromRequirement,
    }),
    field.text('title', 'Название', { required: 'checked' }),
    field.area('txt', 'Нарушение', {
      hint: 'То, что стоит в фигурных скобках, спросят при записи в акт: {Место}, для чисел {Этаж:1:50}',
    }),
    field.text('nlink', 'Пункт', { width: 5 }),
    field.select('crit', 'Критичность', criticalities, { width: 4, value: 5, required: 'checked' }),
    field.number('days', 'Дней на устранение', { width: 3, min: 0 }),
    field.text('comment', 'Комментарий', { width: 9 }),
    field.select('status', 'Статус', statuses, { width: 3, only: 'stored' }),
  ],
  ready(form) {
    // A stored violation opens without this step; only a new one starts at the requirement, whose
    // choice can fill the fields below.
    if (form.isNew) form.open('rid')
  },
  saved: { rows: () => nonconformities },
  more: { clears: ({ element }) => clearFields(element, ({ name }) => name === 'addmore') },
})

export const nonconformities: List = gridScreen({
  id: 'TNDReqNon',
  path: `${path}/list`,
  // The list request names the document `nd`, whereas the dialog stores it under `nid`.
  data: ({ params }) => ({ nd: params.id }),
  sort: { id: 'desc' },
  columns: [
    column.id(),
    column.coded('status', 'Статус', statuses, { show: 'icon', otherwise: '', width: 60 }),
    column.text('title', 'Название', { width: 200 }),
    column.text('txt', 'Нарушение', { width: 350, grows: true }),
    column.text('link', 'Пункт', { width: 150 }),
    column.quantity('days', 'Дней на устранение', { width: 65 }),
    column.coded('crit', 'Критичность', criticalities, { show: 'icon', otherwise: '', width: 70 }),
    column.text('rtitle', 'Требование', { width: 250 }),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  open: ({ id }) => editNon.open(id),
  add: {
    hint: 'Добавить нарушение',
    access: `${path}/add`,
    open: ({ params }) => editNon.open(0, { locked: { nid: params.id } }),
  },
  menu: (row) => [row && { name: 'Редактировать', icon: 'fas fa-pen', action: () => editNon.open(row.id) }],
})
