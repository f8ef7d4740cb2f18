/*
 * Asks the server for an employee's actions by id and shows them in a dialog, as a table or, when
 * the reply has none, as a short notice.
 */
import { html, render } from 'lit-html'
import { emptyState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import { users } from '../../employee.ts'
import { loaded, showInDialog } from './loaded.ts'

interface Action {
  time: string
  api: string
  id: string | number
  data: string
}

/**
 * An action takes two rows: its time, request and record, then its data across the full width, so
 * colspan must match the number of headings.
 */
const table = (actions: Action[]) => html`<table class="table staff-history">
  <thead><tr><th>Время</th><th>Запрос</th><th>Запись</th></tr></thead>
  <tbody>
    ${actions.map(
      ({ time, api, id, data }) => html`<tr><td>${time}</td><td>${api}</td><td>${id}</td></tr>
        <tr><td colspan="3">${data}</td></tr>`,
    )}
  </tbody>
</table>`

export const showHistory = (id: number) =>
  showInDialog(
    { title: 'История действий', icon: 'fas fa-clock-rotate-left', size: 'lg' },
    loaded(
      'UserHistory',
      () => post<{ res?: Action[] }>(`${users}/lastAction`, { id }),
      ({ res }, place) => render(res?.length ? table(res) : emptyState('Действий пока не было'), place),
    ),
  )
