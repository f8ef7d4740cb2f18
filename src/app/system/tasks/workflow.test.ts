import { expect, test } from '@playwright/test'
import { stepsFor } from './workflow.ts'

const people = { whoadd: 1, executor: 2, executors: { 3: {} }, observed: { 4: {}, 1: {} } }

/** Status → the statuses offered to the author, the executor, a co-executor and an observer. */
const cases: [number, number[][]][] = [
  [0, [[], [2], [2], []]],
  [1, [[], [2], [2], []]],
  [2, [[], [0, 7], [0, 7], []]],
  [7, [[9, 1], [], [], [1]]],
  [9, [[], [], [], []]],
]

test('each role is offered its own steps', () => {
  for (const [status, offered] of cases)
    expect(
      [1, 2, 3, 4].map((uid) => stepsFor(uid, { ...people, status }).map((step) => step.status)),
      `status ${status}`,
    ).toEqual(offered)
})
