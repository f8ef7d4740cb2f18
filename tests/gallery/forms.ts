/*
 * Builds a page of sample forms, one button for each case: a form with many kinds of field, a form
 * whose choices depend on each other, a form with repeated rows, a question that sends a request,
 * and a report download. The dialogs are defined once at module level, and the buttons open them
 * with or without a record's id. Results end up in the GalleryList output through show, where
 * tests can read them. A drop area for scans is attached when the page is entered.
 */
import { html } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import { dropArea } from '#lib/form/attachments/drop-zone.ts'
import { chain } from '#lib/form/chain.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Page } from '#lib/page/page.ts'
import { downloadDocument } from '#lib/server/files/download.ts'
import { post, type Row } from '#lib/server/request.ts'

/**
 * Values are strings counted from 1, so the second label, Частичка, has the value '2'.
 */
const kinds = ['Периодика', 'Частичка', 'Полное'].map((label, place) => ({ value: String(place + 1), label }))

/** A dialog with every kind of field. */
const everyField = dialogForm({
  area: 'gallery',
  id: 'FormEveryField',
  title: { add: 'Новая запись', edit: 'Редактирование записи' },
  size: 'lg',
  path: 'samples/records',
  fields: [
    field.date('dat', 'Дата документа', { width: 4, value: field.today, required: true }),
    field.text('title', 'Наименование документа', { width: 8, focus: true, maxLength: 255 }),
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
  saved: { rows: () => list },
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
    field.lookup('aid', 'Договор', {
      input: 'aidlist',
      by: { client: 'cid' },
      needs: { cid: 'Сначала нужно указать заказчика' },
    }),
    field.address('address', 'Адрес установки', { next: 'front' }),
    field.number('front', 'Подъезд'),
  ],
  // The order matters: the type narrows the customers, and the customer narrows the contracts. It
  // matches the by settings of the two lookups above.
  ready: (dialog) => chain(dialog, ['tp', 'cid', 'aid']),
})

const instrument = dialogForm({
  area: 'gallery',
  id: 'FormInstrument',
  title: 'Прибор',
  size: 'lg',
  path: 'gallery/instruments',
  fields: [
    field.month('due', 'Поверка до', { width: 4 }),
    field.tags('tags', 'Теги', { width: 8 }),
    field.rows('spec', 'Характеристики', {
      // cell turns a short name into the field name for one row, so that the same column in
      // different rows doesn't share a name.
      fields: (cell) => [
        field.text(cell('name'), 'Величина', { width: 5 }),
        field.number(cell('limit'), 'Предел', { width: 3 }),
        field.staff(cell('uid'), 'Проверил', { width: 4 }),
      ],
    }),
  ],
})

/**
 * currentTarget is taken from the event at once, because the browser clears it when the event has
 * been handled.
 */
const report = ({ currentTarget }: Event) =>
  downloadDocument({
    path: 'gallery/report/make',
    data: { year: 2026 },
    from: 'gallery/report',
    name: 'Отчет',
    button: currentTarget as Element,
  })

/**
 * The text is set as textContent, so markup in a title is shown as it was typed. The output must
 * already be on the page.
 */
const show = (text: unknown) => {
  document.getElementById('GalleryList')!.textContent = String(text)
}

/**
 * Kept at module level, so the records stay listed when the page is left and entered again without
 * a reload.
 */
const listed: Row[] = []

/**
 * everyField reaches this through a function because the constant is declared after it; reading it
 * directly there would throw while the module loads.
 */
const list = {
  take(rows: Row[]) {
    // New rows go to the front: after Первый and then Второй the output reads «Второй, Первый».
    // Rows taken in one call keep their order.
    listed.unshift(...rows)
    show(listed.map(({ title }) => title).join(', '))
  },
}

/** Asks, sends a request, and runs something afterwards. */
async function cancelRequest() {
  // The request is sent from inside the question, so the code below continues with the server's
  // reply, or with nothing if the user chose to keep the request.
  const reply = await askAndSend({
    icon: 'warning',
    title: 'Отменить заявку?',
    fields: [
      field.area('reason', 'Причина'),
      field.radios('kind', 'Тип', kinds, { value: '1' }),
      field.staff('uid', 'Кто отменил'),
    ],
    presets: { uid: 101, uid_txt: 'Орлова' },
    yes: 'Отменить заявку',
    no: 'Оставить',
    danger: true,
    // A returned text blocks the answer and undefined lets it through. Three letters such as «нет»
    // are too short, and four are enough.
    check: (form) => (form.text('reason').length < 4 ? 'Укажите причину' : undefined),
    // The answer is spread after the id, so a question field named id would replace the 7.
    send: (answer) => post('gallery/requests/cancel', { id: 7, ...answer }),
  })
  show(reply ? 'Отменена' : 'Оставлена')
}

/**
 * Opens the form for a new request with the customer fixed. A lookup needs both the value and its
 * label, hence cid together with cid_txt, while source has no field of its own in this form.
 */
const addForCustomer = () =>
  dependentFields.open(0, {
    locked: { cid: 4, cid_txt: 'ТСЖ Маяк', source: 'card' },
    onSaved: ({ id }) => show(`Заявка ${id}`),
  })

export default {
  title: 'Формы',
  // The arrow functions keep the click event from being passed to open as a record's id. The
  // report handler is bound directly because it needs that event.
  view: () => html`<button type="button" class="btn btn-success" @click=${() => everyField.open()}>Добавить</button>
    <button type="button" class="btn btn-secondary" @click=${() => everyField.open(7)}>Открыть</button>
    <button type="button" class="btn btn-secondary" @click=${() => dependentFields.open()}>Заявка</button>
    <button type="button" class="btn btn-secondary" @click=${report}><i class="d-status fas fa-download"></i> Отчет</button>
    <button type="button" class="btn btn-secondary" @click=${cancelRequest}>Вопрос</button>
    <button type="button" class="btn btn-secondary" @click=${addForCustomer}>Для заказчика</button>
    <button type="button" class="btn btn-secondary" @click=${() => instrument.open(3)}>Прибор</button>
    <div id="Scan" class="my-3"></div>
    <output id="GalleryList"></output>`,
  // Runs on entering the page and needs the Scan element from the view to be there already, since
  // the lookup isn't guarded against null.
  enter: (_visit, page) =>
    dropArea(page.querySelector<HTMLElement>('#Scan')!, {
      path: 'gallery/scan',
      name: 'doc',
      // A function, so the fields can be worked out when they are needed and not when the area is
      // set up.
      fields: () => ({ id: 7 }),
      accepted: 'image/*,application/pdf',
      megabytes: 1,
      done: ({ scan }) => show(scan),
    }),
} satisfies Page
