import { html } from 'lit-html'
import { type Progress, progressNotice, showNotice } from '../../../../lib/dialog/notice.ts'
import { sanitised } from '../../../../lib/text/sanitised.ts'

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

/** The notices that the program drives, by their `messID`. */
const batches = new Map<string, { notice: Progress; isFinished: boolean }>()

/** Shows the notice of a batch and gives its `messID`. */
export function batchNotice(title: string, total: number): string {
  const notice = progressNotice(title, { onClose: () => batches.delete(notice.id) })
  showCount(notice, 0, total)
  batches.set(notice.id, { notice, isFinished: false })
  return notice.id
}

interface NoticeChange {
  messID?: string
  title?: string
  mess?: string
  color?: string
  ico?: string
  proc?: number | string
  /** Milliseconds until it closes. */
  hide?: number | string
}

const colors = ['success', 'info', 'warning', 'danger']

/** Other classes would let the program's text trigger the page's own marks. */
const iconClasses = (classes: string) =>
  classes
    .split(/\s+/)
    .filter((name) => /^fa([a-z]?|-[\w-]+)$/.test(name))
    .join(' ')

export function editMessage({ messID, title, mess, color, ico, proc, hide }: NoticeChange): void {
  const batch = batches.get(String(messID))
  if (!batch) return
  const { notice } = batch
  if (title !== undefined) notice.title(title)
  if (mess !== undefined) notice.change({ message: sanitised(mess) })
  if (color && colors.includes(color)) notice.change({ look: color })
  if (ico) notice.change({ icon: iconClasses(ico) })
  if (proc !== undefined) notice.percent(Number(proc) || 0)
  if (hide) setTimeout(notice.close, Number(hide))
  batch.isFinished ||= Boolean(hide) || Number(proc) >= 100
}

/** The program is gone: no batch may go on looking as if it were at work. */
export function abandonBatches(): void {
  for (const { notice, isFinished } of batches.values())
    if (!isFinished)
      notice.change({ title: 'Связь с Korvim Sync потеряна', icon: warningIcon, look: 'danger' })
  batches.clear()
}
