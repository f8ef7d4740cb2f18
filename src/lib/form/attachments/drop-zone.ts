import { html, nothing, render, type TemplateResult } from 'lit-html'
import { progressNotice } from '../../dialog/notice.ts'
import { isUserAway } from '../../dialog/question.ts'
import type { Fields } from '../../server/fields.ts'
import { sideBySide, uploadFile } from '../../server/files/upload.ts'
import { isSessionEnd, type Reply } from '../../server/request.ts'
import { Visit } from '../../visit.ts'
import { tellBrokenOff, tellNotUploaded, tellUploadFailure } from './failure.ts'
import { fileChooser, takeDroppedFiles } from './picking.ts'
import { type FileLimits, refusalOf } from './refusal.ts'

export interface Upload {
  file: File
  state: 'sending' | 'done' | 'failed'
  percent: number
}

/** Dropped or chosen files are uploaded at once, one after another. */
export interface DropZone<T = Reply> extends FileLimits {
  path: string
  /** The name of the field that holds the file; `file` by default. */
  name?: string
  /** Sent along with each file. */
  fields?(): Fields
  /** Takes several files at a time. */
  multiple?: boolean
  /** Covers the element while a file is dragged over it. */
  hint?: string
  /** Shows the progress of an upload; by default in a notice. */
  draw?(upload: Upload): void
  /** Takes the server's reply. A `RequestFailure` thrown here fails the upload. */
  done(reply: T, file: File): unknown
  /** Reports a failed upload in place of the usual message. */
  failed?(failure: unknown, file: File): unknown
  /** The same for files that are not sent because of their type or size. */
  refused?(file: File): unknown
}

/** Makes any element take dropped files while the visit lasts; `choose` opens the file chooser for a button. */
export function dropZone<T = Reply>(
  element: HTMLElement,
  zone: DropZone<T>,
  visit: Visit,
): { choose: () => void } {
  const inTurn = sideBySide(1)

  function take(files: File[]) {
    if (files.length > 1 && !zone.multiple)
      return void tellNotUploaded('Можно загрузить только один файл за раз')
    for (const file of files) {
      const refusal = refusalOf(file, zone)
      if (!refusal) {
        inTurn(async () => visit.alive && upload(file, zone, visit))
        continue
      }
      zone.draw?.({ file, state: 'failed', percent: 0 })
      if (zone.refused) zone.refused(file)
      else tellNotUploaded(refusal)
    }
  }

  takeDroppedFiles(element, take, { hint: zone.hint, signal: visit.signal })
  return { choose: fileChooser(take, zone) }
}

async function upload<T>(file: File, zone: DropZone<T>, visit: Visit): Promise<void> {
  const { path, name, draw = inNotice(file, visit) } = zone
  const onSent = (percent: number) => draw({ file, state: 'sending', percent })
  onSent(0)
  try {
    const sending = uploadFile<T>(path, file, { name, fields: zone.fields?.(), onSent, signal: visit.signal })
    // Leaving the page and locking the screen stop the upload.
    sending.catch(() => {
      if (!visit.alive && isUserAway()) tellBrokenOff(file)
    })
    await zone.done(await visit.keep(sending), file)
    if (visit.alive) draw({ file, state: 'done', percent: 100 })
  } catch (failure) {
    draw({ file, state: 'failed', percent: 0 })
    if (zone.failed && !isSessionEnd(failure)) zone.failed(failure, file)
    else tellUploadFailure(failure, file)
  }
}

function inNotice(file: File, visit: Visit): (upload: Upload) => void {
  const notice = progressNotice('Загрузка файла')
  notice.message(file.name)
  visit.onEnd(notice.close)
  return ({ state, percent }) => (state === 'sending' ? notice.percent(percent) : notice.close())
}

export interface DropArea<T = Reply> extends Omit<DropZone<T>, 'draw'> {
  text?: string | TemplateResult
}

/**
 * The usual framed area, rendered into an empty element. It takes dropped and chosen files and shows their progress.
 * Uploads go on when the page is left.
 */
export function dropArea<T = Reply>(element: HTMLElement, area: DropArea<T>): void {
  const { text = 'Переместите файл сюда или нажмите на это поле' } = area
  const { choose } = dropZone(element, { ...area, draw }, new Visit())

  function draw(upload?: Upload) {
    render(
      html`<button type="button" class="drop-area" @click=${choose}>
        <i class="fas fa-cloud-arrow-up" aria-hidden="true"></i>
        <span>${text}</span>
        <span class="drop-area-state" role="status">${upload ? stateLine(upload) : nothing}</span>
      </button>`,
      element,
    )
  }

  draw()
}

function stateLine({ file, state, percent }: Upload): TemplateResult {
  if (state === 'failed') return html`<span class="text-danger">ОШИБКА! Файл не загружен: ${file.name}</span>`
  if (state === 'done') return html`<span class="text-success">Файл загружен: ${file.name}</span>`
  return html`Загрузка (${percent}%)
    <span class="progress"><span class="progress-bar progress-bar-striped" style="width: ${percent}%"></span></span>`
}
