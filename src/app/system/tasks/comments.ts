/*
 * Shows a task's comments under a form for writing a new one, and extends the list without loading
 * the task again. The list lives in the card's record: showMore appends further comments, the form
 * puts a new one in front, and both write through card.change. Their order matters, since the last
 * comment shown is sent with the request for more.
 */
import { html } from 'lit-html'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import { inlineForm } from '#lib/form/dialog/inline-form.ts'
import * as field from '#lib/form/fields.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState } from '#lib/page/states.ts'
import type { Card } from '#lib/record/record-page.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { type Author, authorName, fileButtons, type Post, posts } from '#lib/widgets/posts/posts.ts'
import { editorButtons, type Task } from './task.ts'

export interface TaskComment extends Author {
  id: number | string
  /** Markup. */
  description?: string
  created_at?: string
  ufiles?: StoredFile[]
}

export interface DiscussedTask extends Task {
  comments: TaskComment[]
  /** Older comments can be asked for. */
  hasMore: boolean
}

/**
 * A comment is passed as its own author, which works because TaskComment extends Author.
 */
const postOf = (comment: TaskComment): Post => ({
  id: comment.id,
  author: comment,
  heading: html`<i class="fas fa-comments text-body-secondary" aria-hidden="true"></i> ${authorName(comment)}:`,
  time: fromDB(comment.created_at, 'd F Y в H:i') ?? '',
  text: comment.description,
  below: fileButtons('system/tasks/comment_download', comment.id, comment.ufiles),
})

/**
 * Reads the list from the card at the moment of use, not from the task a button was drawn with, so
 * a comment written during a request isn't lost when its rows arrive.
 */
const shownOn = (card: Card<DiscussedTask>) => card.record?.comments ?? []

async function showMore({ id: tid, comments }: DiscussedTask, card: Card<DiscussedTask>): Promise<void> {
  let hasMore = true
  // Hides the button during the request, so a second click can't ask for the same rows and show
  // them twice.
  card.change({ hasMore: false })
  try {
    const { rows = [], recordsFiltered = 0 } = await post<{ rows?: TaskComment[]; recordsFiltered?: number }>(
      'system/tasks/comment_list',
      { tid, last: comments.at(-1)?.id, startRow: 0, endRow: 5 },
      { visit: card.visit },
    )
    // The total is compared with this batch alone, not with all the comments shown: 8 and 5 rows
    // keep the button, 3 and 3 remove it.
    hasMore = recordsFiltered > rows.length
    card.change({ comments: [...shownOn(card), ...rows] })
  } finally {
    // Runs after a failure too. hasMore is still true then, so the button returns and the user can
    // try again.
    card.change({ hasMore })
  }
}

const writing = (tid: number, card: Card<DiscussedTask>) =>
  inlineForm('addTaskComment', 'Комментарий', {
    area: 'system/tasks',
    id: 'newComment',
    title: 'Новый комментарий',
    icon: 'fas fa-plus',
    add: 'system/tasks/comment_add',
    submit: 'Отправить',
    view: () => html`<p class="post-row fw-semibold">
      <img class="rounded-circle" width="32" height="32" src=${userPicture(80, session.user.ava)} alt="" />
      ${authorName(session.user)}:
    </p>`,
    fields: [
      field.hidden('tid', tid),
      field.formatted('description', '', {
        buttons: editorButtons,
        focus: true,
        placeholder: 'Напишите здесь Ваш комментарий...',
      }),
      field.attachments(),
    ],
    saved: {
      // Only the action 'add' puts the returned rows first; after any other they go to the end.
      after({ rows = [], action }: Reply) {
        card.change({
          comments: action === 'add' ? [...rows, ...shownOn(card)] : [...shownOn(card), ...rows],
        })
      },
    },
  })

export const timeline = (task: DiscussedTask, card: Card<DiscussedTask>) =>
  panel(
    { id: 'timeline', title: 'Комментарии' },
    card.embed(writing(task.id, card)),
    html`<div id="comments_list">${posts(task.comments, postOf)}</div>`,
    !task.comments.length && emptyState('Комментариев пока нет'),
    task.hasMore &&
      html`<button type="button" class="btn btn-secondary" id="show_more" @click=${() => showMore(task, card)}>Показать ещё</button>`,
  )
