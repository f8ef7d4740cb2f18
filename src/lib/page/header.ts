import { html, nothing, render, type TemplateResult } from 'lit-html'
import { pageInit } from '../marked.ts'
import type { Visit } from '../visit.ts'

/** A title as text, or one of our templates if it contains a link. */
export type Title = string | TemplateResult

export interface Crumb {
  /** Address and name. */
  a: string
  n: Title
}

export interface Header {
  /** Title. */
  t?: Title
  /** Description below it. */
  d?: Title
  /** The last crumb, if it is shorter than the title. */
  a?: Title
  /** The crumbs before it. */
  p?: Crumb[]
  icon?: string
  /** Shown right after the title. */
  status?: TemplateResult
  actions?: TemplateResult
}

interface ShownHeader extends Header {
  /** Crumbs that `ChangeTitle` has added after the page's own. The next call replaces them. */
  inserted?: Crumb[]
}

const headers = new WeakMap<Visit, ShownHeader>()
let shown: Visit | undefined

/** Goes one step back in the history. Without a history it opens the address, or closes the window. */
export function goBack(address = ''): void {
  if (history.length > 1) history.back()
  else if (address) location.assign(address)
  else window.close()
}

export function drawHeader(visit: Visit, header: ShownHeader): void {
  headers.set(visit, header)
  shown = visit
  const place = document.querySelector<HTMLElement>('.main-content .page > .header')
  if (!place) return
  const { t, d, a = t, p = [], inserted = [], icon, status, actions } = header
  render(
    html`<nav class="breadcrumb-wrapper" aria-label="Путь">
        <ol class="breadcrumb auto-hidden">
          ${[...p, ...inserted].map((crumb) => html`<li><a class="collapsed" href=${crumb.a}>${crumb.n}</a></li>`)}
          <li class="active" aria-current="page">${a}</li>
        </ol>
      </nav>
      <h2>
        <button type="button" class="header-back" title="Назад" aria-label="Назад" @click=${() => goBack()}>
          <i class="fas fa-arrow-left" aria-hidden="true"></i>
        </button>
        ${icon ? html`<i class="${icon} header-icon" aria-hidden="true"></i>` : nothing} 
        <span class="header-title"><span>${t}</span>${status}</span>
      </h2>
      ${actions ? html`<div class="page-actions">${actions}</div>` : nothing}
      <p class="description">${d}</p>`,
    place,
  )
  pageInit(place)
}

/** Changes the header of a page, unless that was left. */
export function ChangeTitle(change: Header & { f?: () => void }, visit = shown): void {
  if (!visit?.alive) return
  const { f, p, ...header } = change
  drawHeader(visit, { ...headers.get(visit), ...header, ...(p && { inserted: p }) })
  f?.()
}
