/*
 * Draws a page of fixed samples: a header with crumbs and buttons, a tab of form controls, buttons
 * and messages, and a tab with a table. It fetches and saves nothing, and its buttons have no
 * handlers. Repeated parts come from mapping over short lists, so a new colour or row is added in
 * the list and not in the markup. The last two tabs have just an id and a title.
 */
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'

/**
 * Each name goes into class names as it stands, so it has to be a Bootstrap colour: 'info' gives
 * `btn-info` and `btn-outline-info`. Six names make twelve buttons.
 */
const looks = ['primary', 'secondary', 'success', 'danger', 'warning', 'info']
/**
 * Cells follow the order of the table's headings, and the view picks out the sum by its place, so
 * the columns cannot be reordered here alone. Dates and sums are ready text that nothing formats
 * later.
 */
const rows = [
  ['ЛБ-1107/24', 'ООО «Лифтсервис», г. Москва, ул. Шаболовка, д. 41', '17.11.2024', '11 711,10'],
  ['ЛБ-1108/24', 'АО «Вертикаль», г. Казань, ул. Чистопольская, д. 9', '18.11.2024', '9 400,00'],
  ['ЛБ-1109/24', 'ТСЖ «Северное», г. Тверь, пр-кт Победы, д. 3', '19.11.2024', '142 050,40'],
]

/** All building blocks of the client on one page, to look at. */
export default {
  title: 'Заявка ЛБ-1107/24',
  icon: 'fas fa-file-lines',
  description: 'ООО «Лифтсервис», периодическое техническое освидетельствование',
  crumbs: [
    { a: '#/laboratory', n: 'Лаборатория' },
    { a: '#/laboratory/list', n: 'Заявки испытательной лаборатории и подразделений' },
  ],
  // A function that returns the template, so the markup is made when it is called and not on load.
  actions:
    () => html`<button type="button" class="btn btn-secondary"><i class="fas fa-print"></i> Печать</button>
    <button type="button" class="btn btn-primary"><i class="fas fa-plus"></i> Добавить лифт</button>`,
  tabs: [
    {
      id: 'fields',
      title: 'Заявка',
      // The ids tie the labels to their controls and have to stay unique in the document. The
      // error state is written by hand with `has-error` on the wrapper, the label and the input,
      // and no check runs behind it. Both radio buttons share the name `r`, so choosing one clears
      // the other. The alerts use their own list of four names, apart from `looks`.
      view: () => html`<div class="panel">
        <div class="panel-header"><h3>Заказчик</h3></div>
        <form class="panel-content row g-3">
          <div class="col-sm-6"><label class="form-label" for="one">Наименование</label><input class="form-control" id="one" value="ООО «Лифтсервис»" /></div>
          <div class="col-sm-3"><label class="form-label" for="two">Договор</label><select class="form-select" id="two"><option>№ 14 от 12.02.2024</option></select></div>
          <div class="col-sm-3"><label class="form-label" for="three">Дата</label><input class="form-control" type="date" id="three" value="2024-11-17" /></div>
          <div class="col-sm-6 has-error"><label class="form-label has-error" for="four">ИНН</label><input class="form-control has-error" id="four" placeholder="10 или 12 цифр" /><div class="tmp-error text-danger"><i class="fas fa-triangle-exclamation"></i> Укажите ИНН</div></div>
          <div class="col-sm-6"><label class="form-label" for="five">Примечание</label><textarea class="form-control" id="five" rows="2"></textarea></div>
          <div class="col-12 d-flex flex-wrap gap-4">
            <label class="form-check"><input class="form-check-input" type="checkbox" checked /> Срочная</label>
            <label class="form-check"><input class="form-check-input" type="radio" name="r" checked /> Первичная</label>
            <label class="form-check"><input class="form-check-input" type="radio" name="r" /> Повторная</label>
            <label class="form-check form-switch"><input class="form-check-input" type="checkbox" checked /> Уведомлять</label>
          </div>
        </form>
      </div>
      <div class="d-flex flex-wrap gap-2 mb-3">
        ${looks.map((look) => html`<button type="button" class="btn btn-${look}">${look}</button>`)}
        ${looks.map((look) => html`<button type="button" class="btn btn-sm btn-outline-${look}">${look}</button>`)}
        <button type="button" class="btn btn-link">link</button><button type="button" class="btn btn-primary" disabled>disabled</button>
      </div>
      ${['info', 'success', 'warning', 'danger'].map((look) => html`<div class="alert alert-${look} py-2">Сообщение: <b>${look}</b>, <a href="#/dashboard">ссылка</a> <span class="badge text-bg-${look}">12</span> <span class="text-${look}">текст</span></div>`)}
      <div class="progress mb-3"><div class="progress-bar progress-bar-striped" style="width: 64%">64%</div></div>`,
    },
    {
      id: 'rows',
      title: html`Лифты <span class="badge text-bg-secondary">3</span>`,
      icon: 'fas fa-elevator',
      // Place 3 is the sum, as in '11 711,10', and is aligned to the end like its heading; the
      // other cells get an empty class. The 3 in the tab's badge is typed by hand and matches the
      // length of `rows`, so another row means changing it too.
      view: () => html`<div class="panel"><div class="panel-content p-0"><table class="table table-hover mb-0">
        <thead><tr><th>№</th><th>Заказчик</th><th>Дата</th><th class="text-end">Сумма</th></tr></thead>
        <tbody>${rows.map((row) => html`<tr>${row.map((cell, place) => html`<td class=${place === 3 ? 'text-end' : ''}>${cell}</td>`)}</tr>`)}</tbody>
      </table></div></div>`,
    },
    { id: 'history', title: 'История' },
    { id: 'files', title: 'Документы' },
  ],
} satisfies Page
