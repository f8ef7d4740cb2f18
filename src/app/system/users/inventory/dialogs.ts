/*
 * Defines the form for an inventory item and the one for the transfer act, along with labels,
 * price limits and type names that the list uses too. itemForm adds or edits one item; its reads
 * step fills in texts that a stored item may lack, with the help of holderOf. printAct opens the
 * second form for a set of ids and, once that is saved, downloads the file named in the reply.
 */
import { codeTable } from '#lib/data/codes.ts'
import { ownOrganisations } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { picture } from '#lib/form/fields/picture.ts'
import * as field from '#lib/form/fields.ts'
import type { Values } from '#lib/form/values.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { users } from '../employee.ts'

export const funds = `${users}/funds`

export const inStock = 'На складе'

/** The responsible employee: by the id where the name doesn't come. */
export const holderOf = ({ touser, touser_txt }: Values) =>
  String(touser_txt || (Number(touser) ? `№ ${touser}` : inStock))

/**
 * Spread into the form's price field and passed to the list's cell editor, so both accept the same
 * range.
 */
export const prices = { min: 0, max: 99999999999, step: 0.01 }

export const itemTypes = codeTable({
  0: { label: 'Тип не указан' },
  1: { label: 'Авто' },
  2: { label: 'Ноутбук' },
  3: { label: 'Мобильный телефон' },
  4: { label: 'IP телефон' },
  5: { label: 'ПО' },
  6: { label: 'Спец.одежда' },
  7: { label: 'GPS-Трекер' },
  8: { label: 'Sim-Карта' },
})

/**
 * Never returns an empty list: without own organisations it offers a single one with value 0. The
 * organisation field relies on this when it takes the first entry as its default.
 */
function organisations() {
  const own = ownOrganisations()
  return own.length ? own : [{ value: '0', label: 'По-умолчанию' }]
}

/**
 * The choices and the default are passed as functions, so the settings are read when these are
 * called and not while this module loads.
 */
const organisation = (name: string, label: string, width?: number) =>
  field.select(name, label, organisations, { width, value: () => organisations()[0]!.value })

export const itemForm = dialogForm({
  area: users,
  id: 'FundsEdit',
  title: { add: 'Добавление инвентаря', edit: 'Редактирование инвентаря' },
  size: 'lg',
  path: funds,
  // The order of the spread matters: compbuy_txt is a default that the item's own value replaces,
  // while touser_txt replaces what the item brought. With touser 7 and no name it becomes № 7,
  // with touser 0 the stock label. Data without an id gives undefined.
  reads: (item) => (item.id ? { compbuy_txt: 'Не указана', ...item, touser_txt: holderOf(item) } : undefined),
  fields: [
    field.text('fname', 'Наименование', { width: 8, required: true }),
    field.select('ftype', 'Тип', itemTypes, { width: 4, value: 0 }),
    field.text('manufacture', 'Производитель', { width: 4 }),
    field.text('fmodel', 'Модель', { width: 4 }),
    field.text('snum', 'Серийный #', { width: 4 }),
    field.number('count', 'Сколько таких добавить', {
      id: 'addCount',
      only: 'new',
      width: 4,
      value: 1,
      min: 1,
      max: 100,
      step: 1,
    }),
    field.section('FundPurchase', {
      title: 'Покупка',
      parts: [
        organisation('compbuy', 'Компания', 8),
        field.date('dbuy', 'Дата покупки', { width: 4 }),
        field.text('fshop', 'Поставщик', { width: 8 }),
        field.number('fprice', 'Цена', { width: 4, after: 'руб.', ...prices }),
      ],
    }),
    field.section('FundHolder', {
      title: 'Передача',
      parts: [
        field.staff('touser', 'Ответственный', {
          width: 8,
          d: { null: 0 },
          clearable: true,
          placeholder: inStock,
        }),
        field.date('dtouser', 'Дата передачи', { width: 4 }),
        field.text('tousercomment', 'Комментарий о передаче'),
      ],
    }),
    field.section('FundMore', {
      title: 'Доп. информация',
      parts: [
        field.text('fp1', 'Доп. поле 1', { width: 4 }),
        field.text('fp2', 'Доп. поле 2', { width: 4 }),
        field.text('fp3', 'Доп. поле 3', { width: 4 }),
        picture('slim[]', 'Фото', {
          id: 'fundPhoto',
          rules: { smallest: { width: 255, height: 255 } },
          stored: ({ photo }) => (photo ? userPicture(256, String(photo)) : undefined),
        }),
      ],
    }),
  ],
})

const actForm = dialogForm({
  area: users,
  id: 'FundPrintAct',
  title: 'Акт передачи',
  icon: 'fas fa-print',
  add: `${funds}/act`,
  isLongWork: true,
  fileIn: ['file'],
  onlyAsks: true,
  submit: 'Скачать',
  fields: [
    organisation('from', 'Передаёт организация'),
    field.date('date', 'Дата акта', { value: field.today }),
  ],
})

/**
 * The ids go in as one text, so 3 and 8 become "3, 8".
 */
export const printAct = (ids: (number | string)[]) =>
  actForm.open(0, {
    locked: { list: ids.join(', ') },
    // The reply carries the file's name, and the download asks for it by that name.
    onSaved: ({ file }) => download(withQuery(`${funds}/act`, { download: String(file) })),
  })
