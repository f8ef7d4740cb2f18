import { outside } from '#lib/config.ts'
import { isWatched, loadAgent } from '#lib/device/remote-console.ts'
import { ask, type Button, tell } from '#lib/dialog/question.ts'
import { rand } from '#lib/text/random.ts'

const openMark = 'KV_RemoteSupport'
const closedMark = 'KV_RemoteSupportClosed'

/** What the user tells the specialist: the window's own id. */
const supportCode = () => sessionStorage.getItem('KV_RemoteID') ?? ''

/** Lets the support staff follow this window; true while they can. */
export async function connect(): Promise<boolean> {
  const code = supportCode()
  if (!code) return false
  if (!isWatched() && !(await loadAgent(outside('supportChannel') + code))) return false
  sessionStorage.setItem(openMark, String(rand(10_000, 999_999_999)))
  return true
}

/** The agent can't be stopped, so the page is reloaded without it. */
function closeAccess(): void {
  sessionStorage.removeItem(openMark)
  sessionStorage.setItem(closedMark, '1')
  location.reload()
}

const download: Button = { id: 'download', label: 'Скачать RustDesk', icon: 'fas fa-download', look: 'info' }

const openDownload = () => window.open(outside('remoteDesktop'), '_blank', 'noopener')

async function tellCode(): Promise<void> {
  const answer = await ask({
    icon: 'warning',
    title: 'Доступ технической поддержке предоставлен',
    text: `Сообщите специалисту код: ${supportCode()}`,
    buttons: [
      { id: 'told', label: 'Сообщил', icon: 'fas fa-check', look: 'success' },
      { id: 'close', label: 'Закрыть доступ', icon: 'fas fa-times', look: 'danger' },
      download,
    ],
    outside: false,
  })
  if (answer?.button === 'close') closeAccess()
  if (answer?.button === 'download') openDownload()
}

/** Opens the window to the support staff, with the user's consent, or closes it again. */
export async function start(): Promise<void> {
  if (isWatched()) return tellCode()
  const answer = await ask({
    icon: 'warning',
    title: 'Предоставить доступ тех.поддержке?',
    text: 'Специалист технической поддержки сможет получить доступ ко всей информации в Вашем Korvim',
    buttons: [
      { id: 'allow', label: 'Предоставить', icon: 'fas fa-thumbs-up' },
      { id: 'refuse', label: 'Отменить', icon: 'fas fa-thumbs-down' },
      download,
    ],
    outside: false,
  })
  if (answer?.button === 'download') openDownload()
  if (answer?.button !== 'allow') return
  if (await connect()) tell('info', supportCode(), 'Сообщите данный код специалисту')
  else tell('error', 'Что-то пошло не так...')
}

/** After a reload the window is still open to the support staff, or has just been closed. */
export function resumeSupport(): void {
  if (sessionStorage.getItem(closedMark)) {
    sessionStorage.removeItem(closedMark)
    tell('success', 'Доступ закрыт')
  }
  if (sessionStorage.getItem(openMark)) connect()
}
