import type { PushMessage } from './definition/definitions.ts'

/** A scripted long job of the server. */
export interface Job {
  /** The reply to the starting request, with the job's id. */
  reply(id: number): object
  /** The push messages that report on it, in this order. */
  reports(id: number): PushMessage[]
  /** Milliseconds between two reports. */
  pace?: number
  /** How many of them are sent before the reply. */
  early?: number
}

let lastId = 1000

export async function runJob(job: Job, push: (message: PushMessage) => void): Promise<object> {
  const id = ++lastId
  const reports = job.reports(id)
  const { pace = 400, early = 0 } = job
  for (const report of reports.splice(0, early)) push(report)
  if (early) await wait(pace)
  reportLater()
  return job.reply(id)

  async function reportLater() {
    for (const report of reports) {
      await wait(pace)
      push(report)
    }
  }
}

const wait = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds).unref())
