/*
 * Shows the wall: a form for writing, the posts fetched so far and, below them, a slot for the
 * loading, failed or empty state or the button for more. Each step of a load redraws the whole
 * panel from the list in memory. Page 0 starts that list afresh and later pages add to it, so
 * saving a new post simply loads page 0 again.
 */
import { html, nothing, render } from 'lit-html'
import { inlineForm } from '#lib/form/dialog/inline-form.ts'
import * as field from '#lib/form/fields.ts'
import { type Embeddable, embed } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { post } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { type Author, type Post, posts } from '#lib/widgets/posts/posts.ts'
import { type Liked, likeButton } from './like.ts'

interface WallPost extends Liked {
  id: number
  author?: Author
  time: string
  text: string
}

const postOf = (entry: WallPost): Post => ({
  ...entry,
  author: entry.author ?? {},
  below: html`<div class="post-row">
    <small class="text-body-secondary">Комментарии</small>${likeButton(`wall-${entry.id}`, entry, 'fas fa-thumbs-up')}
  </div>`,
})

function start(visit: Visit, element: HTMLElement): Promise<void> {
  // Kept outside load, so that the posts of earlier pages stay on show while the next page is
  // loading or after it has failed.
  let shown: WallPost[] = []

  const writing = inlineForm('addToWallBTN', 'Написать', {
    area: 'system/news',
    id: 'addToWall',
    title: 'Запись на стене',
    add: 'system/comments/add',
    submit: 'Опубликовать',
    carries: () => ({ id: 'wall' }),
    fields: [
      field.formatted('text', '', { buttons: ['bold', 'italic', 'link'], minHeight: 90, focus: true }),
    ],
    saved: { after: () => load(0) },
  })

  const show = (end: unknown) =>
    render(
      panel('Стена', embed(writing, visit), html`<div class="wallDiv">${posts(shown, postOf)}</div>${end}`),
      element,
    )

  /** Pages count from 0. */
  async function load(page: number): Promise<void> {
    show(loadingState)
    const request = post<{ rows?: WallPost[]; count?: number }>('system/comments/list', {
      page,
      limit: 5,
      mod: 'wall',
    })
    const { rows = [], count } = await visit.latest('page', request).catch((failure) => {
      // The retry asks for the same page again, so nothing already fetched is lost or skipped.
      show(failedState('Не удалось загрузить записи', () => load(page)))
      throw failure
    })
    // With posts 9 to 5 on show and a next page holding 5 to 1, only 4 to 1 are added, so post 5
    // is not drawn twice.
    const before = page ? shown : []
    // A post written meanwhile shifts the pages by one.
    shown = [...before, ...rows.filter(({ id }) => !before.some((known) => known.id === id))]
    // A missing count becomes NaN, which is not above 0, so the button goes away as it does for a
    // count of 0.
    if (Number(count) > 0)
      show(
        html`<button type="button" class="btn btn-secondary w-100" id="wallShowMore" @click=${() => load(page + 1)}>Показать ещё</button>`,
      )
    else show(shown.length ? nothing : emptyState('Записей пока нет'))
  }

  return load(0)
}

export const wall: Embeddable = {
  id: 'wall',
  view: () => html`<aside></aside>`,
  // The panel is rendered into the aside, so view has to supply that element before start runs.
  enter: (visit, element) => start(visit, element.querySelector('aside')!),
}
