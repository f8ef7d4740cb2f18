/*
 * Checks that a followed job reacts to its own messages in the right order. Messages are told
 * straight to the shared `pushed` signal, so no socket is needed, and a fake progress view writes
 * down its calls as lines of text. Messages of a job that nobody follows stay kept between tests,
 * so each test takes ids of its own.
 */
import { expect, test } from '@playwright/test'
import type { ProgressView } from '../../dialog/notice.ts'
import { Visit } from '../../visit.ts'
import { serverJob } from './job.ts'
import { channelRestored, type PushMessage, pushed } from './push.ts'

function shown() {
  const lines: string[] = []
  // Only undefined is dropped: `done()` gives the line `done`, while a percent of 0 would still
  // give `percent 0`.
  const say = (what: string) => (value?: string | number) =>
    void lines.push([what, value].filter((one) => one !== undefined).join(' '))
  const view: ProgressView = {
    title: say('title'),
    message: say('message'),
    percent: say('percent'),
    fail: say('fail'),
    done: say('done'),
    close: say('close'),
  }
  return { lines, show: () => view }
}

const report = (...messages: PushMessage[]) => messages.forEach(pushed.tell)

interface Print {
  sid: number
  text?: string
  proc?: number
  error?: boolean
  finish?: string
}

const print = serverJob({
  command: 'print',
  id: ({ sid }: Print) => sid,
  read: ({ text, proc, error, finish }) => ({ message: text, percent: proc, failed: error, result: finish }),
})

test('a job hears its own messages, those before the reply too', async () => {
  const { lines, show } = shown()
  report({ cmd: 'print', sid: 7, proc: 10 }, { cmd: 'print', sid: 8, proc: 99 }, { cmd: 'other', sid: 7 })
  // The id comes as a string and the messages carry a number; both are compared as strings.
  const end = print(Promise.resolve('7'), { show, finish: (file) => lines.push(`load ${file}`) })
  await Promise.resolve()
  report({ cmd: 'print', sid: 8, finish: 'foreign.pdf' })
  setTimeout(() => report({ cmd: 'print', sid: 7, text: 'Готово', finish: 'own.pdf' }))
  expect(await end).toBe('own.pdf')
  expect(lines).toEqual(['percent 10', 'message Готово', 'load own.pdf', 'done'])
})

test('a failed job shows why and gives nothing; one that never began is a failure', async () => {
  const { lines, show } = shown()
  report({ cmd: 'print', sid: 9, text: 'Нет бумаги', error: true })
  expect(await print(9, { show })).toBeUndefined()
  // The text appears twice because a failed report goes to `message` first and then to `fail`.
  // Without a result `done` is not reached.
  expect(lines).toEqual(['message Нет бумаги', 'fail Нет бумаги'])
  await expect(print(undefined)).rejects.toThrow('Обновите страницу')
})

test('a job whose end may have been missed says so, until its next message', async () => {
  const { lines, show } = shown()
  const end = print(10, { show })
  // The job listens to `channelRestored` only after it has awaited its id, so it needs a turn
  // first.
  await new Promise((resolve) => setTimeout(resolve))
  for (const wasBroken of [false, true]) channelRestored.tell(wasBroken)
  report({ cmd: 'print', sid: 10, text: 'Готово', finish: 'own.pdf' })
  await end
  // The job's inner visit has ended by now, so no second warning is added.
  channelRestored.tell(true)
  expect(lines).toEqual([expect.stringContaining('Связь прерывалась'), 'message Готово', 'done'])
})

test('the id may stand in the command, and a job may belong to a page', async () => {
  const reports = serverJob({ command: 'Report_', read: ({ file }: { file?: string }) => ({ result: file }) })
  // Without `id` the rest of the command's name is the id: `Report_12` gives 12.
  report({ cmd: 'Report_12', file: 'год.xlsx' })
  expect(await reports(12)).toBe('год.xlsx')

  const { lines, show } = shown()
  const page = new Visit()
  reports(13, { show, visit: page }).then(() => lines.push('settled'))
  await new Promise((resolve) => setTimeout(resolve))
  page.end()
  report({ cmd: 'Report_13', file: 'поздно.xlsx' })
  await new Promise((resolve) => setTimeout(resolve))
  expect(lines).toEqual(['close'])
})
