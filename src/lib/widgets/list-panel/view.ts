/*
 * Turns a panel's options and state into lit-html templates, both for lists loaded from the server
 * and for rows that the page already holds. The two kinds share `renderTable`, which settles the
 * columns once and then builds the rows; a loaded list adds messages for its status, a footer and
 * page links. No state is kept here: the buttons call `load` or the callbacks in the options.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import '../../../assets/styles/lists/list-panel.css'
import { iconButton, panelHeader, renderBlock } from '../../page/panel.ts'
import { emptyState, failedState, loadingState } from '../../page/states.ts'
import type { Visit } from '../../visit.ts'
import { contextMenu } from '../popup-menu.ts'
import type { ListPanelOptions, PanelState } from './list-panel.ts'
import { generatePagination } from './pagination.ts'

export function renderListPanel<R>(options: ListPanelOptions<R>, state: PanelState<R>): TemplateResult {
  const { title, icon, controls, add, perPage, empty } = options
  const { status, rows, page, count, visit, load } = state
  const actions = [
    options.actions?.(visit),
    add && iconButton({ ...add, icon: 'fas fa-plus', action: () => add.open(visit) }),
    iconButton({ hint: 'Обновить', icon: 'fas fa-rotate', action: () => load(page) }),
  ]
  // Used only when there are no rows. A failed load has nothing here because its message is
  // rendered separately, above the content.
  const withoutRows = { loading: loadingState, loaded: emptyState(empty || 'Записей нет'), failed: nothing }
  // Rows that are still there after a failure come from an earlier load, so only the refresh has
  // failed.
  const failure = rows.length ? 'Не удалось обновить список' : 'Не удалось загрузить список'
  const footer = rows.length > 0 && options.footer?.(rows)
  // `body` replaces both the table and the texts for an empty list. With 45 entries and 20 to a
  // page, the links run to ceil(45 / 20) = 3; a count of 20 shows none.
  return html`${panelHeader({ title: typeof title === 'string' ? title : title(count), icon, controls, actions })}
    <div class="panel-content">
      ${status === 'failed' ? failedState(failure, () => load(page)) : nothing}
      ${options.body?.(state) ?? (rows.length ? renderTable(options, state) : withoutRows[status])}
      ${footer ? html`<div class="list-panel-footer">${renderBlock(footer)}</div>` : nothing}
      ${perPage && count > perPage ? renderPages(Math.ceil(count / perPage), state) : nothing}
    </div>`
}

/** The same panel for rows that the page holds, such as a list within its record. */
export function heldPanel<R>(options: HeldPanelOptions<R>, rows: R[], visit: Visit): TemplateResult {
  const { id, title, add, empty, problem } = options
  const actions = add && iconButton({ ...add, icon: 'fas fa-plus', action: () => add.open(visit) })
  // The fixed page 1 makes the row numbers start at 1, whatever `perPage` is.
  return html`<section class="panel list-panel" id=${id}>
    ${panelHeader({ title, actions })}
    <div class="panel-content">
      ${problem ?? (rows.length ? nothing : emptyState(empty))}
      ${rows.length ? renderTable(options, { rows, page: 1, visit }) : nothing}
    </div>
  </section>`
}

type TableOptions<R> = Pick<ListPanelOptions<R>, 'columns' | 'tip' | 'link' | 'open' | 'menu' | 'perPage'>

interface HeldPanelOptions<R> extends TableOptions<R>, Pick<ListPanelOptions<R>, 'id' | 'add'> {
  title: string
  empty: string
  /** Shown above the rows, or instead of the text for an empty list. */
  problem?: TemplateResult
}

function renderTable<R>(
  options: TableOptions<R>,
  { rows, page, visit }: Pick<PanelState<R>, 'rows' | 'page' | 'visit'>,
): TemplateResult {
  const { columns: defined = [], tip, link, open, menu, perPage = 0 } = options
  const columns = typeof defined === 'function' ? defined(rows) : defined
  // The first column marked `main` wins, and later marks have no effect.
  const main = columns.find((column) => column.main) ?? columns[0]
  const classes = columns.map(
    (column) => `${column === main ? 'main' : ''} ${column.align ? 'text-end' : ''}`,
  )

  const renderRow = (row: R, index: number) => {
    const address = link?.(row)
    // Wraps the main column's content only. A link goes before `open`; with neither, the row has
    // no opener and `openRow` finds nothing to click.
    const opener = (content: unknown) => {
      if (address) return html`<a class="row-opener" href=${address}>${content}</a>`
      if (!open) return content
      return html`<button type="button" class="row-opener" @click=${() => open(row, visit)}>${content}</button>`
    }
    // Without a `menu` no listener is set, and the browser's own menu appears. The number counts
    // across pages: index 4 on page 3 with 20 to a page is 2 * 20 + 4 + 1 = 45.
    return html`<tr title=${tip?.(row) || nothing} @click=${openRow} @contextmenu=${menu && ((event: MouseEvent) => contextMenu(event, menu(row)))}>
      ${columns.map((column, place) => {
        const content = column.cell(row, (page - 1) * perPage + index + 1)
        return html`<td class=${classes[place]}>${column === main ? opener(content) : content}</td>`
      })}
    </tr>`
  }

  const headings = columns.map(({ heading }, place) => html`<th class=${classes[place]}>${heading}</th>`)
  return html`<div class="list-panel-rows">
    <table class="table">
      ${columns.some(({ heading }) => heading) ? html`<thead><tr>${headings}</tr></thead>` : nothing}
      <tbody>${rows.map(renderRow)}</tbody>
    </table>
  </div>`
}

/** A click beside the row's link, for instance on a hint, opens the row too. */
function openRow({ target }: Event): void {
  // Controls keep their own action. This also ends the loop: the click sent below bubbles up to
  // the row again, but now comes from a link or button and is ignored.
  if (target instanceof Element && !target.closest('a, button, input, label'))
    target.closest('tr')?.querySelector<HTMLElement>('.row-opener')?.click()
}

/**
 * The current page's button stays active and loads that page again.
 */
const renderPages = <R>(total: number, { page: current, load }: PanelState<R>) =>
  html`<nav class="list-panel-pages" aria-label="Страницы">
    ${generatePagination(current, total).map((page) =>
      page === '...'
        ? html`<span>${page}</span>`
        : html`<button type="button" class="panel-button" aria-current=${page === current ? 'page' : nothing} @click=${() => load(page)}>${page}</button>`,
    )}
  </nav>`
