import type { RequestFailure } from './request.ts'

type Failure = Pick<RequestFailure, 'status' | 'text' | 'reply'> & Partial<Pick<RequestFailure, 'isChange'>>

const isWholePage = (text: string) => /<(?:!doctype|html|head|body)[\s>]/i.test(text)

const sentences: Record<number, string> = {
  0: 'Нет связи с сервером: проверьте подключение и повторите.',
  401: 'Сеанс прервался.',
  403: 'У вас нет прав на это действие.',
  404: 'Сервер не нашёл того, что было запрошено.',
  413: 'Отправленные данные слишком велики для сервера.',
}

/** There is no connection, or a gateway could not reach the server. */
export const isWithoutAnswer = ({ status }: Pick<Failure, 'status'>) => [0, 502, 503, 504].includes(status)

/** The change may have been made: repeating it might create a second record. */
const isUnknown = (failure: Failure) => failure.isChange && isWithoutAnswer(failure) && !failure.reply?.mess

const lookFirst = 'Возможно, изменения уже записаны: проверьте это, прежде чем повторять.'

const isUnconfirmed = ({ status, reply, isChange }: Failure) =>
  isChange && status >= 200 && status < 300 && !reply

/** The change may have been made, whatever the message says, so what is on screen has to be loaded again. */
export const isInDoubt = (failure: Failure) =>
  Boolean(failure.isChange && (failure.status === 0 || failure.status >= 500 || isUnconfirmed(failure)))

/** A message for a failure that the server doesn't explain. */
export function whatHappened(failure: Failure): string {
  if (isUnknown(failure)) return `Сервер не ответил. ${lookFirst}`
  if (isUnconfirmed(failure)) return `Сервер не подтвердил запись. ${lookFirst}`
  const { status, reply } = failure
  if (sentences[status]) return sentences[status]
  if (status >= 502 && status <= 504) return 'Сервер сейчас недоступен: повторите через несколько минут.'
  if (status >= 500)
    return 'На сервере произошёл сбой: повторите, а если не поможет, сообщите администратору.'
  if (status >= 300 || reply) return 'Сервер отклонил запрос.'
  return 'Сервер прислал непонятный ответ.'
}

/**
 * The server's message: markup if it came in a reply, otherwise text. Empty if there is none, or only a whole error
 * page.
 */
export function serverMessage(failure: Failure): string {
  if (isUnknown(failure)) return ''
  const { reply, text } = failure
  const message = String((reply === undefined ? text : reply?.mess) ?? '').trim()
  return isWholePage(message) ? '' : message
}

/** The reply's title, if it is the only explanation: for places that show no heading. */
export const titleAsReason = (failure: Failure): string =>
  isUnknown(failure) ? '' : (failure.reply?.title ?? '')

export function failureTitle({ status, reply }: Failure): string {
  if (reply) return reply.title || 'Ошибка'
  return status === 500 ? '500 Ошибка на сервере!' : 'Ошибка на сервере!'
}
