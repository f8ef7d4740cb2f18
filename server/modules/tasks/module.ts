import {
  type Call,
  date,
  defineModule,
  entity,
  type Firm,
  noRight,
  now,
  number,
  numberOf,
  type RecordOf,
  Refusal,
  reference,
  references,
  takes,
  text,
} from '#server/authoring.ts'
import { demandName } from '../company/names.ts'
import { sampleComments, sampleTasks } from './samples.ts'

const Status = { paused: 0, returned: 1, inWork: 2, onReview: 7, done: 9 }
const staff = 'system/users'
const firstComments = 5

const fields = {
  title: text(),
  description: text(),
  status: number(),
  priority: number(),
  viewed: number(),
  deadline: date(),
  whoadd: reference(staff), // the author
  executor: reference(staff),
  executors: references(staff),
  observed: references(staff),
  comment: text(),
}

type Task = RecordOf<typeof fields>

const executes = (task: Task, uid: number) => task.executor === uid || task.executors.includes(uid)
const reviews = (task: Task, uid: number) => task.whoadd === uid || task.observed.includes(uid)

function mayMove(task: Task, to: number, uid: number): boolean {
  if (task.status === Status.onReview)
    return to === Status.done ? task.whoadd === uid : to === Status.returned && reviews(task, uid)
  if (task.status === Status.done || !executes(task, uid)) return false
  return task.status === Status.inWork ? [Status.paused, Status.onReview].includes(to) : to === Status.inWork
}

const personOf = (firm: Firm, id: number) => {
  const { fname = '', name = '', oname = '', ava = '' } = firm.table(staff).find(id) ?? { id }
  return { fname, name, oname, ava }
}

function taskRecord(firm: Firm, task: Task): object {
  return {
    ...firm.table('system/tasks').shown(task.id),
    executors: Object.fromEntries(task.executors.map((id) => [id, personOf(firm, id)])),
    observed: Object.fromEntries(task.observed.map((id) => [id, { title: firm.captionOf(staff, id) }])),
  }
}

const tasks = entity({
  path: 'system/tasks',
  actions: { list: 'rows', add: true, edit: 'formIfMultipart', download: true },
  fields,
  attachments: true,
  scopes: {
    list: (task, list, { uid }) =>
      (executes(task, uid) || reviews(task, uid)) && (task.status === Status.done) === (list === 'done'),
  },
  initially: ({ uid }) => ({ whoadd: uid, executor: uid }),
  check(task, call) {
    demandName({ name: task.title }, 'title')
    if (!task.executor)
      throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите исполнителя', field: 'executor' })
    const before = task.id ? ownTask(call, task.id) : undefined
    if (before && before.status !== task.status && !mayMove(before, task.status, call.uid))
      throw new Refusal(200, { title: 'Статус не изменён', mess: 'Этот шаг сейчас недоступен' })
  },
  saved: (task, call) => tellCounts(task, call),
  savedReply: (task, { firm, fields: sent }) => ({
    task: taskRecord(firm, task),
    ...(sent.id && { edit: true }),
  }),
  samples: sampleTasks,
})

function ownTask({ firm, uid }: Pick<Call, 'firm' | 'uid'>, id: number): Task | undefined {
  const task = firm.table(tasks).find(id)
  if (task && !executes(task, uid) && !reviews(task, uid)) throw noRight('Вы не участвуете в этой задаче')
  return task
}

function openCount(firm: Firm, uid: number): number {
  return [...firm.table(tasks)].filter((task) => task.status < Status.onReview && executes(task, uid)).length
}

function tellCounts({ executor, executors }: Task, { firm, push }: Call): void {
  for (const uid of [executor, ...executors]) push({ cmd: 'myTasks', count: openCount(firm, uid) }, uid)
}

const comments = entity({
  path: 'system/tasks/comments',
  actions: { add: true, download: true },
  paths: { add: 'system/tasks/comment_add', download: 'system/tasks/comment_download' },
  fields: { tid: reference('system/tasks'), uid: reference(staff), description: text(), created_at: date() },
  attachments: true,
  initially: ({ uid }) => ({ uid, created_at: now() }),
  check({ tid, description }, call) {
    if (!ownTask(call, tid)) throw new Refusal(404, { title: 'Задача не найдена' })
    if (!description.replaceAll(/<[^>]*>/g, '').trim() && !call.fields.tmpFile)
      throw new Refusal(200, { title: 'Ошибка', mess: 'Напишите комментарий' })
  },
  savedReply: (comment, { firm }) => ({ rows: [commentRecord(firm, comment)] }),
  samples: sampleComments,
})

function commentRecord(firm: Firm, { id, uid }: { id: number; uid: number }): object {
  return { ...firm.table('system/tasks/comments').shown(id), ...personOf(firm, uid) }
}

const newestFirst = (firm: Firm, tid: number) => firm.table(comments).pointingAt('tid', tid).toReversed()

export default defineModule({
  entities: [tasks, comments],
  everybodyMay: 'all',
  session: ({ firm, uid }) => ({ sets: { badges: { my_tasks: openCount(firm, uid) } } }),
  handlers: {
    'system/tasks/info': takes(['id'], (call) => {
      const { firm, uid } = call
      const task = ownTask(call, numberOf(call.fields.id))
      if (!task) return {}
      if (!task.viewed && executes(task, uid)) firm.table(tasks).change(task.id, { viewed: 1 })
      const all = newestFirst(firm, task.id)
      const first = all.slice(0, firstComments).map((comment) => commentRecord(firm, comment))
      return { task: taskRecord(firm, task), comments: first, count: all.length }
    }),
    'system/tasks/comment_list': takes(['tid', 'last', 'startRow', 'endRow'], (call) => {
      const { fields: asked, firm } = call
      const tid = ownTask(call, numberOf(asked.tid))?.id ?? 0
      const older = newestFirst(firm, tid).filter(({ id }) => id < numberOf(asked.last))
      const rows = older.slice(numberOf(asked.startRow), numberOf(asked.endRow))
      return { rows: rows.map((comment) => commentRecord(firm, comment)), recordsFiltered: older.length }
    }),
  },
})
