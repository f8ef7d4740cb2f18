/*
 * A dialog holding just an empty container, in which `updateClient` shows its progress.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'

export const updateForm = dialogForm({
  area: 'system',
  id: 'FormUpdateClientKorvim',
  title: 'Обновление Korvim',
  submit: false,
  view: () => html`<div class="update-progress"></div>`,
})
