/*
 * Shows the reports as tiles that open their dialogs, with the statistics panel embedded below
 * them.
 */
import './reports.css'
import { html } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { icon } from '#lib/text/icon.ts'
import { reports } from './forms.ts'
import { statistics } from './statistics.ts'

/**
 * Has the same four members as a report, so it can be drawn as one more tile; its `open` shows a
 * notice instead of a form.
 */
const map = {
  title: 'Карта',
  icon: 'fas fa-map-location-dot',
  about: 'Скоро появится',
  open: () => tell('info', 'Скоро появится', 'Пока в разработке'),
}

export default {
  view: (visit) => html`<div class="report-tiles">
      ${[...reports, map].map(
        (report) => html`<button type="button" class="report-tile" @click=${() => report.open()}>
          ${icon(report.icon)}<span><b>${report.title}</b><small>${report.about}</small></span>
        </button>`,
      )}
    </div>
    ${embed(statistics, visit)}`,
} satisfies Page
