/*
 * Keeps the register of messenger robots, whose access token is a secret field and so is never
 * shown again once stored. Loading it also refreshes data.sets.robotsList.
 */
import { codeTable } from '#lib/data/codes.ts'
import { data } from '#lib/data/settings.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { heldRegister, secretField } from './held-register.ts'

/**
 * One table serves both the grid column and the select in the form, so a messenger added here
 * appears in both.
 */
const messengers = codeTable({
  tg: { label: 'Telegram', icon: 'fab fa-telegram', color: 'text-info' },
  vi: { label: 'Viber', icon: 'fab fa-viber', color: 'text-purple' },
})

export const robots = heldRegister({
  id: 'MyRobotList',
  path: 'system/sys/robots',
  columns: [
    column.coded('type', 'Мессенджер', messengers, { show: 'both', width: 150 }),
    column.text('name', 'Название', { grows: true }),
  ],
  sort: { id: 'asc' },
  height: 240,
  add: { label: 'Робота', hint: 'Добавить робота' },
  // Unlike namesByKey, this keys by the record's own id and keeps the type: { id: 2, name: null,
  // type: 'tg' } becomes an entry 2 with an empty name and type 'tg'.
  share(records) {
    data.sets.robotsList = Object.fromEntries(
      records.map(([, { id, name, type }]) => [id, { name: String(name ?? ''), type: String(type ?? '') }]),
    )
  },
  form: {
    id: 'MyRobot',
    title: { add: 'Добавление робота', edit: 'Редактирование робота' },
    fields: [
      field.text('name', 'Название', { required: true }),
      field.select('type', 'Мессенджер', messengers, { value: 'tg' }),
      secretField('token', 'Токен доступа'),
    ],
  },
})
