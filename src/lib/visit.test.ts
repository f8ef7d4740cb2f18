/*
 * Checks that an ended visit silences its timers, listeners and promises, and that a newer request
 * for the same place replaces an older one.
 */
import { expect, test } from '@playwright/test'
import { Visit } from './visit.ts'

const soon = (milliseconds = 5) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

test('everything asynchronous ends with the visit', async () => {
  const visit = new Visit()
  const happened: string[] = []
  const target = new EventTarget()
  visit.after(1, () => happened.push('timer'))
  visit.every(1, () => happened.push('repeated'))
  visit.on(target, 'change', () => happened.push('event'))
  visit.keep(soon()).then(() => happened.push('reply'))
  visit.inner().after(1, () => happened.push('dialog'))

  // Runs in the same turn as the registrations, before a timer can fire. The inner visit ends
  // along with it.
  visit.end()
  target.dispatchEvent(new Event('change'))
  // On an ended visit this sets no timer.
  visit.after(1, () => happened.push('late timer'))
  await soon(20)

  expect(happened).toEqual([])
})

test('of several requests for one place only the latest settles', async () => {
  const visit = new Visit()
  const drawn: string[] = []
  const ask = (text: string, milliseconds: number) =>
    visit.latest('search', soon(milliseconds)).then(() => drawn.push(text))
  ask('ли', 20)
  ask('лифт', 5)
  visit.latest('badges', soon(1)).then(() => drawn.push('another place'))
  await soon(40)

  // The 20 ms reply comes last but has lost its turn to the later request; the badges have a turn
  // of their own.
  expect(drawn).toEqual(['another place', 'лифт'])
})
