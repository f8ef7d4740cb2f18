/** A request that the relay or the registry behind it did not serve. */
export class RelayFailure extends Error {
  readonly disconnects: boolean
  /** There was no reply, so the registry may have made the change. */
  readonly isUnanswered: boolean

  constructor(text: string, disconnects: boolean, isUnanswered = false) {
    super(text)
    this.disconnects = disconnects
    this.isUnanswered = isUnanswered
  }
}

export const tryLater = 'Повторите попытку позднее'
export const notConnected = 'Соединение не установлено'

function meaningOf(status: number): [text: string, disconnects: boolean] {
  if (status > 499) return ['Внутренняя ошибка промежуточного сервера', false]
  if (status === 401) return ['Доступ к серверу ФСА запрещен. Обновите ключ.', true]
  if (status === 403) return ['Доступ к промежуточному серверу запрещен.', true]
  if (status === 404) return ['Не найден URL промежуточного сервера', false]
  if (status > 200) return ['', false]
  if (status === 0) return ['Промежуточный сервер недоступен. Возможно Вы его не запустили.', true]
  return ['Нет соединения с промежуточным сервером', true]
}

const gatewayTimeout = 504

/** The status 0 means that there was no reply. The relay's own `mess` takes precedence over our text. */
export function relayFailure(status: number, mess?: string): RelayFailure {
  const [text, disconnects] = meaningOf(status)
  const isUnanswered = status < 300 || status === gatewayTimeout || (status > 499 && !mess)
  return new RelayFailure(mess || text, disconnects, isUnanswered)
}
