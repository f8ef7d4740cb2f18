/*
 * Shows maintenance entries in two places, a journal not tied to one instrument and a log on an
 * instrument's card, and edits both through one dialog. Whichever opens the dialog then hands it
 * to followPlan with the instrument, whose plan supplies the choice of actions and the proposed
 * next date. The journal has only the row's pid and must request the instrument first, while the
 * card already holds its record. The form updates the journal's rows after a save, and the card's
 * log reloads itself through onSaved.
 */
import { codeIcon } from '#lib/data/codes.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Card } from '#lib/record/record-page.ts'
import { currentVisit } from '#lib/routes.ts'
import { post, type Row } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { area, withId } from '../../settings/common.ts'
import { inventoryColumn, namingColumns, readOnlyWithout } from '../common.ts'
import { cardOf, type Instrument, measuring } from '../record.ts'
import { readPlan } from '../stored-texts.ts'
import { nextDate } from './periods.ts'

const path = `${measuring}/maintenance`

/**
 * readPlan rejects a key of 0, so this option cannot clash with an entry of the plan.
 */
const outsidePlan = { value: '0', label: 'Другое' }

const entryForm = dialogForm({
  area,
  id: 'FormMaintenanceLogSI',
  title: { add: 'Новая запись тех.обслуживания', edit: 'Редактирование записи тех.обслуживания' },
  path,
  reads: withId,
  fields: [
    field.hidden('pid'),
    field.select('t_plane', 'Пункт плана', [outsidePlan], { value: outsidePlan.value }),
    field.text('t_plane_txt', 'Действие', { required: 'checked' }),
    field.area('fact', 'Описание'),
    field.date('t_date', 'Дата', { width: 6 }),
    field.text('who', 'Ответственный', { width: 6 }),
    field.tick('finished', 'Выполнено', { width: 6 }),
    field.date('nextDate', 'Следующее обслуживание', {
      width: 6,
      // Planned work has no following date yet, so the field appears only with the tick.
      shown: (form) => form.isTicked('finished'),
    }),
    field.text('comment', 'Комментарий'),
  ],
  ready(form) {
    // Fills an empty date on editing as well as on adding; a stored date is kept.
    if (!form.text('t_date')) form.set('t_date', field.today())
    readOnlyWithout(form, `${path}/edit`)
  },
  saved: {
    rows: () => maintenanceJournal,
    // Finished work plans the next.
    after: (_, form) => form.isTicked('finished') && maintenanceJournal.refresh(),
  },
})

/** Offers the instrument's plan. Only changes by the user propose a next date; a stored one is kept. */
function followPlan(dialog: Dialog, instrument: Instrument | undefined): void {
  // An unreadable plan counts as an empty one here, which leaves the select with the options it
  // already has.
  const plan = readPlan(instrument?.maintenance) ?? {}
  const select = dialog.field<HTMLSelectElement>('t_plane')!
  // The select may already hold a key of the plan; noting the present values keeps it from being
  // added twice.
  const offered = [...select.options].map(({ value }) => value)
  for (const [key, { plane }] of Object.entries(plan))
    if (!offered.includes(key)) select.add(new Option(plane, key))

  // Choosing the option outside the plan empties the action and its description. A value that the
  // plan does not contain leaves both texts as they are.
  dialog.on('t_plane', () => {
    const entry = select.value === outsidePlan.value ? { plane: '', fact: '' } : plan[select.value]
    if (!entry) return
    dialog.set('t_plane_txt', entry.plane)
    dialog.set('fact', entry.fact)
  })
  // Work outside the plan counts as a period of 0, for which nextDate gives undefined, so a date
  // already entered stays. With 2026-03-05 and a period of 2 days the sum is Saturday the 7th, and
  // the field gets Monday, 2026-03-09.
  dialog.on(['t_plane', 't_date', 'finished'], () => {
    const next = nextDate(dialog.text('t_date'), plan[select.value]?.days ?? 0)
    if (next) dialog.set('nextDate', next)
  })
}

