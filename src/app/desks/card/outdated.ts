import { html } from 'lit-html'
import type { Dialog } from '../../../lib/form/dialog/dialog.ts'
import { channelRestored, whenPushed } from '../../../lib/server/push/push.ts'
import { quietly } from '../../../lib/server/request.ts'
import { drawIn } from '../look.ts'
import type { DeskRequest } from '../requests/record.ts'
import { isOutdatedBy } from './rules.ts'

/** The place of the warning in a request's dialog. */
export const outdatedNotice = html`<div class="request-outdated alert alert-warning" role="alert" hidden></div>`

const changed = 'Заявку изменили, пока карточка была открыта. Сохранение заменит эти изменения.'
const unknown =
  'Связь прерывалась, и сервер не ответил, изменилась ли заявка. Сохранение может заменить чужие изменения.'

interface Followed {
  /** The request as the dialog has got it. */
  shown: DeskRequest
  /** The push that tells of changed requests. */
  push: string
  /** What a save of the dialog would replace. */
  fields?: string[]
  /** Reads the request again: what was pushed while the channel was down is missing. */
  read(): Promise<DeskRequest | undefined>
}

/** Warns before a save takes back what somebody else has changed meanwhile. */
export function warnWhenOutdated(dialog: Dialog<object>, { shown, push, fields, read }: Followed): void {
  const { element, visit } = dialog
  const warn = (text: string) => {
    element.querySelector('.request-outdated')!.removeAttribute('hidden')
    drawIn(dialog, 'request-outdated', text)
  }
  const compare = (now: DeskRequest) => isOutdatedBy(shown, now, fields) && warn(changed)
  whenPushed<{ data: DeskRequest }>(push, ({ data }) => element.ariaBusy !== 'true' && compare(data), visit)
  channelRestored.on(async () => {
    const now = await visit.latest('outdated', quietly(read()))
    if (now) compare(now)
    else warn(unknown)
  }, visit)
}
