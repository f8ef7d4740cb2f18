import type { Values } from '#lib/form/values.ts'

/** The area of the dialogs of the settings and of an instrument's card. */
export const area = 'laboratory/settings'

export const settingsCrumbs = [
  { a: '#/laboratory', n: 'Лаборатория' },
  { a: '#/laboratory/settings', n: 'Настройки' },
]

/** Undefined for a reply without a record. */
export const withId = (record: Values) => (record.id ? record : undefined)
