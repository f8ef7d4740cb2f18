/*
 * Shows a grouped list of six lifts whose rows are computed in place, not fetched by a path.
 */
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'

const houses = ['ул. Лесная, д. 1', 'ул. Мира, д. 7', 'ул. Мира, д. 9']

/** Lifts that a page holds itself, by their houses. */
const picked = gridScreen({
  id: 'PickedLifts',
  // Every house gets two lifts, one at each `front`: ids 1 and 4 both take houses[1], with fronts
  // 1 and 2 and regnum 699 and 696.
  rows: () =>
    [1, 2, 3, 4, 5, 6].map((id) => ({
      id,
      address: houses[id % 3],
      front: Math.ceil(id / 3),
      regnum: String(700 - id),
    })),
  select: 'many',
  height: 400,
  groups: ['address'],
  groupColumn: { heading: 'Полный адрес', width: 350, leaf: ({ front }) => `п. ${front}` },
  groupsOpen: true,
  columns: [
    column.tickBox(),
    column.text('address', 'Адрес'),
    column.number('front', 'Подъезд'),
    column.text('regnum', 'Рег.№', { edit: column.plain }),
  ],
})

export default { title: 'Выбранные лифты', view: picked.view, enter: picked.enter } satisfies Page
