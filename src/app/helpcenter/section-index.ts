/*
 * Runs the screen of a section, with the tree of categories beside the pages of the chosen one.
 * Entering creates a SectionIndex, whose showList loads the tree and, at the same time, the pages
 * of the category remembered for that section. Methods change the private fields and then call
 * #render, which draws the whole screen from them. The tree reports back through the actions it
 * was given, and a saved category leads to a reload followed by saving the order.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/pages/panel.css'
import { tell } from '#lib/dialog/question.ts'
import type { Page } from '#lib/page/page.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import type { Category } from './categories.ts'
import { editCat } from './category-dialog.ts'
import { CategoryTree } from './category-tree.ts'
import { invitation, type PageList, pageTable } from './page-table.ts'
import { type SectionKey, sections, supportCrumb } from './sections.ts'

/** The chosen category outlives the screen, so that the way back from the editor leads to its pages. */
const selected: Partial<Record<SectionKey, number>> = {}

/** The categories of a section, and beside them the pages of the chosen one. */
class SectionIndex {
  readonly #key: SectionKey
  readonly #path: string
  readonly #visit: Visit
  readonly #place: HTMLElement
  /** Only a tree that loaded has an order to save. */
  #tree?: CategoryTree
  /**
   * Belongs to the tree on the screen and ends when showList starts over, while #visit lasts as
   * long as the screen.
   */
  #treeVisit?: Visit
  #inPlaceOfTree?: TemplateResult
  /** The pages of the chosen category, once they have loaded. */
  #pages?: PageList
  /**
   * Decides whether the button that saves the order is shown.
   */
  #isMoved = false
  #isSavingOrder = false

  constructor(key: SectionKey, visit: Visit, place: HTMLElement) {
    this.#key = key
    this.#path = sections[key].path
    this.#visit = visit
    this.#place = place
  }

