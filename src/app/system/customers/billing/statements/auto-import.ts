/*
 * Opens the dialog in which the automatic import of bank statements is switched off or given a
 * source. Each entry of `sources` yields both an option of the select and a section with that
 * source's fields, so a new source is added in one place. After saving, the chosen type is passed
 * to `setConnections`, which redraws whatever shows the state of the import.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { Values } from '#lib/form/values.ts'
import { post } from '#lib/server/request.ts'
import { setConnections } from '../../connections.ts'

const path = 'customers/settings'

const sources = [
  { value: '0', label: 'Выключен', info: 'Выписки загружают вручную, на вкладке счетов.', parts: [] },
  {
    value: '1',
    label: 'Из почты',
    info: 'Сервер берет выписки из писем, которые банк присылает в этот ящик.',
    parts: [
      field.email('mailbox', 'Почтовый ящик', { width: 6 }),
      field.email('sender', 'Адрес банка', { width: 6 }),
    ],
  },
  {
    value: '2',
    label: 'Из папки обмена',
    info: 'Сервер берет выписки из папки, в которую их выгружает 1С.',
    parts: [field.text('folder', 'Папка')],
  },
]

/**
 * '0' stands for switched off; any other source counts as on, both for the extra settings and for
 * the state noted after saving.
 */
const isOn = (form: Form) => Number(form.text('type')) !== 0

const autoImport = dialogForm({
  area: 'system/customers',
  id: 'autoImportInvoice',
  title: 'Автоимпорт выписок банка',
  icon: 'fas fa-building-columns',
  add: path,
  submit: 'Сохранить',
  fields: [
    field.hidden('action', 'importBank_save'),
    field.select('type', 'Источник', sources, { value: '0' }),
    ...sources.map(({ value, info, parts }) =>
      field.section(`ImportSource${value}`, {
        // Only the chosen source's section is shown: '1' shows the mailbox and the sender, '2' the
        // folder.
        shown: (form) => form.text('type') === value,
        parts: [html`<p class="text-secondary m-0">${info}</p>`, ...parts],
      }),
    ),
    field.section('moreSettings', {
      shown: isOn,
      parts: [
        field.staff('notify', 'Кому сообщать о несопоставленных платежах', {
          d: { null: '' },
          clearable: true,
        }),
      ],
    }),
  ],
  saved: { after: (_reply, dialog) => setConnections({ autoImportBankReport: isOn(dialog) }) },
})

export const openAutoImport = () =>
  autoImport.open(0, {
    // The 0 comes before the reply's values, so it holds only when the server sends no `type` of
    // its own.
    loads: async () => ({ type: 0, ...(await post<Values>(path, { action: 'importBank_params' })) }),
  })
