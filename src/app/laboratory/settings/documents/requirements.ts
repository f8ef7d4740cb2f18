/*
 * Lists the requirements of one normative document and edits them in a dialog. Both sides draw on
 * the shared `conditions`: the dialog turns each into a tick box or a set of radio buttons, and
 * the grid gives each a column. The route's document id filters the list and is locked into a new
 * requirement, and a save points the dialog back to the grid's rows.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { area, withId } from '../common.ts'
import { type Condition, conditionCodes, conditions, defaultMarks, visibility } from './codes.ts'
import { extraConditions } from './extra-conditions.ts'

const path = 'laboratory/nd/require'

const statuses = visibility('Доступно', 'Скрыто', [1, 0])

/**
 * The stored value is the place in `excludes` counted from 1: of two choices the first is '1' and
 * the second '2'. Reordering `excludes` would therefore change what the form's values mean.
 */
function conditionField({ name, excludes }: Condition): Part {
  const choices = excludes.map(({ label }, place) => ({ value: String(place + 1), label }))
  // A single exclusion needs no alternatives, so it becomes a tick box with that exclusion's
  // label. Otherwise the radio buttons must be clearable, since having none chosen is a valid
  // answer.
  if (choices.length === 1) return field.tick(name, choices[0]!.label, { width: 6 })
  return field.radios(name, '', choices, { inRow: true, clearable: true })
}

const editR = dialogForm({
  area,
  id: 'FormNDReqEdit',
  title: { add: 'Добавление требования', edit: 'Редактирование требования' },
  size: 'lg',
  path,
  reads: withId,
  fields: [
    field.area('title', 'Требование', { required: 'checked' }),
    field.text('link', 'Пункт', { width: 5 }),
    field.select('def', 'По-умолчанию', defaultMarks, { width: 4, value: 1 }),
    field.select('status', 'Статус', statuses, { width: 3, only: 'stored' }),
    field.section('Conditions', {
      title: 'Не применяется к лифтам',
      parts: [
        ...conditions.map(conditionField),
        html`<p class="form-text m-0">Повторный щелчок снимает выбор</p>`,
        extraConditions,
      ],
    }),
    field.text('comment', 'Комментарий'),
  ],
  saved: { rows: () => requirements },
  more: {
    // Empties the three texts only. The default mark and the conditions are not touched here, so a
    // run of similar requirements can share them.
    clears(form) {
      for (const name of ['title', 'link', 'comment']) form.set(name, '')
      form.focus('title')
    },
  },
})

/**
 * The grouped columns come from the same list as the dialog's fields, so a condition added there
 * appears in both places.
 */
export const requirements: List = gridScreen({
  id: 'TNDRequire',
  path: `${path}/list`,
  data: ({ params }) => ({ nd: params.id }),
  sort: { id: 'asc' },
  columns: [
    column.position(),
    column.id(),
    column.coded('status', 'Статус', statuses, { show: 'icon', otherwise: '', width: 38 }),
    column.text('title', 'Требование', { width: 370, grows: true, tip: ({ title }) => String(title) }),
    column.text('link', 'Пункт', { width: 170 }),
    column.coded('def', 'По-умолчанию', defaultMarks, { show: 'both', otherwise: '', width: 150 }),
    column.group(
      'Применимо',
      conditions.map((condition) =>
        column.coded(condition.name, condition.heading, conditionCodes(condition), {
          show: 'icon',
          otherwise: '',
          width: 60,
        }),
      ),
    ),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  open: ({ id }) => editR.open(id),
  add: {
    hint: 'Добавить требование',
    access: `${path}/add`,
    open: ({ params }) => editR.open(0, { locked: { nid: params.id } }),
  },
  // `row` can be absent; the array then holds that empty value and no edit action.
  menu: (row) => [row && { name: 'Редактировать', icon: 'fas fa-pen', action: () => editR.open(row.id) }],
})
