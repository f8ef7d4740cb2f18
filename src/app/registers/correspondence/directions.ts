import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Row } from '#lib/server/request.ts'

/** What letters of one direction have of their own. */
export interface Direction {
  /** Where the server keeps them, and the address of their pages. */
  path: string
  list: string
  form: string
  name: string
  newLetter: string
  about: string
  hint: string
  /** The day of receipt or of sending. */
  day: { field: 'indat' | 'senddat'; label: string }
  /** Who wrote, or who is written to. */
  party: { field: 'cfrom' | 'sendto'; label: string }
  /** The part that the firm's own organisation has. */
  own: string
  files: string
  responsible: Part
}

/** The server names the person, or gives an id with the name beside it. */
export const responsibleFor = ({ whoresponsible, whoresponsible_txt }: Row) =>
  String(whoresponsible_txt ?? whoresponsible ?? '')

export const inbox: Direction = {
  path: 'registers/correspondence/inbox',
  list: 'InBoxList',
  form: 'FormCorAddIn',
  name: 'Входящее',
  newLetter: 'Новое входящее письмо',
  about: 'Входящая корреспонденция',
  hint: 'Добавить Входящее письмо',
  day: { field: 'indat', label: 'Дата получения' },
  party: { field: 'cfrom', label: 'От кого' },
  own: 'Получатель',
  files: 'Файлы',
  responsible: field.text('whoresponsible', 'Ответственный'),
}

export const outbox: Direction = {
  path: 'registers/correspondence/outbox',
  list: 'OutBoxList',
  form: 'FormCorAddOut',
  name: 'Исходящее',
  newLetter: 'Новое исходящее письмо',
  about: 'Исходящая корреспонденция',
  hint: 'Добавить Исходящее письмо',
  day: { field: 'senddat', label: 'Дата отправки' },
  party: { field: 'sendto', label: 'Кому' },
  own: 'Отправитель',
  files: 'Скан',
  responsible: field.staff('whoresponsible', 'Ответственный'),
}
