/*
 * Draws an upload field for one file and passes the server's answer to the tool that embeds it.
 * uploadArea returns an embeddable whose view leaves an empty div; its enter finds that div, wires
 * it to dropZone and draws the button into it. dropZone is given draw to show the state of an
 * upload, and a reply reaches the caller's done only if it holds the field named by needs.
 * fileHeading is the companion for a file already sent, with a button to start over.
 */
import { html, nothing, render } from 'lit-html'
import { dropZone, type Upload } from '#lib/form/attachments/drop-zone.ts'
import { tellUploadReply } from '#lib/form/attachments/failure.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { type Reply, RequestFailure } from '#lib/server/request.ts'
import { fileSize } from '#lib/text/file-names.ts'

interface UploadArea<T> {
  id: string
  path: string
  heading?: string
  formats?: string
  /** The field without which a reply is a failure. */
  needs: keyof T & string
  done(reply: T, file: File): unknown
}

export const documentFormats = '.pdf, .doc, .docx'

/**
 * Any state but failed and done counts as under way. At 100 percent the text changes from loading
 * to processing, because the file has left the browser but the reply is still awaited.
 */
function stateLine({ file, state, percent }: Upload) {
  if (state === 'failed')
    return html`<span class="text-danger"><i class="fas fa-xmark" aria-hidden="true"></i> Файл не загружен</span>`
  if (state === 'done')
    return html`<span class="text-success"><i class="fas fa-check" aria-hidden="true"></i> Файл загружен</span>`
  return html`<i class="fas fa-gear fa-spin" aria-hidden="true"></i>
    ${percent === 100 ? 'Идет обработка файла' : `Загрузка ${fileSize(file)}`}
    <span class="progress"><span class="progress-bar progress-bar-striped bg-warning" style="width: ${percent}%"></span></span>`
}

/** Takes one file by a drop or a click and sends it at once. The formats are advice: the server decides. */
export const uploadArea = <T extends object>(area: UploadArea<T>): Embeddable => ({
  id: area.id,
  view: () => html`<div id=${area.id}></div>`,
  enter(visit, place) {
    const { path, needs, formats, heading = 'Переместите файл сюда или нажмите на это поле' } = area
    const element = place.querySelector<HTMLElement>(`#${area.id}`)!
    const { choose } = dropZone<T & Reply>(
      element,
      {
        path,
        megabytes: 30,
        draw,
        done(reply, file) {
          // Any falsy value counts as missing, so { sid: '' } fails while { res: {} } passes.
          // Throwing here keeps such a reply from area.done.
          if (!reply[needs]) throw new RequestFailure(200, JSON.stringify(reply), reply)
          area.done(reply, file)
        },
        failed: tellUploadReply,
        refused: () => tellUploadReply(),
      },
      visit,
    )

    function draw(upload?: Upload): void {
      render(
        html`<button type="button" class="drop-area" @click=${choose}>
          <i class="fas fa-cloud-arrow-up" aria-hidden="true"></i>
          <b>${heading}</b>
          ${formats ? html`<span>Поддерживаемые форматы: ${formats}</span>` : nothing}
          <span class="drop-area-state" role="status">
            ${upload ? html`<b class="d-block">${upload.file.name}</b>${stateLine(upload)}` : nothing}
          </span>
        </button>`,
        element,
      )
    }

    // The first draw has to come after dropZone returns, since the template reads choose, which
    // has no value before that.
    draw()
  },
})

export const fileHeading = (name: string, again: string, startOver: () => unknown) =>
  html`<header class="signing-heading">
    <h3>Файл: ${name}</h3>
    <button type="button" class="btn btn-secondary" @click=${() => startOver()}>
      <i class="fas fa-rotate-left" aria-hidden="true"></i> ${again}
    </button>
  </header>`
