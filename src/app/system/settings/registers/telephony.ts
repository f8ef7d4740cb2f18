/*
 * Keeps the register of telephone numbers and the black list. The form of a number adapts to the
 * chosen provider, both in its fields and in a hint fetched from the server. Departments, people
 * and call buttons arrive in several shapes, which the helpers from bindings.ts turn into names
 * for the grid and into values for the selects.
 */
import { html, render } from 'lit-html'
import { blackListNumber } from '#layout/services/black-list.ts'
import { fieldId, labelled } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { post, quietly } from '#lib/server/request.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { boundNames, boundTo, buttonsOf } from './bindings.ts'
import { heldRegister, secretField } from './held-register.ts'

/**
 * The values are also used by servedBy below and sent as the type when asking for a hint, so
 * renaming one affects all of these.
 */
const providers = [
  { value: 'zadarma', label: 'Zadarma' },
  { value: 'asterisk', label: 'Asterisk' },
]

/**
 * Returns a test that reads the provider from the form at each call, so its answer follows the
 * select: key and secret go with zadarma, trunk with asterisk.
 */
const servedBy = (provider: string) => (form: Form) => form.text('provider') === provider

/**
 * A multiple select needs a list of values, which is why reads passes btn through buttonsOf.
 */
const callActions = labelled(
  'btn',
  'Кнопки в уведомлении о звонке',
  {},
  (place) => html`<select class="form-select" id=${fieldId(place, 'btn')} name="btn" multiple>
    <optgroup label="Обслуживание">
      <option value="newMRequest">Добавить заявку</option>
      <option value="newMComplaints">Добавить жалобу</option>
    </optgroup>
  </select>`,
)

/**
 * Fetches the hint for the provider now selected and shows it above the selects.
 */
async function showHint(form: Form): Promise<void> {
  const block = form.element.querySelector<HTMLElement>('#ATS_Hint')!
  // Hidden before the request, so that the previous provider's hint isn't on view while the new
  // one is on its way.
  block.hidden = true
  const request = quietly(post<{ html?: string }>('system/ats/hint', { type: form.text('provider') }))
  // A reply without content gives undefined here instead of an error.
  const hint = (await form.visit.latest('hint', request))?.html
  // The hint is HTML from the server, so it goes through sanitised and not straight into the
  // template.
  render(html`<div class="alert alert-info bd-blue m-0">${sanitised(hint)}</div>`, block)
  // Without a hint the block stays hidden, since the empty alert box would still be visible.
  block.hidden = !hint
}

/** The selects of a number, and what its record calls them unless it uses their names. */
const bindings = [
  { field: 'groupList', member: 'groups' },
  { field: 'userList', member: 'users' },
]

/**
 * Passes no share, so loading it changes nothing outside the grid.
 */
export const numbers = heldRegister({
  id: 'MyATSList',
  path: 'system/ats',
  columns: [
    column.text('name', 'Вн.Название', { width: 150, grows: true }),
    column.text('phone', 'Номер телефона', { width: 160 }),
    column.text('provider', 'Поставщик', { width: 110 }),
    column.text('groups', 'Группы', { width: 170, text: ({ groups }) => boundNames(groups) }),
    column.text('users', 'Пользователи', { width: 170, text: ({ users }) => boundNames(users) }),
    column.text('comment', 'Комментарий', { width: 130 }),
  ],
  height: 400,
  add: { label: 'Номер', hint: 'Добавить номер' },
  form: {
    id: 'MyATS',
    title: { add: 'Добавление АТС', edit: 'Редактирование АТС' },
    size: 'lg',
    fields: [
      field.text('name', 'Внутреннее название', { width: 4, required: true }),
      field.phone('phone', 'Номер телефона', { width: 4, required: true }),
      field.select('provider', 'Поставщик', providers, { width: 4, value: 'zadarma' }),
      field.text('key', 'Ключ API', { width: 6, shown: servedBy('zadarma') }),
      secretField('secret', 'Секрет API', { width: 6, shown: servedBy('zadarma') }),
      field.text('trunk', 'Транк', { shown: servedBy('asterisk') }),
      html`<div id="ATS_Hint" hidden></div>`,
      field.departments('groupList', 'Группы', { id: 'ATSGroupList', width: 6, multiple: true }),
      field.staff('userList', 'Пользователи', { id: 'ATSUserList', width: 6, multiple: true }),
      callActions,
      field.area('comment', 'Комментарий'),
    ],
    // Spreads the line first, so that the converted values replace the raw ones. With groupList
    // absent and groups { 5: { id: 5, title: 'Склад' } }, groupList becomes { 5: 'Склад' }; names
    // without ids give undefined. A btn of 'newMRequest, newMComplaints' becomes a list of two.
    reads: (line) => ({
      ...line,
      ...Object.fromEntries(
        bindings.map(({ field, member }) => [field, boundTo(line[field] ?? line[member])]),
      ),
      btn: buttonsOf(line.btn),
    }),
    // The listener covers later changes of provider; the direct call covers the one the form opens
    // with.
    ready(dialog) {
      dialog.on('provider', () => showHint(dialog))
      showHint(dialog)
    },
  },
})

/**
 * Built on gridScreen directly, because its entries have no edit dialog: numbers are added through
 * blackListNumber, and the page also feeds it those that numbersBlocked announces.
 */
export const blackList = gridScreen({
  id: 'MyATSBlackList',
  path: 'system/ats/blacklist',
  columns: [
    column.id(),
    column.text('status', 'Статус', { width: 90 }),
    column.text('phone', 'Телефон', { width: 120, grows: true }),
    column.dateTime('when_add', 'Дата добавления', { width: 200 }),
  ],
  sort: { id: 'desc' },
  height: 400,
  without: ['copyDown', 'export', 'saveFilters', 'search'],
  add: { label: 'ЧС', hint: 'Добавить номер в черный список', open: () => blackListNumber() },
  menu: () => [],
})
