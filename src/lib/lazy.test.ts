/*
 * Runs `lazy` against an in-memory file whose loader fails once, to check the retry and the order
 * of calls.
 */
import { expect, test } from '@playwright/test'
import { LoadFailure, lazy } from './lazy.ts'

test('a file loads on the first call, again after a failure, and calls keep their order', async () => {
  const calls: string[] = []
  let loads = 0
  const file = {
    add: (id: number) => calls.push(`add ${id}`),
    edit: (id: number) => calls.push(`edit ${id}`),
  }
  const { add, edit } = lazy(
    async () => {
      if (++loads === 1) throw new TypeError('offline')
      return file
    },
    'add',
    'edit',
  )
  expect(loads).toBe(0)

  await expect(add(1)).rejects.toThrow(LoadFailure)
  // `push` returns the new length, so 1, 2, 3 also proves that the rejected `add(1)` left nothing
  // in `calls`.
  expect(await Promise.all([add(2), edit(2), add(3)])).toEqual([1, 2, 3])
  expect(calls).toEqual(['add 2', 'edit 2', 'add 3'])
  expect(loads).toBe(2)
})
