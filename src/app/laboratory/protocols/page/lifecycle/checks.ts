import { type Content, confirmed, tell } from '#lib/dialog/question.ts'
import { Assessment, Status } from '../../../codes.ts'
import { isFilled } from '../../document/document.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { hasOtherHeader } from '../../record.ts'
import { isCurrent } from '../../second-tester.ts'
import { captionOf, firstEmptyField } from '../header/values.ts'
import type { ProtocolPage } from '../protocol-page.ts'

/** Tells why a step can't be taken. */
function stop(title: string, text?: Content): false {
  tell('error', title, text)
  return false
}

/** What every change of the status and every signing begins with. A failed save rejects, and so stops it. */
export async function saveFirst(page: ProtocolPage): Promise<boolean> {
  const { protocol } = page
  const { saving, record, visit } = protocol
  if (!saving.isUnsaved && !protocol.isShared) return true
  if (!saving.isUnsaved && protocol.isFinished) return page.whileBlocked(isRead(protocol))
  const question = {
    title: 'Есть не сохраненные изменения',
    text: 'Сохранить их и продолжить?',
    yes: 'Сохранить',
    no: 'Отмена',
  }
  if (record.status >= Status.onApproval && !(await visit.keep(confirmed(question)))) return false
  const looking = visit.inner()
  let isReplaced = false
  protocol.replaced.on((places) => {
    isReplaced ||= places.length > 0
  }, looking)
  // The checks are to see what was entered on other pages, too.
  const isSaved = await page.whileBlocked(protocol.save()).finally(() => looking.end())
  const isOther = isReplaced || hasOtherHeader(protocol.record, record)
  return isSaved && isOther && protocol.isFinished ? readAgain() : isSaved
}

/** Whoever approves or signs a protocol stands for what he has read. */
async function isRead(protocol: OpenProtocol): Promise<boolean> {
  if (await isCurrent(protocol)) return true
  protocol.outdated.tell()
  return readAgain()
}

const readAgain = () =>
  stop('Протокол изменён на другой странице', 'Прочтите его ещё раз, а затем повторите действие')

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
