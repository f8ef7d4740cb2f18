/*
 * Draws a table of metal-structure elements in which each cell holds the state of one defect kind.
 * A click on a cell reaches `step`, which stores the new state through `protocol.change`; when
 * that state is the defective one, a dialog for an item of the act opens with its text already
 * composed. The cells share `asking`, the queue of dialogs, and `due`, the cells still waiting in
 * it. Elements are read from the normative document held by `sources`, so rows appear once it has
 * been loaded.
 */
import { html, nothing } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import { holds } from '#lib/unsaved.ts'
import { demo } from '../../auto-fill.ts'
import { addElements, defectKinds, Metal, type MetalStates } from '../../document/assessment/metal.ts'
import type { Requirement } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { table } from '../table.ts'
import { openItem } from './act/item-dialog.ts'
import { steppingCell } from './controls.ts'
import type { MetalSource, Sources } from './sources.ts'

/**
 * Matched by index with `defectKinds`, whose full names become the tooltips of these short
 * headings.
 */
const headings = ['Дефкт', 'Неисп', 'Износ', 'Короз']

/** By state. */
const looks = [
  { sense: 'none', icon: 'fa-circle', text: 'Не проверено' },
  { sense: 'passed', icon: 'fa-circle-minus', text: 'Дефекты отсутствуют' },
  { sense: 'absent', icon: 'fa-circle-xmark', text: 'Отсутствует в конструкции' },
  { sense: 'failed', icon: 'fa-circle-plus', text: 'Обнаружены дефекты' },
]

/**
 * Entry 0 of `looks` moves to the end here. The array itself must keep its order, because a stored
 * state is used as an index into it.
 */
const legend = html`<p class="mark-legend metal-legend">
  ${[...looks.slice(1), ...looks.slice(0, 1)].map(
    ({ sense, icon, text }) =>
      html`<span data-sense=${sense}><i class="fas ${icon}" aria-hidden="true"></i> - ${text}</span>`,
  )}
</p>`

/** Names the defect and the element, which the server puts into the genitive. */
async function defectText(kind: number, title: string): Promise<string> {
  // Kind 0 adds no defect name, so the title is used as it stands and no request is made.
  if (!kind) return title
  // A failed request falls back to the title in lower case, so the dialog can still open with a
  // readable text.
  const declined = await post<{ res?: string }>('system/morphos', { word: title, p: 1 }).then(
    (reply) => reply?.res ?? '',
    () => title.toLowerCase(),
  )
  return `${defectKinds[kind]} ${declined}`
}

/** The examination of the metal structure. */
export default (protocol: OpenProtocol, sources: Sources, source: MetalSource) => {
  // Read again on each call, because the document may arrive later and its id depends on the
  // current record.
  const elements = () => sources.documentOf(source)?.req ?? []
  const list = sources.listOf(source)
  /** The dialogs of several defects open one after another. */
  let asking = Promise.resolve()
  /** The cells whose dialogs are still to be opened. */
  const due = new Set<string>()
  holds(protocol.visit, () => due.size > 0, 'rest')

  async function load(): Promise<void> {
    await sources.load()
    // `sources.load` catches a failed request and still resolves, so success is judged by whether
    // the document is there now.
    if (!sources.documentOf(source)) tell('error', 'Ошибка соединения', 'Проверьте наличие интернета')
  }

  async function step(states: MetalStates, { id, title }: Requirement, tp: number, state: number) {
    // The element's other defects are copied over. With `{ 7: { 1: 1 } }`, setting defect 2 of
    // element 7 to state 3 gives `{ 7: { 1: 1, 2: 3 } }`.
    protocol.change(() => Object.assign(states, { [id]: { ...states[id], [tp]: state } }))
    const cell = `${id} ${tp}`
    // Stepping on from the defective state ends the wait. A cell that reaches that state is added
    // again before its text is requested, so the request counts as waiting too.
    due.delete(cell)
    if (state !== Metal.defective) return
    due.add(cell)
    const text = await protocol.visit.latest(`metal defect ${cell}`, defectText(tp, title))
    const ask = async () => {
      due.delete(cell)
      // The cell may have been clicked again during the request.
      if (states[id]?.[tp] === Metal.defective)
        await openItem(protocol, sources, { preset: { tab: source.key, tv: Number(id), tp, days: 0, text } })
    }
    // `ask` is passed for both outcomes, so a dialog that fails doesn't block those queued behind
    // it.
    asking = asking.then(ask, ask)
    await asking
  }

  function row(states: MetalStates, element: Requirement, number: number) {
    const cells = states[element.id] ?? {}
    const cell = (kind: string, tp: number) => {
      // A cell without a mark gives NaN, which has no entry in `looks`. It is shown as unchecked,
      // as is a number outside the list.
      const state = looks[Number(cells[tp])] ? Number(cells[tp]) : Metal.unchecked
      const { sense, icon, text } = looks[state]!
      const label = `${kind}: ${text}`
      return html`<td class="metal-cell" data-tp=${tp}>${steppingCell(
        { state, last: Metal.defective, sense, label, step: (next) => step(states, element, tp, next) },
        html`<i class="fas ${icon}" aria-hidden="true"></i>`,
      )}</td>`
    }
    return html`<tr data-id=${element.id}>
      <td class="check-number">${number}</td>${defectKinds.map(cell)}<td>${element.title}</td>
    </tr>`
  }

  const states = {
    idle: nothing,
    loading: loadingState,
    failed: failedState('Не удалось загрузить список металлоконструкций', load),
  }

  return table(protocol, {
    key: 'metal',
    fresh: () => ({}),
    source: list,
    rowName: (row) => sources.titleOf('metal', Number(row)),
    codeName: (code) => looks[code]?.text,
    complete: (states) => addElements(states, elements(), protocol.record, demo('auto_metal')),
    start: load,
    // Without the document the body has no rows, and the notice for the list's state below the
    // table tells why.
    view: (stored) => html`<table class="table check-table metal-table" data-table="metal">
        <thead>
          <tr>
            <th class="check-number">№</th>
            ${headings.map((heading, tp) => html`<th class="metal-cell" title=${defectKinds[tp]!}>${heading}</th>`)}
            <th>Наименование проверенного оборудования</th>
          </tr>
        </thead>
        <tbody>${elements().map((element, place) => row(stored, element, place + 1))}</tbody>
      </table>
      ${states[list.state]} ${legend}`,
  })
}
