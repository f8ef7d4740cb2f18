import { html, nothing } from 'lit-html'
import { guard } from 'lit-html/directives/guard.js'
import { live } from 'lit-html/directives/live.js'
import { ref } from 'lit-html/directives/ref.js'
import type { OpenProtocol } from '../../open-protocol.ts'
import { rowForm } from './measurement-table.ts'
import { isUnfinished, type NumberRule, readNumber, withComma } from './readings.ts'

interface Cell {
  /** The key of its row, and its field there. */
  did: string | number
  dt: string
  /** Its name for a screen reader. */
  label: string
  placeholder?: string
}

interface NumberCell extends Cell, NumberRule {
  value: number | undefined
  /** Gets nothing for an emptied field, and for a text that can't be stored. */
  store(value: number | undefined): unknown
}

interface TextCell extends Cell {
  value: string | undefined
  store(text: string): unknown
  /** Sets up the input; must be the same function at every redraw. */
  ready?(input: Element | undefined): void
}

type Typing = { target: HTMLInputElement }

/** The inputs of one table. Every keystroke is stored, and what is typed stands as it is until the input is left. */
export class Inputs {
  readonly #protocol: OpenProtocol
  readonly #table: string
  /** Each number cell as of the last redraw, by its key. */
  readonly #cells = new Map<string, NumberCell>()
  /** The cell as it stood before the first keystroke: half a number must leave no trace in what is computed. */
  #typing: { key: string; cell: NumberCell } | undefined

  constructor(protocol: OpenProtocol, table: string) {
    this.#protocol = protocol
    this.#table = table
  }

  number(cell: NumberCell) {
    const { did, dt, label, placeholder, value } = cell
    const key = `${this.#table} ${did} ${dt}`
    const typed = this.#protocol.typed.get(key)
    const isUnderWay = this.#typing?.key === key && isUnfinished(typed?.text ?? '')
    const problem = isUnderWay ? undefined : typed?.problem
    const text = typed?.text ?? (value === undefined ? '' : withComma(value))
    this.#cells.set(key, cell)
    // Only the inputs that have changed are drawn again: a table has up to two hundred.
    return guard(
      [key, text, problem],
      () => html`<input class="form-control reading" inputmode="decimal" enterkeyhint="next" autocomplete="off"
        form=${rowForm(this.#table, did)} did=${did} dt=${dt} aria-label=${label} placeholder=${placeholder ?? nothing} aria-invalid=${problem ? 'true' : nothing}
        .value=${live(text)}
        @input=${({ target }: Typing) => this.#type(key, target.value)}
        @blur=${() => this.#leave(key)}
      />${problem ? html`<small class="reading-problem" role="alert">${problem}</small>` : nothing}`,
    )
  }

  text({ did, dt, label, placeholder, value, store, ready }: TextCell) {
    const type = ({ target }: Typing) => this.#protocol.change(() => store(target.value))
    return html`<input class="form-control" enterkeyhint="next" autocomplete="off" ${ref(ready)}
      form=${rowForm(this.#table, did)} did=${did} dt=${dt} aria-label=${label} placeholder=${placeholder ?? nothing} .value=${live(String(value ?? ''))} @input=${type} @change=${type} />`
  }

  /** The table shows something that couldn't be stored. */
  get hasUnstored(): boolean {
    return [...this.#protocol.typed].some(
      ([key, { problem }]) => problem && key.startsWith(`${this.#table} `),
    )
  }

  /** Drops what was typed into a cell that gets its value otherwise; without a cell, into the whole table. */
  forget(...cell: [] | [did: Cell['did'], dt: string]): void {
    const { typed } = this.#protocol
    const start = [this.#table, ...cell].join(' ')
    for (const key of typed.keys()) if (key.startsWith(start)) typed.delete(key)
    this.#typing = undefined
  }

  #type(key: string, text: string): void {
    const cell = this.#cells.get(key)!
    if (this.#typing?.key !== key) this.#typing = { key, cell }
    const { store } = this.#typing.cell
    const { value, problem } = readNumber(text, cell)
    this.#protocol.typed.set(key, { text, problem, tab: this.#protocol.tab })
    this.#protocol.change(() => store(value))
  }

  #leave(key: string): void {
    const { typed, redraw } = this.#protocol
    if (!typed.has(key)) return
    this.#typing = undefined
    if (!typed.get(key)?.problem) typed.delete(key)
    redraw()
  }
}
