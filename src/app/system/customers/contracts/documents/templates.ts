/*
 * Lists the contract templates and opens a form to add or edit one. A click on a row passes the
 * row itself to the form as presets, and the form's download button depends on the file named
 * there. The list and the form refer to each other: the list opens the form, and the form names
 * the list as what to reload after saving.
 */
import { html } from 'lit-html'
import { assessments } from '#app/laboratory/public.ts'
import { codeIcon } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Values } from '#lib/form/values.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { type ListPanel, listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { yesOrNo } from '../../flags.ts'
import { type Template, templatesPath } from './template.ts'

/** A shorter text names no file. */
const hasFile = ({ template }: Values = {}) => String(template ?? '').length > 3

const downloadButton = (id: number) =>
  html`<button
    type="button"
    id="DownloadThisSample"
    class="btn btn-secondary me-auto"
    @click=${(event: Event) => download(withQuery(`${templatesPath}/getSample`, { id }), { name: 'Шаблон договора', button: event.currentTarget as Element })}
  ><i class="d-status fas fa-download" aria-hidden="true"></i> Скачать шаблон</button>`

/**
 * `reload` is a function because `templates` is declared further down: reading it directly here
 * would throw while the module loads, whereas the function reads it after a save.
 */
const editor = dialogForm({
  area: 'system/customers',
  id: 'FormRegSamplesItems',
  title: { add: 'Новый шаблон', edit: 'Редактирование шаблона' },
  path: templatesPath,
  load: '',
  fields: [
    field.text('iname', 'Название', { required: true }),
    field.select('tp', 'Вид оценки', assessments, { value: '1' }),
    field.number('nds', 'НДС', { width: 4, min: 0, max: 100, after: '%' }),
    field.number('prepay', 'Аванс', { width: 4, min: 0, max: 100, after: '%' }),
    field.number('extime', 'Срок', { width: 4, min: 0, after: 'дн.' }),
    field.attachments({ only: 'new', title: 'Файл шаблона' }),
    field.attachments({ only: 'stored', title: 'Новый файл вместо прежнего' }),
  ],
  // Looks at the presets the form was opened with. A new template has none, or only those of
  // `addAnother`, so `hasFile` fails and no button is drawn.
  buttons: ({ id, opening }) => (hasFile(opening.presets) ? downloadButton(id) : html``),
  saved: { reload: () => templates },
  more: { clears: (dialog) => addAnother(dialog.text('tp')) },
})

/**
 * Opens an empty form that keeps the kind of assessment just used, which suits entering several
 * templates of one kind in a row.
 */
async function addAnother(tp: string): Promise<void> {
  await editor.open(0, { presets: { tp, addmore: 1 } })
}

export const templates: ListPanel = listPanel<Template>({
  id: 'RegOffersItemsTab',
  title: 'Шаблоны договоров',
  icon: 'far fa-file-word',
  path: `${templatesPath}/get`,
  // The server's list may be an array or a record by key; a missing one shows as empty.
  rows: ({ list }) => Object.values(list ?? {}),
  columns: [
    { heading: 'Название', cell: ({ iname }) => iname },
    { heading: 'НДС', cell: ({ nds }) => (Number(nds) > 0 ? `${nds} %` : '-'), align: 'end' },
    { heading: 'Файл', cell: ({ template }) => codeIcon(yesOrNo.get(template ? 1 : 0)!), align: 'end' },
  ],
  open: (template) => editor.open(template.id, { presets: template }),
  add: { hint: 'Добавить шаблон', open: () => editor.open() },
  empty: 'Шаблонов пока нет',
})
