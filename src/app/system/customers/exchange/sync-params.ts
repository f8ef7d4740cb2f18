import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'

const path = 'customers/sync'

/** How a counterparty's own Korvim is linked with ours. Before the first save nothing is stored. */
export const syncParams = dialogForm({
  area: 'system/customers',
  id: 'syncParams',
  title: 'Синхронизация с Korvim контрагента',
  icon: 'fas fa-rotate',
  load: path,
  edit: path,
  params: (id) => ({ id, action: 'info' }),
  reads: ({ id: _ownId, ...params }) => ({ sync_tp: 0, ...params }),
  fields: [
    field.hidden('action', 'save'),
    field.tick('sync_tp', 'Организация подключена к Korvim'),
    field.text('server', 'Адрес сервера контрагента'),
    field.area('comment', 'Комментарий'),
    field.attachments({ download: `${path}/download` }),
  ],
})
