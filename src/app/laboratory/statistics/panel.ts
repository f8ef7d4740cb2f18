/*
 * Draws a panel with a chart of server data, a button for its period and chips for its filters.
 * The `ChartKind` supplies the title, the address to ask and the two functions that read the
 * reply. `start` has to run first, since it renders the frame in which the other methods look up
 * their parts. A change of period or chips replaces the field and calls `#load`, which redraws the
 * choices, posts them and hands the reply to the chart.
 */
import type { ECharts, EChartsCoreOption } from 'echarts/core'
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { pageInit } from '#lib/marked.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { longWork, post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { chartIn } from '#lib/widgets/chart/chart.ts'
import { type Chip, offeredBeside, without } from './filters.ts'
import { kindOf, periodText, recentMonth } from './period.ts'
import { askChip, askPeriod } from './questions.ts'

// Written with methods, so that a chart with its own reply still counts as a chart.
export interface ChartKind<R = unknown> {
  title: string
  url: string
  /**
   * The reply comes without its top-level null members. `options` is called before `isEmpty`, so
   * it must also cope with a reply that has nothing to draw.
   */
  isEmpty(reply: R): boolean
  options(reply: R): EChartsCoreOption
}

/** In its first days a month has too little to show. */
const previousMonthUntil = 4

/** A member without a value may come as null; it is treated as missing. */
const withoutNulls = (reply: object) =>
  Object.fromEntries(Object.entries(reply).filter(([, value]) => value !== null))

/** One chart of the server's data for a period, narrowed by filters. The event `changeData` loads it again. */
export class ChartPanel {
  readonly #element: HTMLElement
  readonly #kind: ChartKind
  readonly #visit: Visit
  /**
   * Up to and including the 4th this is the month before: 4 March 2024 gives 2024-02, 5 March
   * gives 2024-03.
   */
  #period = recentMonth(new Date(), previousMonthUntil)
  /**
   * Changed by putting a new array in place, not by altering this one.
   */
  #chips: Chip[] = []
  /**
   * Missing until `chartIn` has resolved, which is why its uses are optional calls.
   */
  #chart?: ECharts

  constructor(element: HTMLElement, kind: ChartKind, visit: Visit) {
    this.#element = element
    this.#kind = kind
    this.#visit = visit
  }

  /**
   * The loading note stands while the chart is being made. A period or chip chosen in that time
   * isn't lost: it is kept in its field, and the load at the end reads the fields.
   */
  async start(): Promise<void> {
    this.#element.classList.add('panel', 'chart-panel')
    render(this.#frame(), this.#element)
    pageInit(this.#element)
    this.#drawChoices()
    render(loadingState, this.#part('.chart-state'))
    this.#chart = await chartIn(this.#part('.chart'), this.#visit)
    this.#visit.on(this.#element, 'changeData', () => this.#load())
    await this.#load()
  }

  #part(selector: string): HTMLElement {
    // The `!` holds only for selectors of the frame, and only once the frame is rendered.
    return this.#element.querySelector<HTMLElement>(selector)!
  }

  /** Drawn once: the frame's panel controls move the buttons. */
  #frame(): TemplateResult {
    return html`<header class="panel-header md-panel-controls">
        <h3>
          <i class="far fa-star panel-icon" aria-hidden="true"></i> <b>${this.#kind.title}</b>
          <span class="chart-period"></span>
        </h3>
        <div class="cbtn"><button type="button" title="Подогнать размер" aria-label="Подогнать размер" @click=${() => this.#chart?.resize()}>
            <i class="fas fa-rotate-left" aria-hidden="true"></i>
          </button><button type="button" title="Скрыть/Показать все" aria-label="Скрыть/Показать все" @click=${() => this.#flipSeries()}>
            <i class="fas fa-eye" aria-hidden="true"></i>
          </button></div>
      </header>
      <div class="panel-content">
        <div class="chart-filters"></div>
        <div class="chart-place">
          <div class="chart" role="img" aria-label=${this.#kind.title}></div>
          <div class="chart-state"></div>
        </div>
      </div>`
  }

  /**
   * Renders into two places inside the frame, so that a new choice leaves the frame itself
   * untouched. `#load` calls it before the request, so the new choice is seen while the data is
   * still under way.
   */
  #drawChoices(): void {
    const period = this.#period
    render(
      html`<button
        type="button"
        class="btn btn-link"
        title="Выбрать период"
        data-date=${period}
        data-type=${kindOf(period)}
        @click=${() => this.#choosePeriod()}
      >${periodText(period)}</button>`,
      this.#part('.chart-period'),
    )
    // The button for adding hides when no filter is left to offer beside the present chips.
    render(
      html`<span class="text-secondary"><i class="fas fa-filter" aria-hidden="true"></i> Фильтры:</span>
        ${this.#chips.map((chip) => this.#chip(chip))}
        <button type="button" class="btn btn-link" ?hidden=${!offeredBeside(this.#chips).length} @click=${() => this.#addChip()}>
          <i class="fas fa-plus" aria-hidden="true"></i> Добавить
        </button>`,
      this.#part('.chart-filters'),
    )
  }

