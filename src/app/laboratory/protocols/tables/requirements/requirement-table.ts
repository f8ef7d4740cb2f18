/*
 * Draws a searchable table of requirements with three radio buttons in each row, one per mark. The
 * returned view is called at every redraw with the stored marks; the search text lives in the
 * closure, so it outlasts redraws and isn't saved in the document. A click goes through
 * `changeTab`, which writes the mark and then reports a failure to the caller. Above the table
 * stands the loading or failed state of the source, below it a notice when no row is left to show.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { guard } from 'lit-html/directives/guard.js'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { comparable } from '#lib/text/comparable.ts'
import { isFilled } from '../../document/document.ts'
import { Mark, type Marks, markOf } from '../../document/marks.ts'
import { type Requirement, rowsOf } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { showStart } from '../../scrolling.ts'
import type { TableSource } from '../table.ts'
import '../checks.css'

interface RequirementTable {
  /** Its key in the document. */
  key: string
  /** The key of its tab, which names its radio buttons. */
  tab: string
  /** The list that its requirements come from. */
  source: TableSource
  requirements(): Requirement[]
  /** Called after a click on "Не выполняется", also where that was marked already. */
  failed?(id: number, before: number | null | undefined): unknown
}

const marks = [
  [Mark.conforms, 'Выполняется'],
  [Mark.fails, 'Не выполняется'],
  [Mark.notApplicable, 'Не применимо'],
] as const

/**
 * Steps in the flat list of radio buttons: with three per row, up and down move by 3 and stay in
 * the same column.
 */
const arrows: Record<string, number | undefined> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -marks.length,
  ArrowDown: marks.length,
}

/** The arrow keys only move the focus, and the space bar marks. By default they would change the mark. */
function moveFocus(event: KeyboardEvent & { currentTarget: HTMLElement }): void {
  const step = arrows[event.key]
  // Other keys, and arrows held with Alt, keep what the browser does with them.
  if (!step || event.altKey || !(event.target instanceof HTMLInputElement)) return
  event.preventDefault()
  // Rows hidden by the search are left out, so the focus skips over them.
  const radios = [...event.currentTarget.querySelectorAll<HTMLInputElement>('tr:not([hidden]) input')]
  // From the middle button of the second row, index 4, the down arrow goes to index 7, the middle
  // of the third. Left from the first button of a row goes to the last one of the row before. Past
  // either end there is no button, and the focus stays.
  radios[radios.indexOf(event.target) + step]?.focus()
}

/**
 * Tells the user that marks already stored are kept although there are no requirements to show
 * them against.
 */
const noRequirements = (stored: Marks) =>
  isFilled(stored)
    ? 'Список требований пуст. Записанные отметки и нарушения остались без изменений'
    : 'Список требований пуст'

/** Returns the view of a table of requirements, with its search. */
export function requirementTable(
  protocol: OpenProtocol,
  definition: RequirementTable,
): (stored: Marks) => TemplateResult {
  const { key, tab, source, requirements, failed } = definition
  let searched = ''

  function search({ target }: { target: HTMLInputElement }): void {
    searched = target.value
    protocol.redraw()
    showStart(target.closest('table')!)
  }

  function changeTab(stored: Marks, id: number, mark: number): void {
    // Has to be read before the change, which writes into the same `stored` object; `failed` needs
    // the earlier mark.
    const before = stored[id]
    // A click on the current mark changes nothing in the document, yet `failed` below still runs
    // for it.
    if (markOf(stored, id) !== mark) protocol.change(() => Object.assign(stored, { [id]: mark }))
    if (mark === Mark.fails) failed?.(id, before)
  }

  function row(stored: Marks, { id, title }: Requirement, number: number, isFound: boolean) {
    const current = markOf(stored, id)
    // `live` compares with the button's actual state in the page, which a click changes without a
    // redraw. Against the last drawn value, a needed correction could be skipped.
    const cells = marks.map(
      ([mark, name]) => html`<td class="mark-cell" data-mark=${mark === current ? mark : 0}>
        <label title=${name}>
          <input type="radio" class="tb1" name="tab-${tab}-${id}" value=${mark} dt=${id} aria-label="${number}: ${name}"
            .checked=${live(mark === current)} @click=${() => changeTab(stored, Number(id), mark)} />
          <span aria-hidden="true">${mark}</span>
        </label>
      </td>`,
    )
    return html`<tr ?hidden=${!isFound}><td class="check-number">${number}</td>${cells}<td>${title}</td></tr>`
  }

  const states = {
    idle: nothing,
    loading: loadingState,
    failed: failedState('Не удалось загрузить требования', () => source.load()),
  }

  return (stored) => {
    // Every word has to occur somewhere in the row's number and title, in any order.
    const words = comparable(searched).split(' ')
    // Numbers are given before the search applies, so a requirement keeps its number while others
    // are hidden.
    const rows = rowsOf(stored, requirements()).map((requirement, place) => {
      const text = searched && comparable(`${place + 1} ${requirement.title}`)
      return { requirement, number: place + 1, isFound: words.every((word) => text.includes(word)) }
    })
    // While the list is loading or has failed, the state above the table speaks for it, and no
    // "empty" notice is added.
    const isEmpty =
      source.state === 'idle' && (!requirements().length || !rows.some(({ isFound }) => isFound))
    // Only the rows that have changed are drawn again: a table has hundreds.
    const body = repeat(
      rows,
      ({ requirement }) => requirement.id,
      ({ requirement, number, isFound }) =>
        guard([stored, markOf(stored, requirement.id), number, isFound], () =>
          row(stored, requirement, number, isFound),
        ),
    )
    return html`<p class="mark-legend">${marks.map(([mark, name]) => html`<span><b data-mark=${mark}>${mark}</b> ${name}</span>`)}</p>
      ${states[source.state]}
      <table class="table check-table requirement-table" data-table=${key}>
        <thead>
          <tr>
            <th rowspan="2" class="check-number">№</th>
            <th colspan="3" class="check-result">Результат</th>
            <th>Требования, подлежащие контролю</th>
          </tr>
          <tr>
            ${marks.map(([mark, name]) => html`<th class="mark-cell" title=${name}>${mark}</th>`)}
            <th>
              <input type="search" class="form-control" placeholder="Поиск требований" aria-label="Поиск требований"
                .value=${live(searched)} @input=${search} />
            </th>
          </tr>
        </thead>
        <tbody @keydown=${moveFocus}>${body}</tbody>
      </table>
      ${isEmpty ? emptyState(requirements().length ? 'Ничего не найдено' : noRequirements(stored)) : nothing}`
  }
}
