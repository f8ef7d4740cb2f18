/*
 * Lists the people registered on the site and lets them be added, edited and deleted. Double click
 * and menu lead to the same dialog, and opening a stored user also marks its row as seen. After a
 * deletion `remove` takes the row out itself, while after saving the dialog finds the list through
 * `saved`. Dialog and list refer to each other, so the dialog names `users` only inside functions
 * that run later.
 */
import { html } from 'lit-html'
import { codeIcon, codeTable } from '#lib/data/codes.ts'
import { tell } from '#lib/dialog/question.ts'
import { askAndSend } from '#lib/form/ask.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { post } from '#lib/server/request.ts'

/** A person who has registered on the maker's site. */
type SiteUser = {
  id: number | string
  status?: number
  /** The full name. */
  user_txt?: string
  email?: string
  /** 1 when checked; the list calls them `v_email` and `v_phone`. */
  is_verified_email?: number
  is_verified_phone?: number
  /** A new password is sent, never read. */
  pwd?: string
  /** The counterparty; the list calls it `company`. */
  compid?: number
  compid_txt?: string
  company_txt?: string
}

const path = 'LicenseView/users'

const Status = { new: 0, seen: 1 }

/**
 * Shared by the status table and by the list's own cell, so that both show the same mark.
 */
const newMark = { label: 'Новый', icon: 'fas fa-certificate fa-fade', color: 'text-danger' }

const statuses = codeTable({ [Status.new]: newMark, [Status.seen]: { label: 'Старый' } })

const verified = (name: string) =>
  column.flag(name, 'Проверен', {
    width: 100,
    on: { label: 'Проверен', icon: 'fas fa-check', color: 'text-success' },
    off: { label: 'Не проверен', icon: 'fas fa-minus', color: 'text-danger' },
  })

const noOrYes = codeTable({ 0: { label: 'Нет' }, 1: { label: 'Да' } })

const editor = dialogForm<SiteUser>({
  area: 'LicenseView',
  id: 'FormUserEdit',
  title: { add: 'Добавление пользователя', edit: 'Редактирование пользователя' },
  size: 'lg',
  path,
  fields: [
    field.text('email', 'E-mail:', { width: 5, required: 'checked', maxLength: 250 }),
    field.select('is_verified_email', 'Проверен:', noOrYes, { width: 3, value: 0 }),
    field.newPassword('pwd', 'Пароль:', { width: 4 }),
    field.text('fname', 'Фамилия:', { width: 4, required: 'checked', maxLength: 250 }),
    field.text('name', 'Имя:', { width: 4, required: 'checked', maxLength: 250 }),
    field.text('oname', 'Отчество:', { width: 4, maxLength: 250 }),
    field.lookup('compid', 'Компания', { path: 'customers/helper', input: 'list' }),
    field.phone('phone', 'Телефон:', { width: 5, required: 'checked', maxLength: 250 }),
    field.select('is_verified_phone', 'Проверен:', noOrYes, { width: 3, value: 0 }),
    field.text('ranum', 'Номер аккредитации:', { width: 4 }),
    field.area('comment', 'Комментарий:', { maxLength: 255 }),
  ],
  // Turns a reply into the form's values; without an id there is no record. The flags become
  // numbers that fit the keys of `noOrYes`: '1' gives 1, a missing or non-numeric value gives 0. A
  // `compid` of 0 or '0' becomes undefined. The company's name is sought as `compid_txt`, then
  // `company_txt`, and at last in the list's row; `??` moves on only from null or undefined, so an
  // empty text ends the search.
  reads: ({ pwd: _never, ...user }) =>
    user.id
      ? {
          ...user,
          is_verified_email: Number(user.is_verified_email) || 0,
          is_verified_phone: Number(user.is_verified_phone) || 0,
          compid: Number(user.compid) || undefined,
          compid_txt: user.compid_txt ?? user.company_txt ?? users.row(user.id)?.company_txt,
        }
      : undefined,
  // When a user is being added there is no record, and so no row to patch. For a stored one the
  // row's status becomes 1, and the cell's test for a new user no longer holds.
  ready(dialog) {
    if (dialog.record) users.patch(dialog.id, { status: Status.seen })
  },
  saved: { rows: () => users },
})

async function remove({ id, email, user_txt, company_txt }: SiteUser): Promise<void> {
  const reply = await askAndSend({
    icon: 'warning',
    title: `Удалить пользователя ${email}?`,
    text: html`${user_txt}<br />${company_txt}`,
    yes: html`<i class="fas fa-trash" aria-hidden="true"></i> Удалить`,
    no: html`<i class="fas fa-xmark" aria-hidden="true"></i> Отмена`,
    danger: true,
    // Handed over as a function, so that the request isn't already under way while the question is
    // being put.
    send: () => post(`${path}/remove`, { id }),
  })
  // Without a reply the row stays, as neither the list nor the message may report a deletion that
  // wasn't confirmed.
  if (!reply) return
  users.remove([id])
  tell('success', 'Удалено', `Пользователь ${email} удален`)
}

const users: List<SiteUser> = gridScreen<SiteUser>({
  id: 'LicenseViewUsers',
  path: `${path}/list`,
  sort: { id: 'desc' },
  select: 'many',
  columns: [
    column.coded('status', 'Статус', statuses, {
      show: 'icon',
      width: 80,
      // `Number` lets '0' count as new just like 0. An undefined status becomes NaN, equals
      // nothing and leaves the cell empty, as 1 does.
      cell: ({ status }) => (Number(status) === Status.new ? codeIcon(newMark) : html``),
    }),
    column.number('id', 'id', { hidden: true, width: 70 }),
    column.text('user_txt', 'ФИО', { width: 200, grows: true }),
    column.group('Email', [column.text('email', 'Email', { width: 200 }), verified('v_email')]),
    column.group('Телефон', [column.text('phone', 'Телефон', { width: 150 }), verified('v_phone')]),
    column.reference('company', 'Компания', { width: 200 }),
    column.date('datreg', 'Дата регистрации', { width: 120 }),
    column.text('ranum', '№ Аккредитации', { width: 150 }),
  ],
  open: ({ id }) => editor.open(id),
  byDoubleClick: true,
  add: { hint: 'Добавить', open: () => editor.open() },
  menuOnlyOnRows: true,
  menu: (user) =>
    user
      ? [
          { name: 'Редактировать', icon: 'fas fa-pen', action: () => editor.open(user.id) },
          { name: 'Удалить', icon: 'fas fa-trash', action: () => remove(user) },
          'separator',
        ]
      : [],
})

export default {
  title: 'Список пользователей',
  crumb: 'Пользователи',
  description: 'Список зарегистрированных пользователей',
  view: users.view,
  enter: users.enter,
} satisfies Page
