import { chain } from '#lib/form/chain.ts'
import type { Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { assessments } from '../codes.ts'
import { requestPage, requestsPath } from './request.ts'

/** What a card fixes for a new request: the counterparty, or counterparty, contract and agreement (0 for none). */
export type Fixed = { cid: number } | { cid: number; aid: number; agrid: number }

const isFree = (name: string) => (form: Form) => !form.field(name)?.disabled

const editor = dialogForm({
  area: 'laboratory',
  id: 'FormRequestEditor',
  title: 'Заявка',
  icon: 'far fa-file-lines',
  path: requestsPath,
  fields: [
    { ...field.hidden('id'), only: 'new' },
    field.date('dsing', 'Дата направления:', { width: 6, required: true, value: field.today }),
    field.select('tp', 'Тип заявки', assessments, { width: 6, required: true }),
    field.lookup('cid', 'От:', {
      tip: 'Название компании',
      required: 'checked',
      input: 'cidlist',
      by: ['dsing'],
      shown: isFree('cid'),
    }),
    field.lookup('aid', 'Договор №', {
      tip: 'Договор',
      required: true,
      input: 'aidlist',
      by: ['tp', 'dsing', 'cid'],
      shown: isFree('aid'),
    }),
    field.lookup('agrid', 'Доп.соглашение', {
      tip: 'Доп.соглашение:',
      required: true,
      input: 'agreeList',
      by: { cid: 'aid' },
      shown: isFree('agrid'),
    }),
    field.number('cnt', 'Кол-во лифтов:', { width: 4, min: 0 }),
    field.text('comment', 'Комментарий:', { width: 8, maxLength: 255 }),
  ],
  submit: 'Сохранить',
  ready(dialog) {
    if (isFree('aid')(dialog))
      chain(dialog, ['dsing', 'tp', 'cid', 'aid', 'agrid'], {
        opens: (changed) => changed !== 'cid' || dialog.text('tp') !== '',
      })
    if (dialog.isNew && !dialog.text('tp')) dialog.open('tp')
  },
  saved: { goes: ({ id }, { isNew }) => isNew && requestPage(id) },
})

/** Once saved, the new request's page opens. */
export const addRequest = (fixed?: Fixed, opening?: Opening) => editor.open(0, { ...opening, locked: fixed })

export const editRequest = (id: number) => editor.open(id)
