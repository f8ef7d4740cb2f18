import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/pages/record.css'
import type { Code } from '../data/codes.ts'
import { settingsTaken } from '../data/settings.ts'
import { tell } from '../dialog/question.ts'
import { pageInit } from '../marked.ts'
import { whenOutdated } from '../outdated.ts'
import { type Embeddable, embed } from '../page/embed.ts'
import { ChangeTitle, type Crumb, goBack, type Title } from '../page/header.ts'
import type { Page } from '../page/page.ts'
import { type Block, columns, panel, renderBlock } from '../page/panel.ts'
import { emptyState, failedState, loadingState } from '../page/states.ts'
import { showFirstTab, type Tab, tabStrip } from '../page/tabs.ts'
import type { Fields } from '../server/fields.ts'
import { isSessionEnd, post, type Reply, RequestFailure, unasked } from '../server/request.ts'
import { signal } from '../signal.ts'
import type { Visit } from '../visit.ts'
import { type Fact, facts, statusBadge } from './fact-list.ts'

type FromRecord<R, T> = (record: R, card: Card<R>) => T

export interface RecordTab extends Omit<Tab, 'view'> {
  content: Block
}

/** The page of one record. Its functions run each time the page is rendered; embedded content keeps running. */
export interface RecordPageOptions<R> {
  /** The info path. */
  path: string
  /** The fields of the request; by default the `id` of the address. */
  data?(visit: Visit): Fields
  /** Finds the record in a reply; by default `res` or the reply itself, if it has an `id`. */
  read?(reply: Reply): R | undefined
  missing?: Missing
  /** If the first request fails, only the page shows it, without the common dialog. */
  quiet?: boolean

  /** The kind of record, such as "Договор"; the page's title until the record has arrived. */
  name: string
  icon?: string
  crumbs?: Crumb[]
  /** Further crumbs that depend on the record, such as a contract's counterparty. */
  parents?: FromRecord<R, Crumb[]>
  title: FromRecord<R, Title>
  /** The last crumb, if it is shorter than the title. */
  crumb?: FromRecord<R, Title>
  description?: FromRecord<R, Title | undefined>
  status?: FromRecord<R, Code | undefined>
  actions?: FromRecord<R, Block>

  /** The id of the element below the header. */
  id?: string
  warnings?: FromRecord<R, (string | TemplateResult | false | undefined)[]>
  facts?: Fact<R>[]
  /** Panels beside the facts. */
  aside?: FromRecord<R, Block>
  /** Content below them, at full width. */
  content?: FromRecord<R, Block>
  tabs?: FromRecord<R, (RecordTab | false | undefined)[]>

  /** Runs once a visit, after the record was first rendered. */
  opened?: FromRecord<R, unknown>
}

/** What happens when the server has no such record: by default a dialog, then a step back. */
export interface Missing {
  title?: string
  text?: string
  /** The address that replaces this one in the history. */
  goTo?: string
  /** Stays on the page, which shows the text, without a dialog or after it. */
  stay?: boolean | 'after dialog'
  /** Also leaves the page when its first request fails. */
  onFailure?: boolean
}

export interface RecordPage<R> extends Page {
  /** The record on screen, for the dialogs of its module. */
  readonly record: R | undefined
  /** Loads the record again if the page is open. */
  reload(): Promise<void>
}

