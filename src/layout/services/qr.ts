/*
 * Opens a dialog with the camera's picture, has the server decode each code seen and goes to the
 * page it names. A `Visit` spans the dialog's life: closing the dialog ends it, and that destroys
 * the scanner. The video and the camera list are drawn first, since the scanner is built on the
 * drawn video element.
 */
import { html, render } from 'lit-html'
import type QrScanner from 'qr-scanner'
import { openDialog } from '#lib/dialog/container.ts'
import { post, quietly } from '#lib/server/request.ts'
import { Visit } from '#lib/visit.ts'

const pauseAfterCode = 500

const pages = new Map([
  ['m', '#/laboratory/measuring/'],
  ['p', '#/laboratory/protocols/'],
])

function draw(dialog: HTMLElement, close: () => void): void {
  dialog.className = 'modal-dialog modal-fullscreen-lg-down modal-xl'
  render(
    html`<div class="modal-content">
      <div class="modal-header">
        <h2 class="modal-title">Сканирование QR кода</h2>
        <button type="button" class="btn-close" aria-label="Закрыть" @click=${close}></button>
      </div>
      <div class="modal-body text-center">
        <select id="cam-list" class="form-select mb-3" aria-label="Камера">
          <option value="environment" selected>По-умолчанию</option>
        </select>
        <div><video id="qr-video" class="w-100" style="max-width: 700px"></video></div>
        <div id="cam-qr-result" role="status"></div>
      </div>
      <div class="modal-footer">
        <button type="button" class="btn btn-secondary" @click=${close}>Отменить</button>
      </div>
    </div>`,
    dialog,
  )
}

async function offerCameras(
  scanner: QrScanner,
  Scanner: typeof QrScanner,
  list: HTMLSelectElement,
  visit: Visit,
) {
  const cameras = await visit.keep(Scanner.listCameras(true))
  list.append(...cameras.map(({ id, label }) => new Option(label, id)))
  // The value is either a camera's id or the first entry's `environment`; `setCamera` takes both.
  visit.on(list, 'change', () => scanner.setCamera(list.value))
}

/** Opens the measuring instrument or the protocol whose code the camera sees. */
export async function scan(): Promise<void> {
  const visit = new Visit()
  const dialog = document.createElement('div')
  // Rendered first, because the dialog takes its name from its heading when it opens.
  draw(dialog, () => close())
  // The handlers drawn above call `close` through an arrow function, so it is looked up at the
  // click, when it already has its value.
  const close = openDialog('MWindow', dialog, { onClosed: () => visit.end(), onEscape: () => close() })
  const { default: Scanner } = await visit.keep(import('qr-scanner'))

  let isChecking = false
  async function check(data: string) {
    // The scanner reports a code again and again while it is in sight. The flag lets one request
    // through and is lowered 500 ms after its answer.
    if (isChecking) return
    isChecking = true
    const found = await quietly(post<{ type?: string; id?: number }>('system/qr_decode', { data }, { visit }))
    visit.after(pauseAfterCode, () => {
      isChecking = false
    })
    // A code without a type or an id leaves the dialog open for another try.
    if (!found?.type || !found.id) return
    close()
    const page = pages.get(found.type)
    // Type 'm' with id 12 leads to `#/laboratory/measuring/12`.
    if (page) location.hash = page + found.id
  }

  const scanner = new Scanner(dialog.querySelector('video')!, ({ data }) => check(data), {
    highlightScanRegion: true,
    highlightCodeOutline: true,
    preferredCamera: 'environment',
    returnDetailedScanResult: true,
  })
  // Registered before the start, so the scanner is also destroyed if the dialog closes while the
  // camera is still starting.
  visit.onEnd(() => scanner.destroy())
  // The cameras are listed only after a successful start; if it fails, the list keeps its default
  // entry and the dialog says that the camera is unavailable.
  await scanner.start().then(
    () => offerCameras(scanner, Scanner, dialog.querySelector('select')!, visit),
    () => {
      dialog.querySelector('#cam-qr-result')!.textContent = 'Камера недоступна'
    },
  )
}
