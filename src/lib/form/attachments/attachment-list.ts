import '../../../assets/styles/attachments.css'
import { tell } from '../../dialog/question.ts'
import { download, withQuery } from '../../server/files/download.ts'
import { isAccepted, sideBySide, uploadFile } from '../../server/files/upload.ts'
import { get, type Reply, RequestFailure } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'
import { holdForm } from '../sending/pending.ts'
import { submitForm } from '../sending/submission.ts'
import { type AttachmentOptions, accepted, pathOf, rowKey, type StoredFile, temporary } from './files.ts'
import { drawAttachments } from './look.ts'

/** A file that the record has; what its user changes goes with the form. */
export interface StoredRow extends StoredFile {
  key: string
  isEdited?: boolean
  isRemoved?: boolean
}

/** A file that has just been added. */
export interface NewRow {
  id: string
  name: string
  state: 'sending' | 'taken' | 'failed'
  percent: number
  /** The name under which the server keeps it. */
  file?: string
  stop: () => void
  isEdited?: boolean
}

const mostAtOnce = 3
const again = 'Повторите попытку позднее. Если ошибка повторяется, попробуйте загрузить другой файл'

/** The files of a record: they can be fetched, renamed and removed, and new ones join by dropping or choosing. */
export class AttachmentList {
  readonly element: HTMLElement
  readonly options: AttachmentOptions
  recordId: string | number = ''
  stored: StoredRow[] = []
  added: NewRow[] = []
  readonly #inTurn = sideBySide(mostAtOnce)
  readonly #chooser = document.createElement('input')

  constructor(element: HTMLElement, options: AttachmentOptions) {
    this.element = element
    this.options = options
    element.classList.add('dzLoaded', 'dZone')
    Object.assign(this.#chooser, { type: 'file', multiple: true, accept: accepted })
    this.#chooser.addEventListener('change', () => {
      this.add(this.#chooser.files ?? [])
      this.#chooser.value = ''
    })
    options.button?.addEventListener('click', this.choose)
    if (!options.isReadOnly) this.#takeDropped()
    this.draw()
  }

  show(files: StoredFile[], recordId: string | number): void {
    this.recordId = recordId
    this.stored = files.map((file) => ({ ...file, key: rowKey(file.file) }))
    this.draw()
  }

  draw(): void {
    drawAttachments(this)
  }

  choose = (): void => this.#chooser.click()

  #takeDropped(): void {
    const over = (isOver: boolean) => this.element.classList.toggle('dz-drag-hover', isOver)
    this.element.addEventListener('dragover', (event) => {
      event.preventDefault()
      over(true)
    })
    this.element.addEventListener('dragleave', (event) => {
      if (!this.element.contains(event.relatedTarget as Node | null)) over(false)
    })
    this.element.addEventListener('drop', (event) => {
      event.preventDefault()
      over(false)
      this.add(event.dataTransfer?.files ?? [])
    })
  }

  get #form(): HTMLFormElement | null {
    return this.element.querySelector('form') ?? this.element.closest('form')
  }

  add(files: Iterable<File>): void {
    for (const file of files) {
      if (!isAccepted(file, accepted)) {
        tellFailure()
        continue
      }
      const sending = this.#send(file)
      if (this.#form) holdForm(this.#form, sending)
      this.element.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }

  /** Sends a new file when its turn has come; true once the server keeps it, or nobody wants it any more. */
  async #send(file: File): Promise<boolean> {
    const ending = new AbortController()
    const row: NewRow = {
      id: crypto.randomUUID(),
      name: file.name,
      state: 'sending',
      percent: 0,
      stop: () => ending.abort(),
    }
    const onSent = (percent: number) => {
      row.percent = percent
      this.draw()
    }
    this.added.push(row)
    this.draw()
    const fields = this.options.fields?.()
    const { signal } = ending
    const path = this.options.url ?? temporary.keep
    const sending = this.#inTurn(async () =>
      signal.aborted ? undefined : uploadFile(path, file, { fields, onSent, signal }),
    )
    const reply = await sending.catch(replyOf)
    if (signal.aborted) return true
    row.file = typeof reply?.file === 'string' ? reply.file : undefined
    row.state = row.file ? 'taken' : 'failed'
    this.draw()
    if (!row.file) tellFailure(reply)
    return Boolean(row.file)
  }

  fetch(row: StoredRow | NewRow, button: Element): void {
    const { options, recordId } = this
    const isNew = 'state' in row
    const isTemporary = isNew && !(options.isDirect && options.download)
    const path = isTemporary
      ? withQuery(temporary.download, { file: row.file })
      : pathOf(options.download, recordId, row.file!)
    download(path, { name: isNew || options.canEdit === false ? '' : row.name, button })
  }

  edit(row: StoredRow | NewRow): void {
    row.isEdited = true
    this.draw()
    this.element
      .querySelector<HTMLInputElement>(
        `[data-row="${CSS.escape('key' in row ? row.key : row.id)}"] .form-control`,
      )
      ?.select()
  }

  rename(row: StoredRow | NewRow, name: string): void {
    row.name = name
    const form = this.#form
    if (form?.matches('.autosave')) submitForm(form)
  }

  /** A file that the record has goes at once or with the form's save. */
  async removeStored(row: StoredRow): Promise<void> {
    const path = pathOf(this.options.remove, this.recordId, row.file)
    if (path) {
      await get(path)
      this.stored = this.stored.filter((one) => one !== row)
    } else row.isRemoved = true
    this.draw()
  }

  async removeAdded(row: NewRow): Promise<void> {
    row.stop()
    if (row.file && this.options.isDirect && this.options.remove)
      await get(pathOf(this.options.remove, this.recordId, row.file))
    this.added = this.added.filter((one) => one !== row)
    this.draw()
  }

  /** Stops what is still on its way. */
  end(): void {
    for (const row of this.added) row.stop()
  }
}

const replyOf = (failure: unknown): Reply | undefined =>
  failure instanceof RequestFailure ? failure.reply : undefined

const tellFailure = ({ title, mess }: Reply = {}) =>
  title ? tell('error', title, sanitised(mess)) : tell('error', 'Не удалось загрузить этот файл!', again)
