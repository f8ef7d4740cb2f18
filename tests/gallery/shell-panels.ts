/*
 * Draws three panels in two columns, with a block 1200 pixels high below them that makes the page
 * long.
 */
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'

/**
 * The name is the element's id as well as its heading, so it has to be unique on the page. `own`
 * adds a control button with that title; without it nothing is drawn there.
 */
const panel = (name: string, own?: string) => html`<div class="panel" id=${name}>
  <div class="panel-header md-panel-controls">
    <h3>${name}</h3>
    ${own ? html`<div class="cbtn"><button type="button" class="own-control" title=${own}><i class="fas fa-rotate"></i></button></div>` : ''}
  </div>
  <div class="panel-content" style="min-height: 140px"><p>Содержимое панели ${name}</p></div>
</div>`

/** Two columns of panels. */
export default {
  title: 'Панели',
  view: () => html`<div class="row">
    <div class="col-md-6 portlets" id="left">${panel('first', 'Обновить')} ${panel('second')}</div>
    <div class="col-md-6 portlets" id="right">${panel('third')}</div>
  </div>
  <div style="height: 1200px"></div>`,
} satisfies Page
