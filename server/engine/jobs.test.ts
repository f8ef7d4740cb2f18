/*
 * Checks that a job's reply comes after exactly `early` reports, and that the remaining ones still
 * follow.
 */
import { expect, test } from '@playwright/test'
import { runJob } from './jobs.ts'

const job = {
  reply: (id: number) => ({ id }),
  reports: (id: number) => ['10%', '50%', 'готово'].map((state) => ({ cmd: 'import', id, state })),
  pace: 5,
}

for (const early of [0, 2])
  test(`a job answers after ${early} of its reports, and then sends the rest`, async () => {
    const events: unknown[] = []
    const reply = await runJob({ ...job, early }, ({ state }) => events.push(state))
    // Marks the moment of the reply: with `early` 2 the list is now two reports and the mark, and
    // `готово` arrives later.
    events.splice(early, 0, 'ответ')
    expect(reply).toEqual({ id: expect.any(Number) })
    expect(events).toHaveLength(early + 1)
    await expect.poll(() => events).toEqual(['10%', '50%', 'готово'].toSpliced(early, 0, 'ответ'))
  })
