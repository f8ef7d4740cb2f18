/*
 * Shows a warning at the top of a page that was opened over plain http. A stored preference
 * records that it was shown, and later calls then return early.
 */
import { showNotice } from '#lib/dialog/notice.ts'
import { preference } from '#lib/preference.ts'

const wasTold = preference('korvim-plain-http', 'window', false)

/** Without encryption the browser withholds the clipboard, notifications and more: the user learns why, once. */
export function tellOfPlainHttp(): void {
  if (isSecureContext || location.protocol !== 'http:' || wasTold.get()) return
  wasTold.set(true)
  showNotice({
    position: 'top',
    div: '<div class="alert alert-warning" role="alert"><i class="fas fa-triangle-exclamation alert-icon" aria-hidden="true"></i><div class="alert-title">Нужен адрес https://</div><div class="alert-message">Этот адрес не защищён: пароль и данные передаются открыто, вход не запоминается, не работают копирование и уведомления. Откройте Korvim по адресу https:// или обратитесь к администратору.</div></div>',
  })
}
