/*
 * Keeps a journal of temperature, humidity and pressure readings: a grid, newest id first, and a
 * dialog that adds to it. The grid opens the dialog, and the dialog reloads the grid once a save
 * returns an id.
 */
import { clearInputs } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'

/**
 * `reload` reads `measurements` through a function, as that constant is not yet set when this call
 * runs. The date starts as today, so a reading made on the same day needs only its values.
 */
const measurement = dialogForm({
  area: 'registers/environment',
  id: 'FormEnvironAdd',
  title: 'Новый замер',
  icon: 'fas fa-temperature-half',
  path: 'registers/environment',
  fields: [
    field.date('zdat', 'Дата замеров', { value: field.today, required: 'checked' }),
    field.number('temp', 'Температура', { width: 4, after: '°C' }),
    field.number('hum', 'Влажность', { width: 4, after: '%' }),
    field.number('press', 'Давление', { width: 4 }),
    field.text('comments', 'Комментарий'),
  ],
  saved: { onlyWithId: true, reload: () => measurements },
  more: { clears: clearInputs },
})

/**
 * The explicit `List` type breaks the circle of inference between the grid and the dialog.
 */
const measurements: List = gridScreen({
  id: 'EnvironmentList',
  path: 'registers/environment/list',
  sort: { id: 'desc' },
  select: 'many',
  groupEdit: true,
  columns: [
    column.number('id', 'ID', { width: 90 }),
    column.date('zdat', 'Дата замеров', { width: 130 }),
    column.quantity('temp', 'Температура'),
    column.quantity('hum', 'Влажность'),
    column.quantity('press', 'Давление'),
    column.text('comments', 'Комментарий', { grows: true }),
  ],
  add: { label: 'Запись', hint: 'Добавить запись', open: () => measurement.open() },
})

export default measurements
