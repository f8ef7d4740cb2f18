import { html } from 'lit-html'
import { codeIcon, codeTable } from '#lib/data/codes.ts'
import { byId, type Choice, data } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { noTimeLimit, users } from '../../employee.ts'
import { dateBadge, validity } from './date-badge.ts'

interface StaffDocument {
  id: number
  fname: string
  /** Valid until. */
  eday?: string
  /** 0 while its end is watched; `test` then says how near that is. */
  status: number
  test: number
  comments?: string
  ufiles?: unknown[]
}

const path = `${users}/docs`

const states = codeTable({ 0: validity.valid, 1: validity.ending, 2: validity.expired })

const otherType = { value: '0', label: 'Иное' }

function types(): Choice[] {
  const [list = ''] =
    byId(data.list.cat).find(([, { latname }]) => latname?.toLowerCase() === 'types_users_doc') ?? []
  const active = byId(data.list.list?.[list]).filter(([, { status }]) => Number(status) === 0)
  return [otherType, ...active.map(([value, { pname = '' }]) => ({ value, label: pname }))]
}

const watching = [
  { value: '0', label: 'Следить за сроком' },
  { value: '1', label: 'В архиве' },
]

const hasEnd = (form: Form) => !form.isTicked('noTimeLimit')

const form = dialogForm<Partial<StaffDocument>>({
  area: users,
  id: 'FormEditDocsFile',
  title: { add: 'Новый документ сотрудника', edit: 'Редактирование документа сотрудника' },
  path,
  reads(record) {
    if (!record.id) return undefined
    return record.eday === noTimeLimit ? { ...record, eday: '', noTimeLimit: 1 } : record
  },
  fields: [
    field.select('tp', 'Тип документа', types, { id: 'UDocsTypes', value: otherType.value }),
    field.text('fname', 'Название', { required: true }),
    field.date('eday', 'Действует до', { width: 6, enabled: hasEnd }),
    field.select('status', 'Контроль', watching, { width: 6, value: 0, shown: hasEnd }),
    field.tick('noTimeLimit', 'Бессрочный'),
    field.area('comments', 'Комментарий'),
    field.attachments(),
  ],
  ready(form) {
    form.on('tp', ({ value }) => {
      const type = types().find((one) => one !== otherType && one.value === value)
      if (type && !form.text('fname')) form.set('fname', type.label)
      form.focus('fname')
    })
    if (form.isNew) form.open('tp')
  },
  more: { staysTicked: true },
})

const filesMark = ({ ufiles }: StaffDocument) =>
  codeIcon(
    ufiles?.length
      ? { label: 'Файл приложен', icon: 'fas fa-paperclip', color: 'text-success' }
      : { label: 'Файла нет', icon: 'fas fa-link-slash', color: 'text-danger' },
  )

const endOf = ({ eday, status, test }: StaffDocument) =>
  dateBadge(
    eday && eday !== noTimeLimit ? fromDB(eday) : '--//--',
    Number(status) === 0 ? states.get(test) : undefined,
  )

export function documents(uid: number): ListPanel {
  const edit = (id = 0) => form.open(id, { locked: { uid }, onSaved: panel.reload })
  const panel: ListPanel = listPanel<StaffDocument>({
    id: 'UDocsList',
    title: 'Документы',
    icon: 'fas fa-folder-open',
    path: `${path}/list`,
    data: () => ({ id: uid, sortModel: ['status', 'eday'].map((colId) => ({ colId, sort: 'asc' })) }),
    columns: [{ cell: (row) => html`${filesMark(row)} ${row.fname}` }, { cell: endOf, align: 'end' }],
    tip: ({ comments }) => comments,
    open: ({ id }) => edit(id),
    add: { hint: 'Добавить документ', access: `${path}/add`, open: () => edit() },
    empty: 'Документов нет',
    quiet: true,
  })
  return panel
}
