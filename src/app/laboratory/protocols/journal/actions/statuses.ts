/*
 * Defines the three journal actions that move protocols between statuses: back for rework, on to
 * approval, and approved. They share a rule that takes only rows in a fitting status, and each
 * asks for confirmation first. The first two post one request per protocol, while approval sends
 * all ids at once and writes the outcome into the list itself.
 */
import type { FormQuestion } from '#lib/form/ask.ts'
import { date, today } from '#lib/form/fields/inputs.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { longWork, post } from '#lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { protocols } from '../../record.ts'
import { type JournalRow, nameOf } from '../row.ts'

const edit = `${protocols}/edit`

const changesStatus = (...from: number[]) => ({
  access: edit,
  // A row's status is text and the codes are numbers. `includes` compares strictly, so without
  // Number no row would match.
  takes: ({ status }: JournalRow) => from.includes(Number(status)),
  rowName: nameOf,
  clearsSelection: true,
})

/**
 * The part of a question that both approval steps spread into their own. The date starts as today,
 * and `check` returns a message when it has been emptied or undefined when it may be sent.
 */
const approvalDate = (label: string, hint?: string): Partial<FormQuestion> => ({
  fields: [date('pdate', label, { id: 'LabProtInpNewDate', value: today, hint })],
  check: (form) => (form.text('pdate') ? undefined : 'Укажите дату'),
})

export const revision = rowsAction<JournalRow>({
  name: 'Вернуть на доработку',
  icon: 'fas fa-rotate-left',
  ...changesStatus(Status.inWork, Status.onApproval),
  none: 'Не выбраны протоколы с подходящим статусом',
  ask: ({ length }) => ({
    icon: 'warning',
    title: 'Вернуть протоколы на доработку?',
    text: `Выбрано: ${length} шт.`,
    yes: 'Вернуть',
  }),
  lastFirst: true,
  each: ({ id }) => post(edit, { id, revision: true }),
})

export const to_approve = rowsAction<JournalRow>({
  name: 'Отправить на утверждение',
  icon: 'fas fa-eye',
  ...changesStatus(Status.inWork),
  none: 'Не выбраны протоколы со статусом "В работе"',
  ask: ({ length }) => ({
    title: `Отправить протоколы на утверждение? (${length} шт)`,
    ...approvalDate('Плановая дата утверждения: '),
    yes: 'Отправить',
  }),
  lastFirst: true,
  each: ({ id }, { answer }) => post(edit, { id, status: Status.onApproval, pdate: answer.pdate }),
})

interface Approved {
  rows?: JournalRow[]
  /** The ids of the protocols that were not approved. */
  errors?: (number | string)[]
}

export const approve = rowsAction<JournalRow>({
  name: 'Утвердить протоколы',
  icon: 'fas fa-check',
  ...changesStatus(Status.onApproval),
  none: 'Не выбраны протоколы со статусом "на утверждении"',
  ask: ({ length }) => ({
    title: `Утвердить протоколы? (${length} шт)`,
    ...approvalDate('Дата утверждения протокола: ', ' (для протоколов, где дата не была указана ранее)'),
    yes: 'Утвердить',
  }),
  reload: false,
  // The reply brings the approved rows and the ids that failed. The rows are put into the list
  // directly, which is why `reload` is off; a reload would also lose the `isRefused` marks, since
  // they exist only in the page.
  async all(chosen, { list, answer, refuse }) {
    const groupApproved = chosen.map(({ id }) => id)
    const fields = { groupApproved, status: Status.approved, pdate: answer.pdate }
    const { rows = [], errors = [] } = await post<Approved>(edit, fields, longWork)
    // `isRefused` comes after the spread so that a mark left by an earlier failed attempt is
    // cleared.
    list.take(rows.map((row) => ({ ...row, isRefused: false })))
    // Object.values reads the ids alike from an array and from an object with keys.
    for (const id of Object.values(errors)) {
      list.patch(id, { isRefused: true })
      refuse(id, 'Не удалось утвердить')
    }
  },
})
