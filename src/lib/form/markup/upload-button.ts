import { progressNotice } from '../../dialog/notice.ts'
import { tell } from '../../dialog/question.ts'
import { whenDrawn } from '../../marked.ts'
import { handlerNamed } from '../../registry.ts'
import type { Fields } from '../../server/fields.ts'
import { uploadFile } from '../../server/files/upload.ts'
import { parsed, type Reply, RequestFailure } from '../../server/request.ts'
import { tellNotUploaded, tellUploadFailure } from '../attachments/failure.ts'
import { fileChooser } from '../attachments/picking.ts'
import { refusalOf } from '../attachments/refusal.ts'

export interface UploadButton {
  path: string
  accepted?: string
  fields?: () => Fields
  /** Takes the server's reply. By default a message says that the file was uploaded. */
  done?: (reply: Reply) => void
}

const documents = [
  'image/*',
  'application/pdf',
  '.psd',
  'application/zip',
  'application/x-zip-compressed',
  'multipart/x-zip',
  'application/octet-stream',
  'application/x-rar-compressed',
  'application/vnd.ms-excel',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/vnd.ms-powerpoint',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation',
].join(',')

const shownAfterEnd = 1500

/** Lets a click on an element choose one file, which is sent at once. */
export function uploadButton(element: HTMLElement, button: UploadButton): void {
  const { accepted = documents } = button
  const choose = fileChooser(take, { accepted })
  element.addEventListener('click', (event) => {
    event.preventDefault()
    choose()
  })

  function take([file]: File[]) {
    if (!file) return
    const refusal = refusalOf(file, { accepted })
    if (refusal) tellNotUploaded(refusal)
    else sendChosen(file, button)
  }
}

async function sendChosen(file: File, { path, fields, done }: UploadButton): Promise<void> {
  const progress = progressNotice('Загрузка файла', { icon: 'fas fa-download' })
  try {
    const reply = await uploadFile(path, file, { fields: fields?.(), onSent: progress.percent }).catch(
      unlessPlainText,
    )
    if (!reply || !takes(reply, done)) tell('success', 'Файл загружен!')
    setTimeout(progress.close, shownAfterEnd)
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure
    progress.fail('Файл не загружен')
    tellUploadFailure(failure, file)
  }
}

/** A web page, such as a network's login page, or a truncated record. */
const isNoAnswer = (text: string) => /^\s*[<{[]/.test(text)

/** Some paths confirm an upload with plain text. */
function unlessPlainText(failure: unknown): undefined {
  const isConfirmed =
    failure instanceof RequestFailure &&
    failure.status === 200 &&
    parsed(failure.text) === undefined &&
    !isNoAnswer(failure.text)
  if (!isConfirmed) throw failure
}

function takes(reply: Reply, done: UploadButton['done']): boolean {
  try {
    done?.(reply)
    return done !== undefined
  } catch (failure) {
    console.error(failure)
    return false
  }
}

const fieldMark = 'dzf-'

/** The same by attributes: `dz-url`, `dz-success`, and `dzf-…` for each field to send along. */
whenDrawn('.dz-upload-btn', (element) => {
  element.classList.remove('dz-upload-btn')
  const handler = handlerNamed(element.getAttribute('dz-success')) as ((request: object) => void) | undefined
  uploadButton(element, {
    path: element.getAttribute('dz-url') ?? '',
    accepted: element.dataset.accepted,
    fields: () =>
      Object.fromEntries(
        element
          .getAttributeNames()
          .filter((name) => name.startsWith(fieldMark))
          .map((name) => [name.slice(fieldMark.length), element.getAttribute(name)]),
      ),
    done: handler && ((reply) => handler({ status: 200, reply })),
  })
})
