import { html, render, type TemplateResult } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { loadingState } from '#lib/page/states.ts'
import './registry.css'

interface TableDialog extends Pick<DialogForm, 'id' | 'title' | 'buttons'> {
  above: (dialog: Dialog) => TemplateResult
  headings: (string | TemplateResult)[]
}

/** Opens a dialog whose table is still loading; when `fill` fails, the dialog closes. */
export async function openTableDialog(
  { above, headings, ...form }: TableDialog,
  fill: (dialog: Dialog, showRows: (rows: unknown) => void) => Promise<unknown>,
): Promise<void> {
  const view = (dialog: Dialog) => html`${above(dialog)}
    <table class="table align-middle registry-table">
      <thead><tr>${headings.map((heading) => html`<th scope="col">${heading}</th>`)}</tr></thead>
      <tbody></tbody>
    </table>`
  const dialog = await openFor({ ...form, area: 'laboratory/SyncFSA', size: 'lg', submit: false, view }, 0)
  const showRows = (rows: unknown) => void render(rows, dialog.element.querySelector('tbody')!)
  showRows(html`<tr><td colspan=${headings.length}>${loadingState}</td></tr>`)
  try {
    await fill(dialog, showRows)
  } catch (failure) {
    dialog.close()
    throw failure
  }
}

export function closeWithError(dialog: Dialog, title: string, text?: string): void {
  dialog.close()
  tell('error', title, text)
}
