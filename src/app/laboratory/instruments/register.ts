/*
 * Lists the laboratory's instruments and adds new ones. The form here serves additions only: rows,
 * the edit item and a successful addition all lead to the instrument's card. Whenever the form
 * opens or is cleared for another entry, it asks the server for the next inventory number.
 * Suggestions for the title and the model come from the same hint path.
 */
import { html } from 'lit-html'
import { clearInputs } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import type { TypeAheadOptions } from '#lib/form/fields/suggested.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import { area } from '../settings/common.ts'
import { hint, inventoryColumn, inventoryField, namingColumns, statuses } from './common.ts'
import { cardOf, measuring } from './record.ts'

const fillingTips: TypeAheadOptions = {
  path: hint,
  look: ({ value, title }) => html`<b>${value}</b><small class="choice-hint">${title}</small>`,
  // The whole tip goes to the form, so one pick can fill more than the field being typed in.
  picked: (form, tip) => form.fill(tip),
}

async function offerNextNumber(form: Form): Promise<void> {
  const { id } = await post(hint, { h: 'nextinvn' }, { visit: form.visit })
  // The user may have typed a number while the request was running, so the field is read only
  // after the answer, and an entry already there is kept.
  if (id && !form.text('invn')) form.set('invn', id)
}

const addForm = dialogForm({
  area,
  id: 'FormAddSI',
  title: 'Новое средство измерения',
  icon: 'fas fa-plus',
  path: measuring,
  helper: hint,
  fields: [
    field.lookup('tp', 'Тип оборудования', {
      width: 7,
      // Takes the title from the chosen type only while the title field is empty, then moves on to
      // the model, the next thing to enter.
      picked({ title = '' }, form) {
        if (!form.text('title')) form.set('title', title)
        form.focus('model')
      },
    }),
    inventoryField(5),
    field.typeAhead('title', 'Наименование и тип СИ', { ...fillingTips, required: 'checked' }),
    field.typeAhead('model', 'Модель', { ...fillingTips, width: 7 }),
    field.text('znum', 'Заводской номер', { width: 5 }),
  ],
  ready: (form) => offerNextNumber(form),
  saved: { onlyWithId: true, reload: () => register, goes: ({ id }) => cardOf(id) },
  more: {
    // Clearing has to come first, because offerNextNumber writes only into an empty field; the
    // other way round the old number would stay.
    clears(form) {
      clearInputs(form)
      return offerNextNumber(form)
    },
  },
})

export const register: List = gridScreen({
  id: 'TMeasuring',
  path: `${measuring}/list`,
  sort: { id: 'desc' },
  columns: [
    column.position(),
    column.id(),
    inventoryColumn(),
    column.coded('status', 'Статус', statuses, { show: 'icon', otherwise: '' }),
    column.text('name', 'Тип', { hidden: true }),
    ...namingColumns(),
    column.text('yissue', 'Год выпуска', { hidden: true }),
    column.group('Изготовитель', [
      column.text('fabname', 'Завод', { whenOpen: true }),
      column.text('fabcountry', 'Страна', { width: 130 }),
    ]),
    column.date('dbuy', 'Дата приемки'),
    column.text('grsi', 'Гос.№', { width: 90 }),
    column.group('Поверка', [
      column.date('verif_d', 'От', { whenOpen: true }),
      column.date('verif_e', 'До', { width: 105 }),
      column.text('verif_n', 'Номер', { whenOpen: true }),
      column.flag('verif_a', 'АРШИН', { whenOpen: true, width: 80 }),
    ]),
    column.text('place', 'Место нахождения', { width: 170 }),
    column.text('comment', 'Комментарий'),
  ],
  link: ({ id }) => cardOf(id),
  add: { hint: 'Добавить средство измерения', access: `${measuring}/add`, open: () => addForm.open() },
  // There is no edit dialog in this list: the item is a link to the same card that the row opens.
  menu: (row) => [row && { name: 'Редактировать', icon: 'fas fa-pen', href: cardOf(row.id) }],
})
