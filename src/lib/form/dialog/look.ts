import { html, nothing, render, type TemplateResult } from 'lit-html'
import type { Place } from '../fields/part.ts'
import { drawParts } from '../fields/section.ts'
import type { AddAnother, ByRecord } from './definition.ts'
import type { AnyDialog } from './dialog.ts'

const isPair = <T>(choice: ByRecord<T>): choice is { add: T; edit: T } =>
  typeof choice === 'object' && choice !== null && 'add' in choice

const usualIcons = { add: 'fas fa-plus', edit: 'fas fa-pen' }

const usualSubmit = { add: 'Добавить', edit: html`<i class="fas fa-save" aria-hidden="true"></i> Сохранить` }

export const anotherBox = ({ name = 'addmore' }: AddAnother<object>) => name

export function drawDialog(dialog: AnyDialog, place: Place): void {
  const { form, element, opening, isNew } = dialog
  const ownOf = <T>(choice: ByRecord<T>): T => (isPair(choice) ? choice[isNew ? 'add' : 'edit'] : choice)
  const icon = ownOf(form.icon ?? (isPair(form.title) ? usualIcons : ''))
  element.className = `modal-dialog ${form.size ? `modal-${form.size}` : ''} ${form.submit === false ? '' : 'api'}`
  render(
    html`<div class="modal-content">
      <div class="modal-header">
        <h2 class="modal-title">
          ${icon ? html`<i class=${icon} aria-hidden="true"></i> ` : nothing}${opening.title ?? ownOf(form.title)}
        </h2>
        <button type="button" class="btn-close" aria-label="Закрыть" @click=${dialog.close}></button>
      </div>
      <div class="modal-body">
        ${isNew ? nothing : html`<input type="hidden" name="id" value=${dialog.id} />`}
        ${form.view?.(dialog)} ${form.fields ? drawParts(form.fields, place) : nothing}
      </div>
      <div class="modal-footer">
        ${form.more && isNew ? anotherLine(form.more, place) : nothing} ${form.buttons?.(dialog)}
        <button type="button" class="btn btn-secondary" @click=${dialog.close}>${form.cancel ?? (form.submit === false ? 'Закрыть' : 'Отменить')}</button>
        ${form.submit === false ? nothing : html`<button type="submit" class="btn btn-primary">${ownOf(form.submit ?? usualSubmit)}</button>`}
      </div>
    </div>`,
    element,
  )
}

const anotherLine = (
  more: AddAnother<object>,
  { id }: Place,
): TemplateResult => html`<div class="form-check me-auto">
  <input class="form-check-input" type="checkbox" id="${id}-more" name=${anotherBox(more)} value="1" />
  <label class="form-check-label" for="${id}-more">${more.label ?? 'Добавить еще'}</label>
</div>`
