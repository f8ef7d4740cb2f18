/*
 * Builds a page of two tabs: the lifts of one city with actions on rows, and a small list of
 * priced items. The city list and `found` both derive from `lifts`, and the search dialog shows
 * `found`: opening a row there fetches it into the city list and takes it out of the found ones.
 * The act dialog reuses the item list under its own id, with a row given in place. The button
 * handlers name `search` and `act` before these are defined, which works because the names are
 * read when a handler is called.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { anyOf, gridScreen, type List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { post, type Row } from '#lib/server/request.ts'
import { lifts } from './grid.ts'

const inWork = 6
const path = 'samples/lifts/edit'

const plan = rowsAction({
  name: 'Назначить дату',
  icon: 'far fa-calendar',
  takes: ({ pstat }) => pstat === inWork,
  none: 'Не выбраны лифты в работе',
  ask: (rows) => ({
    title: `Назначить дату? (${rows.length} шт)`,
    fields: [field.date('plandat', 'Плановая дата', { value: field.today })],
    yes: 'Назначить',
  }),
  // Saves one row per call, whereas `approve` sends all the ids in a single request.
  each: ({ id }, { answer }) => post(path, { id, field: 'plandat', val: answer.plandat }),
  rowName: ({ idnum }) => `Лифт ${idnum}`,
})

const approve = rowsAction({
  name: 'Утвердить',
  icon: 'fas fa-check',
  // The order matters: the returned rows go into the list first and the refused ids are marked
  // after that, so a row that is in both `rows` and `errors` keeps its refusal comment.
  async all(rows, { list, refuse }) {
    const reply = await post<{ rows: Row[]; errors: number[] }>('samples/lifts/approve', {
      list: rows.map(({ id }) => id),
    })
    list.take(reply.rows)
    for (const id of reply.errors) {
      list.patch(id, { comment: 'Не утвержден' })
      refuse(id)
    }
  },
  reload: false,
})

const ofCity = lifts.within({
  data: { city: 'Химки' },
  hide: ['city'],
  add: undefined,
  buttons: [
    { name: 'Найти лифт', icon: 'fas fa-search', action: () => search.open() },
    { name: 'Акт', action: () => act.open() },
    { name: 'Меню', place: 'right', subMenu: [plan, approve] },
  ],
  menu: (row) => [plan.on(row), approve.on(row)],
  rowClasses: { 'fw-bold': ({ pstat }) => pstat === inWork },
})

const found: List = lifts.within({
  id: 'FoundLifts',
  select: 'one',
  height: 400,
  askedFilter: () => ({ pstat: anyOf(inWork) }),
  unfold: ['Адрес установки'],
  open({ id }) {
    ofCity.fetchRow(id)
    found.remove([id])
  },
})

const search = dialogForm({
  area: 'gallery',
  id: 'FormLiftSearch',
  title: 'Поиск лифта',
  size: 'xl',
  fields: [found.part()],
  submit: false,
})

type Item = {
  id: number | string
  count: number
  price: number
  sum?: number
}

const items = gridScreen<Item>({
  id: 'SampleItems',
  rows: async (visit) => (await post<{ rows: Item[] }>('samples/items/list', {}, { visit })).rows,
  height: 320,
  columns: [
    column.text('item', 'Наименование', { grows: true }),
    column.number('count', 'Кол-во', { edit: column.typed('number') }),
    column.number('price', 'Цена'),
    column.number('sum', 'Итого'),
  ],
  // The total is worked out again from the edited row: a count of 3 at a price of 50 gives 150.
  // `sum` is optional, so the row in the act dialog starts without one.
  edited: ({ id, count, price }, _field, list) => list.patch(id, { sum: count * price }),
})

const act = dialogForm({
  area: 'gallery',
  id: 'FormSampleAct',
  title: 'Акт',
  size: 'lg',
  fields: [items.within({ id: 'ActItems', rows: () => [{ id: 1, count: 1, price: 50 }] }).part()],
})

export default { title: 'Химки', tabs: [ofCity.tab('Лифты'), items.tab('Позиции')] } satisfies Page