export function recordPage<R extends object>(options: RecordPageOptions<R>): RecordPage<R> {
  let latest: Card<R> | undefined
  const open = () => (latest?.visit.alive ? latest : undefined)
  return {
    title: options.name,
    icon: options.icon,
    crumbs: options.crumbs,
    view: () => html`<div class="record" id=${options.id ?? nothing}></div>`,
    enter(visit, page) {
      latest = new Card(options, visit, page.querySelector<HTMLElement>('.record')!)
      return latest.reload().catch((failure) => {
        if (!options.quiet || !(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
      })
    },
    get record() {
      return open()?.record
    },
    reload: async () => open()?.reload(),
  }
}

/** A tab with nothing but a list. */
export const listTab = (
  title: string,
  list: Embeddable,
  { visit }: { visit: Visit },
  options: Partial<Omit<RecordTab, 'content'>> = {},
): RecordTab => ({ id: `tab-${list.id}`, title, content: embed(list, visit), ...options })

/** One visit to a record page. */
export class Card<R> {
  readonly visit: Visit
  /** The record was loaded again; `requestedAt` is the time of the request, by `performance.now()`. */
  readonly reloaded = signal<{ record: R; requestedAt: number }>()
  record: R | undefined
  readonly #options: RecordPageOptions<R>
  readonly #element: HTMLElement

  constructor(options: RecordPageOptions<R>, visit: Visit, element: HTMLElement) {
    this.visit = visit
    this.#options = options
    this.#element = element
    settingsTaken.on(this.redraw, visit)
    whenOutdated(() => this.record && unasked(this.reload()), visit)
  }

  embed = (content: Embeddable): Block => embed(content, this.visit)

  /** Loads and shows the record. After a failure the page keeps what it showed. */
  reload = async (): Promise<void> => {
    const isFirst = !this.record
    const requestedAt = performance.now()
    if (isFirst) render(loadingState, this.#element)
    const record = await this.#request().catch((failure) => {
      if (isFirst) this.#showFailure(failure)
      throw failure
    })
    if (!record) return this.#showMissing()
    this.record = record
    this.redraw()
    if (isFirst) this.#options.opened?.(record, this)
    else this.reloaded.tell({ record, requestedAt })
  }

  /** Shows a change that is known from a reply or a push, without a request. */
  change = (fields: Partial<R>): void => {
    if (this.record) this.record = { ...this.record, ...fields }
    this.redraw()
  }

  redraw = (): void => {
    const { record, visit } = this
    if (!record || !visit.alive) return
    this.#renderHeader(record)
    render(this.#body(record), this.#element)
    pageInit(this.#element)
    if (!this.#element.querySelector(':scope > .nav-tabs > .active')) showFirstTab(this.#element, visit)
  }

  async #request(): Promise<R | undefined> {
    const { path, data, read = recordIn<R> } = this.#options
    const { visit } = this
    if (!data && !(Number(visit.params.id) > 0)) return undefined
    const fields = data?.(visit) ?? { id: visit.params.id }
    return read(await visit.latest('record', post(path, fields, { readsOk: true })))
  }

  #showFailure(failure: unknown): void {
    render(panel('', failedState('Не удалось загрузить данные', this.reload)), this.#element)
    if (this.#options.missing?.onFailure && !isSessionEnd(failure)) this.#leave()
  }

  #showMissing(): void {
    const { title = 'Ошибка!', text = 'Информация не найдена', stay } = this.#options.missing ?? {}
    if (!this.record) render(panel('', emptyState(text)), this.#element)
    if (stay !== true) tell('error', title, text)
    if (!stay) this.#leave()
  }

  #leave(): void {
    const { missing, crumbs } = this.#options
    if (missing?.goTo) location.replace(missing.goTo)
    else goBack(crumbs?.at(-1)?.a ?? '#/')
  }

  #renderHeader(record: R): void {
    const { title, crumb, parents, description, status, actions } = this.#options
    const code = status?.(record, this)
    const header = {
      t: title(record, this),
      a: crumb?.(record, this),
      p: parents?.(record, this),
      d: description?.(record, this),
      status: code && statusBadge(code),
      actions: actions && html`${renderBlock(actions(record, this))}`,
    }
    ChangeTitle(header, this.visit)
  }

  #body(record: R): TemplateResult {
    const { warnings, facts: list, aside, content, tabs } = this.#options
    const shownTabs = tabs?.(record, this).flatMap((tab) =>
      tab ? { ...tab, view: () => html`${renderBlock(tab.content)}` } : [],
    )
    return html`${warnings?.(record, this).map((text) => (text ? warning(text) : nothing))}
      ${list || aside ? columns(list && panel('', facts(record, list)), aside?.(record, this)) : nothing}
      ${renderBlock(content?.(record, this))} ${shownTabs ? tabStrip(shownTabs, this.visit) : nothing}`
  }
}

function recordIn<R>(reply: Reply): R | undefined {
  const record = reply.res ?? reply
  return typeof record === 'object' && 'id' in record && Number(record.id) > 0 ? (record as R) : undefined
}

const warning = (text: string | TemplateResult) => html`<p class="record-warning">
  <i class="fas fa-triangle-exclamation text-warning" aria-hidden="true"></i><span>${text}</span>
</p>`
