/*
 * Gathers the registered `warnings` items into a drop-down list behind one triangle button.
 */
import { html, nothing } from 'lit-html'
import { itemsOf } from '#lib/page/frame.ts'
import { icon } from '#lib/text/icon.ts'

/** The top bar's warnings; hidden while there are none. */
export function warningList() {
  // An item may be registered and still render `nothing`; counted, it would leave the button
  // standing over a blank list entry.
  const warnings = itemsOf('warnings').filter((warning) => warning !== nothing)
  if (!warnings.length) return nothing
  return html`<div class="dropdown" id="kv-system-danger-mess">
    <button
      type="button"
      class="btn btn-icon text-warning"
      data-toggle="dropdown"
      aria-haspopup="menu"
      aria-expanded="false"
      title="Предупреждения"
      aria-label="Предупреждения"
    >${icon('fas fa-triangle-exclamation')}</button>
    <ul class="dropdown-menu dropdown-menu-end">${warnings.map((warning) => html`<li>${warning}</li>`)}</ul>
  </div>`
}
