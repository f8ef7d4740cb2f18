/*
 * Lists the columns of the task grid, in groups for the address, the assessment, the service
 * company, the lift, the owner and the customer. Most are taken from the lifts' own columns
 * through `edited` and `shown`, with the options changed here. `contacts` builds the same pair of
 * columns for two different people.
 */
import * as column from '#lib/grid/columns.ts'
import { formatPhone, phoneAddress } from '#lib/text/contacts.ts'
import { assessments } from '../codes.ts'
import { installationAddress } from '../columns.ts'
import { edited, equipment, protocolStatus, shown } from '../lifts/columns.ts'
import { addsCounterparty, addsEmployee } from '../lifts/editor-buttons.ts'
import { feedOf } from '../lifts/fields.ts'
import type { Lift } from '../lifts/lift.ts'
import type { Task } from './task.ts'

/**
 * A constant of this name lets the options below use the short form `{ whenOpen }`.
 */
const whenOpen = true
/**
 * Stands for a missing phone, and is compared with again to decide on the link.
 */
const noPhone = '--'

/** Phone and first names of the foreman or of the owner's representative. */
function contacts(person: 'prorab' | 'uowner'): column.Column<Lift>[] {
  // `||` rather than `??`, so that an empty text counts as no phone, just like null.
  const phoneOf = (lift: Lift) => String(lift[`${person}_phone`] || noPhone)
  return [
    column.text<Lift>(`${person}_phone`, 'Телефон', {
      whenOpen,
      width: 135,
      text: (lift) => formatPhone(phoneOf(lift)),
      // Without a phone the cell has no address to link to, and shows the formatted placeholder
      // only.
      href: (lift) => (phoneOf(lift) === noPhone ? undefined : phoneAddress(phoneOf(lift))),
    }),
    column.text(`${person}_io`, 'Имя Отчество', { whenOpen, width: 150 }),
  ]
}

/**
 * The two pairs of company and person depend on each other: `prorab` names `scid`, and `uowner`
 * names `owner`, as the field that must be filled before a person can be added. The last text
 * given to `addsEmployee` is the message for a lift that lacks the company. Renaming a company's
 * key therefore means changing it in both places.
 */
export const taskColumns: column.Columns<Task> = [
  column.position(),
  column.tickBox(),
  column.id(),
  protocolStatus('Протокол', 85),
  column.group('Адрес установки', [...installationAddress<Lift>({ width: 215 }), shown('front')]),
  shown('idnum'),
  column.group('Оценка', [
    edited('sip', { whenOpen }),
    edited('sip2', { whenOpen }),
    column.coded('tp', 'Тип оценки', assessments, { width: 120 }),
    edited('plandat'),
    edited('mtn', { width: 180 }),
  ]),
  column.group('Спец.организация', [
    edited('scid', { heading: 'Компания', select: addsCounterparty('Добавить спец.организацию', 'tp_sc') }),
    edited('prorab', {
      select: addsEmployee('Добавить представителя спец.организации', 'scid', 'Не указана спец.организация'),
    }),
    ...contacts('prorab'),
    column.text('branch', 'Филиал', { whenOpen, width: 150 }),
  ]),
  column.group('Характеристики лифта', [
    edited('factory', { whenOpen }),
    shown('ltp'),
    edited('gp', { whenOpen, bounds: [0, 10_000] }),
    edited('speed', { whenOpen, bounds: [0, 10], filter: 'number' }),
    edited('stops', { whenOpen, bounds: [0, 200] }),
    edited('ystart', { whenOpen, bounds: [1970, 2060] }),
    ...equipment(),
  ]),
  column.group('Владелец', [
    edited('owner', { heading: 'Компания', select: addsCounterparty('Добавить владельца', 'tp_ow') }),
    edited('uowner', {
      heading: 'Представитель',
      select: {
        // Worked out for each lift, since `feedOf` reads the lift's values. The settings spread
        // after it would win if they held `params` of their own.
        params: (lift) => ({ ...feedOf('uowner', lift), canAdd: 'Кнопка' }),
        ...addsEmployee('Добавить представителя владельца', 'owner', 'Не указан владелец'),
      },
    }),
    ...contacts('uowner'),
  ]),
  shown('dop1', { heading: 'Доп. 1', width: 70 }),
  shown('dop2', { heading: 'Доп. 2', width: 70 }),
  shown('dop3', { heading: 'Доп. 3', width: 70 }),
  shown('dopn', { heading: 'Доп. #', width: 70 }),
  column.group('Заказчик', [
    column.reference('rcid', 'Компания', { width: 190 }),
    column.reference('raid', 'Договор', { whenOpen, width: 150 }),
  ]),
]
