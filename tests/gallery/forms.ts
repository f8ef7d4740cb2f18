import { html } from 'lit-html'
import { chain } from '../../src/lib/form/chain.ts'
import { dialogForm } from '../../src/lib/form/dialog/dialog-form.ts'
import * as field from '../../src/lib/form/fields.ts'
import { openGrids } from '../../src/lib/form/grids.ts'
import type { Page } from '../../src/lib/page/page.ts'
import { downloadDocument } from '../../src/lib/server/files/download.ts'
import type { Row } from '../../src/lib/server/request.ts'

const kinds = ['Периодика', 'Частичка', 'Полное'].map((label, place) => ({ value: String(place + 1), label }))

/** A dialog with every kind of field. */
const everyField = dialogForm({
  area: 'gallery',
  id: 'FormEveryField',
  title: { add: 'Новая запись', edit: 'Редактирование записи' },
  size: 'lg',
  path: 'registers/quality_records',
  fields: [
    field.date('dat', 'Дата документа', { width: 4, value: field.today, required: true }),
    field.text('title', 'Наименование документа', { width: 8, focus: true, most: 255 }),
    field.number('vrs', 'Версия', { width: 4, min: 0, step: 0.1, before: '№' }),
    field.select('kind', 'Тип заявки', kinds, { width: 4 }),
    field.select('unit', 'Единица', { list: 'units', none: '0' }, { width: 4 }),
    field.lookup('respon', 'Ответственный', { width: 6, clearable: true, tip: 'Кто отвечает' }),
    field.lookup('helpers', 'Помощники', { width: 6, input: 'respon', multiple: true }),
    field.area('description', 'Описание', { hint: 'Коротко и по делу' }),
    field.radios('state', 'Состояние', kinds.slice(0, 2), { width: 6, value: '1' }),
    field.tick('archive', 'В архиве', { width: 6 }),
    field.text('comments', 'Комментарий', { shown: (form) => form.isTicked('archive') }),
    field.attachments(),
    field.section('Finish', {
      title: 'Завершение',
      only: 'stored',
      parts: [field.date('enddate', 'Дата выполнения')],
    }),
  ],
  saved: { rows: 'GalleryList' },
  more: { after: 0 },
})

/** Each choice narrows the next one; the address comes from the suggestion service. */
const dependentFields = dialogForm({
  area: 'gallery',
  id: 'FormDependentFields',
  title: 'Заявка',
  add: 'gallery/requests/add',
  helper: 'gallery/requests/helper',
  fields: [
    field.select('tp', 'Тип', [{ value: '', label: '' }, ...kinds]),
    field.lookup('cid', 'Заказчик', { input: 'cidlist', by: ['tp'] }),
    field.lookup('aid', 'Договор', { input: 'aidlist', by: { client: 'cid' } }),
    field.address('address', 'Адрес установки', { next: 'front' }),
    field.number('front', 'Подъезд'),
  ],
  ready: (dialog) => chain(dialog, ['tp', 'cid', 'aid']),
})

const report = ({ currentTarget }: Event) =>
  downloadDocument({
    path: 'gallery/report/make',
    data: { year: 2026 },
    from: 'gallery/report',
    name: 'Отчет',
    button: currentTarget as Element,
  })

const listed: Row[] = []

export default {
  title: 'Формы',
  view: () => html`<button type="button" class="btn btn-success" @click=${() => everyField.open()}>Добавить</button>
    <button type="button" class="btn btn-secondary" @click=${() => everyField.open(7)}>Открыть</button>
    <button type="button" class="btn btn-secondary" @click=${() => dependentFields.open()}>Заявка</button>
    <button type="button" class="btn btn-secondary" @click=${report}><i class="d-status fas fa-download"></i> Отчет</button>
    <output id="GalleryList"></output>`,
  enter(_visit, page) {
    openGrids.set('GalleryList', {
      takeRows(rows) {
        listed.unshift(...rows)
        page.querySelector('output')!.textContent = listed.map(({ title }) => title).join(', ')
      },
      fetchRow() {},
      reload() {},
    })
  },
} satisfies Page
