/*
 * Takes a picture from a file or a stored address, lets the user move a crop frame over it and
 * passes the cropped result on as JSON. User actions run through `#attempt`, which clears the last
 * problem, turns a failure into a message and redraws at the end. What is drawn depends on the
 * open editor first, then on the chosen crop, then on the stored address. A new frame goes through
 * `#apply`, which renders the result, and then `#choose`, which keeps it and tells the owner.
 */
import type Cropper from 'cropperjs'
import { html, nothing, render } from 'lit-html'
import type { Visit } from '../../visit.ts'
import './crop-area.css'
import {
  type CropRules,
  cropped,
  fetchPicture,
  middleOf,
  type Picture,
  PictureProblem,
  type Rectangle,
  readPicture,
} from './picture.ts'

export interface CropAreaOptions {
  rules(): CropRules & { guide?: boolean }
  /** Opens the browser's file chooser. */
  choose(): void
  /** The cropped picture as JSON; empty if the stored picture is unchanged. */
  changed(result: string): void
}

interface Chosen {
  picture: Picture
  crop: Rectangle
  preview: string
  result: string
}

/** A place that takes a picture, lets the user crop it and shows the result. */
export class CropArea {
  readonly #element: HTMLElement
  readonly #options: CropAreaOptions
  readonly #visit: Visit
  #stored = ''
  #chosen?: Chosen
  /** Restored when the user cancels. */
  #before?: Chosen
  /**
   * Set exactly as long as the crop stage is in use; `#content` shows the confirm and cancel
   * buttons by it.
   */
  #editor?: { stage: HTMLElement; cropper: Cropper; picture: Picture }
  #problem = ''

  constructor(element: HTMLElement, options: CropAreaOptions, visit: Visit) {
    this.#element = element
    this.#options = options
    this.#visit = visit
    visit.onEnd(() => this.#editor?.cropper.destroy())
    this.#draw()
  }

  /** Shows the stored picture. Nothing is sent until the user changes it. */
  showStored(address: string): void {
    this.#stored = address
    this.#draw()
  }

  take = (file: File) =>
    this.#attempt(async () => {
      const rules = this.#options.rules()
      const picture = await this.#visit.latest('picture', readPicture(file, rules))
      // The new file has passed its checks by now, so a refused file leaves an open editor as it
      // was. Cancelling first brings back the choice from before that editor, and this is what the
      // next line saves.
      if (this.#editor) this.#cancel()
      this.#before = this.#chosen
      // The middle frame counts as the result at once, so the owner has one even before the user
      // confirms; `#edit` also starts from it.
      this.#apply(picture, middleOf(picture, rules.ratio))
      await this.#edit(picture)
    })

