import { html } from 'lit-html'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { takesBack } from '#lib/form/taking-back.ts'
import type { Values } from '#lib/form/values.ts'
import { channelRestored, whenPushed } from '#lib/server/push/push.ts'
import { quietly } from '#lib/server/request.ts'
import { drawIn } from '../look.ts'
import type { DeskRequest } from '../requests/record.ts'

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
  /** Reads the request again: what was pushed while the channel was down is missing. */
  read(): Promise<DeskRequest | undefined>
}

/** What a save replaces, as far as a form has these fields. */
const savedFields = [
  ...['address_id', 'front', 'lift', 'complaint', 'typecomplaint', 'isWork', 'outtime', 'enddat'],
  ...['mechanic', 'txtmechanic', 'conveyed', 'answer', 'ids_num'],
]

/** A request by the names of its fields. */
const fieldValues = ({ work, ...request }: DeskRequest): Values =>
  work === undefined ? request : { ...request, isWork: work }

/** Warns while a save would take back what somebody else has changed meanwhile. */
export function warnWhenOutdated(dialog: Dialog<object>, { shown, push, read }: Followed): void {
  const { element, visit } = dialog
  const filled = fieldValues(shown)
  let heard: Values = {}
  let isUnknown = false

  function draw(): void {
    // The push of the dialog's own save may overtake its reply.
    if (element.ariaBusy === 'true') return
    const isOutdated = savedFields.some(
      (name) => name in heard && takesBack(dialog, name, heard[name], filled[name]),
    )
    const text = isOutdated ? changed : isUnknown ? unknown : ''
    element.querySelector('.request-outdated')!.toggleAttribute('hidden', !text)
    drawIn(dialog, 'request-outdated', text)
  }
  const saves = new MutationObserver(() => visit.after(0, draw))
  saves.observe(element, { attributeFilter: ['aria-busy'] })
  visit.onEnd(() => saves.disconnect())

  function hear(request: DeskRequest): void {
    if (String(request.id) !== String(shown.id)) return
    heard = { ...heard, ...fieldValues(request) }
    draw()
  }

  whenPushed<{ data: DeskRequest }>(push, ({ data }) => hear(data), visit)
  visit.on(element, 'change', draw)
  channelRestored.on(async () => {
    const now = await visit.latest('outdated', quietly(read()))
    isUnknown = !now
    if (now) hear(now)
    else draw()
  }, visit)
}
