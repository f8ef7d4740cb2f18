/*
 * Shows what the maintenance desk has on the lift, in a dialog that opens at once with a loading
 * state. The history is fetched afterwards and rendered into the same element. When there is none,
 * or the request fails, the dialog closes again.
 */
import { html, render } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { emptyState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'

interface DeskHistory {
  /** How many there were in the last 30 days. */
  month?: number
  from?: string
  to?: string
  list?: Record<'start' | 'finish' | 'complaint' | 'answer', string>[]
}

/**
 * The keys are also the `type` that the request sends.
 */
const titles = { r: 'Заявки', c: 'Жалобы' }

/** The lift's requests or complaints at the firm's maintenance desk. */
export async function showMaintenance({ id }: OpenProtocol, type: keyof typeof titles): Promise<void> {
  // Made before the dialog, whose view only places it; both renders go into this one element.
  const content = document.createElement('div')
  render(loadingState, content)
  const { visit, close } = await openFor(
    {
      area: 'laboratory/protocols',
      id: 'LabProElProb',
      title: titles[type],
      size: 'lg',
      submit: false,
      view: () => html`${content}`,
    },
    0,
  )
  // Without closing here, a failed request would leave the dialog on its loading state for good.
  const history = await post<DeskHistory>(`${protocols}/outinf`, { id, type }, { visit }).catch((failure) => {
    close()
    throw failure
  })
  // `from` decides whether there is a history. One with a period but an empty list still shows the
  // table, with a single row that says so.
  if (history?.from) return void render(historyView(history), content)
  close()
  tell('error', 'Ошибка', 'Данные не найдены')
}

const historyView = ({ month, from, to, list }: DeskHistory) =>
  html`<p class="info">За последние 30 дней: <b>${month}</b><br />За период с ${from} по ${to}</p>
    <div class="force-table-responsive">
      <table class="table table-stacked mb-0 lift-history">
        <thead><tr><th>№</th><th>Начало</th><th>Окончание</th><th>Жалоба</th><th>Ответ</th></tr></thead>
        <tbody>
          ${
            list?.length
              ? list.map(
                  ({ start, finish, complaint, answer }, place) =>
                    html`<tr>${[place + 1, start, finish, complaint, answer].map((text) => html`<td>${text}</td>`)}</tr>`,
                )
              : html`<tr><td colspan="5">${emptyState('Отсутствуют')}</td></tr>`
          }
        </tbody>
      </table>
    </div>`
