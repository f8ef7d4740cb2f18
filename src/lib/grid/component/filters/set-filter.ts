/*
 * Keeps the ticked values of one column, draws them as a checklist with a search field and decides
 * which rows pass. A tick goes through #choose, which stores the set, redraws and tells ag-grid;
 * setModel stores and redraws without telling it. An undefined set means that there is no filter,
 * whereas an empty set is an active filter that no row passes.
 */
import type {
  IAfterGuiAttachedParams,
  IDoesFilterPassParams,
  IFilterComp,
  IFilterParams,
} from 'ag-grid-community'
import { html, render } from 'lit-html'
import type { Row } from '../../../server/request.ts'
import { comparable } from '../../../text/comparable.ts'
import type { FilterChoice } from '../../columns/column.ts'
import { texts } from '../texts.ts'

export interface SetModel {
  filterType: 'set'
  values: string[]
}

export interface SetFilterParams {
  /**
   * A function is called again at each use of the choices getter, so the list may change while the
   * filter exists.
   */
  choices: FilterChoice[] | (() => FilterChoice[])
  /** The entry that stands for all choices. */
  all?: string
}

const searchFrom = 12

/** A column's filter over a list of choices. It keeps and sends chosen values even if the list lacks them. */
export class SetFilter implements IFilterComp<Row> {
  readonly #element = document.createElement('div')
  #params!: IFilterParams<Row> & SetFilterParams
  /** Without a set every row passes. */
  #chosen: Set<string> | undefined
  /** Chosen values that the list lacks. They stay in it, so that they can be ticked again. */
  readonly #further = new Set<string>()
  #typed = ''

  init(params: IFilterParams<Row> & SetFilterParams): void {
    this.#params = params
    this.#element.className = 'grid-set-filter'
    this.#draw()
  }

  get choices(): FilterChoice[] {
    const { choices } = this.#params
    const listed = typeof choices === 'function' ? choices() : choices
    // A further value that the list has meanwhile gained is left out here, so it doesn't appear
    // twice.
    const further = [...this.#further].filter((value) => !listed.some((choice) => choice.value === value))
    return [...listed, ...further.map((value) => ({ value, text: value }))]
  }

  #draw(): void {
    const choices = this.choices
    const isTicked = ({ value }: FilterChoice) => !this.#chosen || this.#chosen.has(value)
    // Counted over all choices, not just those that fit the search: with 3 of 5 ticked the upper
    // box is indeterminate, whatever has been typed.
    const ticked = choices.filter(isTicked).length
    const fits = ({ text }: FilterChoice) => comparable(text).includes(comparable(this.#typed))
    render(
      html`<input
          type="search"
          class="form-control form-control-sm"
          placeholder=${texts.searchOoo}
          aria-label=${texts.searchOoo}
          ?hidden=${choices.length < searchFrom}
          @input=${({ target }: Event) => {
            this.#typed = (target as HTMLInputElement).value
            this.#draw()
          }}
        />
        <label class="grid-set-choice">
          <input
            type="checkbox"
            .checked=${ticked === choices.length}
            .indeterminate=${ticked > 0 && ticked < choices.length}
            @change=${({ target }: Event) => this.#choose((target as HTMLInputElement).checked ? undefined : new Set())}
          />${this.#params.all ?? texts.selectAll}
        </label>
        <div class="grid-set-choices">
          ${choices.filter(fits).map(
            (choice) => html`<label class="grid-set-choice">
              <input type="checkbox" .checked=${isTicked(choice)} @change=${() => this.#flip(choice.value)} />
              <span>${choice.look ?? choice.text}</span>
            </label>`,
          )}
        </div>`,
      this.#element,
    )
  }

  #flip(value: string): void {
    // Without a filter every choice counts as ticked. With a, b and c, unticking b gives the set
    // {a, c}; ticking b again completes the list, and the set becomes undefined, so the filter is
    // off.
    const chosen = new Set(this.#chosen ?? this.choices.map((choice) => choice.value))
    if (!chosen.delete(value)) chosen.add(value)
    this.#choose(this.choices.every((choice) => chosen.has(choice.value)) ? undefined : chosen)
  }

  #choose(chosen: Set<string> | undefined): void {
    this.#chosen = chosen
    this.#draw()
    this.#params.filterChangedCallback()
  }

  getGui = () => this.#element

  /** The opened list has the focus, and Escape closes it. */
  afterGuiAttached({ suppressFocus }: IAfterGuiAttachedParams = {}): void {
    if (!suppressFocus) this.#element.querySelector<HTMLElement>('input:not([hidden])')?.focus()
  }

  isFilterActive = () => this.#chosen !== undefined
  getModel = (): SetModel | null => (this.#chosen ? { filterType: 'set', values: [...this.#chosen] } : null)

  setModel(model: SetModel | null): void {
    // Values become strings, because doesFilterPass looks up the cell's value as a string.
    this.#chosen = model?.values && new Set(model.values.map(String))
    for (const value of this.#chosen ?? []) this.#further.add(value)
    this.#draw()
  }

  doesFilterPass({ node }: IDoesFilterPassParams<Row>): boolean {
    // An empty cell counts as '', so it passes only if '' is among the chosen values.
    return !this.#chosen || this.#chosen.has(String(this.#params.getValue(node) ?? ''))
  }

  /** The text of the floating filter. */
  getModelAsString(): string {
    if (!this.#chosen) return ''
    // Names come in the order of the list, not of ticking, as in "(2) A, B".
    const names = this.choices.filter(({ value }) => this.#chosen?.has(value)).map(({ text }) => text)
    return `(${names.length}) ${names.join(', ')}`
  }
}
