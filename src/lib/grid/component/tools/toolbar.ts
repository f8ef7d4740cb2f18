/*
 * Renders the controls above a grid: the tab's own controls, the standard tool buttons and the
 * quick search. Each draw builds the button list from the current state of the tab, leaves out the
 * tools that the tab excludes, and renders into one element placed before the grid's host. Whether
 * the rows are ServerRows decides two things: if the block size can be chosen, and if a search
 * waits and reloads or filters at once. The search text is public state that outlives redraws.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import type { Content } from '../../../dialog/question.ts'
import { askFields } from '../../../form/ask.ts'
import * as field from '../../../form/fields.ts'
import { pageInit } from '../../../marked.ts'
import { GAccessClears } from '../../../session/marks.ts'
import { ownMarkup } from '../../../text/sanitised.ts'
import type { Tool, Tools } from '../../tab.ts'
import { copyDown } from '../cells/clipboard.ts'
import type { Grid } from '../grid.ts'
import { keepEnterFromForm } from '../keys.ts'
import { ServerRows } from '../rows/server-rows.ts'
import { exportSheet } from './export.ts'

/**
 * Each keystroke starts this wait anew, so the server is asked once typing pauses and not for each
 * letter.
 */
const pauseAfterTyping = 500

/**
 * A function is called again at each draw, so a tab's controls can follow its state. Strings go
 * through ownMarkup before they are rendered, and templates are used as they are.
 */
function ownControls(tools: Tools): Exclude<Content, string> {
  const content = typeof tools === 'function' ? tools() : tools
  return typeof content === 'string' ? ownMarkup(content) : content
}

interface Look {
  name: string
  hint: string
  /** The name for screen readers, if the hint doesn't contain the visible text. */
  label?: string
  look: string | TemplateResult
  act: (button: Element) => void
  color?: string
  pressed?: boolean
  isForWideScreens?: boolean
}

/**
 * The tool is the key that a tab lists in "without" to leave a button out. The group edit button
 * has no such key, as it depends on offersGroupEdit instead.
 */
type ToolButton = Look & { tool: Tool }

/** The controls above a grid. */
export class Toolbar {
  readonly #grid: Grid
  readonly #element = document.createElement('div')
  /** The text of the quick search. */
  search = ''
  /**
   * Cancels the pending search. It starts as an empty function so that it can be called without a
   * check.
   */
  #stopWaiting = () => {}

