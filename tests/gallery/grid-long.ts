/*
 * Sets up a list of signals that is loaded by its path and has no editable columns, and hands the
 * screen's view and enter to the page as they are.
 */
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'

/** A million records. */
const signals = gridScreen({
  id: 'SampleSignals',
  path: 'samples/signals/list',
  columns: [
    column.number('id', 'ID'),
    column.dateTime('time', 'Время'),
    column.text('city', 'Город'),
    column.text('street', 'Улица', { width: 180 }),
    column.text('idnum', 'Лифт'),
    column.number('code', 'Код'),
    column.number('level', 'Уровень'),
  ],
})

export default { title: 'Сигналы', view: signals.view, enter: signals.enter } satisfies Page
