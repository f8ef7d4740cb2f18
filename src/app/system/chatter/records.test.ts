/*
 * Checks the pure functions over chat messages: the visitor's name, the arrival of one message and
 * the merging of loaded history.
 */
import { expect, test } from '@playwright/test'
import { type Message, visitorName, withHistory, withMessage } from './records.ts'

const stored = (...ids: number[]): Message[] => ids.map((id) => ({ id }))
/**
 * A message written here has an `echo_id` but no `id`; `copy` is the same message as history gives
 * it, with an `id` and no `echo_id`.
 */
const own = (delivery: Message['delivery']): Message => ({ content: 'Да', echo_id: 'ab', delivery })
const copy = { id: 5, content: 'Да', message_type: 1 }
const echoed = { ...copy, echo_id: 'ab' }

// A hyphen and a double space both count as one break, and letters after the first keep their
// case, so 'eF' becomes 'EF'.
test('the words of a visitor’s name are capitalised', () => {
  expect(visitorName({ id: 1, meta: { sender: { name: 'ab-cd  eF' } } })).toBe('Ab Cd EF')
  expect(visitorName({ id: 1 })).toBe('')
})

// In the fourth case the arrival matches one entry by `id` and the other by `echo_id`, so both
// collapse into one.
test('a message is shown once', () => {
  const cases: [shown: Message[], arrived: Message, result: Message[]][] = [
    [stored(1), { id: 2 }, stored(1, 2)],
    [stored(1, 2), { id: 1 }, stored(1, 2)],
    [[own('failed'), { id: 4 }], echoed, [echoed, { id: 4 }]],
    [[copy, own('sending')], echoed, [echoed]],
    [[own('sent')], copy, [own('sent'), copy]],
  ]
  for (const [shown, arrived, result] of cases) expect(withMessage(shown, arrived)).toEqual(result)
})

// In the last case the copy was already shown, so it can't account for the sent message with the
// same text, which stays as a second one.
test('loaded messages find their place among those that are shown', () => {
  const cases: [shown: Message[], history: Message[], result: Message[]][] = [
    [stored(3, 4), stored(1, 2, 3), stored(1, 2, 3, 4)],
    [stored(1, 2), stored(2, 3), stored(1, 2, 3)],
    [[own('sent')], [copy], [copy]],
    [[own('failed')], [copy], [copy, own('failed')]],
    [[copy, own('sent')], [copy], [copy, own('sent')]],
  ]
  for (const [shown, history, result] of cases) expect(withHistory(shown, history)).toEqual(result)
})
