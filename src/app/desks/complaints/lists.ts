/*
 * Builds the grid of a desk's complaints from one set of columns, for the open ones or for all of
 * them. The tab decides the grid's id, the data of its queries and which columns start hidden. The
 * desk decides the route, the columns for staff and entrance, and the extra button. Adding is
 * passed in as a function, which the plain button calls without details and the extra button with
 * a complaint type already set.
 */
import type { CallerDetails } from '#layout/module-actions.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { type ComplaintDesk, ComplaintType, complaintsPath, complaintTypes, formsArea } from './complaint.ts'

const responsible = (heading: string) => column.reference('whoresponsible', heading, { width: 100 })

const staff = column.group('Ответственные', [
  responsible('Назначен'),
  column.reference('foreman', 'Прораб', { width: 100, whenOpen: true }),
  column.reference('mechanic', 'Механик', { width: 100, whenOpen: true }),
])

/**
 * Both desks use the same grid id, but a desk that is not full gets its own state name, such as
 * `TTabComplaintsOpenList_intercom`, because its columns differ.
 */
export const complaintList = (
  desk: ComplaintDesk,
  tab: 'Open' | 'All',
  add: (start?: CallerDetails) => unknown,
) =>
  gridScreen({
    id: `TTabComplaints${tab}List`,
    stateName: `TTabComplaints${tab}List${desk.isFull ? '' : '_intercom'}`,
    path: complaintsPath(desk, 'list'),
    data: () => ({ tab }),
    columns: [
      column.id(),
      column.text('num', 'Номер', { width: 60 }),
      column.coded('typecomplaint', 'Тип жалобы', complaintTypes, { width: 100 }),
      column.text('citydist', 'Район', { width: 100, hidden: true }),
      column.text('address_txt', 'Адрес', { width: 200 }),
      ...(desk.isFull ? [column.text('front', 'п.', { width: 40, className: 'desk-sign' })] : []),
      column.date('begindat', 'Получено'),
      column.date('resptime', 'Срок ответа'),
      column.date('enddat', 'Отвечено', { hidden: tab === 'Open' }),
      column.text('complaint', 'Жалоба', { width: 200, grows: true }),
      column.text('answercut', 'Ответ', { width: 200, hidden: tab === 'Open' }),
      column.text('agname', 'Заявитель', { width: 200 }),
      desk.isFull ? staff : responsible('Ответственный'),
      column.text('comment', 'Комментарий', { width: 200 }),
    ],
    sort: { id: 'desc' },
    // Only a positive numeric id gives a link; 0, a negative id or a missing one leaves the row
    // without.
    link: ({ id }) => (Number(id) > 0 ? `#/${formsArea(desk)}/${id}` : undefined),
    add: { label: 'жалоба', hint: 'Добавить жалобу', open: () => add() },
    buttons: desk.isFull
      ? [
          {
            name: 'Добавить справку',
            label: 'справка',
            icon: 'fas fa-plus',
            action: () => add({ typecomplaint: ComplaintType.certificate }),
          },
        ]
      : [],
    menu: () => [],
    groupEdit: true,
  })
