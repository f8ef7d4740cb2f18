import type { RequestFailure } from './request.ts'

type Failure = Pick<RequestFailure, 'status' | 'text' | 'reply'>

const isWholePage = (text: string) => /<(?:!doctype|html|head|body)[\s>]/i.test(text)

const sentences: Record<number, string> = {
  0: 'Нет связи с сервером: проверьте подключение и повторите.',
  403: 'У вас нет прав на это действие.',
  404: 'Сервер не нашёл того, что было запрошено.',
  413: 'Отправленные данные слишком велики для сервера.',
}

/** One plain sentence for a failure that the server doesn't explain. */
export function whatHappened({ status, reply }: Failure): string {
  if (sentences[status]) return sentences[status]
  if (status >= 502 && status <= 504) return 'Сервер сейчас недоступен: повторите через несколько минут.'
  if (status >= 500)
    return 'На сервере произошёл сбой: повторите, а если не поможет, сообщите администратору.'
  return status < 300 && !reply ? 'Сервер прислал непонятный ответ.' : 'Сервер отклонил запрос.'
}

/** What the server says, as markup; empty when it says nothing or sends a whole error page. */
export function serverMessage({ reply, text }: Failure): string {
  const message = String((reply === undefined ? text : reply?.mess) ?? '').trim()
  return isWholePage(message) ? '' : message
}

export function failureTitle({ status, reply }: Failure): string {
  if (reply) return reply.title || 'Ошибка'
  return status === 500 ? '500 Ошибка на сервере!' : 'Ошибка на сервере!'
}
