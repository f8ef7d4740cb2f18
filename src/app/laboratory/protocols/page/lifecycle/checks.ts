import { type Content, confirmed, tell } from '#lib/dialog/question.ts'
import { Assessment, Status } from '../../../codes.ts'
import { isFilled } from '../../document/document.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { captionOf, firstEmptyField } from '../header/values.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/** Tells why a step can't be taken. */
function stop(title: string, text?: Content): false {
  tell('error', title, text)
  return false
}

/** An entry that the document could not take would be lost when the protocol is opened anew. */
export function isAllStored(protocol: OpenProtocol): boolean {
  const { unstored } = protocol
  if (!unstored) return true
  protocol.showTab(unstored.tab)
  return stop('В таблице есть незаписанное значение', `«${unstored.text}»: ${unstored.problem}`)
}

/** What every change of the status and every signing begins with. A failed save rejects, and so stops it. */
export async function saveFirst(page: ProtocolPage): Promise<boolean> {
  const { protocol } = page
  const { saving, record, visit } = protocol
  if (!isAllStored(protocol)) return false
  if (!saving.isUnsaved) return true
  const question = {
    title: 'Есть не сохраненные изменения',
    text: 'Сохранить их и продолжить?',
    yes: 'Сохранить',
    no: 'Отмена',
  }
  if (record.status >= Status.onApproval && !(await visit.keep(confirmed(question)))) return false
  await page.whileBlocked(saving.savedata())
  return true
}

export function isHeaderComplete({ protocol: { record } }: ProtocolPage): boolean {
  const empty = firstEmptyField(record)
  if (empty) return stop('Не заполнено поле: ', captionOf(empty))
  if (record.ptp === Assessment.partial && !record.wparams.length)
    return stop('Не все поля заполнены!', 'Не указан замененный в лифте элемент')
  return true
}

/** Without all of its tables and their lists a protocol can't be checked, and so goes no further. */
export async function hasTables(page: ProtocolPage): Promise<boolean> {
  const { protocol } = page
  await page.loadKind()
  if (!protocol.kind?.isComplete)
    return stop(
      'Таблицы протокола недоступны',
      'Без них протокол нельзя проверить и передать дальше. Обновите страницу',
    )
  const lacking = await protocol.kind.lacking()
  if (!lacking) return true
  protocol.showTab(lacking.pane ?? protocol.tab)
  return stop(lacking.problem.title, lacking.problem.text)
}

/** The conclusion is compared with the whole protocol; an approver may go on without that. */
export async function isReadable(page: ProtocolPage): Promise<true> {
  await page.loadKind()
  await page.protocol.kind?.lacking()
  return true
}

export const lacksProtectionDevice = ({ record, document: { overcurrent } }: OpenProtocol): boolean =>
  record.ptp !== Assessment.partial && isFilled(overcurrent) && !String(overcurrent[1]?.to ?? '').trim()

export function hasProtectionDevice({ protocol }: ProtocolPage): boolean {
  if (!lacksProtectionDevice(protocol)) return true
  protocol.showTab(protocol.kind?.paneOf('overcurrent') ?? protocol.tab)
  return stop(
    'Укажите силовой автомат!',
    'Вы не можете отправлять протокол на утверждение, пока не укажете всю информацию!',
  )
}

export function isNumbered({ protocol: { record } }: ProtocolPage): boolean {
  if (!record.pdate) return stop('Ошибка!', 'Не указана дата утверждения протокола!')
  return Boolean(record.prnum) || stop('Ошибка!', 'Не указан номер протокола!')
}
