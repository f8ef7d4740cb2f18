import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Values } from '#lib/form/values.ts'
import type { Finding } from '../../document/act/act.ts'
import type { Hint, Requirement } from '../../document/requirements.ts'
import { refuseIf } from './entry-dialog.ts'
import { emptyProblem, textProblem } from './texts.ts'

export const findingText = field.area('text', 'Несоответствие:', {
  rows: 3,
  maxLength: 255,
  placeholder: 'Выявленный дефект, неисправность, несоответствие',
})

export const findingReference = field.text('gost', 'Нормативный документ:', {
  maxLength: 255,
  placeholder: 'напр. п.5.4.1.11 ГОСТ 53780-2010',
})

/** The text, its reference, and the row of the requirement table that it fails. */
export const findingFields = (rows: Requirement[]): field.Parts => [
  findingText,
  findingReference,
  field.select(
    'badFact2',
    'Нарушение по таблице 2 протокола:',
    [
      { value: '0', label: 'Выбрать из списка' },
      ...rows.map(({ id, title }, place) => ({ value: String(id), label: `п.${place + 1}. ${title}` })),
    ],
    { value: 0 },
  ),
]

/** A stored hint or row that is no longer offered stays chosen, under these labels. */
export const presetsOf = ({ text, gost, fixdays, rid, val }: Finding): Values => ({
  text,
  gost,
  fixdays,
  badFact: Number(val) || 0,
  badFact_txt: text,
  badFact2: Number(rid) || 0,
  badFact2_txt: `Требование ${rid}`,
})

/** Takes the reference and the row from a hint; a row that the table doesn't show is not chosen. */
export function takeHint(form: Form, hint: Hint | undefined, rows: Requirement[], otherwise = 0): void {
  form.set('gost', hint?.nlink ?? '')
  form.set('badFact2', rows.find(({ id }) => Number(id) === Number(hint?.rid))?.id ?? otherwise)
}

export const checkText = (text: string) => refuseIf('text', textProblem(text, 'Несоответствие'))

export const checkReference = (gost: string) => refuseIf('gost', emptyProblem(gost, 'Нормативный документ'))

export const checkRow = (rid: number | string) =>
  refuseIf('badFact2', !(Number(rid) > 0) && 'Не выбрано нарушение в таблице №2')