  constructor(grid: Grid) {
    const { name } = grid.tab
    this.#grid = grid
    this.#element.id = `btn-top-panel-${name}`
    this.#element.className = 'top-panel-tab'
    this.#element.setAttribute('tabname', name)
    // The toolbar is a sibling of the host, not a child, so it has to be removed separately with
    // remove().
    grid.host.before(this.#element)
    grid.visit.on(this.#element, 'keydown', keepEnterFromForm)
  }

  /**
   * An arrow function keeps "this" when the method is handed over as a callback.
   */
  remove = (): void => this.#element.remove()

  draw(): void {
    const { tab } = this.#grid
    const buttons = this.#buttons().filter(({ tool }) => !tab.without.includes(tool))
    render(
      html`<div class="btn-group grid-tools" role="toolbar">
          ${ownControls(tab.fbtn)} ${buttons.map((button) => this.#button(button))} ${ownControls(tab.lbtn)}
          ${tab.offersGroupEdit ? this.#groupEdit() : nothing}
        </div>
        <div class="grid-own-tools">${ownControls(tab.mbtn)}</div>
        ${tab.without.includes('search') ? nothing : this.#searchField()}`,
      this.#element,
    )
    // Both calls get the element after rendering, when the new controls are already in it, and run
    // again after each draw.
    GAccessClears(this.#element)
    pageInit(this.#element)
  }

  /**
   * A button without "pressed" gets no aria-pressed attribute at all, so screen readers don't take
   * it for a toggle. An explicit false is written as "false" and marks a toggle that is off.
   */
  #button({
    name,
    hint,
    label = hint,
    look,
    act,
    color = 'btn-white',
    pressed,
    isForWideScreens,
  }: Look): TemplateResult {
    return html`<button
      type="button"
      class="btn btn-sm ${color} ${name} ${isForWideScreens ? 'hidden-xs' : ''}"
      title=${hint}
      aria-label=${label}
      aria-pressed=${pressed ?? nothing}
      @click=${({ currentTarget }: Event) => act(currentTarget as Element)}
    >${typeof look === 'string' ? html`<i class=${look} aria-hidden="true"></i>` : look}</button>`
  }

  /**
   * Colours and pressed states are read while the list is built, so a change of mode shows only
   * after the next draw. The order here is the order on the screen. The block size button comes
   * first, and only for ServerRows.
   */
  #buttons(): ToolButton[] {
    const grid = this.#grid
    const { tab, rows } = grid
    const { autoSaveFilter } = tab.tab.api
    const blockSize: ToolButton[] =
      rows instanceof ServerRows
        ? [
            {
              tool: 'blockSize',
              name: 'Tab2CacheParam',
              hint: 'Загружать строк',
              label: `Загружать строк: ${rows.blockSize}`,
              look: html`${rows.blockSize}`,
              isForWideScreens: true,
              // Inside this branch rows is known to be a ServerRows, which the question needs to
              // read and set the block size.
              act: () => this.#askBlockSize(rows),
            },
          ]
        : []
    return [
      ...blockSize,
      {
        tool: 'reload',
        name: 'Tab2ReSync',
        hint: 'Обновить данные',
        look: 'fas fa-sync',
        act: () => rows.fetch(),
      },
      {
        tool: 'resetFilters',
        name: 'Tab2Refresh',
        hint: 'Сбросить фильтры',
        look: html`<i class="fas fa-filter" aria-hidden="true"></i><i class="fas fa-xmark text-danger grid-tool-mark" aria-hidden="true"></i>`,
        act: () => tab.refresh(),
      },
      {
        tool: 'export',
        name: 'Tab2Excel',
        hint: 'Экспорт в Excel',
        look: 'far fa-file-excel',
        act: () => exportSheet(grid),
      },
      {
        tool: 'copyDown',
        name: 'TabCopyDown',
        hint: 'Скопировать из первой ячейки выделенного диапазона в ячейки, находящиеся под ней.',
        look: html`<i class="far fa-copy" aria-hidden="true"></i><i class="fas fa-arrow-down grid-tool-mark" aria-hidden="true"></i>`,
        isForWideScreens: true,
        act: () => copyDown(grid),
      },
      {
        tool: 'tableMode',
        name: 'Tab2Tab',
        hint: 'Режим таблицы',
        look: 'fas fa-table',
        color: tab.isTableMode ? 'btn-success' : 'btn-white',
        pressed: tab.isTableMode,
        act: () => tab.tabtype(),
      },
      {
        tool: 'saveFilters',
        name: 'Tab2SaveSet',
        hint: 'Сохранить фильтры. При возврате на страницу автоматически будет использован последний фильтр',
        look: html`<i class="fas fa-filter" aria-hidden="true"></i><i class="fas fa-floppy-disk grid-tool-mark" aria-hidden="true"></i>`,
        color: autoSaveFilter ? 'btn-danger' : 'btn-white',
        pressed: autoSaveFilter,
        act: () => tab.Tab2SaveSet(),
      },
      {
        tool: 'views',
        name: 'Tab2MyLists',
        hint: 'Мои фильтры',
        look: html`<i class="fas fa-list" aria-hidden="true"></i> <i class="fas fa-angle-down" aria-hidden="true"></i>`,
        // The menu needs the clicked button as the element it opens at.
        act: (button) => grid.views.showMenu(button),
      },
    ]
  }

  #groupEdit(): TemplateResult {
    const { tab } = this.#grid
    // Read at each draw; the hint, the colour and the pressed state all follow from this one flag.
    const isOn = tab.tab.api.groupEdit
    return this.#button({
      name: 'Tab2GrpEdit',
      hint: `Групповое изменение ${isOn ? 'Включено' : 'Отключено'}`,
      look: 'fas fa-table-cells',
      color: isOn ? 'btn-warning' : 'btn-white',
      pressed: isOn,
      isForWideScreens: true,
      act: () => tab.groupEdit(),
    })
  }

  #searchField(): TemplateResult {
    const { name } = this.#grid.tab
    return html`<input
      type="search"
      class="form-control form-control-sm Tab2QFind"
      id="TGlobalSearch_${name}"
      dt=${name}
      placeholder="Быстрый поиск…"
      aria-label="Быстрый поиск"
      autocomplete="off"
      .value=${this.search}
      @input=${({ target }: Event) => this.#searchSoon((target as HTMLInputElement).value)}
    />`
  }

  /**
   * Takes the same way as typing, so a server grid reloads after the usual pause. If there is no
   * search text, nothing is reloaded.
   */
  clearSearch(): void {
    if (!this.search) return
    this.#searchSoon('')
    this.draw()
  }

  #searchSoon(text: string): void {
    const { visit, rows } = this.#grid
    // The text is stored at once, before any wait, so a reload for another reason in the meantime
    // already finds the new text here.
    this.search = text
    // Without this, typing "abc" quickly would cause three reloads; now the first two waits are
    // cancelled and one reload remains.
    this.#stopWaiting()
    // Only server rows need a request. For other rows the grid is told right away that its filters
    // changed.
    if (rows instanceof ServerRows) this.#stopWaiting = visit.after(pauseAfterTyping, () => rows.reload(true))
    else this.#grid.onFilterChanged()
  }

  async #askBlockSize(rows: ServerRows): Promise<void> {
    const answer = await askFields({
      title: 'Выводить записей',
      fields: [field.number('size', 'по:', { value: rows.blockSize, min: 1 })],
    })
    // A cancelled dialog gives no answer, so the size becomes NaN. The negated check below catches
    // that as well, while "size < 1" would let it through. 250.7 becomes 250, and 0.5 becomes 0
    // and is refused.
    const size = Math.floor(Number(answer?.size))
    if (!(size >= 1)) return
    // The size is set before the reload, so that the rows are fetched with it; the draw then puts
    // the new number on the button.
    rows.blockSize = size
    rows.reload(true)
    this.draw()
  }
}
