/*
 * Keeps a record's files as two arrays of row objects, which methods change before calling draw()
 * to render the whole list again. An added file gets its row at once, waits for its turn to
 * upload, then becomes taken or failed. The buttons and inputs drawn for a row call back into the
 * methods here. What is not sent to the server at once travels as form fields drawn from the rows,
 * so additions and deferred removals also raise an input event.
 */
import { download, withQuery } from '../../server/files/download.ts'
import { sideBySide, uploadFile } from '../../server/files/upload.ts'
import { get, RequestFailure } from '../../server/request.ts'
import { uuid } from '../../text/random.ts'
import { holdForm } from '../sending/pending.ts'
import { submitForm } from '../sending/submission.ts'
import { tellNotUploaded, tellUploadFailure } from './failure.ts'
import { type AttachmentOptions, accepted, pathOf, rowKey, type StoredFile, temporary } from './files.ts'
import { drawAttachments } from './look.ts'
import { fileChooser, takeDroppedFiles } from './picking.ts'
import { refusalOf } from './refusal.ts'

/** A file that the record has; what its user changes goes with the form. */
export interface StoredRow extends StoredFile {
  key: string
  isEdited?: boolean
  /**
   * The row stays in stored, because its key still has to be drawn as a hidden field for the form.
   */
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

/** The files of a record: users download, rename and remove them, and add new ones by dropping or choosing. */
export class AttachmentList {
  readonly element: HTMLElement
  readonly options: AttachmentOptions
  recordId: string | number = ''
  stored: StoredRow[] = []
  added: NewRow[] = []
  readonly #inTurn = sideBySide(mostAtOnce)
  readonly choose: () => void

  constructor(element: HTMLElement, options: AttachmentOptions) {
    this.element = element
    this.options = options
    element.classList.add('dzLoaded', 'dZone')
    // Field initialisers run before the constructor body, so the arrow function #add already
    // exists here, bound to this list.
    this.choose = fileChooser(this.#add, { accepted, multiple: true })
    options.button?.addEventListener('click', this.choose)
    if (!options.isReadOnly) takeDroppedFiles(element, this.#add)
    this.draw()
  }

  /** A name that is being typed stays editable. */
  show(files: StoredFile[], recordId: string | number): void {
    // Only rows being edited are carried over, as the same objects. The others are built anew,
    // which drops an isRemoved mark.
    const edited = this.stored.filter(({ isEdited }) => isEdited)
    this.recordId = recordId
    this.stored = files.map(
      (file) => edited.find((row) => row.file === file.file) ?? { ...file, key: rowKey(file.file) },
    )
    this.draw()
  }

  draw(): void {
    drawAttachments(this)
  }

  get #form(): HTMLFormElement | null {
    return this.element.querySelector('form') ?? this.element.closest('form')
  }

  #add = (files: File[]): void => {
    for (const file of files) {
      const refusal = refusalOf(file, { accepted })
      if (refusal) {
        tellNotUploaded(refusal)
        continue
      }
      // Not awaited, so each accepted file shows its row while earlier ones are still uploading.
      const sending = this.#send(file)
      if (this.#form) holdForm(this.#form, sending)
      this.#tellChange()
    }
  }

  #tellChange(): void {
    // Changes made by script fire no input event of their own. This one bubbles, so listeners on
    // an enclosing form get it too.
    this.element.dispatchEvent(new Event('input', { bubbles: true }))
  }

  /** Uploads a new file when it is its turn. */
  async #send(file: File): Promise<void> {
    const ending = new AbortController()
    const row: NewRow = {
      id: uuid(),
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
    // Read when the file is added, not when its turn comes.
    const fields = this.options.fields?.()
    const { signal } = ending
    const path = this.options.url ?? temporary.keep
    try {
      const reply = await this.#inTurn(() => {
        // A row that was stopped while waiting ends here, before its upload starts.
        signal.throwIfAborted()
        return uploadFile(path, file, { fields, onSent, signal })
      })
      // Without a file name the row would have nothing to submit, so such a reply takes the same
      // path as a failed request.
      if (typeof reply.file !== 'string' || !reply.file) throw new RequestFailure(200, '', reply)
      row.file = reply.file
      row.state = 'taken'
    } catch (failure) {
      // A stopped upload is not reported as a failure; the finally block still draws.
      if (signal.aborted) return
      row.state = 'failed'
      tellUploadFailure(failure, file, true)
    } finally {
      this.draw()
    }
  }

  fetch(row: StoredRow | NewRow, button: Element): void {
    const { options, recordId } = this
    const isNew = 'state' in row
    // A new file comes from the record only if isDirect is set and a download path exists;
    // isDirect alone still uses the temporary path.
    const isTemporary = isNew && !(options.isDirect && options.download)
    const path = isTemporary
      ? withQuery(temporary.download, { file: row.file })
      : pathOf(options.download, recordId, row.file!)
    download(path, { name: isNew || options.canEdit === false ? '' : row.name, button })
  }

  edit(row: StoredRow | NewRow): void {
    row.isEdited = true
    // The input exists only after this draw, so selecting its text has to come second.
    this.draw()
    this.element
      .querySelector<HTMLInputElement>(
        `[data-row="${CSS.escape('key' in row ? row.key : row.id)}"] .form-control`,
      )
      ?.select()
  }

  /** Saves a typed name, if names are saved at once. When that fails, the stored name comes back. */
  async rename(row: StoredRow | NewRow, field: HTMLInputElement): Promise<void> {
    const before = row.name
    row.name = field.value.trim() || before
    // For "a.pdf" and a field of blanks, trim() gives '' and the old name stays. The row is then
    // unchanged, so the field has to be reset by hand.
    field.value = row.name
    const form = this.#form
    if (!form?.matches('.autosave') || row.name === before) return
    let isSaved = false
    // The form's saved event decides whether the new name stays, not the mere end of submitForm.
    const noteSave = () => {
      isSaved = true
    }
    form.addEventListener('saved', noteSave, { once: true })
    await submitForm(form)
    if (!isSaved) row.name = before
    row.isEdited = false
    this.draw()
  }

  /** Removes a stored file at once, or with the form. */
  async removeStored(row: StoredRow): Promise<void> {
    const path = pathOf(this.options.remove, this.recordId, row.file)
    if (path) {
      // If this request rejects, the row stays in the list.
      await get(path)
      this.stored = this.stored.filter((one) => one !== row)
    } else {
      row.isRemoved = true
      this.#tellChange()
    }
    this.draw()
  }

  async removeAdded(row: NewRow): Promise<void> {
    row.stop()
    // Only an uploaded file of a direct list with a remove path needs a request. Otherwise
    // dropping the row also drops its form fields.
    const path = row.file && this.options.isDirect && pathOf(this.options.remove, this.recordId, row.file)
    if (path) await get(path)
    this.added = this.added.filter((one) => one !== row)
    this.draw()
  }

  /** Stops the running uploads. */
  end(): void {
    for (const row of this.added) row.stop()
  }
}
