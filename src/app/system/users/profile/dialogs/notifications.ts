import { html, render } from 'lit-html'
import '../../../../../assets/styles/forms/form.css'
import { type FieldSaving, saveEachField } from '#lib/form/save-field.ts'
import { post } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import { users } from '../../employee.ts'
import { loaded, showInDialog } from './loaded.ts'

interface Catalogue {
  /** Group → its notices. */
  res?: Record<string, Record<string, { id: number | string; comment: string }>>
  titles?: Record<string, string>
}

interface Choices {
  /** Its keys are the names of the ticked boxes. */
  list?: Record<string, unknown>
  start?: string
  end?: string
}

const pathFor = (question: 'list' | 'user' | 'save') => `${users}/pusher?${question}=${session.user.id}`

const channels = { tg: 'Telegram', push: 'Push' }

function settings({ res = {}, titles }: Catalogue, { list, start, end }: Choices) {
  const box = (name: string, label: string) =>
    html`<td><input
      type="checkbox"
      class="form-check-input"
      name=${name}
      value="1"
      aria-label=${label}
      ?checked=${Object.hasOwn(list ?? {}, name)}
    /></td>`
  const hour = (name: string, label: string, value = '') =>
    html`<label class="form-group col">
      <span class="form-label d-block">${label}</span>
      <input class="form-control" name=${name} .value=${value ?? ''} />
    </label>`
  return html`<table class="table staff-notices">
      <thead><tr><th>Событие</th>${Object.values(channels).map((label) => html`<th>${label}</th>`)}</tr></thead>
      <tbody>
        ${Object.entries(res).map(
          ([group, notices]) => html`<tr><td colspan="3"><b>${titles?.[group] || '---//---'}</b></td></tr>
            ${Object.values(notices).map(
              ({ id, comment }) => html`<tr>
                <td>${comment}</td>
                ${Object.entries(channels).map(([key, label]) => box(`${id}__${key}`, `${comment}: ${label}`))}
              </tr>`,
            )}`,
        )}
      </tbody>
    </table>
    <div class="row">${hour('start', 'Присылать с', start)}${hour('end', 'до', end)}</div>`
}

export const showNotifications = () =>
  showInDialog(
    { title: 'Уведомления', icon: 'fas fa-bell' },
    loaded(
      'PushSettings',
      () => Promise.all([post<Catalogue>(pathFor('list')), post<{ res?: Choices }>(pathFor('user'))]),
      ([catalogue, { res }], place, visit) => {
        render(settings(catalogue, res ?? {}), place)
        const as: FieldSaving['as'] = (name, value) => ({ name, value })
        saveEachField(place, { path: pathFor('save'), as, reportsFailure: true }, visit)
      },
    ),
  )
