/*
 * Asks for a number in a dialog, posts it to the server's black list and hands the returned rows
 * to the listeners of `numbersBlocked`.
 */
import { html } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { numbersBlocked } from './black-list.ts'

/** Asks for a telephone number and blocks it. */
export async function blackListNumber(number = ''): Promise<void> {
  const reply = await askAndSend({
    title: 'Заблокировать номер: ',
    fields: [field.phone('phone', 'Номер', { value: number })],
    yes: html`<i class="fas fa-plus" aria-hidden="true"></i> Заблокировать`,
    send: ({ phone }) => post('system/ats/blacklist', { action: 'add', phone }, { isChange: true }),
  })
  // Without a reply, or with one that has no rows, the listeners hear nothing.
  if (reply?.rows) numbersBlocked.tell(reply.rows)
}
