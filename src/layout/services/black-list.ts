import { html } from 'lit-html'
import { askAndSend } from '../../lib/form/ask.ts'
import * as field from '../../lib/form/fields.ts'
import { post, type Row } from '../../lib/server/request.ts'
import { signal } from '../../lib/signal.ts'

/** The black list has new or changed entries. */
export const numbersBlocked = signal<Row[]>()

/** Asks for a telephone number and blocks it. */
export async function blackListNumber(number = ''): Promise<void> {
  const reply = await askAndSend({
    title: 'Заблокировать номер: ',
    fields: [field.phone('phone', 'Номер', { value: number })],
    yes: html`<i class="fas fa-plus" aria-hidden="true"></i> Заблокировать`,
    send: ({ phone }) => post('system/ats/blacklist', { action: 'add', phone }),
  })
  if (reply?.rows) numbersBlocked.tell(reply.rows)
}
