/*
 * Defines the staff grid with its columns, buttons and row menu. The menu leads to the profile,
 * editor and rights pages, opens the telephony form, and marks an employee as dismissed or
 * restored. That last item asks for confirmation, posts the new status and reloads the grid
 * through the exported `staff`, while the telephony form has just the one row fetched again after
 * a save. Selected rows can also be passed to the Telegram dialog.
 */
import { html } from 'lit-html'
import { assetAddress } from '#lib/config.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import * as column from '#lib/grid/columns.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { post } from '#lib/server/request.ts'
import { Employment, editorPage, listStates, profilePage, rightsPage, users } from '../employee.ts'
import { sendMess, telephonyForm } from './dialogs.ts'

type StaffRow = {
  id: number
  /** Surname with initials. */
  fio: string
  funct: string
  /** Seconds since the last activity. */
  lastmeet?: number | string
  /**
   * Status and gender are put through `Number` before they are compared, so numeric strings work
   * as well.
   */
  status: number
  gender: number
}

const female = 2
const onlineSeconds = 300

/**
 * The value is an age in seconds and not a moment: 299 is online, 300 is not. Zero and a missing
 * value, which becomes NaN, both count as offline.
 */
const isOnline = ({ lastmeet }: StaffRow) => Number(lastmeet) > 0 && Number(lastmeet) < onlineSeconds
const presence = (row: StaffRow) => (isOnline(row) ? 'В сети' : 'Не в сети')

/**
 * The colour and fill of the dot are repeated in words through `aria-label`, so the state does not
 * depend on seeing the colour.
 */
const presenceMark = (row: StaffRow) =>
  html`<i class="${isOnline(row) ? 'fas text-success' : 'far text-danger'} fa-circle" role="img" aria-label=${presence(row)}></i>`

/**
 * An employee without a picture gets a stock image from the assets; otherwise the file name is
 * turned into an address.
 */
const photo = (file: unknown) => (file ? userPicture(80, String(file)) : assetAddress('images/80_ava.png'))

/**
 * The questions are ordered by gender, the feminine form second, and begin with a space because
 * they are appended to the name. `status` is what the employee will have afterwards, not what he
 * has now.
 */
const dismissal = {
  name: 'Пометить уволенным',
  icon: 'fas fa-user-xmark',
  questions: [' уволен?', ' уволена?'],
  text: 'После отметки доступ данного сотрудника к Korvim будет заблокирован.',
  status: Employment.dismissed,
}

const restoration = {
  name: 'Пометить восстановленным',
  icon: 'fas fa-user-check',
  questions: [' восстановлен?', ' восстановлена?'],
  text: 'После отметки доступ данного сотрудника к Korvim будет восстановленным.',
  status: Employment.working,
}

/**
 * Offers the opposite of the present state. Any status other than dismissed leads to the
 * dismissal, including one this code has no name for.
 */
function employmentItem(row: StaffRow) {
  const { name, icon, questions, text, status } =
    Number(row.status) === Employment.dismissed ? restoration : dismissal
  // Refers to `staff`, which is declared further down; this works because the action runs on a
  // click, long after the module has loaded.
  async function action() {
    if (!(await confirmed({ title: row.fio + questions[Number(row.gender) === female ? 1 : 0], text })))
      return
    // The reload waits for this post, so a rejected request leaves the grid as it was.
    await post(`${users}/fired`, { id: row.id, status }, { isChange: true })
    staff.reload()
  }
  return { name, icon, action }
}

const toTelegram = rowsAction<StaffRow>({
  name: 'Отправить в Telegram',
  icon: 'fab fa-telegram',
  none: { title: 'Ошибка!', text: 'Не выбранны пользователи' },
  // Reduces the selected rows to their ids, which is all that the message form needs.
  open: (rows) => sendMess(rows.map(({ id }) => id)),
})

export const staff: List<StaffRow> = gridScreen<StaffRow>({
  id: 'TTabAllUsers',
  path: `${users}/list`,
  sort: { lastmeet: 'asc' },
  rowHeight: 75,
  select: 'many',
  link: profilePage(''),
  columns: [
    column.tickBox(),
    column.id(),
    column.text('lastmeet', 'Статус', {
      width: 45,
      filter: 'none',
      text: presence,
      tip: presence,
      cell: presenceMark,
    }),
    column.picture('ava', 'Фото', photo, { className: 'staff-photo' }),
    column.text<StaffRow>('fiovsfunct', 'ФИО, должность', {
      width: 200,
      // The cell is built from `fio` and `funct` and reads no `fiovsfunct` value. Both also have
      // hidden columns of their own.
      cell: ({ fio, funct }) => html`<span class="staff-name"><b>${fio}</b>${funct}</span>`,
    }),
    column.text('fio', 'Фамилия ИО', { hidden: true }),
    column.group('Контакты', [
      column.text('phone', 'Телефон', { width: 105 }),
      column.text('internum', 'Внут.№', { width: 100 }),
      column.text('email', 'Email', { width: 110 }),
      column.text('whatsapp', 'whatsapp', { whenOpen: true }),
      column.text('telegaid', 'Telegram ID', { whenOpen: true }),
      column.text('telegaurl', 'Telegram Nickname', { whenOpen: true }),
      column.text('talkme', 'Talk-Me', { whenOpen: true }),
    ]),
    column.text('grp', 'Отдел'),
    column.reference('chief', 'Руководитель'),
    column.text('funct', 'Должность', { hidden: true }),
    column.coded('status', 'Состояние', listStates, { width: 100, otherwise: '-', className: 'fw-bold' }),
  ],
  buttons: [
    {
      name: 'Добавить пользователя',
      icon: 'fas fa-plus',
      look: 'primary',
      href: '#/system/users/add',
      access: 'system/users/add',
    },
    {
      name: 'Меню',
      place: 'right',
      subMenu: [
        toTelegram,
        {
          name: 'Сведения о работниках',
          icon: 'fas fa-file-lines',
          action: () => tell('info', 'Скоро!', 'Пока в разработке'),
        },
      ],
    },
  ],
  // May be called without a row, in which case the menu is empty; the items below rely on the
  // row's id and name.
  menu: (row, _visit, list) =>
    row
      ? [
          { name: 'Открыть профиль', icon: 'fas fa-user', href: profilePage(row.id) },
          { name: 'Редактировать сотрудника', icon: 'fas fa-pen', href: editorPage(row.id) },
          {
            name: 'Виртуальная АТС',
            icon: 'fas fa-headset',
            action: () =>
              telephonyForm.open(row.id, {
                title: `Виртуальная АТС: ${row.fio}`,
                // Reads `row.id` from the closure, so the row that is refreshed is the one whose
                // menu was opened.
                onSaved: () => list.fetchRow(row.id),
              }),
          },
          { name: 'Настройка прав', icon: 'fas fa-user-lock', href: rightsPage('u', row.id) },
          employmentItem(row),
        ]
      : [],
})
