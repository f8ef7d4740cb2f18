import { html, nothing } from 'lit-html'
import { contradicted } from '../../document/conclusion.ts'
import type { OpenProtocol } from '../../open-protocol.ts'

const mostShown = 10

export const contradictionsIn = ({ document, record, kind }: OpenProtocol) =>
  contradicted(document, record, kind?.catalogue)

/** Stands beside a positive conclusion or result. The verdict is the expert's, so it only warns. */
export function contradictionsList(protocol: OpenProtocol) {
  const found = contradictionsIn(protocol)
  if (!found.length) return nothing
  const more = found.length - mostShown
  return html`<div class="alert alert-danger contradictions" role="alert">
    <b>Вывод расходится с протоколом:</b>
    <ul>
      ${found.slice(0, mostShown).map(({ text }) => html`<li>${text}</li>`)}
      ${more > 0 ? html`<li>и ещё ${more}</li>` : nothing}
    </ul>
  </div>`
}
