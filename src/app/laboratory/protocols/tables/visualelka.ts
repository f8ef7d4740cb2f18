/*
 * Draws a checklist of the electrical equipment, with one checkbox per entry of `visualItems` and
 * the lines of the standard that it refers to. Ticks are stored as booleans under the item's
 * number, counted from 1, and each change of a checkbox flips the stored value through
 * `protocol.change`.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { demo } from '../auto-fill.ts'
import { visualItems } from '../document/visual-check.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { table } from './table.ts'
import './checks.css'

export interface VisualCheckParams {
  /** The lines of each item's normative reference, by the family of standards. */
  gost: Record<number, string[][]>
}

/** The visual check of the electrical equipment. */
export default (protocol: OpenProtocol, { gost }: VisualCheckParams) => {
  function row(ticks: Record<string, boolean>, name: string, item: number) {
    const tick = () => protocol.change(() => Object.assign(ticks, { [item]: !ticks[item] }))
    // References are a plain array from 0, so item 1 takes element 0. A family of standards or an
    // item without references shows none.
    const references = gost[protocol.record.gost]?.[item - 1] ?? []
    return html`<tr>
      <td class="check-number">${item}</td>
      <td class="check-cell visual-cell" data-mark=${ticks[item] ? 1 : 0}>
        <label>
          <input type="checkbox" class="form-check-input" name="tab-3-${item}" value="1" dt=${item}
            aria-describedby="visual-item-${item}" .checked=${live(Boolean(ticks[item]))} @change=${tick} />
          Соотв.
        </label>
      </td>
      <td id="visual-item-${item}">
        <div class="visual-item">
          <span>${name}</span>
          <small>${references.map((line) => html`<div>${line}</div>`)}</small>
        </div>
      </td>
    </tr>`
  }

  return table(protocol, {
    key: 'visualelka',
    // For n items the block gets the keys 1 to n, all starting with what `demo` returns for this
    // setting.
    fresh: () => Object.fromEntries(visualItems.map((_, place) => [place + 1, demo('auto_visualelka')])),
    // Turns a stored key back into its item's name: "1" gives the first.
    rowName: (row) => visualItems[Number(row) - 1],
    view: (ticks) => html`<table class="table check-table">
      <thead>
        <tr>
          <th class="check-number">№</th>
          <th class="check-result">Результат</th>
          <th>Наименование составных элементов электрооборудования лифта</th>
        </tr>
      </thead>
      <tbody>${visualItems.map((name, place) => row(ticks, name, place + 1))}</tbody>
    </table>`,
  })
}
