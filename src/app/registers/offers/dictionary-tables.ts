/*
 * Draws the four editable tables of the offer dictionaries and opens the dialogs that add or
 * change their entries. Each table is a plain description that renderTable turns into a panel,
 * with rows read from the shared dictionaries store. The dialogs come from one factory, and
 * statuses and channels share a single dialog. A save leads to loadSetts, and the
 * dictionariesLoaded signal then draws all four panels again, so no rows are kept here.
 */
import { html, nothing, render } from 'lit-html'
import { assessments } from '#app/laboratory/public.ts'
import { codeIcon } from '#lib/data/codes.ts'
import type { DialogForm, Opening } from '#lib/form/dialog/definition.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { columns } from '#lib/page/panel.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import type { Visit } from '#lib/visit.ts'
import type { PanelColumn } from '#lib/widgets/list-panel/list-panel.ts'
import { heldPanel } from '#lib/widgets/list-panel/view.ts'
import { presence } from '../register.ts'
import {
  dictionaries,
  dictionariesLoaded,
  type Entry,
  entriesOf,
  entryOf,
  type Kind,
  loadSetts,
  noChoice,
} from './dictionaries.ts'
import { offersPath } from './offer.ts'

/**
 * The caller's options are spread first, so the addresses, the reload after saving and the other
 * settings written here win over theirs. `fields` is taken out separately to keep the required
 * name in front of whatever a dialog adds.
 */
const editor = (action: string, { fields = [], ...form }: Omit<DialogForm, 'area'>) =>
  dialogForm({
    ...form,
    area: offersPath,
    add: `${offersPath}/${action}_add`,
    edit: `${offersPath}/${action}_edit`,
    fields: [field.text('iname', 'Название', { required: 'checked' }), ...fields],
    missing: 'Запись не найдена!',
    saved: { after: loadSetts },
    more: { after: 0, staysTicked: true },
  })

/**
 * The `!` holds because each code comes from the same table that is then asked for its label.
 */
const assessmentChoices = assessments.codes.map((value) => ({ value, label: assessments.get(value)!.label }))

/**
 * templateButton can be named before its place in the module because function declarations are
 * hoisted; it must not become a `const` below this line.
 */
const serviceEditor = editor('item', {
  id: 'FormRegOffersItems',
  title: { add: 'Новая услуга', edit: 'Редактирование услуги' },
  fields: [
    field.number('nds', 'НДС', { width: 4, min: 0, max: 100, after: '%' }),
    field.select('tp', 'Вид оценки в договоре', [noChoice, ...assessmentChoices], {
      width: 8,
      value: noChoice.value,
    }),
    field.attachments({ title: 'Шаблон и файлы', download: `${offersPath}/download` }),
  ],
  buttons: templateButton,
})

/** A shorter text names no file. */
const minFileNameLength = 4

/**
 * The file comes from the loaded dictionary, not from the form. When the list is not loaded, has
 * no such id or names no template, the fallback text is too short and no button is drawn.
 */
function templateButton(dialog: Dialog) {
  const file = dictionaries.list?.[dialog.id]?.template ?? ''
  // The name is read at the click, so a title typed but not yet saved already appears in the name
  // of the downloaded file.
  const save = ({ currentTarget }: Event) =>
    download(withQuery(`${offersPath}/download`, { file }), {
      name: `Шаблон КП ${dialog.text('iname')}`,
      button: currentTarget as Element,
    })
  return html`${
    file.length < minFileNameLength
      ? nothing
      : html`<button type="button" id="DownloadThisSample" class="btn btn-secondary me-auto" @click=${save}>
          <i class="d-status fas fa-download" aria-hidden="true"></i> Скачать шаблон
        </button>`
  }`
}

const termsEditor = editor('pay', {
  id: 'FormRegOffersPayVars',
  title: { add: 'Новые условия оплаты', edit: 'Редактирование условий оплаты' },
})

/**
 * The hidden `tp` tells the server's shared address which dictionary an entry belongs to. Both
 * tables that use this dialog must therefore preset it on adding and on editing.
 */
const statusOrChannelEditor = editor('more', {
  id: 'FormRegOffersMoreInf',
  title: { add: 'Добавление статуса', edit: 'Редактирование статуса' },
  fields: [field.hidden('tp')],
})

interface Table {
  id: string
  kind: Kind
  title: string
  addHint: string
  editor: ReturnType<typeof editor>
  /**
   * Called with true for a new entry and false for an existing one.
   */
  opening?(isNew: boolean): Opening
  columns?: PanelColumn<Entry>[]
}

/**
 * A rate of 20 shows as "20 %", while zero, an empty value or text that is no number shows as "-".
 */
const services: Table = {
  id: 'RegOffersItemsTab',
  kind: 'list',
  title: 'Услуги',
  addHint: 'Добавить услугу',
  editor: serviceEditor,
  columns: [
    { heading: 'Название', cell: ({ iname }) => iname },
    { heading: 'НДС', cell: ({ nds }) => (Number(nds) > 0 ? `${nds} %` : '-'), align: 'end' },
    { heading: 'Шаблон', cell: ({ template }) => codeIcon(presence.get(template ? 1 : 0)!), align: 'end' },
  ],
}

const paymentTerms: Table = {
  id: 'RegOffersPayTab',
  kind: 'pay',
  title: 'Условия оплаты',
  addHint: 'Добавить условия оплаты',
  editor: termsEditor,
}

const statuses: Table = {
  id: 'RegOffersStatusTab',
  kind: 'status',
  title: 'Статусы',
  addHint: 'Добавить статус',
  editor: statusOrChannelEditor,
  opening: () => ({ presets: { tp: 'status' } }),
}

const channels: Table = {
  id: 'RegOffersChannelTab',
  kind: 'channel',
  title: 'Каналы привлечения',
  addHint: 'Добавить канал привлечения',
  editor: statusOrChannelEditor,
  // The shared dialog is titled for statuses, so channels replace its title each time.
  opening: (isNew) => ({
    presets: { tp: 'channel' },
    title: isNew ? 'Добавление канала привлечения' : 'Редактирование канала привлечения',
  }),
}

/**
 * A table without `columns` gets a single column of names, with no heading.
 */
function renderTable({ id, kind, title, addHint, editor, opening, columns }: Table, visit: Visit) {
  return heldPanel<Entry>(
    {
      id,
      title,
      columns: columns ?? [{ cell: ({ iname }) => iname }],
      empty: 'Записей нет',
      add: { hint: addHint, open: () => editor.open(0, opening?.(true)) },
      open: (entry) =>
        editor.open(entry.id, {
          ...opening?.(false),
          // Reads the entry when the dialog loads instead of reusing the row; an entry that is not
          // found becomes an empty record.
          loads: async () => (await entryOf(kind, entry.id)) ?? {},
        }),
    },
    entriesOf(kind),
    visit,
  )
}

/** The four tables, drawn again whenever the dictionaries have been loaded. */
export function showDictionaries(visit: Visit, place: HTMLElement): void {
  const column = (...tables: Table[]) => tables.map((table) => renderTable(table, visit))
  const draw = () => render(columns(column(services, paymentTerms), column(statuses, channels)), place)
  dictionariesLoaded.on(draw, visit)
  // The first drawing cannot wait for the signal: openDictionaries in `list.ts` calls this after
  // its load has ended.
  draw()
}
