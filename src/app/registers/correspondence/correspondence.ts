/*
 * Joins incoming letters, outgoing letters and the settings of both on one page.
 */
import * as field from '#lib/form/fields.ts'
import { settingsTab } from '#lib/form/settings.ts'
import type { Page } from '#lib/page/page.ts'
import { settingsHead } from '#lib/page/tabs.ts'
import { inbox, outbox } from './directions.ts'
import { letters } from './letters.ts'

/**
 * Each call builds a separate grid with its own dialog. It is made once here, so that `view` and
 * `show` of a tab belong to the same grid.
 */
const incoming = letters(inbox)
const outgoing = letters(outbox)

/**
 * In the settings tab `settingsTab` is spread after `settingsHead`, so its keys win where both
 * have one.
 */
export default {
  tabs: [
    { id: 'list-inbox', title: 'Входящие', view: incoming.view, show: incoming.enter },
    { id: 'list-outbox', title: 'Исходящие', view: outgoing.view, show: outgoing.enter },
    {
      id: 'list-tsettings',
      ...settingsHead,
      ...settingsTab({
        path: 'registers/correspondence',
        parts: [
          field.text('inbox_prefix', 'Начало номера входящего письма', { width: 6 }),
          field.text('outbox_prefix', 'Начало номера исходящего письма', { width: 6 }),
          field.number('answer_days', 'Срок ответа, дней', { width: 6, min: 1 }),
          field.tick('notify', 'Сообщать ответственному о новом письме'),
        ],
      }),
    },
  ],
} satisfies Page
