/*
 * Draws the news five items at a time as posts, with a page strip below and an optional filter by
 * the tag in the visit's parameters. Entering shows the loading state and fetches page 1; a click
 * on the strip fetches another page into the same element. No rows are kept between pages, so what
 * is on show comes from the latest drawn reply alone.
 */
import { html, nothing, render } from 'lit-html'
import { blockUI } from '#lib/dialog/overlay.ts'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import { isAdministrator, session } from '#lib/session/session.ts'
import type { Visit } from '#lib/visit.ts'
import { generatePagination } from '#lib/widgets/list-panel/pagination.ts'
import { type Author, fileButtons, type Post, posts } from '#lib/widgets/posts/posts.ts'
import { type Liked, likeButton } from './like.ts'
import { filesPath, pictures } from './pictures.ts'

interface NewsItem extends Liked {
  id: number
  title: string
  /** When it was published, as people read it. */
  time: string
  text: string
  author?: Author & { id?: number }
  tags?: string[]
  files?: StoredFile[]
}

/**
 * Sent with the request and used again to work out the number of pages, so both must use this one
 * value.
 */
const limit = 5

function postOf(item: NewsItem): Post {
  const { id, title, time, text } = item
  const author = item.author ?? {}
  // Object.values takes an array as well as an object with keys, so either shape becomes a list
  // that can be filtered.
  const files = Object.values(item.files ?? [])
  // Without an author id this compares NaN, which equals nothing, so such an item shows the pen to
  // administrators alone.
  const mayEdit = isAdministrator() || Number(author.id) === Number(session.user.id)
  const pen = html`<a href="#/system/news/edit/${id}" title="Редактировать" aria-label="Редактировать"><i class="fas fa-pen fa-sm" aria-hidden="true"></i></a>`
  const tags = Object.values(item.tags ?? []).map(
    (tag) =>
      html`<a class="badge text-bg-secondary" href="#/system/news/tag/${encodeURIComponent(tag)}">${tag}</a>`,
  )
  return {
    id,
    author,
    authorPage: `#/system/users/id/${author.id}`,
    heading: html`${title} ${mayEdit ? pen : nothing}`,
    time,
    text,
    below: [
      pictures(
        item,
        files.filter(({ mini }) => mini),
      ),
      fileButtons(
        filesPath,
        id,
        files.filter(({ mini }) => !mini),
      ),
      html`<div class="post-row">${tags}${likeButton(`news-${id}`, item, 'fas fa-heart', 'Нравится')}</div>`,
    ],
  }
}

const pageStrip = (current: number, total: number, open: (page: number) => unknown) =>
  html`<nav class="pagination2" aria-label="Страницы">
    ${generatePagination(current, total).map((page) =>
      page === '...'
        ? html`<span>${page}</span>`
        : html`<button
            type="button"
            class="btn btn-sm btn-secondary ${page === current ? 'active' : ''}"
            aria-current=${page === current ? 'page' : nothing}
            @click=${() => open(page)}
          >${page}</button>`,
    )}
  </nav>`

async function start(visit: Visit, element: HTMLElement): Promise<void> {
  const list = element.querySelector<HTMLElement>('.panel-content')!
  const tag = String(visit.params.tag ?? '')
  const request = (page: number) =>
    visit.latest(
      'page',
      post<{ rows?: NewsItem[]; count?: number }>('system/news/list', { page, limit, tag }),
    )

  function show(page: number, { rows = [], count = 0 }: Awaited<ReturnType<typeof request>>): void {
    // A count of 11 gives ceil(11 / 5) = 3 pages; a count of 5 or less gives 1 or 0, and then no
    // strip is drawn.
    const total = Math.ceil(count / limit)
    render(
      html`${rows.length ? posts(rows, postOf) : emptyState('Новостей пока нет')}
        ${total > 1 ? pageStrip(page, total, open) : nothing}`,
      list,
    )
  }

  async function open(page: number): Promise<void> {
    // The block is lifted whether the request succeeds or fails. On failure show is not reached,
    // so the page already drawn stays in place.
    show(page, await request(page).finally(blockUI(list.parentElement)))
    scrollTo({ top: 0 })
  }

  render(loadingState, list)
  try {
    show(1, await request(1))
  } catch (failure) {
    // The retry runs start from the beginning, so it returns to page 1 with the same tag.
    render(
      failedState('Не удалось загрузить новости', () => start(visit, element)),
      list,
    )
    // Thrown on after drawing, so that the caller of start learns of the failure too.
    throw failure
  }
}

export const feed: Embeddable = {
  id: 'NewsList',
  view: () => html`<section class="panel" id="NewsList"><div class="panel-content"></div></section>`,
  enter: start,
}