  #chip(chip: Chip): TemplateResult {
    const { filter, value, text } = chip
    // Removing the chip `cid` also removes `aid`, whose parent it is, so the server doesn't get a
    // contract without its customer.
    const remove = () => {
      this.#chips = without(this.#chips, chip)
      this.#load()
    }
    return html`<span class="chart-chip" data-filter=${filter.key} data-value=${value}>
      <button type="button" class="btn-close" aria-label="Убрать фильтр ${filter.name}" @click=${remove}></button>
      ${filter.name}: ${text}
    </span>`
  }

  async #addChip(): Promise<void> {
    // `askChip` gets the present chips, which decide what it offers. Without an answer nothing
    // changes and nothing is requested.
    const chip = await this.#visit.keep(askChip(this.#chips))
    if (!chip) return
    this.#chips = [...this.#chips, chip]
    await this.#load()
  }

  async #choosePeriod(): Promise<void> {
    const period = await this.#visit.keep(askPeriod(this.#period))
    if (!period) return
    this.#period = period
    await this.#load()
  }

  /** After a failure the earlier chart stays, under a note that it is an old one. */
  async #load(): Promise<void> {
    // Each chip becomes a field of the request: the period 2024-02 with a chip `cid` of value 12
    // sends `date` 2024-02 and `cid` 12.
    const [kind, state] = [this.#kind, this.#part('.chart-state')]
    const filters = Object.fromEntries(this.#chips.map(({ filter, value }) => [filter.key, value]))
    this.#drawChoices()
    render(loadingState, state)
    try {
      const request = post(kind.url, { date: this.#period, ...filters }, longWork)
      const reply = withoutNulls(await this.#visit.latest(this.#element.id, request))
      // Without `notMerge` the chart would merge the new options into the old, and series of an
      // earlier reply could stay.
      this.#chart?.setOption(kind.options(reply), { notMerge: true })
      render(kind.isEmpty(reply) ? emptyState('Нет данных за этот период') : nothing, state)
    } catch (failure) {
      render(
        failedState('Не удалось загрузить данные', () => this.#load()),
        state,
      )
      // Thrown on after the note is drawn, so that the promises of `start`, `#addChip` and
      // `#choosePeriod` are rejected too.
      throw failure
    }
  }

  /** Hides all series; shows them all when none is shown. */
  #flipSeries(): void {
    // The legend's `selected` maps each series name to whether it is shown. An empty map means
    // that nothing has been switched yet, which counts as shown.
    const chart = this.#chart
    const { legend: [legend] = [] } = (chart?.getOption() ?? {}) as { legend?: { selected?: object }[] }
    const choices = Object.values(legend?.selected ?? {})
    const isAnyShown = !choices.length || choices.includes(true)
    // Selecting everything first gives a known state, which the inversion then turns into nothing
    // shown. Inverting alone would turn one shown and one hidden into one hidden and one shown.
    chart?.dispatchAction({ type: 'legendAllSelect' })
    if (isAnyShown) chart?.dispatchAction({ type: 'legendInverseSelect' })
  }
}
