/*
 * Lists emergency crews in a grid and shows the chosen crew's duty calendar below it. Opening a
 * row, saving or removing the shown crew, and entering the page all go through `showCalendar`,
 * which records the crew in `shown` and draws a fresh embedded calendar. That calendar loads the
 * crew with its mechanics and hands the dragging and saving of duties to `dutyCalendar`.
 */
import { html, render } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { type Embeddable, embed } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { dutyCalendar } from './calendar.ts'

type Crew = {
  id: number | string
  sname?: string
  /** Names by staff id. */
  mechanics?: Record<string, string>
}

const path = 'maintenance/emergency'
const anybody = { d: { null: 0 } }

const form = dialogForm({
  area: 'maintenance',
  id: 'FormMaintenanceEmergency',
  title: { add: 'Добавление аварийной группы', edit: 'Редактирование аварийной группы' },
  path,
  fields: [
    field.text('sname', 'Наименование', { required: true }),
    field.staff('chief', 'Начальник участка', anybody),
    field.staff('foreman', 'Прораб', anybody),
    field.staff('mechanics', 'Механики', { ...anybody, multiple: true }),
    field.text('comments', 'Комментарий'),
  ],
  saved: {
    // Uses `crews` and `shown` from further down, which works because it runs only after a save,
    // when the whole module has been evaluated.
    after({ id, action }) {
      if (id) crews.fetchRow(id, action)
      // The shown crew is drawn anew because its name or mechanics may have changed. Ids may be
      // text, while `shown.id` is a number, hence the conversion.
      if (shown?.id === Number(id)) showCalendar(shown.id, shown.page)
    },
  },
})

async function remove({ id, sname }: Crew): Promise<void> {
  const question = {
    icon: 'question',
    title: `Удалить группу ${sname}?`,
    yes: 'Да, удалить',
    danger: true,
  } as const
  // A falsy answer means the removal didn't go through, so the grid and calendar stay as they are.
  if (!(await askAndSend({ ...question, send: () => post(`${path}/remove`, { id }) }))) return
  crews.remove([id])
  // Id 0 replaces the removed crew's calendar with the prompt to choose one.
  if (shown?.id === Number(id)) showCalendar(0, shown.page)
}

const crews: List<Crew> = gridScreen<Crew>({
  id: 'TTabMaintenanceEmergency',
  path: `${path}/list`,
  columns: [
    column.id(),
    column.text('sname', 'Наименование', { width: 260 }),
    column.reference('chief', 'Начальник участка', { hidden: true }),
    column.reference('foreman', 'Прораб', { width: 180 }),
    column.text('comments', 'Комментарий', { grows: true }),
  ],
  height: 210,
  open: ({ id }, visit) => showCalendar(Number(id), visit),
  add: { hint: 'Добавить группу', open: () => form.open() },
  // Without a row, or for a row whose id isn't positive, there is nothing to edit or remove.
  menu: (crew) =>
    crew && Number(crew.id) > 0
      ? [
          { name: 'Редактировать группу', icon: 'fas fa-pen', action: () => form.open(crew.id) },
          { name: 'Удалить группу', icon: 'fas fa-trash', action: () => remove(crew) },
          'separator',
        ]
      : [],
})

/** The crew whose calendar is on the page. */
let shown: { id: number; page: Visit } | undefined
/**
 * Grows with every calendar made, so showing crew 5 twice gives `calendar-1` and then
 * `calendar-2`. With an id made from the crew, a redraw after a save would look like the same
 * calendar.
 */
let drawn = 0

function showCalendar(id: number, page: Visit): void {
  // A save or removal may finish after the user has left, when the place for the calendar is no
  // longer there.
  if (!page.alive) return
  shown = { id, page }
  const content =
    id > 0 ? embed(calendarOf(id), page) : emptyState('Выберите группу, чтобы увидеть её дежурства')
  render(content, document.querySelector<HTMLElement>('.crew-duties')!)
}

/** Each has an id of its own, so that it replaces the one before it. */
const calendarOf = (id: number): Embeddable => ({
  id: `calendar-${++drawn}`,
  view: () => loadingState,
  async enter(visit, element) {
    const crew = await post<Crew>(`${path}/info`, { id }, { visit }).catch((failure) => {
      // The retry goes through `showCalendar` with the page's visit and so replaces this failed
      // calendar by a new one.
      render(
        failedState('Не удалось загрузить группу', () => shown && showCalendar(id, shown.page)),
        element,
      )
      // Thrown on so that the failure still reaches the caller and no calendar is built without a
      // crew.
      throw failure
    })
    if (!crew?.sname && !crew?.id) return void render(emptyState('Группа не найдена'), element)
    render(crewView(crew), element)
    dutyCalendar(element.querySelector('#emergencyCalendar')!, visit, {
      people: element.querySelector<HTMLElement>('#external-events'),
      // Called for every range the calendar loads; the calendar adds the dates itself.
      entries: () => [`${path}/calendar`, { id }],
      record: `${path}/record`,
      // `eid` is the crew and `mechanic` the dragged person's `data-staff`. Dropping mechanic 17
      // into crew 5 sends both, together with the action and the day that the calendar adds.
      dragged: (mechanic) => ({ fields: { eid: id, mechanic } }),
    })
  },
})

function crewView({ sname, mechanics }: Crew) {
  // Whole-number keys come out in ascending order, so the mechanics stand by staff id and not in
  // the order the server sent.
  const people = Object.entries(mechanics ?? {})
  return html`<div class="duty">
    <div class="duty-people" id="external-events">
      <h3>Группа: ${sname}</h3>
      ${people.map(([id, name]) => html`<button type="button" class="duty-badge" data-staff=${id} data-title=${name}>${name}</button>`)}
      <p class="form-text">${people.length ? 'Перетащите механика на день дежурства' : 'В группе нет механиков'}</p>
    </div>
    <div id="emergencyCalendar"></div>
  </div>`
}

export default {
  id: 'crews',
  view: () => html`${crews.view()}${panel('', html`<div class="crew-duties"></div>`)}`,
  enter(visit) {
    const { action, id = 0 } = visit.params
    crews.enter(visit)
    // A visit with the action `calendarEmergency` opens its crew at once; otherwise 0 brings the
    // prompt.
    showCalendar(action === 'calendarEmergency' ? id : 0, visit)
  },
} satisfies Embeddable
