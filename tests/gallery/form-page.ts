import { formPage } from '#lib/form/dialog/form-page.ts'
import * as field from '#lib/form/fields.ts'

/** A page that is one form, for new records. */
export default formPage({
  area: 'gallery',
  id: 'FormOfPage',
  title: { add: 'Новый лифт', edit: 'Лифт' },
  path: 'gallery/lifts',
  fields: [
    field.text('num', 'Заводской номер', { width: 6 }),
    field.number('load', 'Грузоподъёмность', { width: 6, after: 'кг' }),
  ],
})
