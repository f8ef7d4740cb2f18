/*
 * Shows the register of lift assessment requests as a grid, both as a page of its own and narrowed
 * to one counterparty. The default export hands the grid's `view` and `enter` to the page, while
 * `journalOf` narrows the same grid, so a change to the columns or the row menu reaches both. A
 * row leads to the page of its request; adding and editing go through `editor.ts`.
 */
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import { codeIcon } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { type AddButton, gridScreen } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { assessments } from '../codes.ts'
import { addRequest, editRequest, type Fixed } from './editor.ts'
import { type LiftRequest, requestPage, requestsPath } from './request.ts'

const agreed = { label: 'Согласовано', icon: 'fas fa-check', color: 'text-success' }

/**
 * The whole register passes nothing here, while `journalOf` passes `{ cid }`, which reaches the
 * editor when the button is pressed.
 */
const addButton = (fixed?: Fixed): AddButton => ({
  hint: 'Добавить заявку',
  access: `${requestsPath}/add`,
  open: () => addRequest(fixed),
})

const journal = gridScreen<LiftRequest>({
  id: 'TTabRequests',
  path: `${requestsPath}/list`,
  sort: { dsing: 'desc' },
  columns: [
    column.id({ width: 35 }),
    column.date('dsing', 'Дата направления'),
    column.group('Заказчик', [
      column.text('cname', 'Название', { width: 200, grows: true }),
      column.text('ogrn', 'ОГРН', { hidden: true }),
      column.text('inn', 'ИНН', { hidden: true }),
      column.text('cnum', '№ Договора'),
      column.reference('agrid', '№ Соглашение', { width: 60 }),
    ]),
    column.coded('tp', 'Тип заявки', assessments, { otherwise: '' }),
    column.group('Лифтов', [
      column.quantity('cnt', 'По договору', { width: 90 }),
      column.quantity('added', 'Добавлено', { width: 90 }),
      column.quantity('rasid', 'Распределено', { width: 90 }),
    ]),
    column.text<LiftRequest>('agid', 'Согласовано', {
      width: 30,
      // `agid` may be a number, text or null. `Number` turns null, '' and '0' into 0, which leaves
      // the text empty, while '17' gives the label. The icon below uses the same test, so the two
      // agree.
      text: ({ agid }) => (Number(agid) ? agreed.label : ''),
      cell: ({ agid }) => (Number(agid) ? codeIcon(agreed) : ''),
    }),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  add: addButton(),
  link: ({ id }) => requestPage(id),
  // Without a row there is nothing to open or edit, so the row entries are left out altogether.
  menu: (request) =>
    request
      ? [
          {
            name: 'Открыть заявку',
            tooltip: 'Открыть заявку',
            icon: 'fas fa-circle-info',
            shortcut: 'Alt + O',
            href: requestPage(request.id),
          },
          {
            name: 'Редактировать заявку',
            tooltip: 'Изменить заявку',
            icon: 'fas fa-pencil',
            shortcut: 'Alt + N',
            access: `${requestsPath}/edit`,
            action: () => editRequest(request.id),
          },
          {
            name: 'Заказчик',
            icon: 'far fa-file',
            subMenu: [
              { name: 'Карточка заказчика', href: counterpartyPage(request.cid) },
              { name: 'Договор', href: contractPage(request.aid) },
            ],
          },
          'separator',
        ]
      : [],
})

/**
 * The counterparty's name would be the same in every row, so its column is hidden, and the add
 * button is replaced by one that knows the counterparty.
 */
export const journalOf = (cid: number) =>
  journal.within({ data: { cid }, hide: ['cname'], add: addButton({ cid }) })

export default {
  title: 'Журнал заявок',
  crumb: 'Заявки',
  icon: 'fas fa-list',
  description: 'Журнал регистрации обращений на проведение оценки соответствия лифтов',
  view: journal.view,
  enter: journal.enter,
} satisfies Page
