import { html, nothing } from 'lit-html'
import { guard } from 'lit-html/directives/guard.js'
import { live } from 'lit-html/directives/live.js'
import { ref } from 'lit-html/directives/ref.js'
import { readNumber } from '#lib/text/numbers.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { rowForm } from './measurement-table.ts'
import { withComma } from './readings.ts'

interface Cell {
  /** The key of its row, and its field there. */
  did: string | number
  dt: string
  /** Its name for a screen reader. */
  label: string
  placeholder?: string
}

interface NumberCell extends Cell {
  value: number | undefined
  /** Gets undefined for an empty text and for one that is no number. */
  store(value: number | undefined): unknown
}

interface TextCell extends Cell {
  value: string | undefined
  store(text: string): unknown
  /** Sets up the input; must be the same function at every redraw. */
  ready?(input: Element | undefined): void
}

type Typing = { target: HTMLInputElement }

/** With a letter in it, the text would be stored as no reading at all; two pasted cells would become one number. */
function takeNumbersOnly(event: InputEvent): void {
  if (event.data && /[^\d.,\p{Zs}-]/u.test(event.data.trim())) event.preventDefault()
}

/** The inputs of one table. Every keystroke is stored, but the typed text is reformatted only when the input is left. */
export class Inputs {
  readonly #protocol: OpenProtocol
  readonly #table: string
  /** Each number cell as of the last redraw, by its key. */
  readonly #cells = new Map<string, NumberCell>()
  /**
   * The input that is being filled, with its text, and its cell as it was before the first keystroke: values are
   * computed from that one, not from half-typed numbers.
   */
  #typing: { key: string; text: string; cell: NumberCell } | undefined

  constructor(protocol: OpenProtocol, table: string) {
    this.#protocol = protocol
    this.#table = table
  }

  number(cell: NumberCell) {
    const { did, dt, label, placeholder, value } = cell
    const key = `${this.#table} ${did} ${dt}`
    const stored = value === undefined ? '' : withComma(value)
    const text = this.#typing?.key === key ? this.#typing.text : stored
    this.#cells.set(key, cell)
    // Only the inputs that have changed are drawn again: a table has up to two hundred.
    return guard(
      [key, text],
      () => html`<input class="form-control reading" inputmode="decimal" enterkeyhint="next" autocomplete="off"
        form=${rowForm(this.#table, did)} did=${did} dt=${dt} aria-label=${label} placeholder=${placeholder ?? nothing}
        .value=${live(text)}
        @beforeinput=${takeNumbersOnly}
        @input=${({ target }: Typing) => this.#type(key, target.value)}
        @blur=${() => this.#leave(key)}
      />`,
    )
  }

  text({ did, dt, label, placeholder, value, store, ready }: TextCell) {
    const type = ({ target }: Typing) => this.#protocol.change(() => store(target.value))
    return html`<input class="form-control" enterkeyhint="next" autocomplete="off" ${ref(ready)}
      form=${rowForm(this.#table, did)} did=${did} dt=${dt} aria-label=${label} placeholder=${placeholder ?? nothing} .value=${live(String(value ?? ''))} @input=${type} @change=${type} />`
  }

  #type(key: string, text: string): void {
    const cell = this.#typing?.key === key ? this.#typing.cell : this.#cells.get(key)!
    this.#typing = { key, text, cell }
    this.#protocol.change(() => cell.store(readNumber(text)))
  }

  #leave(key: string): void {
    if (this.#typing?.key !== key) return
    this.#typing = undefined
    this.#protocol.redraw()
  }
}
