/*
 * Pins down what is sent to the server's parser and how much of its answer is accepted as a place.
 */
import { expect, test } from '@playwright/test'
import { foundPlace, normalised, type Parsed } from './rules.ts'

test('a message is taken apart for the parser', () => {
  // The hyphen becomes a space before numbers are set apart, so `12-3` ends as `12 3`. Runs of
  // spaces shrink to one, but the ends aren't trimmed.
  const cases = [
    ['ул.Ленина,12-3 (кв.5)', 'ул . Ленина , 12 3 кв . 5 '],
    ['ЖК "Маяк"\r\n\t<b>стоит</b>!', "ЖК 'Маяк' b стоит / b ! "],
    ['5этаж: 50%~^`&\\?', ' 5 этаж 50 \\ ? '],
  ] as const
  for (const [message, sent] of cases) expect(normalised(message)).toBe(sent)
})

test('a level counts only with an id, a text and the level above it', () => {
  const more = { address: 'Лесная, 1', front: '2', elevator: 'Пассажирский' }
  // Entrance 0 drops lift 9 as well, and a missing text ends the place just as a zero id does.
  const cases: [Parsed, string[]][] = [
    [{ info: { address: 4, front: 2, elevator: 9 }, more }, ['4', '2', '9']],
    [{ info: { address: 4, front: 0, elevator: 9 }, more }, ['4']],
    [{ info: { address: 0, front: 2, elevator: 9 }, more }, []],
    [{ info: { address: 4, front: 2 }, more: { address: 'Лесная, 1' } }, ['4']],
    [{ more }, []],
  ]
  for (const [reply, values] of cases) expect(foundPlace(reply).map((pick) => pick?.value)).toEqual(values)
})
