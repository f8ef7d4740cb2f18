/*
 * Draws the shift calendar of the dispatchers under a filter and, for those who may add shifts,
 * beside cards of people and the fields of a new shift. `enter` loads the people, renders the
 * panel, then starts the form and the calendar on the elements it has just rendered, so that order
 * has to stay. The calendar's callbacks read the form when they are called, so they see the
 * current filter and shift length.
 */
import { html, nothing, render } from 'lit-html'
import { drawParts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { Form } from '#lib/form/form.ts'
import { pageInit } from '#lib/marked.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { post } from '#lib/server/request.ts'
import { rxAccess } from '#lib/session/session.ts'
import type { Visit } from '#lib/visit.ts'
import { dutyCalendar } from './calendar.ts'

interface Dispatcher {
  id: number
  short: string
  /** Position. */
  funct?: string
  ava?: string | null
}

const path = 'maintenance/dispatcherCalendar'
/**
 * Serves both as the value of the radio and in the colour test of `dragged`, so the two stay in
 * step.
 */
const halfDay = 12

const shiftFields = [
  field.radios(
    'tme',
    'Смена',
    [
      { value: '24', label: 'Сутки' },
      { value: String(halfDay), label: '12 часов' },
    ],
    { value: 24, inRow: true, width: 4 },
  ),
  field.tick('rpl', 'Подмена', { width: 4 }),
]

const filterField = (users: Dispatcher[]) =>
  field.select(
    'filter',
    'Диспетчер',
    [{ value: '', label: 'Все' }, ...users.map(({ id, short }) => ({ value: String(id), label: short }))],
    { id: 'dispatcherFilterCalendar', width: 4 },
  )

const card = ({ id, short, funct, ava }: Dispatcher) =>
  html`<button type="button" class="duty-card" data-staff=${id} data-title=${short}>
    <img src=${userPicture(80, ava ?? '')} width="50" height="50" alt="" draggable="false" />
    <span><b>${short}</b><small>${funct}</small></span>
  </button>`

async function enter(visit: Visit, element: HTMLElement): Promise<void> {
  // The failed state offers a retry that runs `enter` again. Rethrowing stops the code below,
  // which needs a reply, and passes the failure on to the caller.
  const reply = await post<{ users?: Dispatcher[] }>(path, { action: 'load' }, { visit }).catch((failure) => {
    render(
      failedState('Не удалось загрузить данные', () => enter(visit, element)),
      element,
    )
    throw failure
  })
  // This is about a missing list. An empty one goes on and still gets its calendar.
  if (!reply?.users) return void render(emptyState('Нет данных о диспетчерах'), element)

  // Gives an array whether the users come as a list or as an object with keys.
  const users = Object.values(reply.users)
  const mayAdd = rxAccess(path, 'add')
  const parts = [filterField(users), ...(mayAdd ? shiftFields : [])]
  const context = { id: 'shift', isNew: true }
  render(
    panel(
      '',
      html`<div class="duty-options">${drawParts(parts, context)}</div>
        <div class="duty">
          ${mayAdd ? html`<div class="duty-people" id="TTabMaintenanceDispatchers">${users.map(card)}</div>` : nothing}
          <div id="dispatchersCalendar"></div>
        </div>`,
    ),
    element,
  )
  const form = new Form(element.querySelector('.duty-options')!, visit)
  startParts(parts, form, context)
  pageInit(element)

  // `people` is null without the right to add, because the cards were not drawn.
  const calendar = dutyCalendar(element.querySelector('#dispatchersCalendar')!, visit, {
    people: element.querySelector<HTMLElement>('#TTabMaintenanceDispatchers'),
    entries: () => [path, { action: 'calendar', filter: form.text('filter') }],
    record: path,
    dragged(disp) {
      // The form holds text, so '12' becomes 12 before it is compared with `halfDay`. A tick is
      // likewise sent as 1 or 0.
      const tme = Number(form.text('tme'))
      return {
        fields: { disp, tme, rpl: Number(form.isTicked('rpl')) },
        color: tme === halfDay ? '#c27d03' : '#9c0e0e',
      }
    },
    // Otherwise the filter could hide the new shift.
    onAdded({ disp }) {
      // With the filter on '5', a shift added for '5' leaves it alone, while one for '7' sets it
      // back to everybody.
      if (form.text('filter') !== disp) form.set('filter', '')
    },
    mayMove: rxAccess(path, 'edit'),
    mayRemove: rxAccess(path, 'remove'),
  })
  form.on('filter', calendar.reload)
}

export default { id: 'dispatchers', view: () => loadingState, enter } satisfies Embeddable
