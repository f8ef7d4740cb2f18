/*
 * Builds the page of one task: title, state buttons, facts, description and comments. read turns
 * the server's reply into a DiscussedTask, from which the other members draw. Changes return
 * through the card: the edit dialog and the state buttons both pass their reply to takeReply.
 * stepsFor decides which state buttons a user sees, and timeline draws the comments and extends
 * them on its own.
 */
import { html } from 'lit-html'
import { join } from 'lit-html/directives/join.js'
import { askAndSend } from '#lib/form/ask.ts'
import type { Page } from '#lib/page/page.ts'
import { panel } from '#lib/page/panel.ts'
import { emptyState } from '#lib/page/states.ts'
import * as fact from '#lib/record/facts.ts'
import { type Card, recordPage } from '#lib/record/record-page.ts'
import { post, type Reply } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { formatName } from '#lib/text/names.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { fileButtons } from '#lib/widgets/posts/posts.ts'
import { type DiscussedTask, type TaskComment, timeline } from './comments.ts'
import { taskForm } from './list.ts'
import { priorities, statuses, type Task, tasksPage } from './task.ts'
import { type Step, stepsFor } from './workflow.ts'

/**
 * Serves loading and editing alike: takeReply looks only at task, while read uses the other two
 * fields as well.
 */
interface TaskReply extends Reply {
  task?: Task
  comments?: TaskComment[] | null
  /** How many comments the task has. */
  count?: number
}

const link = '#/system/users/id/'

function people<T>(entries: Record<string, T> | undefined, nameOf: (person: T) => string | undefined) {
  // An empty array makes flatMap drop a person without a name, so no separator is left behind. If
  // nobody remains, the text for an empty list is shown.
  const links = Object.entries(entries ?? {}).flatMap(([id, person]) =>
    nameOf(person) ? html`<a class="text-nowrap" href="${link}${id}">${nameOf(person)}</a>` : [],
  )
  return links.length ? html`${join(links, '; ')}` : html`<i>- нет -</i>`
}

/**
 * A reply without a task can't tell what the task looks like now, so the record is loaded again.
 */
const takeReply = ({ task }: TaskReply, card: Card<DiscussedTask>) =>
  task ? card.change(task) : card.reload()

async function changeState(
  { id }: Task,
  { status, question }: Step,
  card: Card<DiscussedTask>,
): Promise<void> {
  const reply = await askAndSend({
    icon: 'question',
    title: question,
    yes: 'Да',
    send: () => post<TaskReply>('system/tasks/edit', { id, status }),
  })
  // Without a reply there is nothing to show, and the card stays as it is.
  if (reply) takeReply(reply, card)
}

const taskPage = recordPage<DiscussedTask>({
  path: 'system/tasks/info',
  read({ task, comments, count = 0 }: TaskReply) {
    // comments may be null, which a default value in the parameter would let through. With a count
    // of 12 and 5 comments hasMore becomes true; with 5 and 5 it is false.
    const shown = comments || []
    return task && { ...task, comments: shown, hasMore: count > shown.length }
  },
  missing: { text: 'Задача не найдена', stay: 'after dialog', onFailure: true, goTo: tasksPage },
  id: 'taskInfo',
  name: 'Задача',
  icon: 'fas fa-list-check',
  crumbs: [
    { a: '#/system', n: 'Компания' },
    { a: tasksPage, n: 'Мои задачи' },
  ],
  title: ({ title }) => title,
  crumb: ({ id }) => `ЗАДАЧА №: ${id}`,
  status: ({ status }) => statuses.get(status),
  // The user's id is made a number because stepsFor compares it strictly. Each step's icon is that
  // of the status it leads to, not of the present one.
  actions: (task, card) => [
    html`<button type="button" class="btn btn-secondary" @click=${() => taskForm.open(task.id, { onSaved: (reply) => takeReply(reply, card) })}>
      <i class="fas fa-pen" aria-hidden="true"></i> Изменить
    </button>`,
    stepsFor(Number(session.user.id), task).map(
      (step) => html`<button
        type="button"
        class="btn ${step.isMain ? 'btn-primary' : 'btn-secondary'}"
        title=${step.tip}
        @click=${() => changeState(task, step, card)}
      ><i class=${statuses.get(step.status)?.icon} aria-hidden="true"></i> ${step.label}</button>`,
    ),
  ],
  facts: [
    fact.code('priority', 'Приоритет', priorities),
    fact.custom('deadline', 'Срок', ({ deadline }) => fromDB(deadline, 'd.m.Y H:i')),
    fact.reference('whoadd', 'Постановщик', { link }),
    fact.reference('executor', 'Исполнитель', { link }),
    fact.custom('executors', 'Со-исполнители', ({ executors }) => people(executors, formatName)),
    fact.custom('observed', 'Наблюдатели', ({ observed }) => people(observed, ({ title }) => title)),
  ],
  // The description is markup, so it passes through sanitised on its way into the page; an empty
  // one gives way to a short notice.
  aside: ({ id, description, ufiles }) =>
    panel(
      { id: 'taskDescription', title: 'Описание' },
      description
        ? html`<div class="post-text mb-2">${sanitised(description, { pictures: true })}</div>`
        : emptyState('Без описания'),
      fileButtons('system/tasks/download', id, ufiles),
    ),
  content: timeline,
})

export default {
  ...taskPage,
  // Without an id there is no task to load. replace keeps that address out of the history, so Back
  // doesn't lead to it again. The member must stand after the spread to override taskPage's own
  // enter.
  enter: (visit, page) => (visit.params.id ? taskPage.enter?.(visit, page) : location.replace(tasksPage)),
} satisfies Page
