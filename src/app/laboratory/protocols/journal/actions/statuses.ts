import type { FormQuestion } from '../../../../../lib/form/ask.ts'
import { date, today } from '../../../../../lib/form/fields/inputs.ts'
import { rowsAction } from '../../../../../lib/grid/rows-action.ts'
import { longWork, post } from '../../../../../lib/server/request.ts'
import { Status } from '../../../codes.ts'
import { protocols } from '../../record.ts'
import type { JournalRow } from '../row.ts'

const edit = `${protocols}/edit`

const changesStatus = (...from: number[]) => ({
  access: edit,
  takes: ({ status }: JournalRow) => from.includes(Number(status)),
  rowName: ({ address_txt, idnum }: JournalRow) => `${address_txt}, лифт ${idnum}`,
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
  async all(chosen, { list, answer, refuse }) {
    const groupApproved = chosen.map(({ id }) => id)
    const reply = await post<Approved>(
      edit,
      { groupApproved, status: Status.approved, pdate: answer.pdate },
      longWork,
    )
    const approved = reply.rows ?? []
    list.take(approved.map((row) => ({ ...row, isRefused: false })))
    const errors = Object.values(reply.errors ?? []).map(String)
    const confirmed = approved.map(({ id }) => String(id))
    for (const id of groupApproved.map(String)) {
      if (confirmed.includes(id) && !errors.includes(id)) continue
      list.patch(id, { isRefused: true })
      refuse(id, 'Не удалось утвердить')
    }
  },
})
