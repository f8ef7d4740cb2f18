/*
 * Changes the two dates that have dialogs of their own. A new test date goes through `create` and
 * leaves the open page outdated, while a new approval date is an ordinary edit whose result the
 * protocol takes.
 */
import { confirmed, tell } from '#lib/dialog/question.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'
import { create } from '../create.ts'
import { prompt } from '../prompt.ts'
import type { EditReply } from './editors.ts'

/** A new date of the tests starts the protocol over. */
export async function newtdate(protocol: OpenProtocol): Promise<void> {
  const { id, visit } = protocol
  const question = {
    title: 'Сменить дату?',
    text: 'После смены даты все ранее записанные данные будут УДАЛЕНЫ',
    yes: 'Да, сменить!',
    danger: true,
    no: 'Отмена',
  }
  if (!(await visit.keep(confirmed(question)))) return
  // `create` gives nothing when its dialog is dismissed or the server sends no `res`; the page
  // then stays as it is.
  if (await create(id, visit)) protocol.outdated.tell()
}

export const approvalDate = () =>
  field.date('pdate', 'Дата утверждения протокола: ', { id: 'LabProtInpNewDate', value: field.today })

export async function newpdate(protocol: OpenProtocol): Promise<void> {
  const { id, visit } = protocol
  const reply = await prompt(visit, {
    icon: 'warning',
    title: 'Сменить дату утверждения?',
    fields: [approvalDate()],
    yes: 'Да',
    no: 'Нет',
    send: ({ pdate }) => post<EditReply>(`${protocols}/edit`, { id, pdate }),
  })
  // No reply ends quietly; a reply without `pdate` in `upd` is reported as a failure.
  if (reply === undefined) return
  if (reply?.upd && 'pdate' in reply.upd) protocol.take({ pdate: reply.upd.pdate })
  else tell('error', 'Ошибка', 'Статус не был изменен')
}
