/*
 * Defines the dispatcher's two inboxes, one for appeals and one for replies from staff. Each gives
 * `inbox` its own path, push commands, history flag and rule for what is handled, and opens its
 * rows in its own dialog. The state of an appeal is read from `num` and `rid`, that of a reply
 * from `status`.
 */
import { Caller } from '#app/desks/codes.ts'
import * as request from '#app/desks/requests/columns.ts'
import { addButton } from '#app/desks/requests/lists.ts'
import { codeIcon, codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'
import { liftState } from '../columns.ts'
import { dispatcher } from '../desk.ts'
import { isRejected, openAppeal } from './appeal.ts'
import { inbox, waiting } from './inbox.ts'
import { openStaffReply } from './staff-reply.ts'

/**
 * Has no label of its own: a rejected appeal and an ignored reply each add theirs.
 */
const cross = { icon: 'fas fa-xmark', color: 'text-danger' }

const senders = codeTable({
  [Caller.dispatchOffice]: { label: 'ОДС' },
  [Caller.resident]: { label: 'Житель' },
})

/**
 * The order of the tests matters, since -1 is truthy and would pass for a number. So -1 gives the
 * cross, 0 or a missing number the hourglass, and 125 the text "125".
 */
function appealNumber({ num }: Row) {
  if (isRejected(num)) return codeIcon({ ...cross, label: 'Отклонено' })
  return Number(num) ? String(num) : codeIcon(waiting)
}

export const appeals = inbox({
  id: 'fromAPI',
  path: 'maintenance/requests/us/list',
  pushes: { add: 'request_add', edit: 'request_edit' },
  isHandled: ({ rid }) => Number(rid) > 0,
  history: { flag: 'requests-us-history', button: 'AllRequestsFromAPI', hint: 'Показать все обращения' },
  add: addButton(dispatcher.add),
  open: openAppeal,
  columns: [
    column.id(),
    request.number({ cell: appealNumber }),
    liftState(),
    column.group('Адрес', request.place(true)),
    column.coded('tp', 'Заявитель', senders, { width: 115 }),
    column.dateTime('creatdat', 'Добавлено'),
    request.complaint(),
    request.comment(),
  ],
})

const replyStatuses = codeTable({
  0: waiting,
  1: { label: 'Учтено', icon: 'fas fa-check', color: 'text-success' },
  2: { label: 'Игнорировано', ...cross },
})

/**
 * A missing or empty status is looked up as 0 and shown as waiting. A code that the table lacks,
 * say 7, is shown as it is, so the cell is not left blank.
 */
function replyStatus({ status }: Row) {
  const code = replyStatuses.get(status || 0)
  return code ? codeIcon(code) : String(status)
}

export const staffReplies = inbox({
  id: 'fromStaff',
  path: 'maintenance/requests/mc/list',
  pushes: { add: 'fromStaff_add', edit: 'fromStaff_edit' },
  // Both 1 and 2 count as handled; a null or missing status does not.
  isHandled: ({ status }) => Boolean(Number(status)),
  history: { flag: 'requests-mc-history', button: 'AllRequestsFromStaff', hint: 'Показать все сообщения' },
  open: openStaffReply,
  columns: [
    column.id(),
    column.coded('status', 'Статус', replyStatuses, { width: 60, cell: replyStatus }),
    column.reference('address', 'Адрес', { width: 200 }),
    column.group('Ответил', [
      column.reference('staff', 'Сотрудник', { width: 150 }),
      column.text('answer', 'Ответ', { width: 200, grows: true }),
      column.dateTime('creatdat', 'Дата'),
    ]),
    column.group('Заявка', [
      column.number('rid', 'ID', { width: 60 }),
      request.number(),
      column.dateTime('dat', 'От'),
      request.complaint('Содержание'),
    ]),
    request.comment(),
  ],
})
