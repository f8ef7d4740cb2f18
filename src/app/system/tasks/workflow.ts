/*
 * Decides which status changes a user is offered, from the task's status and the user's part in
 * it. The steps are fixed objects; the card makes each a button, asks its question and then sends
 * its status.
 */
import { Status, type Task } from './task.ts'

export interface Step {
  status: number
  label: string
  tip: string
  question: string
  /** It brings the task forward. */
  isMain?: boolean
}

const take: Step = {
  status: Status.inWork,
  label: 'Взять в работу',
  tip: 'Приступить к выполнению задачи',
  question: 'Вы приступили к задаче?',
  isMain: true,
}
const pause: Step = {
  status: Status.paused,
  label: 'Приостановить',
  tip: 'Пометить задачу как приостановленную',
  question: 'Вы хотите приостановить задачу?',
}
const handIn: Step = {
  status: Status.onReview,
  label: 'Задача выполнена',
  tip: 'Отправить зачаду на проверку',
  question: 'Вы хотите отправить задачу на проверку?',
  isMain: true,
}
const accept: Step = {
  status: Status.done,
  label: 'Принять',
  tip: 'Поменить задачу как принятую',
  question: 'Вы принимаете работу?',
  isMain: true,
}
const sendBack: Step = {
  status: Status.returned,
  label: 'Вернуть',
  tip: 'Вернуть на доработку',
  question: 'Вернуть задачу на доработку?',
}

type Roles = Pick<Task, 'status' | 'whoadd' | 'executor' | 'executors' | 'observed'>

/** What a user may do with a task now. */
export function stepsFor(uid: number, { status, whoadd, executor, executors, observed }: Roles): Step[] {
  // Number() evens out ids that arrive as text. Co-executors get the same steps as the executor.
  const isExecutor = Number(executor) === uid || isListed(uid, executors)
  switch (Number(status)) {
    case Status.paused:
    case Status.returned:
      return isExecutor ? [take] : []
    case Status.inWork:
      return isExecutor ? [pause, handIn] : []
    case Status.onReview:
      // The author is tested first, so one who is also an observer gets both steps and not just
      // sendBack.
      if (Number(whoadd) === uid) return [accept, sendBack]
      return isListed(uid, observed) ? [sendBack] : []
    default:
      // A finished task offers nothing, and neither does an unknown status.
      return []
  }
}

/**
 * hasOwn turns uid into a key, so 3 finds '3'. A missing list counts as empty.
 */
const isListed = (uid: number, people?: object) => Object.hasOwn(people ?? {}, uid)
