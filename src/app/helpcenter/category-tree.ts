/*
 * Shows the help categories as nested lists whose order the user can change by dragging or by
 * keys. The flat list becomes branches, is rendered once, and from then on the page elements are
 * moved directly. The order to save is read back from those elements on demand. The owner learns
 * of choices, edits and moves through the actions it passes in, and saving is left to it.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import Sortable from 'sortablejs'
import type { Visit } from '#lib/visit.ts'
import { type Branch, branchesOf, type Category } from './categories.ts'

interface TreeActions {
  choose(id: number): unknown
  edit(id: number): unknown
  moved(): void
}

type Position = { id: string; children?: Position[] }

/**
 * Looks only at the item's own list, not at deeper ones. Every category has such a list, even an
 * empty one, so each can take in children.
 */
const childList = (item: Element | null) => item?.querySelector(':scope > ul')

/** Where each arrow key takes a category; nothing happens where there is no such place. */
const moves: Record<string, (item: Element) => void> = {
  ArrowUp: (item) => item.previousElementSibling?.before(item),
  ArrowDown: (item) => item.nextElementSibling?.after(item),
  // The category becomes the last child of the one above it. The first in a list has none above,
  // and stays.
  ArrowRight: (item) => childList(item.previousElementSibling)?.append(item),
  // The search starts at the enclosing list, because `closest` on the item would find the item
  // itself. At the top level there is no outer category, so nothing moves.
  ArrowLeft: (item) => item.parentElement?.closest('.help-category')?.after(item),
}

/**
 * Reads the nesting recursively: category 5 holding 7, followed by 8, gives [{ id: '5', children:
 * [{ id: '7' }] }, { id: '8' }].
 */
const positionsIn = (list?: Element | null): Position[] =>
  [...(list?.children ?? [])].map((item) => {
    const children = positionsIn(childList(item))
    // Spreading `false` adds nothing, so a category without children has no `children` key at all.
    return { id: item.getAttribute('data-id') ?? '', ...(children.length > 0 && { children }) }
  })

/** Categories that are dragged by their handles, or moved by the arrow keys there. The elements hold the order. */
export class CategoryTree {
  readonly element = document.createElement('div')
  readonly #actions: TreeActions
  /** Shown at the top level only because their parents are missing, so the saved order leaves them out. */
  readonly #orphans: string[]

  /** It is rendered once: a template can't follow elements that were moved. */
  constructor(categories: Category[], actions: TreeActions, visit: Visit) {
    this.#actions = actions
    this.element.className = 'help-tree'
    const branches = branchesOf(categories)
    // A parent of null, 0 or '0' marks a real top-level category. A parent of 9 on a top-level
    // branch means that 9 wasn't found when the branch was placed.
    this.#orphans = branches.filter(({ parent }) => Number(parent)).map(({ id }) => String(id))
    render(this.#list(branches), this.element)
    // Empty lists are included, or nothing could be dropped into a category that has no children
    // yet.
    for (const list of this.element.querySelectorAll('ul')) this.#makeSortable(list, visit)
  }

  get order(): Position[] {
    // Only the top level is filtered. An orphan that was moved into another category is therefore
    // part of the order, while one left at the top is omitted with everything below it.
    return positionsIn(childList(this.element)).filter(({ id }) => !this.#orphans.includes(id))
  }

  highlight(id?: number): void {
    // Without an id no comparison holds, so every title gets 'false' and the highlight is cleared.
    for (const item of this.element.querySelectorAll<HTMLElement>('.help-category'))
      item.querySelector('.help-category-title')!.ariaCurrent = String(Number(item.dataset.id) === id)
  }

  #list(branches: Branch[]): TemplateResult {
    return html`<ul>${branches.map((branch) => this.#item(branch))}</ul>`
  }

  #item({ id, title, count, children }: Branch): TemplateResult {
    return html`<li class="help-category" data-id=${id}>
      <div class="help-category-row">
        <button
          type="button"
          class="panel-button help-category-handle"
          title="Перетащите или нажимайте стрелки: ↑ ↓ — порядок, ← → — вложенность"
          aria-label="Переместить: ${title}"
          @keydown=${(event: KeyboardEvent) => this.#moveByKey(event)}
        ><i class="fas fa-grip-vertical" aria-hidden="true"></i></button>
        <button type="button" class="help-category-title" @click=${() => this.#actions.choose(Number(id))}>
          ${title} ${Number(count) ? html`<span class="badge text-bg-secondary">${count}</span>` : nothing}
        </button>
        <button
          type="button"
          class="panel-button"
          title="Редактировать"
          aria-label="Редактировать: ${title}"
          @click=${() => this.#actions.edit(Number(id))}
        ><i class="fas fa-pen" aria-hidden="true"></i></button>
      </div>
      ${this.#list(children)}
    </li>`
  }

  #moveByKey(event: KeyboardEvent): void {
    const move = moves[event.key]
    const handle = event.currentTarget
    // Keys without a move keep their usual effect, and so do combinations with Alt, such as the
    // browser's Alt + ←.
    if (!move || event.altKey || !(handle instanceof HTMLElement)) return
    event.preventDefault()
    // Comparing the order before and after keeps a key press that changed nothing from being
    // reported, for example ↑ on the first category.
    const before = JSON.stringify(this.order)
    move(handle.closest('li')!)
    // Moving an element in the document can take the focus from its button; giving it back lets
    // the user press the next arrow at once.
    handle.focus()
    if (JSON.stringify(this.order) !== before) this.#actions.moved()
  }

  #makeSortable(list: HTMLElement, visit: Visit): void {
    const sortable = Sortable.create(list, {
      group: 'help-categories',
      handle: '.help-category-handle',
      ghostClass: 'panel-placeholder',
      // Some browsers start no native drag from a button.
      forceFallback: true,
      fallbackOnBody: true,
      swapThreshold: 0.65,
      onStart: () => this.element.classList.add('is-dragging'),
      onEnd: () => {
        this.element.classList.remove('is-dragging')
        // Unlike a key press, a drag is reported without a comparison, even if the category lands
        // where it was.
        this.#actions.moved()
      },
    })
    // Each list has its own Sortable, which is released together with the visit.
    visit.onEnd(() => sortable.destroy())
  }
}
