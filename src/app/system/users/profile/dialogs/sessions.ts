import { html, nothing, render } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { emptyState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import { session as own } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { loaded, showInDialog } from './loaded.ts'

interface Session {
  /** The id of its token. */
  id: number
  ip: string
  location?: { country?: string; region?: string; city?: string }
  /** Its start and its last activity. */
  first: string
  last?: string
  platform?: string
  browser?: string
  version?: string
}

const path = 'system/sessions'

const systems = ['Windows', 'Android', 'Linux', 'Ubuntu', 'Suse', 'RedHat', 'Fedora', 'CentOS']

function platformMark(platform: string) {
  const system = systems.find((name) => name.toLowerCase() === platform.toLowerCase())
  return system
    ? html`<i class="fab fa-${system.toLowerCase()}" role="img" title=${system} aria-label=${system}></i>`
    : platform
}

const isThisDevice = ({ id }: Session) => String(id) === String(own.token.tokenid)

const time = (moment?: string) => fromDB(moment, 'd.m.Y H:i')

function cells(session: Session) {
  const { ip, location, first, last, platform, browser, version } = session
  return html`<td>${ip}<br />${[location?.country, location?.region, location?.city].filter(Boolean).join(', ')}</td>
    <td>${time(first)}<hr />${time(last)}</td>
    <td>
      ${isThisDevice(session) ? html`<b class="text-success">Это устройство</b><br />` : nothing}
      ${platformMark(platform ?? '')} ${browser}${version ? html`<br />v. ${version}` : nothing}
    </td>`
}

function drawSessions(reply: Record<string, Session> | Session[], place: HTMLElement): void {
  let sessions = Object.values(reply)
    .map((session, index) => ({ ...session, number: index + 1, isClosing: false }))
    .sort((one, other) => Number(isThisDevice(other)) - Number(isThisDevice(one)))

  async function close(session: (typeof sessions)[number]): Promise<void> {
    session.isClosing = true
    draw()
    try {
      await post(path, { id: session.id, action: 'close' }, { isChange: true })
      sessions = sessions.filter((other) => other !== session)
    } finally {
      session.isClosing = false
      draw()
    }
  }

  function draw(): void {
    const rows = repeat(
      sessions,
      ({ id }) => id,
      (session) => html`<tr data-id=${session.id}>
        <td>${session.number}</td>
        ${cells(session)}
        <td class="text-end"><button
          type="button"
          class="btn btn-sm btn-secondary"
          ?disabled=${session.isClosing}
          @click=${() => close(session)}
        >Завершить</button></td>
      </tr>`,
    )
    const table = html`<table class="table staff-sessions">
      <thead><tr><th>№</th><th>Адрес</th><th>Вход и активность</th><th>Устройство</th><th></th></tr></thead>
      <tbody>${rows}</tbody>
    </table>`
    render(sessions.length ? table : emptyState('Открытых сеансов нет'), place)
  }

  draw()
}

/** The id 0 stands for the signed-in user. */
const sessionsOf = (id: number) =>
  loaded('FormSessionList', () => post<Session[]>(path, { id }), drawSessions)

export const ownSessions = sessionsOf(0)

export const showSessions = (id: number) =>
  showInDialog({ title: 'Сеансы', icon: 'fas fa-laptop', size: 'lg' }, sessionsOf(id))
