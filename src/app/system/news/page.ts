/*
 * Builds the news page from two embedded blocks, the feed and the wall, which share the visit but
 * load separately. A tag in the visit's parameters adds a line that names it and links back to the
 * full list.
 */
import { html, nothing } from 'lit-html'
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { feed } from './feed.ts'
import { wall } from './wall.ts'
import './news.css'

export default {
  title: 'Новости',
  icon: 'fas fa-newspaper',
  crumbs: [{ a: '#/system', n: 'Компания' }],
  actions: () =>
    html`<a class="btn btn-primary" href="#/system/news/edit/0"><i class="fas fa-plus" aria-hidden="true"></i> Новость</a>`,
  view: (visit) => html`${
    visit.params.tag
      ? html`<p>Новости с тегом <b>${visit.params.tag}</b> · <a href="#/system/news">Все новости</a></p>`
      : nothing
  }
    <div class="news-page">${embed(feed, visit)}${embed(wall, visit)}</div>`,
} satisfies Page
