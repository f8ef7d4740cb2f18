import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import type { Choice } from '../data/settings.ts'

/**
 * A control in a template that is rendered from its state: it always shows `value` and reports what the user wants to
 * change.
 */
interface DrawnControl {
  name: string
  id?: string
  isDisabled?: boolean
}

interface DrawnTick extends DrawnControl {
  label: string
  tip?: string
  isTicked: boolean
  tick(isTicked: boolean): unknown
}

export const drawnTick = ({ name, id, isDisabled, label, tip, isTicked, tick }: DrawnTick): TemplateResult =>
  html`<label class="form-check" id=${id ?? nothing} title=${tip ?? nothing}>
    <input
      class="form-check-input"
      type="checkbox"
      name=${name}
      ?disabled=${isDisabled}
      .checked=${live(isTicked)}
      @change=${({ target }: { target: HTMLInputElement }) => tick(target.checked)}
    />
    ${label}
  </label>`

interface DrawnSelect extends DrawnControl {
  /** The name for screen readers, if there is no label. */
  label?: string
  choices: Choice[]
  chosen: string
  choose(value: string): unknown
}

export const drawnSelect = ({ name, id, isDisabled, label, choices, chosen, choose }: DrawnSelect) =>
  html`<select
    class="form-select"
    id=${id ?? nothing}
    name=${name}
    aria-label=${label ?? nothing}
    ?disabled=${isDisabled}
    @change=${({ target }: { target: HTMLSelectElement }) => choose(target.value)}
  >
    ${choices.map(({ value, label }) => html`<option value=${value} .selected=${live(value === chosen)}>${label}</option>`)}
  </select>`
