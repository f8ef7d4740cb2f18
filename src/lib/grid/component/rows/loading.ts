import { html, render } from 'lit-html'
import type { Grid } from '../grid.ts'

/** `asked`: the rows on screen still belong to the request before. `loading`: further rows are being loaded. */
type State = 'asked' | 'loading' | 'shown' | 'failed'

/** Shows whether rows are being loaded, were loaded, or could not be loaded. */
export class Loading {
  readonly #grid: Grid
  readonly #trouble = document.createElement('div')

  #settle = () => {}
  /** Resolves when the first rows, or their failure, are on screen. */
  readonly painted = new Promise<void>((resolve) => {
    this.#settle = () => requestAnimationFrame(() => setTimeout(resolve))
  })

  constructor(grid: Grid) {
    this.#grid = grid
    this.#trouble.className = 'grid-trouble'
    this.#trouble.setAttribute('role', 'status')
  }

  show(state: State): void {
    const { host, rows, tab } = this.#grid
    host.dataset.rows = state
    if (state === 'shown' || state === 'failed') this.#settle()
    if (state === 'shown') this.#trouble.remove()
    if (state !== 'failed') return
    const again = () => (tab.loadRows ? rows.fetch() : rows.reload(false))
    render(
      html`Строки не загрузились
        <button type="button" class="btn btn-sm btn-primary" @click=${again}>Повторить</button>`,
      this.#trouble,
    )
    host.querySelector('.grid-table')?.append(this.#trouble)
  }
}
