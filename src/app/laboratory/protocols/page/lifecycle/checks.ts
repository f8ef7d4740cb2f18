/*
 * Gates that a protocol has to pass before its status changes. They take the open page and give
 * true when the step may go on. A refusal mostly goes through `stop`, which shows the reason and
 * gives the false that the caller passes on. Some gates also act on the page: they save unsaved
 * changes, load the protocol's kind, or switch to the tab where something is missing.
 */
import { type Content, confirmed, tell } from '#lib/dialog/question.ts'
import { unasked } from '#lib/server/request.ts'
import { Assessment, Status } from '../../../codes.ts'
import { isFilled } from '../../document/document.ts'
import { captionOf, firstEmptyField } from '../header/values.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/** Tells why a step can't be taken. */
function stop(title: string, text?: Content): false {
  // The message isn't awaited: the false goes back at once, so that a check can end with `return
  // stop(…)` or `… || stop(…)`.
  tell('error', title, text)
  return false
}

/** A failed save rejects, and so stops the step. */
export async function saveFirst(page: ProtocolPage): Promise<boolean> {
  const { protocol } = page
  const { saving, record, visit } = protocol
  if (!saving.isUnsaved) return true
  const question = {
    title: 'Есть не сохраненные изменения',
    text: 'Сохранить их и продолжить?',
    yes: 'Сохранить',
    no: 'Отмена',
  }
  // Below `Status.onApproval` the save goes ahead unasked. From there on the user has to agree
  // first, and declining gives false without a further message.
  if (record.status >= Status.onApproval && !(await visit.keep(confirmed(question)))) return false
  await page.whileBlocked(saving.savedata())
  return true
}

/** A failed save doesn't stop the step. */
export async function saveSilently(page: ProtocolPage): Promise<true> {
  const { saving } = page.protocol
  if (saving.isUnsaved) await page.whileBlocked(unasked(saving.savedata(true)))
  return true
}

export function isHeaderComplete({ protocol: { record } }: ProtocolPage): boolean {
  const empty = firstEmptyField(record)
  if (empty) return stop('Не заполнено поле: ', captionOf(empty))
  // A partial assessment also needs at least one entry in `wparams`; an empty list stops the step
  // although every header field is filled.
  if (record.ptp === Assessment.partial && !record.wparams.length)
    return stop('Не все поля заполнены!', 'Не указан замененный в лифте элемент')
  return true
}

/** Without its kind a protocol can't be checked. */
export async function hasKind(page: ProtocolPage): Promise<boolean> {
  await page.loadKind()
  return (
    page.protocol.kind !== undefined ||
    stop(
      'Таблицы протокола недоступны',
      'Без них протокол нельзя проверить и передать дальше. Обновите страницу',
    )
  )
}

/**
 * Undefined means that nothing is lacking, or that the protocol has no kind to ask.
 */
async function lackingList(page: ProtocolPage) {
  await page.loadKind()
  return page.protocol.kind?.lacking()
}

/** Without its list a table would go to approval without its rows. */
export async function hasLists(page: ProtocolPage): Promise<boolean> {
  const { protocol } = page
  const lacking = await lackingList(page)
  if (!lacking) return true
  // The tab is switched before the message appears. A lacking list that names no pane leaves the
  // user on the present tab.
  protocol.showTab(lacking.pane ?? protocol.tab)
  return stop(lacking.problem.title, lacking.problem.text)
}

/** The lists help to name what speaks against the conclusion; the approver may go on without them. */
export async function waitsForLists(page: ProtocolPage): Promise<true> {
  await lackingList(page)
  return true
}

export function hasProtectionDevice({ protocol }: ProtocolPage): boolean {
  const { record, document, kind } = protocol
  const { overcurrent } = document
  // A partial inspection needs no device, and neither does a protocol whose overcurrent table is
  // empty.
  if (record.ptp === Assessment.partial || !isFilled(overcurrent)) return true
  // Only the row at index 1 counts. A `to` of ' ' is trimmed to nothing and stops the step, while
  // 0 becomes '0' and passes.
  if (String(overcurrent[1]?.to ?? '').trim()) return true
  protocol.showTab(kind?.paneOf('overcurrent') ?? protocol.tab)
  return stop(
    'Укажите силовой автомат!',
    'Вы не можете отправлять протокол на утверждение, пока не укажете всю информацию!',
  )
}

export function isNumbered({ protocol: { record } }: ProtocolPage): boolean {
  // The date comes first: where both are missing, the user hears of the number only on the next
  // try.
  if (!record.pdate) return stop('Ошибка!', 'Не указана дата утверждения протокола!')
  return Boolean(record.prnum) || stop('Ошибка!', 'Не указан номер протокола!')
}
