import { tell } from '../lib/dialog/question.ts'
import { preference } from '../lib/preference.ts'

const wasTold = preference('korvim-plain-http', 'window', false)

/** Without encryption the browser withholds the clipboard, notifications and more: the user learns why, once. */
export function tellOfPlainHttp(): void {
  if (isSecureContext || location.protocol !== 'http:' || wasTold.get()) return
  wasTold.set(true)
  tell(
    'warning',
    'Нужен адрес https://',
    'Этот адрес не защищён: пароль и данные передаются открыто, а вход не запоминается, не работают копирование и уведомления. Откройте Korvim по адресу https:// или обратитесь к администратору.',
  )
}
