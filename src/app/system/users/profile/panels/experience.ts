import { html, nothing } from 'lit-html'
import { clearInputs } from '#lib/form/clear.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { users } from '../../employee.ts'
import { getTimeStr } from './duration.ts'

interface Job {
  id: number
  /** Organisation. */
  cname: string
  position: string
  d_start: string
  /** Empty for the present job. */
  d_end?: string
  /** Duration in days. */
  tp: number
  /** Non-zero when it counts towards the recognised experience. */
  status: number
}

const path = `${users}/experience`

const form = dialogForm<Job>({
  area: users,
  id: 'FormEditExperience',
  title: { add: 'Новое место работы', edit: 'Место работы' },
  path,
  reads: (job) => (job.id ? { ...job, noTimeLimit: !job.d_end } : undefined),
  fields: [
    field.text('cname', 'Организация', { required: true }),
    field.text('position', 'Должность'),
    field.date('d_start', 'Начало', { width: 6, required: true }),
    field.date('d_end', 'Окончание', { width: 6, enabled: (form) => !form.isTicked('noTimeLimit') }),
    field.tick('status', 'Учитывать в стаже', { width: 6, ticked: true }),
    field.tick('noTimeLimit', 'По настоящее время', { width: 6 }),
  ],
  more: { clears: clearInputs },
})

function duration({ tp, d_end }: Job) {
  const text = getTimeStr(Number(tp))
  const look = d_end ? (text ? '' : 'text-danger') : 'text-success'
  return html`<span class=${look}>${text || html`<i class="fas fa-minus" role="img" aria-label="Меньше месяца"></i>`}</span>`
}

function sum(label: string, jobs: Job[]) {
  const text = getTimeStr(jobs.reduce((days, { tp }) => days + Number(tp), 0))
  return text ? html`<span class="me-3"><b>${label}</b>${text} </span>` : nothing
}

export function experience(uid: number): ListPanel {
  const edit = (id = 0) => form.open(id, { locked: { uid }, onSaved: panel.reload })
  const panel: ListPanel = listPanel<Job>({
    id: 'UserExperience',
    title: 'Стаж',
    icon: 'fas fa-briefcase',
    path: `${path}/list`,
    data: () => ({
      pivotMode: false,
      filterModel: { uid: { filterType: 'text', type: 'equals', filter: uid } },
      sortModel: [{ sort: 'desc', colId: 'id' }],
    }),
    columns: [{ cell: ({ cname }) => cname }, { cell: duration, align: 'end' }],
    tip: ({ position, d_start, d_end }) =>
      `${position} с ${fromDB(d_start)}${d_end ? ` по ${fromDB(d_end)}` : ''}`,
    footer: (jobs) =>
      html`${sum(
        'Учтено: ',
        jobs.filter(({ status }) => Number(status)),
      )}${sum('Общий: ', jobs)}`,
    open: ({ id }) => edit(id),
    add: { hint: 'Добавить место работы', access: `${path}/add`, open: () => edit() },
    empty: 'Места работы не указаны',
    quiet: true,
  })
  return panel
}
