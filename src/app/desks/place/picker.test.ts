/*
 * Tests the place picker against a pretend server whose replies stay pending until a test releases
 * them. This lets the tests settle replies late or out of order and see which still count. The
 * last group runs sequences of calls, guesses and choices, and compares the places that remain.
 */
import { expect, test } from '@playwright/test'
import { PlacePicker } from './picker.ts'
import { type Level, pick, type RequestsAtPlace, type Verdict } from './place.ts'

/**
 * The entrance has no check, so it never gets a verdict or a status line.
 */
const levels: Level[] = [
  { name: 'address_id', label: '', check: { onAgree: 'address', line: 'StatusAddress' } },
  { name: 'front', label: '' },
  { name: 'lift', label: '', check: { onAgree: 'elevator', line: 'StatusElevator' } },
]

/** A picker whose server answers when the test says so. */
function picker() {
  // Keyed by question and id, as in `elevator 7`; asking the same again replaces the earlier
  // resolver.
  const waiting = new Map<string, (reply: Verdict & RequestsAtPlace) => void>()
  const asked = (what: string) => new Promise<Verdict & RequestsAtPlace>((done) => waiting.set(what, done))
  const place = new PlacePicker(levels, {
    check: (onAgree, id) => asked(`${onAgree} ${id}`),
    requestsAt: (id) => asked(`requests ${id}`),
    changed() {},
    isSearching: () => false,
  })
  // Resolving queues the picker's own handler before the awaiting test resumes, so the reply is
  // already noted when `await answer(...)` returns. A question that was never asked makes it
  // reject.
  const answer = async (what: string, reply: Verdict & RequestsAtPlace) => waiting.get(what)!(reply)
  return { place, answer, waiting }
}

test('a choice empties the levels below it and keeps those above with their marks', async () => {
  const { place, answer } = picker()
  place.choose([pick(1), pick(2), pick(3)])
  await answer('address 1', { ok: false, mess: 'Снят' })
  expect(place.next).toBeUndefined()

  // Choosing from level 1 keeps the address object with its verdict and drops lift 3, so the lift
  // is next again.
  place.choose([pick(4)], { from: 1 })
  expect([0, 1, 2].map((level) => place.at(level)?.value)).toEqual(['1', '4', undefined])
  expect([place.next?.name, place.status('StatusAddress')]).toEqual(['lift', ['Снят']])
})

// A reply is written to the choice that asked for it. Lift 7 is no longer in the place when its
// replies come, so they stay unseen, while the address's verdict lands on the address alone.
test('replies about an earlier choice change nothing, and a late mark of the address spares that of the lift', async () => {
  const { place, answer } = picker()
  place.choose([pick(1), pick(1), pick(7)])
  place.choose([pick(8)], { from: 2 })
  await answer('elevator 8', { ok: true })
  await answer('requests 8', { list: [] })
  await answer('elevator 7', { ok: false, mess: 'Снят' })
  await answer('requests 7', { comment: 'Другой лифт' })
  await answer('address 1', { ok: true })
  expect([place.at(2)?.verdict, place.requests, place.status('StatusElevator')]).toEqual([
    { ok: true },
    { list: [] },
    [],
  ])
})

// An empty comment falls back to the verdict's message; any other comment takes its place.
for (const [comment, shown] of [
  ['', 'Снят'],
  ['Ключ у консьержа', 'Ключ у консьержа'],
])
  test(`an unserved lift with the comment "${comment}" says "${shown}"`, async () => {
    const { place, answer } = picker()
    place.choose([pick(7)], { from: 2 })
    await answer('elevator 7', { ok: false, mess: 'Снят' })
    await answer('requests 7', { comment })
    expect(place.status('StatusElevator')).toEqual([shown])
  })

// `pick(0)` is undefined, so the entrance stays empty and asks nothing, while the lift is still
// checked.
test('an address may be taken on trust', () => {
  const { place, waiting } = picker()
  place.choose([pick(1), pick(0), pick(7)], { checksAddress: false })
  expect([...waiting.keys()]).toEqual(['elevator 7', 'requests 7'])
})

const house = (place: PlacePicker) => place.choose([pick(1)])
const entrance = (place: PlacePicker) => place.choose([pick(2)], { from: 1 })
const named = (place: PlacePicker) => Object.assign(place, { isNamed: true })
const told =
  (...ids: number[]) =>
  (place: PlacePicker) =>
    place.take(ids.map((id) => pick(id)))
/**
 * Without ids the picks are empty, which stands for a number with no known house.
 */
const guessed =
  (...ids: number[]) =>
  (place: PlacePicker) =>
    place.guess(ids.map((id) => pick(id)))

// Each row holds its steps in order and the values left afterwards, with empty levels omitted.
// Only `house` and `entrance` count as the dispatcher's own choices: any of them stops a guess,
// but only an own house stops a call.
for (const [what, steps, expected] of [
  ['the next guess replaces a guess', [guessed(7, 1), guessed(8)], ['8']],
  ['a corrected number without a house takes the guess back', [guessed(7), guessed()], []],
  [
    'no guess replaces what is chosen, not even in a guessed house',
    [guessed(7), entrance, guessed(8)],
    ['7', '2'],
  ],
  ['no guess is made once the caller has named a place', [named, guessed(7)], []],
  ['a call replaces a guessed house as a whole', [guessed(7), entrance, told(8)], ['8']],
  ['a call leaves a chosen house', [house, told(8, 1, 9)], ['1']],
  [
    'a call that names the same house again leaves the entrance chosen there',
    [told(7), entrance, told(7)],
    ['7', '2'],
  ],
  ['a lift that the server does not know takes a guess away', [guessed(7), told()], []],
] as const)
  test(what, () => {
    const { place } = picker()
    for (const step of steps) step(place)
    expect([0, 1, 2].flatMap((level) => place.at(level)?.value ?? [])).toEqual(expected)
  })
