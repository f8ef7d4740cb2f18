/*
 * Defines the dialog that adds or edits a manufacturer and exports the one function that opens it.
 * Picking a firm in the INN field runs its data through manufacturerOf and fills the form with the
 * result.
 */
import type { Opening } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { DaDataAdd } from '#lib/text/address-text.ts'
import { manufacturerOf } from './party.ts'

const manufacturerForm = dialogForm({
  area: 'system',
  id: 'FormFactoryEdit',
  title: { add: 'Новый завод-изготовитель', edit: 'Редактирование завода-изготовителя' },
  path: 'system/factory',
  size: 'lg',
  fields: [
    field.suggested('inn', 'ИНН', {
      kind: 'party',
      width: 6,
      hint: 'Введите ИНН или название: остальные поля заполнятся сами',
      // The keys that manufacturerOf returns have to match the names of the fields below, or a
      // value finds no field to go to.
      picked: (form, { data }) => form.fill(manufacturerOf(data)),
    }),
    field.text('ogrn', 'ОГРН', { width: 6 }),
    field.text('sname', 'Вн. название', { width: 6, required: true }),
    field.text('intname', 'Название без формы собственности', { width: 6 }),
    field.text('fname', 'Полное название'),
    field.text('altname', 'Вариации наименований'),
    field.suggested('address', 'Юридический адрес', {
      kind: 'address',
      // Rewrites the legal address alone; faddress keeps what it had, unlike after picking a firm,
      // which can give both.
      picked: (form, { value }) => form.set('address', DaDataAdd(value)),
    }),
    field.text('faddress', 'Фактический адрес'),
  ],
})

/** Opens a manufacturer; 0 is a new one. */
export const editManufacturer = (id: number, opening?: Opening) => manufacturerForm.open(id, opening)
