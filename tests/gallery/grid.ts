/*
 * Defines the list of lifts and the page that shows it. `lifts` is exported because
 * grid-actions.ts derives its city and search lists from it with `within`, so a change to the
 * columns, the menu or the edit path can reach those lists too. One code table serves both the
 * display of a coded column and the choices of its editor.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'

/**
 * A negative key needs the brackets, as a bare minus is no valid property name. Key order differs
 * from the order written: 3 to 20 come first and -5 last, because it does not count as an integer
 * index.
 */
const statuses = codeTable({
  [-5]: { label: 'Еще не создан', icon: 'fas fa-square-plus', color: 'text-danger' },
  3: { label: 'Черновик', icon: 'fas fa-pen-nib', color: 'text-secondary' },
  6: { label: 'В работе', icon: 'fas fa-hourglass-half', color: 'text-info' },
  9: { label: 'На утверждении', icon: 'fas fa-eye', color: 'text-warning' },
  15: { label: 'Утвержден', icon: 'fas fa-check', color: 'text-success' },
  20: { label: 'Отправлен', icon: 'fas fa-paper-plane', color: 'text-primary' },
})

const kinds = codeTable({
  1: { label: 'Периодика' },
  2: { label: 'Частичка' },
  3: { label: 'Полное' },
  4: { label: 'Обследование' },
})

/**
 * The edit path is the same one that `plan` in grid-actions.ts posts to with id, field and val, so
 * both ways of changing a date meet at one address. Of the two number editors, `gp` is held to 0
 * to 10000 and `price` has no bounds.
 */
export const lifts = gridScreen({
  id: 'SampleLifts',
  path: 'samples/lifts/list',
  sort: { id: 'desc' },
  select: 'many',
  columns: [
    column.id(),
    column.tickBox(),
    column.coded('pstat', 'Протокол', statuses, { show: 'icon', edit: column.oneOf(statuses) }),
    column.group('Адрес установки', [
      column.text('city', 'Город'),
      column.text('street', 'Улица', { width: 180 }),
      column.text('house', 'Дом', { width: 80 }),
      column.number('front', 'Подъезд', { whenOpen: true, width: 80 }),
    ]),
    column.text('idnum', 'Рег/зав №', { edit: column.plain }),
    column.group('Оценка', [
      column.coded('tp', 'Тип оценки', kinds, { edit: column.oneOf(kinds) }),
      column.date('plandat', 'Плановая дата', { edit: column.typed('date') }),
      column.reference('sip', 'Назначенный специалист', {
        width: 170,
        edit: column.serverSelect('samples/lifts/helper'),
      }),
    ]),
    column.number('gp', 'Г/П', { width: 80, edit: column.typed('number', { min: 0, max: 10_000 }) }),
    column.number('speed', 'Скор', { width: 80, filter: 'number' }),
    column.number('stops', 'Остановок', { width: 90 }),
    column.money('price', 'Цена', { width: 90, edit: column.typed('number') }),
    column.flag('files', 'Скан'),
    column.dateTime('added', 'Добавлено'),
    column.text('comment', 'Комментарий', { width: 200, edit: column.plain }),
  ],
  edit: 'samples/lifts/edit',
  groupEdit: true,
  link: '#/gallery/record/',
  add: { label: 'Лифт', hint: 'Добавить лифт', open: () => {} },
  // The row can be absent. There is nothing to open then, so the menu gets no items, not even the
  // separator.
  menu: (row) =>
    row ? [{ name: 'Открыть', icon: 'fas fa-circle-info', shortcut: 'Alt + O' }, 'separator'] : [],
})

export default { title: 'Лифты', view: lifts.view, enter: lifts.enter } satisfies Page
