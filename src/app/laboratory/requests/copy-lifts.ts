import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import { lifts } from './lifts.ts'
import { type LiftRequest, requestsPath } from './request.ts'

const notFound = 'Текущая заявка не найдена!'

const sources = [
  { value: '0', label: 'Заявки' },
  { value: '1', label: 'Протокола' },
]

const form = dialogForm<Partial<LiftRequest>>({
  area: 'laboratory',
  id: 'FormRequestClone',
  title: 'Копировать из другой заявки',
  icon: 'far fa-clone',
  add: `${requestsPath}/clone`,
  isLongWork: true,
  helper: `${requestsPath}/helper`,
  reads: (request) => (request.id && request.cid_txt !== undefined ? request : undefined),
  missing: notFound,
  fields: [
    field.hidden('id'),
    field.hidden('tp'),
    field.lookup('cid', 'От', { tip: 'Название компании', input: 'cidlist' }),
    field.lookup('request', 'Заявка', { tip: 'Заявка', input: 'requestList', by: ['tp', 'cid'] }),
    field.radios('from', 'Брать данные из:', sources, { value: '0', inRow: true }),
  ],
  submit: html`<i class="fas fa-plus" aria-hidden="true"></i> Скопировать`,
  ready: (dialog) => dialog.on('cid', () => dialog.set('request', '')),
  saved: { reload: () => lifts },
})

async function load(id: number): Promise<object> {
  try {
    return (await post<{ res?: LiftRequest }>(`${requestsPath}/info`, { id })).res ?? {}
  } catch (failure) {
    if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
    const { title, mess } = failure.reply ?? {}
    throw new RequestFailure(failure.status, '', { title: title || 'Ошибка!', mess: mess || notFound })
  }
}

/** Copies the lifts of another request into this one. */
export const copyFrom = (request: number) => form.open(0, { loads: () => load(request) })
