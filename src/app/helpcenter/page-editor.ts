/*
 * Builds the editor pages for the records of a section, one for a stored page and one for a new
 * page. Both start from the same form definition, so their fields, labels and server paths can't
 * drift apart. The form is a single part that draws the text beside a fold of parameters. A new
 * page adds two things to it: its category is looked up from the address once the form is ready,
 * and a successful save leads back to the section.
 */
import { html } from 'lit-html'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { formPage } from '#lib/form/dialog/form-page.ts'
import type { Part } from '#lib/form/fields/part.ts'
import { drawParts, type Parts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { goBack } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { post } from '#lib/server/request.ts'
import { categorySelect, foldable, onlyStored, visibility } from './fields.ts'
import { type SectionKey, sections, supportCrumb } from './sections.ts'

const buttons = [
  ...['paragraph', 'bold', 'italic', 'underline', 'strikethrough', 'superscript', 'subscript', 'eraser'],
  ...['|', 'font', 'fontsize', 'brush', 'lineHeight'],
  ...['|', 'ul', 'ol', 'align', '|', 'link', 'image', 'file', 'table', '|', 'undo', 'redo', 'source'],
]

const saveLabel = html`<i class="fas fa-save" aria-hidden="true"></i> Сохранить`

/**
 * Wraps both columns in one part, so that the form gets a single entry in its field list. The
 * parameters arrive as one finished part, while the content is a list that drawParts joins.
 */
const twoColumns = (content: Parts, parameters: Part): Part => ({
  draw: (context) => html`<div class="col-12 help-editor">
    <div>${drawParts(content, context)}</div>
    ${parameters.draw(context)}
  </div>`,
  // Has to name the same parts that draw shows: a part left out here would be drawn but never
  // started.
  start: (form, context) => startParts([...content, parameters], form, context),
})

function pageForm(key: SectionKey): DialogForm {
  const { path, editor } = sections[key]
  const content = [
    field.text('title', editor.titleLabel, {
      maxLength: 100,
      required: true,
      placeholder: editor.titlePlaceholder,
      after: html`<button type="submit" class="btn btn-secondary">${saveLabel}</button>`,
    }),
    field.formatted('html', editor.bodyLabel, {
      value: editor.startingBody,
      files: editor.files,
      buttons,
      saves: true,
      long: true,
      paragraphs: true,
      minHeight: 380,
    }),
  ]
  const parameters = [
    field.area('description', 'Описание страницы', { rows: 4 }),
    categorySelect('Категория:', { id: 'ParentCat', d: { withMain: 0 } }),
    field.tags('tags', 'Теги (через Enter или запятую):'),
    visibility('Доступно:'),
    foldable('Параметры SEO', [
      field.text('url', editor.urlLabel, { maxLength: 100 }),
      field.text('seo_title', 'SEO Title', { maxLength: 100 }),
      field.text('seo_keys', 'SEO Keys', { maxLength: 100 }),
      field.text('seo_desc', 'SEO Description', { maxLength: 100 }),
    ]),
    field.text('comments', 'Комментарий', { maxLength: 100 }),
  ]
  // The parameters start unfolded, while the SEO fold nested inside them starts closed. Since
  // reads is onlyStored, a record with an empty or zero id comes out as undefined.
  return {
    area: 'helpcenter',
    id: 'EditHCPage',
    title: editor.title,
    path: `${path}/page`,
    helper: `${path}/hint`,
    reads: onlyStored,
    missing: 'Запись не найдена',
    fields: [twoColumns(content, foldable('Параметры страницы', parameters, { open: true }))],
    submit: saveLabel,
    cancel: 'Назад',
  }
}

const heading = (key: SectionKey) => ({
  crumb: 'Страница',
  crumbs: [supportCrumb, { a: `#/${sections[key].path}`, n: sections[key].shortTitle }],
})

/** The address of a new page names its category. */
async function chooseCategory(dialog: Dialog, path: string): Promise<void> {
  // For an address ending in /newpage/12 the id is 12, a category and not a page. Without an
  // opening page it stays undefined.
  const d = { input: 'catTitle', id: dialog.opening.page?.visit.params.id }
  const { res } = await post<{ res?: { id: number; title: string } }>(
    `${path}/hint`,
    { d },
    { visit: dialog.visit },
  )
  // Looked at only after the reply, so a category that the user picked in the meantime is kept.
  if (res && !dialog.text('parent')) dialog.set('parent', res.id, res.title)
}

/** An address without a number must not open the form of a new page. */
const noSuchPage = -1

/**
 * The || also replaces an empty string, which ?? would let through.
 */
export const storedPage = (key: SectionKey): Page =>
  formPage(pageForm(key), { ...heading(key), opens: ({ id }) => ({ id: id || noSuchPage }) })

/**
 * Here opens gives no id, because the number in the address belongs to the category and would
 * otherwise be taken for a record.
 */
export function newPage(key: SectionKey): Page {
  const { path } = sections[key]
  const form: DialogForm = {
    ...pageForm(key),
    // Spread after pageForm, so this copy alone gets ready and saved, and storedPage stays without
    // them.
    ready: (dialog) => chooseCategory(dialog, path),
    saved: {
      goes() {
        goBack(`#/${path}`)
        // Otherwise the page would offer an empty form for the next record.
        return true
      },
    },
  }
  return formPage(form, { ...heading(key), opens: () => ({}) })
}
