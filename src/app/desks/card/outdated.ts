import { html } from 'lit-html'
import type { Dialog } from '../../../lib/form/dialog/dialog.ts'
import { channelChanged, whenPushed } from '../../../lib/server/push/push.ts'
import { quietly } from '../../../lib/server/request.ts'
import { Visit } from '../../../lib/visit.ts'
import { drawIn } from '../look.ts'
import type { DeskRequest } from '../requests/record.ts'
import { isOutdatedBy } from './rules.ts'

/** The place of the warning, above the buttons of a request's dialog: there it is seen however far that is scrolled. */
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
  /** Reads the request again: what was pushed before the channel was open, or while it was down, is missing. */
  read(): Promise<DeskRequest | undefined>
}

/** Reads a request, once more if a push tells meanwhile that the answer may be an old one. */
export async function readCurrent<T>(id: number | string, push: string, read: () => Promise<T>): Promise<T> {
  const reading = new Visit()
  let isOld = false
  whenPushed<{ data: DeskRequest }>(push, ({ data }) => (isOld ||= String(data.id) === String(id)), reading)
  const reply = await read().finally(() => reading.end())
  return isOld ? read() : reply
}

/** Warns before a save takes back what somebody else has changed meanwhile. */
export function warnWhenOutdated(dialog: Dialog<object>, { shown, push, fields, read }: Followed): void {
  const { element, visit } = dialog
  const warn = (text: string) => {
    element.querySelector('.request-outdated')!.removeAttribute('hidden')
    drawIn(dialog, 'request-outdated', text)
  }
  const compare = (now: DeskRequest) => isOutdatedBy(shown, now, fields) && warn(changed)
  // The push of the dialog's own save may overtake its reply. What comes while a save is refused is somebody else's.
  const missed: DeskRequest[] = []
  const isBusy = () => element.ariaBusy === 'true'
  whenPushed<{ data: DeskRequest }>(push, ({ data }) => (isBusy() ? missed.push(data) : compare(data)), visit)
  const waits = new MutationObserver(() =>
    visit.after(0, () => isBusy() || missed.splice(0).forEach(compare)),
  )
  waits.observe(element, { attributeFilter: ['aria-busy'] })
  visit.onEnd(() => waits.disconnect())
  channelChanged.on(async (isOpen) => {
    if (!isOpen) return
    const now = await visit.latest('outdated', quietly(read()))
    if (now) compare(now)
    else warn(unknown)
  }, visit)
}
