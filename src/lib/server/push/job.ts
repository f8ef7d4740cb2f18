import type { ProgressView } from '../../dialog/notice.ts'
import { Visit } from '../../visit.ts'
import { RequestFailure } from '../request.ts'
import { channelRestored, type PushHandler, type PushMessage, pushed } from './push.ts'

/** What one push message says about a job. */
export interface JobReport<R> {
  title?: string
  message?: string
  /** The share done, in percent. */
  percent?: number
  /** The job has failed; the message says why. */
  failed?: boolean
  /** Something went wrong, but the job may still bring its result. */
  problem?: string
  /** What the job has ended with. */
  result?: R
}

export interface JobKind<M, R> {
  command: string
  /** The job's id in a message. Without it the id is the rest of the command's name. */
  id?: (message: M) => unknown
  read: (message: M) => JobReport<R>
}

export interface JobOptions<R, View extends ProgressView> {
  /** Makes what shows the progress, once the job has begun. */
  show?: () => View
  /** What follows the end while the progress is still shown, such as the download of the result. */
  finish?: (result: R, view?: View) => unknown
  /** The page that the job belongs to: after it has been left nothing more is shown, and the job never settles. */
  visit?: Visit
}

const mostKept = 100

/** Shown until the next message of the job. */
const mayHaveEnded =
  'Связь прерывалась. Если дальше ничего не происходит, обновите страницу и проверьте, чем всё закончилось'

/**
 * A long job of the server: a request starts it and gives its id, pushes report on it. Messages that overtake the
 * reply are kept until the id is known; those of other jobs are ignored. Gives the function that follows one job
 * to its end: its result, or nothing when it failed, which has been shown then.
 */
export function serverJob<M, R>({ command, id, read }: JobKind<M & PushMessage, R>) {
  const running = new Map<string, (message: M & PushMessage) => void>()
  let early: { job: string; message: M & PushMessage }[] = []

  function jobOf(message: M & PushMessage): string | undefined {
    if (id) return message.cmd === command ? String(id(message)) : undefined
    return message.cmd.startsWith(command) ? message.cmd.slice(command.length) : undefined
  }

  function take(message: M & PushMessage) {
    const job = jobOf(message)
    if (job === undefined) return
    const report = running.get(job)
    if (report) report(message)
    else early = [...early, { job, message }].slice(-mostKept)
  }
  const follower: PushHandler = take
  pushed.on(follower)

  return async function follow<View extends ProgressView>(
    started: unknown,
    { show, finish, visit }: JobOptions<R, View> = {},
  ): Promise<R | undefined> {
    const during = <T>(work: Promise<T>) => (visit ? visit.keep(work) : work)
    const job = String((await during(Promise.resolve(started))) ?? '')
    if (!job) throw notStarted()
    const view = show?.()
    const following = visit?.inner() ?? new Visit()
    channelRestored.on((wasBroken) => wasBroken && view?.message(mayHaveEnded), following)

    const end = new Promise<R | undefined>((resolve) => {
      running.set(job, (message) => {
        const { title, message: text, percent, failed, problem, result } = read(message)
        if (title !== undefined) view?.title(title)
        if (text !== undefined) view?.message(text)
        if (percent !== undefined) view?.percent(percent)
        if (problem) view?.fail(problem)
        if (failed) view?.fail(text ?? '')
        if (!failed && result === undefined) return
        running.delete(job)
        following.end()
        resolve(failed ? undefined : result)
      })
    })
    visit?.onEnd(() => running.delete(job) && view?.close())
    const kept = early.filter((one) => one.job === job)
    early = early.filter((one) => one.job !== job)
    for (const { message } of kept) running.get(job)?.(message)

    const result = await during(end)
    if (result === undefined) return undefined
    await finish?.(result, view)
    view?.done()
    return result
  }
}

const notStarted = () =>
  new RequestFailure(200, '', {
    error: true,
    title: 'Что-то пошло не так...',
    mess: 'Обновите страницу и повторите попытку',
  })
