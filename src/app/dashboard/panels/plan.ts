/*
 * Makes the planner, a panel that lists the lifts planned for one day, and returns it with what
 * the calendar needs to steer it. The chosen date is kept in the closure: open stores it, reloads
 * the list and tells opened. While it is empty, today is worked out anew at each call of day.
 */
import { html } from 'lit-html'
import { liftStatuses, Status } from '#app/laboratory/tasks/public.ts'
import { codeTable } from '#lib/data/codes.ts'
import { lazy } from '#lib/lazy.ts'
import { iconButton } from '#lib/page/panel.ts'
import { signal } from '#lib/signal.ts'
import { fromDB, toInput } from '#lib/text/dates.ts'
import { startPanel } from './common.ts'

/**
 * Passed on to the calendar too, so both panels reach the dialog through the same import on
 * demand.
 */
export const { askPeriod } = lazy(() => import('./ask-period.ts'), 'askPeriod')

interface PlannedLift {
  /** A lift and its protocol share the id. */
  id: number
  address: string
  /** The protocol's status. */
  st?: number
  /** Who is assigned. */
  sip_txt?: string
}

const look = (icon: string, color: string, label = '') => ({
  icon: `fas fa-${icon}`,
  color: `text-${color}`,
  label,
})

const fresh = look('plus', 'warning', 'Новый')
const sent = look('paper-plane', 'success')

const looks = codeTable({
  [Status.new]: fresh,
  1: fresh,
  2: fresh,
  [Status.draft]: look('pen-nib', 'secondary'),
  [Status.inWork]: look('hourglass-half', 'secondary'),
  [Status.onApproval]: look('eye', 'success'),
  [Status.approved]: look('check', 'success'),
  [Status.sent]: sent,
  [Status.published]: sent,
})

function statusBadge({ st }: PlannedLift) {
  const status = st ?? Status.notCreated
  // A status without a look gets a red cross. The label of liftStatuses comes first, and the
  // look's own label is used only where that has none.
  const { icon, color, label } = looks.get(status) ?? look('xmark', 'danger')
  return html`<span class="status-badge ${color}"><i class=${icon} aria-hidden="true"></i>${liftStatuses.get(status)?.label ?? label}</span>`
}

/** The inspections of one day. Every visit begins with today, for which no date is sent. */
export function reqplane() {
  let date = ''
  const day = () => date || toInput()
  const opened = signal()

  function open(chosen: string): void {
    // Stored before the reload and the signal, because the request and the listeners of opened
    // read it.
    date = chosen
    panel.reload()
    opened.tell()
  }

  async function change(): Promise<void> {
    const chosen = await askPeriod('date', 'План на дату: ', day())
    // An empty answer means no date was picked, and the list stays.
    if (chosen) open(chosen)
  }

  const panel = startPanel<PlannedLift>({
    id: 'DashReqPlanner',
    title: () => html`План на <span id="DashPaneDateTxt">${date ? fromDB(date) : 'сегодня'}</span>`,
    icon: 'fas fa-route',
    path: 'dashboard/data/reqplan',
    data: () => (date ? { date } : {}),
    // The rows come under res and are used only with a count above 0.
    rows: ({ count, res }) => (Number(count) > 0 && Array.isArray(res) ? res : []),
    columns: [
      { heading: 'Адрес', cell: ({ address }) => address },
      { heading: 'Статус', cell: statusBadge, align: 'end' },
    ],
    tip: ({ sip_txt }) => `Назначен: ${sip_txt ?? ''}`,
    link: ({ id }) => `#/laboratory/protocols/${id}`,
    actions: () => iconButton({ hint: 'Выбрать дату', icon: 'fas fa-calendar-day', action: change }),
    empty: 'Планов нет',
  })
  return { ...panel, day, open, opened }
}

export type Plan = ReturnType<typeof reqplane>