/**
 * Waits for the instrument before opening the dialog, so the plan's options are added right after
 * it opens. When the answer has no res, the dialog still opens, just without a plan to offer.
 */
async function editInJournal({ id, pid }: Row): Promise<void> {
  const asked = post<{ res?: Instrument }>(`${measuring}/info`, { id: Number(pid) })
  const { res } = await currentVisit().latest('maintenance entry', asked)
  followPlan(await entryForm.open(id), res)
}

export const maintenanceJournal: List = gridScreen({
  id: 'TTabMaintenanceList',
  path: `${path}/list`,
  select: 'many',
  groupEdit: true,
  columns: [
    column.group('Оборудование', [inventoryColumn(), ...namingColumns()]),
    column.group('Проведенное обслуживание', [
      column.text('fact', 'Описание', { width: 160, grows: true }),
      column.date('t_date', 'Дата'),
      column.text('who', 'Ответственный', { width: 140 }),
      column.flag('finished', 'Статус', {
        on: { label: 'Выполнен', icon: 'fas fa-check', color: 'text-success' },
        off: { label: 'В плане', icon: 'fas fa-hourglass-half', color: 'text-danger' },
      }),
    ]),
    column.text('comment', 'Комментарий'),
  ],
  // A row whose pid is empty or the number 0 gets no link to a card.
  menu: (row) => [
    row &&
      Boolean(row.pid) && { name: 'Открыть карточку СИ', icon: 'fas fa-microscope', href: cardOf(row.pid) },
    row && { name: 'Редактировать', icon: 'fas fa-pen', action: () => editInJournal(row) },
  ],
})

interface LogEntry {
  id: number
  /**
   * May be a number or a numeric string, hence the conversion before it is compared with 0.
   */
  finished: number | string
  /** The action. */
  t_plane_txt: string
  t_date: string
  who: string
}

const done = { label: 'Выполнено', icon: 'fas fa-flag-checkered', color: 'text-success' }
const planned = { label: 'Запланировано', icon: 'fas fa-hourglass-half', color: 'text-warning' }

/** The maintenance of the card's instrument: what is planned first, then what was done. */
export function maintenanceLog(card: Card<Instrument>): ListPanel {
  // An id of 0 adds an entry, and the preset pid ties it to this card's instrument. log is
  // declared further down, but it is read only when a row or the add button calls this function.
  async function edit(id: number): Promise<void> {
    const dialog = await entryForm.open(id, { presets: { pid: card.record?.id }, onSaved: log.reload })
    followPlan(dialog, card.record)
  }
  const log = listPanel<LogEntry>({
    id: 'MaintenanceLog',
    title: 'Журнал технического обслуживания',
    path: `${path}/list`,
    // Asks for the rows in the form of a grid query: a single block that ends at 500, filtered to
    // the id in the page's route. Sorting upwards by finished puts 0 before 1, and within each
    // group the earliest date comes first.
    data: ({ params }) => ({
      startRow: 0,
      endRow: 500,
      pivotMode: false,
      filterModel: { pid: { filterType: 'text', type: 'equals', filter: params.id } },
      sortModel: ['finished', 't_date'].map((colId) => ({ sort: 'asc', colId })),
    }),
    columns: [
      { heading: '№', cell: (_, number) => number },
      { cell: ({ finished }) => codeIcon(Number(finished) > 0 ? done : planned) },
      { heading: 'Действие', cell: ({ t_plane_txt }) => t_plane_txt, main: true },
      { heading: 'Дата', cell: ({ t_date }) => fromDB(t_date) },
      { heading: 'Ответственный', cell: ({ who }) => who },
    ],
    open: ({ id }) => edit(id),
    add: { hint: 'Добавить', access: `${path}/add`, open: () => edit(0) },
    empty: 'Обслуживание еще не проводилось',
  })
  return log
}
