/*
 * Lists the normative documents and offers a dialog for adding one. A row's link, its menu entry
 * and a finished dialog all take their address from `cardOf`, so they lead to the same card.
 */
import { clearInputs } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { area } from '../common.ts'
import { families, workTypes, workTypesText } from './codes.ts'
import { documentFields } from './fields.ts'

const cardOf = (id: unknown) => `#/laboratory/settings/nd/${id}`

/**
 * `reload` is a function because `documents` is declared further down: reading that constant while
 * this dialog is being created would throw.
 */
const addForm = dialogForm({
  area,
  id: 'FormAddND',
  title: 'Новый нормативный документ',
  icon: 'fas fa-plus',
  path: 'laboratory/nd',
  fields: documentFields,
  saved: { onlyWithId: true, reload: () => documents, goes: ({ id }) => cardOf(id) },
  more: { clears: clearInputs },
})

export const documents: List = gridScreen({
  id: 'TRegulations',
  path: 'laboratory/nd/list',
  sort: { id: 'desc' },
  columns: [
    column.position(),
    column.id(),
    column.text('name', 'Наименование', { width: 200 }),
    column.text('title', 'Название документа', { width: 200, grows: true }),
    column.text('dsing', 'Дата введения', { width: 120 }),
    column.coded('gost', 'ГОСТ', families, { otherwise: 'Все', width: 100 }),
    column.text('srv', 'Типы работ', {
      width: 170,
      // The record holds bare digits, so '02' is shown as 'Периодика Обследование ' and an empty
      // value as 'Все'.
      text: ({ srv }) => workTypesText(srv),
      filter: column.codeChoices(workTypes),
    }),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  link: ({ id }) => cardOf(id),
  add: { hint: 'Добавить нормативный документ', access: 'laboratory/nd/add', open: () => addForm.open() },
  // Without a row the list holds that empty value in place of the entry.
  menu: (row) => [row && { name: 'Редактировать', icon: 'fas fa-pen', href: cardOf(row.id) }],
})
