import { html } from 'lit-html'

/** A rectangle on a page's picture, in that picture's pixels. */
export type Box = {
  x: number
  y: number
  /** Stacking weight. */
  z: number
  width: number
  height: number
  text: string
  fill: string
  /** Address of its image. */
  data?: string
  isDragging?: boolean
}

export type PagePicture = {
  /** The picture's size in pixels, and its address. */
  mw: number
  mh: number
  data?: string
  box?: Box[]
}

export const newBoxPlace = { x: 200, y: 300, z: 1 }

type Point = { x: number; y: number }

const keySteps: Record<string, Point> = {
  ArrowLeft: { x: -10, y: 0 },
  ArrowRight: { x: 10, y: 0 },
  ArrowUp: { x: 0, y: -10 },
  ArrowDown: { x: 0, y: 10 },
}

/** A page with boxes that are dragged by mouse or finger; the arrow keys move the one that was touched or added last. */
export class BoxEditor {
  readonly canvas = document.createElement('canvas')
  /** A click on a box removes it. */
  isRemoving = false
  #page?: PagePicture
  #held?: { box: Box; at: Point }
  #touched?: Box
  readonly #images = new WeakMap<Box, HTMLImageElement>()

  constructor(id: string) {
    const { canvas } = this
    Object.assign(canvas, { id, tabIndex: 0, ariaLabel: 'Страница документа; рамку можно двигать стрелками' })
    canvas.addEventListener('pointerdown', (event) => this.#press(event))
    canvas.addEventListener('pointermove', (event) => this.#move(event))
    canvas.addEventListener('pointerup', (event) => this.#release(event))
    canvas.addEventListener('pointercancel', () => this.#release())
    canvas.addEventListener('keydown', (event) => this.#moveByKey(event))
    // A finger on a box drags it; anywhere else it scrolls the page.
    canvas.addEventListener('touchstart', (event) => this.#held && event.preventDefault(), { passive: false })
  }

  /** Draws a page with its boxes as they are now. */
  show(page: PagePicture): HTMLCanvasElement {
    const { canvas } = this
    this.#page = page
    Object.assign(canvas, { width: page.mw, height: page.mh })
    canvas.style.backgroundImage = page.data ? `url(${JSON.stringify(page.data)})` : ''
    canvas.classList.toggle('removing', this.isRemoving)
    this.#draw()
    return canvas
  }

  #draw(): void {
    const context = this.canvas.getContext('2d')!
    context.clearRect(0, 0, this.canvas.width, this.canvas.height)
    context.font = 'italic 20px serif'
    for (const box of this.#page?.box ?? []) {
      const { x, y, width, height } = box
      context.fillStyle = box.fill
      context.fillRect(x, y, width, height)
      context.fillStyle = '#000'
      context.fillText(box.text, x, y + height, width)
      const image = this.#imageOf(box)
      context.globalAlpha = 0.6
      if (image?.naturalWidth) context.drawImage(image, x, y, width, height)
      context.globalAlpha = 1
    }
  }

  #imageOf(box: Box): HTMLImageElement | undefined {
    if (box.data && !this.#images.has(box))
      this.#images.set(box, Object.assign(new Image(), { onload: () => this.#draw(), src: box.data }))
    return this.#images.get(box)
  }

  /** The canvas may be shown smaller than its picture. */
  #pointOf({ clientX, clientY }: PointerEvent): Point {
    const { left, top, width } = this.canvas.getBoundingClientRect()
    const scale = this.canvas.width / width
    return { x: Math.trunc((clientX - left) * scale), y: Math.trunc((clientY - top) * scale) }
  }

  /** The point by which a box is held stays on the page, so that the box can be taken again. */
  #withinPage({ x, y }: Point): Point {
    const limited = (value: number, size: number) => Math.min(Math.max(value, 0), size - 1)
    return { x: limited(x, this.canvas.width), y: limited(y, this.canvas.height) }
  }

  #boxAt({ x, y }: Point): Box | undefined {
    return this.#page?.box?.find(
      (box) => box.x < x && x < box.x + box.width && box.y < y && y < box.y + box.height,
    )
  }

  #press(event: PointerEvent): void {
    const at = this.#pointOf(event)
    const box = this.#boxAt(at)
    if (!box || event.button !== 0) return
    this.#held = { box, at }
    this.#touched = box
    this.canvas.setPointerCapture(event.pointerId)
  }

  #move(event: PointerEvent): void {
    const held = this.#held
    if (!held || this.isRemoving) return
    const at = this.#withinPage(this.#pointOf(event))
    this.#shift(held.box, { x: at.x - held.at.x, y: at.y - held.at.y })
    held.at = at
  }

  #release(event?: PointerEvent): void {
    const pressed = this.#held?.box
    const page = this.#page
    this.#held = undefined
    if (!event || !this.isRemoving || !page || !pressed || this.#boxAt(this.#pointOf(event)) !== pressed)
      return
    page.box = page.box?.filter((box) => box !== pressed)
    this.#draw()
  }

  #moveByKey(event: KeyboardEvent): void {
    const boxes = this.#page?.box ?? []
    const box = boxes.find((one) => one === this.#touched) ?? boxes.at(-1)
    const step = keySteps[event.key]
    if (!box || !step) return
    event.preventDefault()
    this.#shift(box, step)
  }

  #shift(box: Box, { x, y }: Point): void {
    box.x += x
    box.y += y
    this.#draw()
  }
}

export const pageButton = (number: number, active: number | undefined, show: () => unknown, isReady = true) =>
  html`<button
    type="button"
    class="btn btn-sm btn-secondary ${number === active ? 'active' : ''}"
    aria-label="Страница ${number}"
    aria-pressed=${number === active}
    @click=${() => show()}
  >${isReady ? number : html`<i class="fas fa-spinner fa-spin" aria-hidden="true"></i>`}</button>`
