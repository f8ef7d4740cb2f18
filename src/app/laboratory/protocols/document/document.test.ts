/*
 * Checks how a document's blocks are read and replaced: the accessor that ties an older key to the
 * present one, the fallback for lists and empty blocks, and the reset of a table by a main
 * parameter. The first two tests compare the document after a trip through JSON, because what
 * counts there is the saved form.
 */
import { expect, test } from '@playwright/test'
import { blockOf, type TestDocument, takeOlderKey } from './document.ts'
import { chooseParameter } from './main-parameters.ts'

const saved = (document: TestDocument) => JSON.parse(JSON.stringify(document))

test('an older key is taken once, and a replaced block is saved under both keys', () => {
  const document: TestDocument = { tab3: { 1: true }, visualelka: { 1: false }, unknown: [1] }
  takeOlderKey(document, 'visualelka', 'tab3')
  expect(document.visualelka).toEqual({ 1: true })
  // The getter under `tab3` must follow this new block; a value copied once would still save { 1:
  // true }.
  document.visualelka = { 2: true }
  expect(saved(document)).toEqual({ tab3: { 2: true }, visualelka: { 2: true }, unknown: [1] })
})

test('other documents get no older key, and an empty older block wipes nothing', () => {
  const [plain, emptied]: TestDocument[] = [{ pribors: { 1: true } }, { tab1: [], pribors: { 1: true } }]
  for (const document of [plain!, emptied!]) takeOlderKey(document, 'pribors', 'tab1')
  expect(saved(plain!)).toEqual({ pribors: { 1: true } })
  expect(saved(emptied!)).toEqual({ tab1: { 1: true }, pribors: { 1: true } })
})

test('a table that was stored as a list keeps its entries; only an empty list counts as missing', () => {
  const document: TestDocument = { tab2: JSON.parse('[null, 2]'), fire: JSON.parse('[]') }
  expect(blockOf(document, {}, 'tab2')[1]).toBe(2)
  expect(blockOf(document, {}, 'fire')).toEqual({})
})

for (const [name, value, isAutoFilled, mark] of [
  ['"no" excludes the whole table', 1, true, 3],
  ['"yes" clears it, also when it stood already', 2, false, 0],
  ['"yes" with default marks makes it conform', 2, true, 1],
] as const)
  test(`firefighters: ${name}`, () => {
    // `fire` is already 2 here, so the cases with value 2 show that the reset runs without a
    // change. The mark in `sedentary` has to survive.
    const document: TestDocument = { main: { fire: 2 }, fire: { 5: 1, 6: 2 }, sedentary: { 7: 2 } }
    chooseParameter(document, 'fire', value, isAutoFilled)
    expect(document).toEqual({ main: { fire: value }, fire: { 5: mark, 6: mark }, sedentary: { 7: 2 } })
  })
