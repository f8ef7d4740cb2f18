import { html } from 'lit-html'
import { type Progress, progressNotice, showNotice } from '#lib/dialog/notice.ts'
import { sanitised } from '#lib/text/sanitised.ts'

const warningIcon = 'fas fa-triangle-exclamation'

export function showError({ mess }: { mess?: string }): void {
  showNotice({
    position: 'bottomLeft',
    className: 'progress-notice',
    div: html`<div class="alert alert-danger" role="alert">
      <i class="${warningIcon} alert-icon" aria-hidden="true"></i>
      <div class="alert-title">Ошибка работы со ФГИС!</div>
      <div class="alert-message">${mess}</div>
    </div>`,
  })
}

export const showCount = (notice: Progress, done: number, total: number, share = (done * 100) / total) =>
  notice.change({ message: `Готово ${done} из ${total}.`, share: Math.round(share), label: undefined })

export const showBrokenOff = (notice: Progress, title: string) =>
  notice.change({ title, icon: warningIcon, look: 'danger' })

/** The notices that the program drives, by their `messID`. */
const batches = new Map<string, { notice: Progress; isFinished: boolean; onLost?: () => void }>()

/** Shows the notice of a batch and returns its `messID`; `onLost` runs when the connection is lost before the end. */
export function batchNotice(title: string, total: number, onLost?: () => void): string {
  const notice = progressNotice(title)
  showCount(notice, 0, total)
  batches.set(notice.id, { notice, isFinished: false, onLost })
  return notice.id
}

interface NoticeChange {
  messID?: string
  title?: string | null
  mess?: string | null
  color?: string
  ico?: string
  proc?: number | string | null
  /** Milliseconds until it closes. */
  hide?: number | string
}

const colors = ['success', 'info', 'warning', 'danger']

/** Keeps only icon classes: others could have a meaning on the page. */
const iconClasses = (classes: string) =>
  classes
    .split(/\s+/)
    .filter((name) => /^fa([a-z]?|-[\w-]+)$/.test(name))
    .join(' ')

export function editMessage({ messID, title, mess, color, ico, proc, hide }: NoticeChange): void {
  const batch = batches.get(String(messID))
  if (!batch) return
  const { notice } = batch
  if (typeof title === 'string') notice.title(title)
  if (typeof mess === 'string') notice.change({ message: sanitised(mess) })
  if (color && colors.includes(color)) notice.change({ look: color })
  if (ico) notice.change({ icon: iconClasses(ico) })
  if (proc !== undefined && proc !== null) notice.percent(Number(proc) || 0)
  if (hide) setTimeout(notice.close, Number(hide))
  batch.isFinished ||= Boolean(hide) || Number(proc) >= 100
}

/** The connection to the program is lost: shows that in the notices of unfinished batches. */
export function abandonBatches(): void {
  for (const { notice, isFinished, onLost } of batches.values()) {
    if (isFinished) continue
    showBrokenOff(notice, 'Связь с Korvim Sync потеряна')
    onLost?.()
  }
  batches.clear()
}
