/*
 * Draws the markup of a record's form, either as a dialog with header, body and footer or as a
 * panel on a page. Both frames share the same content and buttons and differ in what cancelling
 * does. Texts given as a pair are resolved by whether the record is new.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { goBack } from '../../page/header.ts'
import type { FormContext } from '../fields/part.ts'
import { drawParts } from '../fields/section.ts'
import type { AddAnother, ByRecord } from './definition.ts'
import type { AnyDialog } from './dialog.ts'

/**
 * A lit template is an object too, so the type alone doesn't tell a pair from a single text.
 */
const isPair = <T>(choice: ByRecord<T>): choice is { add: T; edit: T } =>
  typeof choice === 'object' && choice !== null && 'add' in choice

const usualIcons = { add: 'fas fa-plus', edit: 'fas fa-pen' }

const usualSubmit = { add: 'Добавить', edit: 'Сохранить' }

/** "Save" has this icon in every form. */
function submitLabel({ form, opening, isNew }: AnyDialog) {
  // The opener's label wins over the form's. Without either, a new record gets "Добавить" and a
  // stored one "Сохранить".
  const label = opening.submit ?? ownOf(form.submit || usualSubmit, isNew)
  // Compares the text, so a form that passes this same word itself gets the icon as well.
  return label === usualSubmit.edit ? html`<i class="fas fa-save" aria-hidden="true"></i> ${label}` : label
}

/**
 * The drawn box, the check after a save and the check for empty forms must all use this one name.
 */
export const anotherBox = ({ name = 'addmore' }: AddAnother<object>) => name

/** The form's text for its record, new or stored. */
const ownOf = <T>(choice: ByRecord<T>, isNew: boolean): T =>
  isPair(choice) ? choice[isNew ? 'add' : 'edit'] : choice

/**
 * With a pair of titles and no icon, a stored record gets `fas fa-pen`; with a single title the
 * icon is ''. A title from the opener doesn't affect this choice.
 */
export const headingOf = ({ form, opening, isNew }: Pick<AnyDialog, 'form' | 'opening' | 'isNew'>) => ({
  icon: ownOf(form.icon ?? (isPair(form.title) ? usualIcons : ''), isNew),
  title: opening.title ?? ownOf(form.title, isNew),
})

export function drawDialog(dialog: AnyDialog, context: FormContext): void {
  const { form, element } = dialog
  const { icon, title } = headingOf(dialog)
  // A form that only shows a record, or handles its own submit, goes without the `api` class.
  element.className = `modal-dialog ${form.size ? `modal-${form.size}` : ''} ${form.submit === false || form.submitted ? '' : 'api'}`
  render(
    html`<div class="modal-content">
      <div class="modal-header">
        <h2 class="modal-title">
          ${icon ? html`<i class=${icon} aria-hidden="true"></i> ` : nothing}${title}
        </h2>
        <button type="button" class="btn-close" aria-label="Закрыть" @click=${dialog.leave}></button>
      </div>
      <div class="modal-body">${content(dialog, context)}</div>
      <div class="modal-footer">${buttons(dialog, context, form.cancelAsks ? dialog.leave : dialog.close)}</div>
    </div>`,
    element,
  )
}

/** The same form on a page. */
export function drawOnPage(dialog: AnyDialog, context: FormContext): void {
  dialog.element.className = 'panel form-page api'
  // An inline form closes itself on cancel, asking first if there are edits; any other goes back a
  // page.
  render(
    html`<div class="panel-content">
      ${content(dialog, context)}
      <div class="form-page-buttons">${buttons(dialog, context, dialog.opening.page?.inline ? dialog.leave : () => goBack())}</div>
    </div>`,
    dialog.element,
  )
}

/**
 * Drawn before the record is loaded, so `view` can't rely on `dialog.record` yet.
 */
const content = (dialog: AnyDialog, context: FormContext) => {
  const { form, id, isNew } = dialog
  // Only a stored record sends its id.
  return html`${isNew ? nothing : html`<input type="hidden" name=${form.idName ?? 'id'} value=${id} />`}
    ${form.view?.(dialog)} ${form.fields ? drawParts(form.fields, context) : nothing}`
}

const buttons = (dialog: AnyDialog, context: FormContext, cancel: () => void) => {
  const { form, isNew } = dialog
  return html`${form.more && isNew ? anotherLine(form.more, context) : nothing} ${form.buttons?.(dialog)}
    <div class="form-answers">
      <button type="button" class="btn btn-secondary" @click=${cancel}>${form.cancel ?? (form.submit === false ? 'Закрыть' : 'Отменить')}</button>
      ${form.submit === false ? nothing : html`<button type="submit" class="btn btn-primary">${submitLabel(dialog)}</button>`}
    </div>`
}

const anotherLine = (
  more: AddAnother<object>,
  { id }: FormContext,
): TemplateResult => html`<div class="form-check me-auto">
  <input class="form-check-input" type="checkbox" id="${id}-more" name=${anotherBox(more)} value="1" />
  <label class="form-check-label" for="${id}-more">${more.label ?? 'Добавить еще'}</label>
</div>`
