import type { ProgressView } from '../../dialog/notice.ts'
import { Visit } from '../../visit.ts'
import { RequestFailure } from '../request.ts'
import { channelRestored, type PushHandler, type PushMessage, pushed } from './push.ts'

/** What one push message reports of a job. */
export interface JobReport<R> {
  title?: string
  message?: string
  /** In percent. */
  percent?: number
  /** The job has failed; `message` says why. */
  failed?: boolean
  /** Something went wrong, but the job may still give its result. */
  problem?: string
  /** The job's result, with which it ends. */
  result?: R
}

export interface JobKind<M, R> {
  command: string
  /** Reads the job's id from a message. Without it the id is the end of the command's name. */
  id?: (message: M) => unknown
  read: (message: M) => JobReport<R>
}

export interface JobOptions<R, View extends ProgressView> {
  /** Creates the progress view, once the job has started. */
  show?: () => View
  /** Runs at the end, before the progress view closes, for example to download the result. */
  finish?: (result: R, view?: View) => unknown
  /** The page that the job belongs to. After it was left nothing more is shown, and the promise never settles. */
  visit?: Visit
}

const mostKept = 100

/** Shown until the job's next message. */
const mayHaveEnded =
  'Связь прерывалась. Если дальше ничего не происходит, обновите страницу и проверьте, чем всё закончилось'

/**
 * A long job of the server: a request starts it and returns its id, and pushes report on it. The returned function
 * follows one job to its end. It gives the result, or nothing when the job failed, which the user has been told.
 * Messages may arrive before the id is known, so they are kept.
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
