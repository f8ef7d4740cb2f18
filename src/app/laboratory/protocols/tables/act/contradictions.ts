import { html, nothing } from 'lit-html'
import { contradicted } from '../../document/conclusion.ts'
import { type Contradiction, linesOf } from '../../document/contradictions.ts'
import { isVisualCheckBegun } from '../../document/visual-check.ts'
import type { OpenProtocol } from '../../open-protocol.ts'

export const contradictionsIn = ({ document, record, kind }: OpenProtocol) =>
  contradicted(document, record, kind?.catalogue)

export const contradictionsList = (found: Contradiction[]) =>
  found.length
    ? html`<div class="alert alert-danger text-start" role="alert">
        <b>${found.every(({ by }) => by === 'missing') ? 'Протокол не закончен' : 'Вывод или результаты расходятся с протоколом'}:</b>
        <ul class="m-0 ps-3">${linesOf(found).map((line) => html`<li>${line}</li>`)}</ul>
      </div>`
    : nothing

/** Shown beside an act's conclusion and results. It only warns: the verdict is the expert's. */
export function contradictionsPanel(protocol: OpenProtocol) {
  const { document, record, isFinished } = protocol
  const found = contradictionsIn(protocol)
  if (isFinished) return contradictionsList(found)
  if (record.mname === 'obsled1') return contradictionsList(found.filter(({ by }) => by !== 'missing'))
  // These acts start with positive results, which say nothing yet about what is still to be tested.
  return contradictionsList(
    found.filter(
      ({ by }) => by !== 'missing' && by !== 'open' && (by !== 'visual' || isVisualCheckBegun(document)),
    ),
  )
}
