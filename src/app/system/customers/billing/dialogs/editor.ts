/*
 * Builds the pair of dialogs, one to add and one to edit, that acts and invoices share. What
 * differs between the two kinds comes in as `DocumentDialogs`, and `common` holds what both
 * dialogs do on a save. The table of lines is not an ordinary field: `showLines` draws it into
 * `linesPlace` and remembers it for the dialog, and `sentLines` collects its contents when saving.
 * Until a table has been shown, a save sends no lines.
 */
import { html, render } from 'lit-html'
import { chain } from '#lib/form/chain.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { List } from '#lib/grid/screen.ts'
import { currentVisit } from '#lib/routes.ts'
import type { Row } from '#lib/server/request.ts'
import { contractPage, counterpartyPage } from '../../links.ts'
import '../billing.css'
import type { BillingRow, DocumentKind } from '../documents.ts'
import type { Line } from '../rules.ts'
import { itemsTable, type LinesTable, newItem } from './lines.ts'
import { linesPlace, placeIn, sentLines, showLines, tellKeptLines } from './shown-lines.ts'

/** An act or an invoice as its dialog gets it. */
export interface StoredDocument {
  /**
   * `false` differs from a missing id: it makes the edit dialog show its lines at once.
   */
  id?: number | false
  cid?: number
  aid?: number
  /** The counterparty's name and the contract's number. */
  sname?: string
  cnum?: string
  tp?: string | number
  c_list?: number | string
  /** An invoice's items, or the protocols of the laboratory's act. */
  list?: Line[]
  /** The items of any other act. */
  items?: Line[]
}

type Opened = Dialog<StoredDocument>

/** What the dialogs of an act and those of an invoice don't have in common. */
interface DocumentDialogs {
  kind: DocumentKind
  /**
   * Asked for at the time of a save, so the list may be declared after the dialogs that use it.
   */
  list(): List<BillingRow>
  /**
   * `action` is sent with the form as a hidden field.
   */
  add: { id: string; title: string; action: string }
  edit: { id: string; title: string }
  fields: field.Parts
  /**
   * Called by the edit dialog alone; the add dialog starts with a table of one blank item.
   */
  lines(record: StoredDocument, dialog: Opened): LinesTable
}

/** A counterparty's card lists only its own documents, and doesn't name their counterparty. */
function belongsOnPage({ cid }: Row): boolean {
  // On a page without an id in its route every row belongs. Elsewhere `cid` is turned into a
  // number first, since a text such as "12" would never equal 12; a row without a `cid` is left
  // out.
  const { id } = currentVisit().params
  return !id || Number(cid) === id
}

/** The dialog that makes a document, and the one that changes it. */
export const documentDialogs = (documents: DocumentDialogs) => ({
  add: dialogForm(addDialog(documents)),
  edit: dialogForm(editDialog(documents)),
})

/**
 * `sentLines` and `tellKeptLines` work as a pair: the first notes that a save asked to remove all
 * the lines, the second compares this with the count in the reply.
 */
const common = ({ kind: { path }, list }: DocumentDialogs) =>
  ({
    area: 'system/customers',
    path,
    helper: 'customers/helper',
    adds: sentLines,
    saved: {
      onlyWithRows: true,
      // Saved rows go into the list without a reload, so those of other counterparties have to be
      // filtered out here.
      rows: () => ({ take: (rows) => list().take(rows.filter(belongsOnPage)) }),
      after: tellKeptLines,
    },
  }) satisfies Partial<DialogForm<StoredDocument>>

const addDialog = (documents: DocumentDialogs): DialogForm<StoredDocument> => ({
  ...common(documents),
  id: documents.add.id,
  title: documents.add.title,
  icon: 'fas fa-plus',
  size: 'xl',
  fields: [
    field.hidden('id'),
    field.hidden('action', documents.add.action),
    field.lookup('cid', 'Заказчик', {
      width: 6,
      required: true,
      focus: true,
      input: 'list',
      d: { tp_zk: 1 },
    }),
    field.lookup('aid', 'Договор', {
      width: 6,
      required: true,
      input: 'contract',
      by: ['cid'],
      needs: { cid: 'Сначала нужно указать заказчика' },
    }),
    ...documents.fields,
    linesPlace,
  ],
  // The table is shown right away, so the lines of a new document are part of its first save.
  ready(dialog) {
    showLines(
      dialog,
      itemsTable(async () => [newItem]),
    )
    chain(dialog, ['cid', 'aid'])
    dialog.open('cid')
  },
})

/**
 * Opens at the smaller size; `showLines` widens the dialog when the table needs the room.
 */
const editDialog = (documents: DocumentDialogs): DialogForm<StoredDocument> => ({
  ...common(documents),
  ...documents.edit,
  icon: 'fas fa-pen',
  size: 'lg',
  fields: [
    html`<dl class="document-parties"></dl>`,
    ...documents.fields,
    linesPlace,
    field.attachments({ download: `${documents.kind.path}/file` }),
  ],
  ready(dialog) {
    const { record = {} } = dialog
    // Draws into the same place as the button below, so the table replaces it.
    const editList = () => showLines(dialog, documents.lines(record, dialog))
    render(parties(record), placeIn(dialog, '.document-parties'))
    // Normally the lines wait behind a button. Saving without pressing it sends no `list`, so a
    // change of number or date doesn't touch them.
    if (record.id === false) editList()
    else render(listButton(record, editList), placeIn(dialog, '.document-lines'))
  },
})

const parties = ({ cid, sname, aid, cnum }: StoredDocument) =>
  html`<dt>Заказчик</dt><dd><a href=${counterpartyPage(cid)}>${sname}</a></dd>
    <dt>Договор</dt><dd><a href=${contractPage(aid)}>№ ${cnum}</a></dd>`

/**
 * The count comes from the record, before any line is loaded into a table, and is 0 if the record
 * has none.
 */
const listButton = ({ tp, c_list = 0 }: StoredDocument, editList: () => void) =>
  html`<button type="button" class="editList btn btn-secondary" @click=${editList}>
    <i class="fas fa-list" aria-hidden="true"></i> ${tp === 'laboratory' ? 'Протоколы' : 'Позиции'} (${c_list})
  </button>`
