import type { FormQuestion } from '#lib/form/ask.ts'
import { date, today } from '#lib/form/fields/inputs.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { lazy } from '#lib/lazy.ts'
import { post } from '#lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { protocols } from '../../record.ts'
import { type JournalRow, nameOf } from '../row.ts'
import type { Reviewed } from './approval.ts'

const edit = `${protocols}/edit`

const approval = lazy(() => import('./approval.ts'), 'review', 'approveGroup')

const changesStatus = (...from: number[]) => ({
  access: edit,
  takes: ({ status }: JournalRow) => from.includes(Number(status)),
  rowName: nameOf,
  clearsSelection: true,
})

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

export const to_approve = rowsAction<JournalRow, Reviewed>({
  name: 'Отправить на утверждение',
  icon: 'fas fa-eye',
  ...changesStatus(Status.inWork),
  none: 'Не выбраны протоколы со статусом "В работе"',
  ask: ({ length }) => ({
    title: `Отправить протоколы на утверждение? (${length} шт)`,
    ...approvalDate('Плановая дата утверждения: '),
    yes: 'Отправить',
  }),
  prepare: (rows) => approval.review(rows, 'Отправить'),
  lastFirst: true,
  async each({ id }, { answer, prepared, refuse }) {
    const doubt = prepared.leftOut.get(String(id))
    if (doubt) return refuse(id, doubt)
    await post(edit, { id, status: Status.onApproval, pdate: answer.pdate })
  },
})

export const approve = rowsAction<JournalRow, Reviewed>({
  name: 'Утвердить протоколы',
  icon: 'fas fa-check',
  ...changesStatus(Status.onApproval),
  none: 'Не выбраны протоколы со статусом "на утверждении"',
  ask: ({ length }) => ({
    title: `Утвердить протоколы? (${length} шт)`,
    ...approvalDate('Дата утверждения протокола: ', ' (для протоколов, где дата не была указана ранее)'),
    yes: 'Утвердить',
  }),
  prepare: (rows) => approval.review(rows, 'Утвердить'),
  reload: false,
  all: (rows, run) => approval.approveGroup(rows, run),
})