  /** Crops again after a change of the rules. */
  restart = () =>
    this.#attempt(async () => {
      this.#closeEditor()
      if (!this.#chosen && !this.#stored) return
      // If only a stored picture exists, it is fetched and becomes a choice, so the owner receives
      // a result for it.
      const picture = await this.#picture()
      this.#apply(picture, middleOf(picture, this.#options.rules().ratio))
    })

  /** Uses the present frame. */
  confirm = () =>
    this.#attempt(() => {
      if (!this.#editor) return
      // The frame must be read before `#closeEditor` destroys the cropper. `true` rounds the
      // values, which are in pixels of the original picture, not of the screen.
      const { x, y, width, height } = this.#editor.cropper.getData(true)
      const { picture } = this.#editor
      this.#closeEditor()
      // A frame without area is dropped, and the earlier choice stays.
      if (width && height) this.#apply(picture, { x, y, width, height })
    })

  async #attempt(act: () => unknown): Promise<void> {
    this.#problem = ''
    try {
      await act()
    } catch (failure) {
      this.#problem = failure instanceof PictureProblem ? failure.message : 'Произошла неизвестная ошибка'
    }
    this.#draw()
  }

  async #picture(): Promise<Picture> {
    return this.#chosen?.picture ?? this.#visit.latest('picture', fetchPicture(this.#stored))
  }

  #apply(picture: Picture, crop: Rectangle): void {
    // If this throws, `#choose` isn't reached and the earlier choice remains.
    const result = cropped(picture, crop, this.#options.rules())
    this.#choose({ picture, crop, preview: result.output.image, result: JSON.stringify(result) })
  }

  /**
   * Called without an argument, it drops the choice: the stored picture shows again and the owner
   * gets an empty string.
   */
  #choose(chosen?: Chosen): void {
    this.#chosen = chosen
    this.#options.changed(chosen?.result ?? '')
  }

  #cancel(): void {
    this.#closeEditor()
    // Compares by identity. After `#change` both are the same object, so the owner hears nothing;
    // after `take` they differ and the earlier choice is reported again.
    if (this.#chosen !== this.#before) this.#choose(this.#before)
  }

  async #change(): Promise<void> {
    const picture = await this.#picture()
    this.#before = this.#chosen
    await this.#edit(picture)
  }

  async #edit(picture: Picture): Promise<void> {
    // The import at the top is for types only, so the library is loaded when an editor first
    // opens.
    const { Cropper } = await this.#visit.latest('picture', import('./cropper.ts'))
    const { ratio, smallest } = this.#options.rules()
    const { naturalWidth, naturalHeight, src } = picture.image
    const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src, alt: '' })
    const stage = Object.assign(document.createElement('div'), { className: 'crop-stage' })
    stage.append(image)
    // The stage has to be in the document before its size is measured below. It lies outside the
    // nodes that lit-html renders here, so redrawing keeps it and `#closeEditor` must remove it.
    this.#element.prepend(stage)
    // Cropper takes the smallest frame in screen pixels. A 1200 × 1000 picture on a 600 × 400
    // stage gives min(0.5, 0.4) = 0.4, so a smallest width of 200 becomes 80.
    const scale = Math.min(stage.clientWidth / naturalWidth, stage.clientHeight / naturalHeight)
    const cropper = new Cropper(image, {
      viewMode: 1,
      aspectRatio: ratio,
      data: this.#chosen?.crop ?? middleOf(picture, ratio),
      zoomable: false,
      guides: false,
      checkOrientation: false,
      checkCrossOrigin: false,
      toggleDragModeOnDblclick: false,
      minCropBoxWidth: smallest.width * scale,
      minCropBoxHeight: smallest.height * scale,
    })
    this.#editor = { stage, cropper, picture }
  }

  #closeEditor(): void {
    this.#editor?.cropper.destroy()
    this.#editor?.stage.remove()
    this.#editor = undefined
  }

  #draw(): void {
    this.#element.classList.toggle('with-guide', Boolean(this.#options.rules().guide))
    render(
      html`${this.#content()}
        ${this.#problem ? html`<div class="text-danger" role="alert">${this.#problem}</div>` : nothing}`,
      this.#element,
    )
  }

  #content() {
    const button = (label: string, act: () => unknown, look = 'secondary') =>
      html`<button type="button" class="btn btn-sm btn-${look}" @click=${() => this.#attempt(act)}>${label}</button>`
    // Called apart from its options object, so an implementation can't rely on `this`.
    const { choose } = this.#options
    if (this.#editor)
      return html`<div class="crop-buttons">
        <button type="button" class="btn btn-sm btn-success" @click=${this.confirm}>Готово</button>
        ${button('Отменить', () => this.#cancel())}
      </div>`
    const shown = this.#chosen?.preview ?? this.#stored
    if (!shown)
      return html`<button type="button" class="crop-empty" @click=${choose}>
        <i class="fas fa-image" aria-hidden="true"></i>Перетащите фото сюда
      </button>`
    return html`<div class="crop-preview"><img src=${shown} alt="Выбранное изображение" /></div>
      <div class="crop-buttons">
        ${button('Изменить', () => this.#change())}
        ${this.#chosen ? button('Удалить', () => this.#choose()) : button('Заменить', choose)}
      </div>`
  }
}
