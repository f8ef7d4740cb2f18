/*
 * Shows the register of lifts for a chosen day, read-only, with a date input and a button that
 * clears the server's cache. The date is kept per visit and sent with the list's request, so
 * changing it means storing it first and reloading after. While the cache is being cleared, a flag
 * shared by the module disables the button and spins its icon.
 */
import { html } from 'lit-html'
import { contractMenu, openHouse } from '#app/desks/served/menus.ts'
import { codeTable } from '#lib/data/codes.ts'
import { confirmed } from '#lib/dialog/question.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { longWork, post } from '#lib/server/request.ts'
import { toInput } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import { byEntrance, isGivenUp, type Lift, liftColumns } from './lift-columns.ts'

const movements = codeTable({
  0: { label: 'Ушел', icon: 'fas fa-xmark', color: 'text-danger' },
  1: { label: 'Новый', icon: 'fas fa-plus', color: 'text-success' },
})

const state = column.coded('status', 'Статус', movements, { show: 'icon', width: 70, otherwise: '' })

/**
 * Takes the editors off columns, including those one level down in groups. It makes copies,
 * because some column objects, such as `comment`, are shared and must keep their editors
 * elsewhere.
 */
const readOnly = (columns: column.Columns): column.Columns =>
  columns.map((entry) =>
    column.isGroup(entry)
      ? { ...entry, columns: entry.columns.map((one) => ({ ...one, edit: undefined })) }
      : { ...entry, edit: undefined },
  )

/**
 * Keyed weakly by visit, so a date goes away with its visit. Until one is chosen, `dateOf` falls
 * back to `toInput()`.
 */
const dates = new WeakMap<Visit, string>()
const dateOf = (visit: Visit) => dates.get(visit) ?? toInput()
let isClearing = false

function changeDate(visit: Visit, { target }: Event): void {
  // An emptied date input is ignored, so the list stays on the last date.
  if (!(target instanceof HTMLInputElement) || !target.value) return
  dates.set(visit, target.value)
  history.reload()
}

function showClearing(isOn: boolean): void {
  // Set before the tools are redrawn, because `buttons` reads it.
  isClearing = isOn
  history.drawTools()
}

async function clearCache(): Promise<void> {
  const question = {
    title: 'Очистить кеш?',
    text: 'Это займет какое-то время.',
    no: 'Отмена',
    outside: false,
  }
  if (!(await confirmed(question))) return
  showClearing(true)
  // `finally` frees the button after a failure too. The failure then goes on to the caller, and
  // the reload below is skipped.
  await post('maintenance/history/clear', {}, { ...longWork, isChange: true }).finally(() =>
    showClearing(false),
  )
  history.reload()
}

/** The lifts that were served on a day. */
export const history: List<Lift> = gridScreen<Lift>({
  id: 'TTabMaintenanceHistory',
  path: 'maintenance/history/list',
  data: (visit) => ({ date: dateOf(visit) }),
  // Swaps the usual state column for `state`, which tells whether a lift came or left.
  columns: () => readOnly(liftColumns({ state })),
  sort: byEntrance,
  rowClasses: { 'row-unserved': isGivenUp },
  tools: {
    last: (visit) =>
      html`<input
        type="date"
        id="MaintenanceHistoryDate"
        class="form-control form-control-sm register-date"
        aria-label="Дата реестра"
        .value=${dateOf(visit)}
        @change=${(event: Event) => changeDate(visit, event)}
      />`,
  },
  buttons: () => [
    {
      id: 'MaintenanceHistoryClear',
      name: 'Очистить кеш',
      icon: `fas fa-sync ${isClearing ? 'fa-spin' : ''}`,
      place: 'last',
      access: 'maintenance/history/clear',
      disabled: isClearing,
      action: clearCache,
    },
  ],
  menu: (row) => [openHouse('maintenance', row?.address_id), contractMenu(row), 'separator'],
})
