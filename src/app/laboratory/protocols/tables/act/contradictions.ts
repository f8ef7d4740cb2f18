import { html, nothing } from 'lit-html'
import { contradicted } from '../../document/conclusion.ts'
import { linesOf } from '../../document/contradictions.ts'
import type { OpenProtocol } from '../../open-protocol.ts'

export const contradictionsIn = ({ document, record, kind }: OpenProtocol) =>
  contradicted(document, record, kind?.catalogue)

/** Stands beside a positive conclusion or result. The verdict is the expert's, so it only warns. */
export function contradictionsList(protocol: OpenProtocol) {
  const found = contradictionsIn(protocol)
  if (!found.length) return nothing
  return html`<div class="alert alert-danger text-start" role="alert">
    <b>Вывод расходится с протоколом:</b>
    <ul class="m-0 ps-3">${linesOf(found).map((line) => html`<li>${line}</li>`)}</ul>
  </div>`
}
