import { html, render, type TemplateResult } from 'lit-html'
import { pageInit } from '../../marked.ts'
import { whenOutdated } from '../../outdated.ts'
import type { Embeddable } from '../../page/embed.ts'
import type { Block, PanelHeader } from '../../page/panel.ts'
import type { Fields } from '../../server/fields.ts'
import { isSessionEnd, post, type Reply, RequestFailure, unasked } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import type { PopupEntry } from '../popup-menu.ts'
import { renderListPanel } from './view.ts'

export interface PanelColumn<R> {
  /** If no column has a heading, the table has none. */
  heading?: string
  /** `number` is the row's number, counted across all pages. */
  cell(row: R, number: number): string | number | TemplateResult | null | undefined
  /** Takes the remaining width; by default the first column. */
  main?: boolean
  align?: 'end'
}

/** A plain panel of rows from one request, for lists that are too short to need a grid. */
export interface ListPanelOptions<R> extends Pick<PanelHeader, 'icon' | 'controls'> {
  id: string
  title: string | ((count: number) => string | TemplateResult)
  path: string
  /** Called for every request. */
  data?(visit: Visit): Fields
  /** Finds the rows; by default in `rows` or `res`, or the reply is a list itself. */
  rows?(reply: Reply): R[]
  /** The server returns pages of this length: `page` is sent, and the reply's `count` is the total. */
  perPage?: number

  /** A function if the columns depend on the rows. */
  columns?: PanelColumn<R>[] | ((rows: R[]) => PanelColumn<R>[])
  /** Renders the content instead of a table, also while it is loading. */
  body?(state: PanelState<R>): TemplateResult
  tip?(row: R): string | undefined
  /** The page that a row opens, or what a click on it does instead. */
  link?(row: R): string | undefined
  open?(row: R, visit: Visit): unknown
  /** The menu of a row. */
  menu?(row: R): PopupEntry[]
  footer?(rows: R[]): Block

  add?: { hint: string; access?: string; open(visit: Visit): unknown }
  actions?(visit: Visit): Block
  /** The text for an empty list; `false` hides the panel. */
  empty?: string | false
  /** A failure only shows in the panel, without the common dialog. */
  quiet?: boolean
  /**
   * Removes the panel when it is empty, or when its first request has failed, which is then not reported. Without
   * access (403) it is always removed.
   */
  removedWhen?: ('empty' | 'failed')[]
  /** Runs at each load, whatever its result. */
  alongside?(visit: Visit): unknown
}

export interface ListPanel extends Embeddable {
  /** Loads the first page again if the panel is on screen. */
  reload(): void
}

export interface PanelState<R> {
  status: 'loading' | 'loaded' | 'failed'
  /** The same list keeps its rows while it is loading again, and when that fails. */
  rows: R[]
  page: number
  count: number
  visit: Visit
  load(page: number): Promise<void>
}

const running = new Map<string, () => void>()

/** Defines a panel; a page shows it with `embed(panel, visit)`. */
export const listPanel = <R>(options: ListPanelOptions<R>): ListPanel => ({
  id: options.id,
  view: () => html`<section class="panel list-panel" id=${options.id}></section>`,
  enter: (visit, element) => start(options, visit, element.querySelector(`#${CSS.escape(options.id)}`)!),
  reload: () => running.get(options.id)?.(),
})

function start<R>(options: ListPanelOptions<R>, visit: Visit, element: HTMLElement): Promise<void> {
  const { id, path, data, rows = rowsOf<R>, perPage, empty, removedWhen = [] } = options
  const { quiet = removedWhen.includes('failed') } = options
  const state: PanelState<R> = { status: 'loading', rows: [], page: 1, count: 0, visit, load }
  let askedFor = ''
  let isKnown = false

  function show(change: Partial<PanelState<R>>): void {
    Object.assign(state, change)
    element.hidden = empty === false && !state.rows.length && state.status !== 'failed'
    element.ariaBusy = String(state.status === 'loading')
    render(renderListPanel(options, state), element)
    pageInit(element)
  }

  async function load(page: number): Promise<void> {
    const fields = data?.(visit) ?? {}
    const isSameList = JSON.stringify(fields) === askedFor
    askedFor = JSON.stringify(fields)
    show({ status: 'loading', rows: isSameList ? state.rows : [] })
    options.alongside?.(visit)
    try {
      const reply = await visit.latest(id, post(path, { ...fields, ...(perPage && { page }) }))
      const loaded = rows(reply)
      isKnown = true
      if (!loaded.length && removedWhen.includes('empty')) return element.remove()
      show({ status: 'loaded', rows: loaded, page, count: Number(reply?.count ?? loaded.length) })
    } catch (failure) {
      const status = failure instanceof RequestFailure ? failure.status : undefined
      const mustBeReported = status === undefined || isSessionEnd(failure)
      // A panel that has loaded once is never removed because of a failure: it may show trapped passengers.
      const isRemoved = removedWhen.includes('failed') && !mustBeReported && !isKnown
      if (status === 403 || isRemoved) return element.remove()
      show({ status: 'failed' })
      if (!quiet || mustBeReported) throw failure
    }
  }

  const reload = () => element.isConnected && load(1)
  running.set(id, reload)
  visit.onEnd(() => running.get(id) === reload && running.delete(id))
  whenOutdated(() => state.status !== 'loading' && unasked(load(state.page)), visit)
  return load(1)
}

const rowsOf = <R>(reply: Reply): R[] => [reply, reply?.rows, reply?.res].find(Array.isArray) ?? []
