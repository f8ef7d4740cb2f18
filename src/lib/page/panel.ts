import { html, nothing, type TemplateResult } from 'lit-html'
import type { DirectiveResult } from 'lit-html/directive.js'

/** A part of a page. `condition && block` leaves it out without moving the others. */
export type Block = TemplateResult | DirectiveResult | string | false | null | undefined | Block[]

export const renderBlock = (block: Block): unknown =>
  Array.isArray(block) ? block.map(renderBlock) : block || nothing

export interface PanelHeader {
  title?: string | TemplateResult
  icon?: string
  /** Buttons at the right end of the header. */
  actions?: Block
  /** Adds the standard controls: pop out, maximise, fold, close. */
  controls?: boolean
}

export const panelHeader = ({ title, icon, actions, controls }: PanelHeader) =>
  title
    ? html`<header class="panel-header ${controls ? 'md-panel-controls' : ''}">
        <h3>${icon ? html`<i class="${icon} panel-icon" aria-hidden="true"></i> ` : nothing}${title}</h3>
        <div class="panel-actions">${renderBlock(actions)}</div>
      </header>`
    : nothing

/** A framed part of a page. With an empty title it has no header. */
export function panel(header: string | (PanelHeader & { id?: string }), ...content: Block[]): TemplateResult {
  const options = typeof header === 'string' ? { title: header } : header
  return html`<section class="panel" id=${options.id ?? nothing}>
    ${panelHeader(options)}
    <div class="panel-content">${renderBlock(content)}</div>
  </section>`
}

/** Blocks side by side where there is room; a list of blocks is one column. */
export const columns = (...blocks: Block[]): TemplateResult =>
  html`<div class="page-columns">
    ${blocks.map((block) => html`<div class="page-column">${renderBlock(block)}</div>`)}
  </div>`

export interface IconButton {
  hint: string
  icon: string
  /** Access key. */
  access?: string
  /** Classes, for a button outside a panel's header. */
  look?: string
  action(): unknown
}

/** A button without a text, by default the small one of a panel's header. */
export const iconButton = ({
  hint,
  icon,
  access,
  look = 'panel-button',
  action,
}: IconButton): TemplateResult =>
  html`<button
    type="button"
    class=${look}
    title=${hint}
    aria-label=${hint}
    gac=${access ?? nothing}
    @click=${() => action()}
  ><i class=${icon} aria-hidden="true"></i></button>`
