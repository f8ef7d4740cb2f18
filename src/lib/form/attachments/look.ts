/*
 * Renders an AttachmentList and leaves all state to it: handlers call the list's methods, which
 * change rows and draw again. The markup is also the form's data, since hidden and text inputs
 * carry removals, new files and names under keys taken from the rows. A row's flags and state pick
 * its shape, so a name is sent either by a hidden input or by the visible one. With an autosave
 * path the content is wrapped in a form of its own, which the list looks for before any enclosing
 * form.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { icon } from '../../text/icon.ts'
import type { AttachmentList, NewRow, StoredRow } from './attachment-list.ts'
import { pathOf, placedBy } from './files.ts'
import { thumbnail } from './thumbnail.ts'

const usualTitle = html`${icon('fas fa-paperclip')} Файлы:`

const addButton = (choose: () => void) =>
  html`<button type="button" class="btn btn-sm btn-secondary" @click=${choose}>${icon('fas fa-plus')} добавить файл</button>`

export function drawAttachments(list: AttachmentList): void {
  const { element, options, recordId, stored, added } = list
  // Rows marked as removed don't count: with nothing added and one stored row that is removed, the
  // empty message shows although that row's hidden input is still drawn.
  const isEmpty = !added.length && stored.every(({ isRemoved }) => isRemoved)
  // Keys tie each row to its DOM nodes, so an input that is being typed in stays with its row when
  // others come or go.
  const content = html`<div class="attachments-head">
      ${options.title === false ? nothing : html`<span class="attachments-title">${options.title ?? usualTitle}</span>`}
      ${options.button || options.isReadOnly ? nothing : addButton(list.choose)}
    </div>
    <ul class="attachments">
      ${repeat(
        stored,
        ({ key }) => key,
        (row) => (row.isRemoved ? removedRow(row) : storedRow(list, row)),
      )}
      ${repeat(
        added,
        ({ id }) => id,
        (row) => newRow(list, row),
      )}
    </ul>
    ${isEmpty ? html`<p class="attachments-empty">${options.isReadOnly ? 'Файлов нет' : 'Файлов нет. Перетащите их сюда или добавьте кнопкой'}</p>` : nothing}`
  // lit-html remembers its last rendering on the container, so repeated draws into the same
  // element update it in place.
  render(
    options.autosave
      ? html`<form class="api autosave" action=${options.autosave}>
          <input type="hidden" name="id" value=${recordId} />${content}
        </form>`
      : content,
    element.querySelector<HTMLElement>('.dZoneData') ?? element,
  )
}

const removedRow = ({ key }: StoredRow) => html`<input type="hidden" name="removeFile[]" value=${key} />`

function storedRow(list: AttachmentList, row: StoredRow): TemplateResult {
  const { options, recordId } = list
  // Only an explicit false forbids renaming; an undefined canEdit allows it.
  const canEdit = options.canEdit !== false && !options.isReadOnly
  const picture =
    row.mini && options.download
      ? thumbnail(row, pathOf(options.download, recordId, row.file, { mini: 'true' }))
      : nothing
  return html`<li id="fl_${row.key}" data-row=${row.key}>
    ${options.download ? fetchButton(list, row, picture) : nothing}
    ${nameOf(list, row, canEdit, placedBy(row))}
    ${canEdit && !row.isEdited ? html`<input type="hidden" name="renameFile" value=${row.name} />` : nothing}
    ${options.isReadOnly ? nothing : removeButton(row.name, () => list.removeStored(row))}
  </li>`
}

function newRow(list: AttachmentList, row: NewRow): TemplateResult {
  const remove = removeButton(row.name, () => list.removeAdded(row))
  // Until the upload is taken no hidden inputs are drawn, so a running or failed file adds nothing
  // to the form. A failed row stays until the user removes it.
  if (row.state !== 'taken')
    return html`<li data-row=${row.id}>
      <span class="attachment-name">${row.name}</span>${bar(row)}${remove}
    </li>`
  // A file that was sent to its record at once is stored already.
  const canEdit = !list.options.isDirect || list.options.canEdit !== false
  // The row's id is the index of both tmpFile and tmpName, which pairs the file with its name. The
  // file is set by now, because the list assigns it before the state becomes taken.
  return html`<li data-row=${row.id}>
    ${fetchButton(list, row)}${nameOf(list, row, canEdit)}
    <input type="hidden" name="tmpFile[${row.id}]" value=${row.file!} />
    ${row.isEdited ? nothing : html`<input type="hidden" name="tmpName[${row.id}]" value=${row.name} />`}${remove}
  </li>`
}

/**
 * A failed upload fills the whole bar, whatever percentage it had reached.
 */
const bar = ({ state, percent }: NewRow) =>
  state === 'failed'
    ? html`<span class="progress"><span class="progress-bar bg-danger" style="width: 100%">Ошибка</span></span>`
    : html`<span class="progress"><span class="progress-bar progress-bar-striped bg-warning" style="width: ${percent}%">Загрузка ${percent}%</span></span>`

/**
 * currentTarget is the button itself, even when the click lands on the picture or icon inside it.
 */
const fetchButton = (list: AttachmentList, row: StoredRow | NewRow, picture: unknown = nothing) =>
  html`<button
    type="button"
    class="btn btn-sm btn-secondary"
    aria-label="Скачать ${row.name}"
    @click=${({ currentTarget }: Event) => list.fetch(row, currentTarget as Element)}
  >${picture}<i class="d-status fas fa-download" aria-hidden="true"></i></button>`

const removeButton = (name: string, act: () => void) =>
  html`<button type="button" class="btn btn-sm btn-secondary" aria-label="Удалить ${name}" @click=${act}>
    ${icon('fas fa-trash')}
  </button>`

/** Leaving the input saves the name. Enter only leaves it, or the name would be saved twice. */
function leaveOnEnter(event: KeyboardEvent): void {
  if (event.key !== 'Enter') return
  // Stops Enter from submitting the form by itself; the blur that follows fires change if the text
  // was altered, and that calls rename.
  event.preventDefault()
  ;(event.currentTarget as HTMLInputElement).blur()
}

function nameOf(list: AttachmentList, row: StoredRow | NewRow, canEdit: boolean, tip = ''): TemplateResult {
  if (!canEdit) return html`<span class="attachment-name" title=${tip || nothing}>${row.name}</span>`
  // A click turns this button into the input below by setting isEdited and drawing again.
  if (!row.isEdited)
    return html`<button type="button" class="attachment-name" title=${tip || nothing} @click=${() => list.edit(row)}>
      ${row.name} <i class="fas fa-pen" aria-hidden="true"></i>
    </button>`
  // A stored row sends its typed name under newFName with its key. A new row reuses the tmpName
  // field, whose hidden twin is left out while editing.
  const name = 'key' in row ? `newFName[${row.key}]` : `tmpName[${row.id}]`
  return html`<input
    class="form-control form-control-sm"
    name=${name}
    aria-label="Имя файла"
    .value=${row.name}
    @change=${({ currentTarget }: Event) => list.rename(row, currentTarget as HTMLInputElement)}
    @keydown=${list.options.autosave ? leaveOnEnter : nothing}
  />`
}
