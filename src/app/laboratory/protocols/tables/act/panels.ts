/*
 * Builds the lit-html views that the act tables share: the results table, lists of entries, the
 * recommendations text and the pane that sets two blocks side by side. Every draw reads the act
 * afresh, and the results and recommendations write back inside `protocol.change`, replacing
 * `act.res` or `act.recomend` with a copy instead of editing the old object. Entry lists change
 * nothing themselves; they hand clicks to the callbacks of their `EntryList`. The only state kept
 * between draws is the `switches` record inside `resultsPanel`.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { type Block, iconButton, panel, renderBlock } from '#lib/page/panel.ts'
import type { Act, Results } from '../../document/act/act.ts'
import { type Switches, setResult, toggleExclusion } from '../../document/act/results.ts'
import { type Entries, keyed } from '../../document/entries.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import '../checks.css'
import './act.css'

/**
 * A row carries no number of its own: it is numbered by its place in the list, from 1, and that
 * number is its key in `act.res`. Inserting or reordering rows therefore attaches stored results
 * to other texts.
 */
export interface ResultRow {
  text: string
  /** It has no switch. */
  isStatement?: boolean
  /** The number of the row that is its alternative. */
  partner?: number
}

/** Returns the view of an act's results: a switch for each, and a number that excludes it. */
export function resultsPanel(protocol: OpenProtocol): (act: Act, rows: ResultRow[]) => TemplateResult {
  // Made once per `resultsPanel` call and shared by all draws of the returned function, so callers
  // call `resultsPanel` once, outside their view. Made inside the view, it would be empty again
  // after each draw.
  const switches: Switches = {}

  function row(act: Act, { text, isStatement, partner }: ResultRow, number: number) {
    // Four cases: undefined is not answered yet, null is excluded, true and false are the answer.
    // With `{ 2: null, 3: false }`, row 2 is drawn as excluded, row 3 as negative, and row 1 shows
    // the note that its result is missing.
    const result = act.res?.[number]
    const isExcluded = result === null
    const change = (edit: (res: Results) => void) =>
      protocol.change(() => {
        // Spreading an undefined `act.res` gives an empty object, so the first edit needs no
        // special case.
        act.res = { ...act.res }
        edit(act.res)
      })
    // `!result` turns undefined and null into true as well as false, so the switch of an
    // unanswered or excluded row asks for true.
    const set = () => change((res) => setResult(res, number, !result, switches, partner))
    function toggle() {
      // A statement has no switch that could supply a value, so true is entered before
      // `toggleExclusion` gets the record. `??=` leaves a value that is already there, even false.
      if (isStatement) switches[number] ??= true
      change((res) => toggleExclusion(res, number, switches, partner))
    }
    const hint = isExcluded ? 'Вернуть пункт' : 'Исключить пункт'
    return html`<tr class=${isExcluded ? 'is-excluded' : isStatement || result !== false ? '' : 'is-negative'}>
      <td class="result-number">
        <button type="button" actres=${number} title=${hint} aria-label="${hint} ${number}" @click=${toggle}>${number}</button>
      </td>
      <td id="act-result-${number}">
        ${text}${result === undefined && !isStatement ? html`<small class="d-block text-secondary">Результат не указан</small>` : nothing}
      </td>
      <td class="check-cell">
        ${
          isStatement
            ? nothing
            : html`<label class="form-switch">
              <input type="checkbox" role="switch" class="form-check-input" actres=${number}
                aria-labelledby="act-result-${number}" .checked=${live(Boolean(result))} @change=${set} />
            </label>`
        }
      </td>
    </tr>`
  }

  return (act, rows) =>
    panel(
      'Результаты оценки',
      html`<table class="table check-table act-results">
        <thead>
          <tr><th class="result-number">№</th><th>Наименование составных элементов электрооборудования лифта</th><th class="check-result">Результат</th></tr>
        </thead>
        <tbody>${rows.map((one, place) => row(act, one, place + 1))}</tbody>
      </table>`,
    )
}

interface Column<T> {
  heading: string
  text(entry: T): unknown
  /** Its class. */
  look: string
}

export const findingColumns: Column<{ text: string; gost?: string }>[] = [
  { heading: 'Нарушение', text: ({ text }) => text, look: 'entry-text' },
  { heading: 'НД', text: ({ gost }) => gost, look: 'entry-reference' },
]

/**
 * `edit`, `flag` and `rowId` are called detached from the list object, so an implementation must
 * not rely on `this`.
 */
export interface EntryList<T> {
  id: string
  title: string
  columns: Column<T>[]
  /** The text of an empty list. */
  none: string
  add: { hint: string; open(): unknown }
  edit(entry: T): unknown
  /** Why an entry is highlighted. */
  flag?(entry: T): string | false
  rowId?(key: number, entry: T): string
}

export const addButton = (hint: string, action: () => unknown) =>
  iconButton({ hint, icon: 'fas fa-plus', action })

/** A list of an act; a click on an entry opens it. */
export function entriesPanel<T>(list: EntryList<T>, entries: Entries<T> | undefined): TemplateResult {
  const { id, title, columns, none, add, edit, flag, rowId } = list
  // The number shown is the place in the list, from 1; the key goes only to `rowId`.
  const rows = keyed(entries).map(([key, entry], place) => {
    const reason = flag?.(entry)
    // The button in the first cell has no handler: its click bubbles to the row, which lets the
    // keyboard open an entry too. A false or empty reason leaves out both the highlight and the
    // title.
    return html`<tr id=${rowId?.(key, entry) ?? nothing} class=${reason ? 'is-flagged' : ''} title=${reason || nothing} @click=${() => edit(entry)}>
      <td class="entry-number"><button type="button" aria-label="Открыть запись ${place + 1}">${place + 1}</button></td>
      ${columns.map(({ heading, text, look }) => html`<td class=${look} data-heading=${heading}>${text(entry)}</td>`)}
    </tr>`
  })
  return panel(
    { title, actions: addButton(add.hint, add.open) },
    html`<table id=${id} class="table act-entries">
      <thead ?hidden=${!rows.length}>
        <tr><th class="entry-number">№</th>${columns.map(({ heading, look }) => html`<th class=${look}>${heading}</th>`)}</tr>
      </thead>
      <tbody>${rows.length ? rows : html`<tr class="no-entries"><td colspan=${columns.length + 1}>${none}</td></tr>`}</tbody>
    </table>`,
  )
}

/**
 * Keys in `change` win and the others stay: `{ 1: true, txt: 'a' }` changed by `{ txt: 'b' }`
 * becomes `{ 1: true, txt: 'b' }`.
 */
export function changeRecomend(protocol: OpenProtocol, act: Act, change: Act['recomend']): void {
  protocol.change(() => {
    act.recomend = { ...act.recomend, ...change }
  })
}

/**
 * Each keystroke is written to the act. `live` compares with what the textarea really holds, so a
 * redraw with the same text does not set it again.
 */
export const recommendationsText = (protocol: OpenProtocol, act: Act) =>
  html`<textarea class="form-control" name="act_rec_more" rows="3"
    placeholder="Дополнительные рекомендации" aria-label="Дополнительные рекомендации"
    .value=${live(act.recomend?.txt ?? '')}
    @input=${({ target }: { target: HTMLTextAreaElement }) => changeRecomend(protocol, act, { txt: target.value })}
  ></textarea>`

export const actPane = (findings: Block, results: Block) =>
  html`<div id="ActFormForPer1" class="act"><div>${renderBlock(findings)}</div><div>${renderBlock(results)}</div></div>`
