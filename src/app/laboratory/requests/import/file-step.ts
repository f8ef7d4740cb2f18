/*
 * Renders the upload step as one wide button: a click calls the given callback, and once there is
 * an upload its file name and state appear inside the button.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import type { Upload } from '#lib/form/attachments/drop-zone.ts'
import { fileSize } from '#lib/text/file-names.ts'

function stateOf({ file, state, percent }: Upload): TemplateResult {
  if (state === 'done')
    return html`<span class="text-success"><i class="fas fa-check" aria-hidden="true"></i> Файл загружен</span>`
  if (state === 'failed')
    return html`<span class="text-danger"><i class="fas fa-xmark" aria-hidden="true"></i> Файл не загружен</span>`
  // Any state other than done or failed ends here. At 40 percent the bar is 40% wide beside the
  // file size; at 100 the text switches to processing.
  return html`<span class="progress my-1">
      <span class="progress-bar progress-bar-striped" style="width: ${percent}%"></span>
    </span>
    ${percent < 100 ? `Загрузка ${fileSize(file)}` : 'Идет обработка файла'}`
}

export const fileStep = (upload: Upload | undefined, choose: () => void) =>
  html`<button type="button" class="drop-area import-drop" @click=${choose}>
    <i class="fas fa-file-excel" aria-hidden="true"></i>
    <span>Переместите файл сюда или нажмите на это поле</span>
    <span class="drop-area-state" role="status">
      ${upload ? html`<b class="d-block">${upload.file.name}</b>${stateOf(upload)}` : nothing}
    </span>
  </button>`