  /**
   * Serves as the first load, as the retry after a failure and as the reload after a category was
   * saved. The order of the old tree is dropped along with it, so #isMoved starts again from
   * false.
   */
  async showList(): Promise<void> {
    const key = this.#key
    this.#treeVisit?.end()
    const visit = this.#visit.inner()
    this.#treeVisit = visit
    this.#tree = undefined
    this.#isMoved = false
    this.#inPlaceOfTree = html`<div id="CatsLoading-${key}">${loadingState}</div>`
    // Not awaited, so pages and categories load side by side. It runs up to its own #render before
    // returning, and that is what puts the loading state set above on the screen.
    this.#listItems(selected[key])
    try {
      const { res } = await post<{ res?: Category[] }>(`${this.#path}/cat/list`, {}, { visit })
      if (Array.isArray(res) && res.length) this.#tree = new CategoryTree(res, this.#treeActions, visit)
      else
        this.#inPlaceOfTree = html`<div id="noCats-${key}">
          ${invitation('У Вас еще нет категорий', 'Создать категорию', this.#addCategory)}
        </div>`
    } catch (failure) {
      // The failure is thrown on after finally has drawn this message with its retry.
      this.#inPlaceOfTree = failedState('Не удалось загрузить категории', () => this.showList())
      throw failure
    } finally {
      this.#render()
    }
  }

  /**
   * Arrow functions keep this bound to the screen when the tree calls them.
   */
  readonly #treeActions = {
    choose: (id: number) => this.#listItems(id),
    edit: (id: number) => this.#editCategory(id),
    moved: () => {
      this.#isMoved = true
      this.#render()
    },
  }

  /**
   * Clearing #pages first makes the old category's table give way to the loading state. Without a
   * parent nothing is requested, and the screen asks for a category.
   */
  async #listItems(parent?: number): Promise<void> {
    selected[this.#key] = parent
    this.#pages = undefined
    this.#render()
    if (!parent) return
    try {
      this.#pages = await this.#visit.latest('pages', post<PageList>(`${this.#path}/page/list`, { parent }))
    } finally {
      // After a failed request #pages would stay undefined and the loading state would never go
      // away.
      this.#pages ??= {}
      this.#render()
    }
  }

  #editCategory(id: number) {
    return editCat(this.#key, id, {
      onSaved: async () => {
        // The dialog can be saved after the screen was left, and then there is nothing to reload.
        if (!this.#visit.alive) return
        // Has to finish first: the order is read from #tree, which showList replaces. If the
        // reload fails, no order is sent.
        await this.showList()
        await this.#saveCatPosition()
      },
    })
  }

  readonly #addCategory = () => this.#editCategory(0)

  async #saveCatPosition(): Promise<void> {
    const tree = this.#tree
    if (!tree) return
    // Kept for the comparison after the reply. If A, B was sent and the user has since made it B,
    // A, the button stays.
    const p = tree.order
    this.#isSavingOrder = true
    this.#render()
    try {
      await post(`${this.#path}/cat/order`, { p }, { isChange: true })
      // What was moved while the request was under way is not saved yet.
      if (tree === this.#tree) this.#isMoved = JSON.stringify(tree.order) !== JSON.stringify(p)
    } finally {
      // A failure also frees the button, and #isMoved is left as it was, so the user can try
      // again.
      this.#isSavingOrder = false
      this.#render()
    }
  }

  readonly #startPage = () => {
    const category = selected[this.#key]
    if (category) location.hash = `#/${this.#path}/newpage/${category}`
    else
      tell(
        'error',
        'Не выбрана категория',
        'Сначала нужно выбрать категорию, для которой будет создана страница',
      )
  }

  /**
   * The highlight is set on the tree itself, since its element goes into the template ready-made.
   */
  #render(): void {
    this.#tree?.highlight(selected[this.#key])
    render(
      html`<section class="panel"><div class="panel-content">${this.#categories()}</div></section>
        <section class="panel" id="HCKnowBasePagesList"><div class="panel-content">${this.#pageList()}</div></section>`,
      this.#place,
    )
  }

  #categories(): TemplateResult {
    return html`<div class="btn-group w-100">
        <button type="button" class="btn btn-success w-100" @click=${this.#startPage}>
          <i class="fas fa-plus" aria-hidden="true"></i> ${sections[this.#key].newPage}
        </button>
        ${menuButton({ title: 'Создать', look: 'btn-success' }, [
          { name: 'Новая категория', icon: 'fas fa-folder-plus', action: this.#addCategory },
          { name: 'Новая статья', icon: 'fas fa-file-circle-plus', action: this.#startPage },
        ])}
      </div>
      <h3 class="h6 mt-3">Категории</h3>
      <div id="CatList-${this.#key}">${this.#tree?.element ?? this.#inPlaceOfTree}</div>
      ${
        this.#isMoved
          ? html`<button
              type="button"
              class="btn btn-primary w-100 mt-3"
              ?disabled=${this.#isSavingOrder}
              @click=${() => this.#saveCatPosition()}
            >Запомнить положение</button>`
          : nothing
      }`
  }

  /**
   * Three states: no category chosen gives the prompt, a category without #pages the loading
   * state, and loaded pages the table.
   */
  #pageList(): TemplateResult {
    if (selected[this.#key])
      return this.#pages ? pageTable(this.#key, this.#pages, this.#startPage) : loadingState
    return html`<div class="help-prompt">
      <i class="fas fa-arrow-left fa-2x help-arrow" aria-hidden="true"></i>
      <p>Выберите категорию<br />или</p>
      <button type="button" class="btn btn-secondary" @click=${this.#addCategory}>Создайте новую</button>
    </div>`
  }
}

export const sectionIndex = (key: SectionKey): Page => ({
  title: sections[key].title,
  crumb: sections[key].shortTitle,
  crumbs: [supportCrumb],
  // Left empty on purpose: enter finds this element by its class, and SectionIndex renders into
  // it.
  view: () => html`<div class="help-index"></div>`,
  enter: (visit, page) => new SectionIndex(key, visit, page.querySelector('.help-index')!).showList(),
})
