import { html } from 'lit-html'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { takesBack } from '#lib/form/taking-back.ts'
import type { Values } from '#lib/form/values.ts'
import { channelRestored, whenPushed } from '#lib/server/push/push.ts'
import { quietly } from '#lib/server/request.ts'
import { drawIn } from '../look.ts'
import type { DeskRequest } from '../requests/record.ts'

/** The place of the warning: above the dialog's buttons, where it is always in sight. */
export const outdatedNotice = html`<div class="request-outdated alert alert-warning" role="alert" hidden></div>`

const changed = 'Заявку изменили, пока карточка была открыта. Сохранение заменит эти изменения.'
const unknown =
  'Связь прерывалась, и сервер не ответил, изменилась ли заявка. Сохранение может заменить чужие изменения.'

interface Followed {
  /** The request that the dialog was filled from. */
  shown: DeskRequest
  /** The command that pushes a changed request. */
  push: string
  /** Reads the request again after the push channel was down. */
  read(): Promise<DeskRequest | undefined>
}

/** The fields that a save replaces, where a form has them. */
const savedFields = [
  ...['address_id', 'front', 'lift', 'complaint', 'typecomplaint', 'isWork', 'outtime', 'enddat'],
  ...['mechanic', 'txtmechanic', 'conveyed', 'answer', 'ids_num'],
]

/** The request's values by the names of the form's fields. */
const fieldValues = ({ work, ...request }: DeskRequest): Values =>
  work === undefined ? request : { ...request, isWork: work }

/** Warns while a save would undo what somebody else has changed in the meantime. */
export function warnWhenOutdated(dialog: Dialog<object>, { shown, push, read }: Followed): void {
  const { element, visit } = dialog
  const filled = fieldValues(shown)
  let heard: Values = {}
  let isUnknown = false

  function draw(): void {
    // While the dialog is saving, the push may come from that save.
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
