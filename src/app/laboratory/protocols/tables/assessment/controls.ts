import { html, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import '../checks.css'
import './assessment.css'

interface Stepping {
  state: number
  /** The state after which it starts again from 0. */
  last: number
  /** What the state means: `none`, `passed`, `failed` or `absent`. */
  sense: string
  /** Its name for a screen reader, and its tooltip. */
  label: string
  step(next: number): unknown
}

/** A cell that goes on to its next state with each click. */
export const steppingCell = ({ state, last, sense, label, step }: Stepping, content: TemplateResult) =>
  html`<button type="button" class="stepping" data-sense=${sense} data-state=${state} title=${label}
    @click=${() => step(state < last ? state + 1 : 0)}>${content}</button>`

export const tickLine = (
  name: string,
  label: unknown,
  isTicked: boolean,
  set: (isTicked: boolean) => unknown,
) =>
  html`<label class="tick-line">
    <input type="checkbox" class="form-check-input" name=${name} .checked=${live(isTicked)} @change=${() => set(!isTicked)} />
    ${label}
  </label>`
