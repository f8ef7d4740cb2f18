/*
 * Shows the entries chosen in a column's set filter as the text of a button. The text is asked of
 * the parent filter at the start and after each change of its model, so no copy of the choice is
 * kept here.
 */
import type { IFloatingFilterComp, IFloatingFilterParams } from 'ag-grid-community'
import type { SetFilter } from './set-filter.ts'

/** The chosen entries below the heading. A click opens the list. */
export class SetFloatingFilter implements IFloatingFilterComp<SetFilter> {
  readonly #element = document.createElement('button')
  #params!: IFloatingFilterParams<SetFilter>

  init(params: IFloatingFilterParams<SetFilter>): void {
    this.#params = params
    this.#element.type = 'button'
    this.#element.className = 'grid-set-floating'
    // Labels the button before the parent filter has handed over its text.
    this.#show('')
    this.#element.addEventListener('click', () => params.showParentFilter())
    this.onParentModelChanged()
  }

  getGui = () => this.#element

  onParentModelChanged(): void {
    this.#params.parentFilterInstance((filter) => this.#show(filter.getModelAsString()))
  }

  #show(chosen: string): void {
    const heading = this.#params.column.getColDef().headerName ?? ''
    this.#element.textContent = chosen
    this.#element.title = chosen
    this.#element.ariaLabel = `Фильтр: ${heading} ${chosen}`.trim()
  }
}
