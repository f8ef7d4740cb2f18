/*
 * Lists the documents attached to an instrument and lets the user add, edit, download and remove
 * them. The list is not requested separately: it is parsed from the text in the record's `files`.
 * Each change goes to one server path, told apart by `do`, and the reply brings the new text,
 * which `card.change` puts into the record. If the text can't be parsed, the panel shows the
 * problem and offers no adding.
 */
import { html, type TemplateResult } from 'lit-html'
import { codeIcon } from '#lib/data/codes.ts'
import { confirmed } from '#lib/dialog/question.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Values } from '#lib/form/values.ts'
import { iconButton } from '#lib/page/panel.ts'
import type { Card } from '#lib/record/record-page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { heldPanel } from '#lib/widgets/list-panel/view.ts'
import { area } from '../../settings/common.ts'
import { readOnlyWithout, unreadable } from '../common.ts'
import { type Instrument, measuring } from '../record.ts'
import { readList } from '../stored-texts.ts'
import { typedOnCard } from './fields.ts'

const path = `${measuring}/files`

/**
 * These two looks stand for the `share` flag in the list; the label of this one also names the
 * tick in the form.
 */
const shared = { label: 'Доступен всем', icon: 'fas fa-eye', color: 'text-success' }
const internal = { label: 'Только для администраторов', icon: 'fas fa-eye-slash', color: 'text-danger' }

const fileForm = dialogForm({
  area,
  id: 'FormAddMFile',
  title: { add: 'Добавить файл', edit: 'Редактировать файл' },
  add: path,
  edit: path,
  fields: [
    field.file('vfile', 'Файл', { only: 'new', required: 'checked' }),
    field.text('fname', 'Название', { required: 'checked' }),
    field.tick('share', shared.label),
  ],
  ready(form) {
    // Locks the form only for a stored file; a new one stays editable.
    readOnlyWithout(form, path)
    // Suggests a name from the chosen file but keeps one already typed. Only the last extension is
    // cut: 'passport.v2.pdf' becomes 'passport.v2'.
    form.on('vfile', () => {
      const chosen = form.field<HTMLInputElement>('vfile')?.files?.[0]
      if (chosen && !form.text('fname')) form.set('fname', chosen.name.replace(/\.[^.]+$/, ''))
    })
  },
})

/** The instrument's documents, drawn from its record. */
export function files({ id, files: stored }: Instrument, card: Card<Instrument>): TemplateResult {
  const entries = readList(stored)
  // Shared by saving and removing. A reply without `files` as text changes nothing, so the list on
  // the card is not wiped.
  const onSaved = ({ files }: Reply) => typeof files === 'string' && card.change({ files })

  // Opened with 0, the form is a new one, so the instrument's id has to travel in the locked
  // values.
  const add = () => fileForm.open(0, { locked: { id, do: 'add' }, onSaved })

  // Opened with the instrument's id, since a file has no id of its own here and is pointed out by
  // `file`.
  const edit = ({ file, name, share }: Values) =>
    fileForm.open(id, { presets: { fname: name, share }, locked: { do: 'edit', file }, onSaved })

  // The saved name joins the inventory number now in the main form, the document's name and the
  // stored file's extension: '17', 'Паспорт' and 'a1.pdf' give 'СИ17_Паспорт.pdf'.
  const fetchFile = ({ file, name }: Values) =>
    download(withQuery(path, { do: 'download', id, file: String(file) }), {
      name: `СИ${typedOnCard('invn')}_${name ?? ''}.${String(file).split('.').at(-1)}`,
    })

  async function remove({ file }: Values): Promise<void> {
    const isConfirmed = await confirmed({
      title: 'Удалить этот файл?',
      text: 'После удаления файл не возможно будет восстановить',
      yes: 'Да, удалить',
      danger: true,
      no: 'Отмена',
    })
    // Nothing is sent unless the user confirms. The reply is treated like that of a save, so the
    // row leaves the list when the new text arrives.
    if (isConfirmed) onSaved(await post(path, { id, file: String(file), do: 'remove' }, { isChange: true }))
  }

  // Used twice: as the menu of a row and as the icon buttons in its last column, so both offer the
  // same actions.
  const menu = (entry: Values) => [
    { name: 'Скачать', icon: 'fas fa-download', access: path, action: () => fetchFile(entry) },
    { name: 'Удалить', icon: 'fas fa-trash', access: path, action: () => remove(entry) },
  ]

  return heldPanel<Values>(
    {
      id: 'MeasFiles',
      title: 'Подгруженные файлы',
      empty: 'Файлов нет',
      problem: entries ? undefined : unreadable(stored),
      add: entries && { hint: 'Добавить файл', access: path, open: add },
      columns: [
        { heading: '№', cell: (_, number) => number },
        { heading: 'Доступ', cell: ({ share }) => codeIcon(Number(share) > 0 ? shared : internal) },
        { heading: 'Название', cell: ({ name }) => String(name ?? ''), main: true },
        {
          cell: (entry) =>
            html`<span class="d-flex">${menu(entry).map((item) => iconButton({ ...item, hint: item.name }))}</span>`,
        },
      ],
      open: edit,
      menu,
    },
    entries ?? [],
    card.visit,
  )
}
