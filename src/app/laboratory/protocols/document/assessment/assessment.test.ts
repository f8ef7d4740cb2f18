/*
 * Runs the rules of the assessment documents on plain objects in memory: presets of marks,
 * outcomes of checks, items of the act, result texts, safety devices and metal states. Most tests
 * start from a fresh document whose checks have passed, change it through the same functions that
 * the pages' logic exports, and compare the tables and the act afterwards. Those functions change
 * the document in place, so within a test each step builds on the state that the previous one
 * left, and the order of the calls matters.
 */
import { expect, test } from '@playwright/test'
import type { TestDocument } from '../document.ts'
import { type ActItem, type AssessmentAct, actOf, itemsOf } from './act.ts'
import type { CheckTable } from './check-texts.ts'
import { checksOf, checkTables, completeChecks, followGear, setApplicable, setOutcome } from './checks.ts'
import { completeDevices, followLift, makerOf, type SafetyDevices } from './devices.ts'
import { changeItem, type Links } from './items.ts'
import { addElements, type MetalStates } from './metal.ts'
import { addPresets, type DocumentRequirement, presetOf, requirementsSlot, resetMarks } from './presets.ts'
import { completeResults, genRes } from './result-texts.ts'

/**
 * Ages are relative to the current year, so the threshold cases don't expire: 24 years here lies
 * just below it, and the cases with `year - 25` lie on its other side.
 */
const year = new Date().getFullYear()
/**
 * `stops` is text on purpose, as conditions have to compare by number. With `has_lp` 1 the
 * counterweight has no safety gear, as only 2 stands for it.
 */
const lift = { gost: 0, maindrive: 0, door: 0, has_lp: 1, ystart: year - 24, stops: '5', ltp: 7 }
const usual = { lift, isSwitchedOff: false, isAutoFilled: true }
const brake = checksOf('elv')[0]!

/**
 * Auto-filling sets every check to passed. Without a third argument the gear counts as present, so
 * the counterweight rows 2 and 4 of `safety` are filled too rather than null.
 */
function tested(): TestDocument {
  const document: TestDocument = { visualelka: { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true } }
  completeChecks(document, true)
  return document
}

/**
 * `marksOf` has to hand out the document's own object, because marks are written into it. An item
 * with another hint than 77 leads to visual item 0, a key that the table doesn't have, so nothing
 * is marked there.
 */
const linksOf = (document: TestDocument): Links => ({
  lift,
  marksOf: (tab) => (tab === 'requirements' ? document.requirements : undefined),
  visualItemOf: ({ val }) => (val === 77 ? 4 : 0),
})

/**
 * Each call makes a new object. Items are replaced by identity, so two items with equal fields
 * still count as two.
 */
const item = (fields: Partial<ActItem>): ActItem => ({
  ...{ val: 0, tab: 'requirements', tn: 1, tv: 5, crit: 1, days: 10, text: 'Износ' },
  ...fields,
})

test('presets follow the lift', () => {
  // Conditions, changes to the lift, expected mark: 3 is not applicable, 1 conforms. For `stops`
  // '5', `r` '1' and `val` '10' the difference is -5, which is not greater than 0, so the
  // requirement stays. A null field never fulfils a condition, although Number(null) would be less
  // than 10, and neither does an unknown relation such as 7.
  const cases: [Partial<DocumentRequirement>, object, number][] = [
    [{ n_25: 1 }, {}, 1],
    [{ n_25: 2 }, {}, 3],
    [{ n_25: 1 }, { ystart: year - 25 }, 3],
    [{ n_25: 2 }, { ystart: year - 25 }, 1],
    [{ n_25: 1 }, { ystart: null }, 3],
    [{ n_lp: 1 }, {}, 3],
    [{ n_lp: 1 }, { has_lp: '2' }, 1],
    [{ n_lp: 2 }, { has_lp: 2 }, 3],
    [{ n_other: [{ f: 'stops', r: 0, val: 5 }] }, {}, 3],
    [{ n_other: [{ f: 'stops', r: '1', val: '10' }] }, {}, 1],
    [{ n_other: [{ f: 'stops', r: 2, val: '10' }] }, {}, 3],
    [{ n_other: [{ f: 'gp', r: 2, val: 10 }] }, { gp: null }, 1],
    [{ n_other: [{ f: 'stops', r: 7, val: 5 }] }, {}, 1],
  ]
  for (const [conditions, other, mark] of cases) {
    const preset = presetOf(
      { id: 1, title: '', def: 1, ...conditions },
      { ...usual, lift: { ...lift, ...other } },
    )
    expect(preset, JSON.stringify([conditions, other])).toBe(mark)
  }
})

test('a withdrawn requirement gets no mark, and a failed one is never reset', () => {
  // The third one has status 1, which keeps it from being added. The failed mark 2 of the first
  // has to survive both calls.
  const requirements = [1, 2, 3].map((id) => ({ id, title: '', def: 1, status: Number(id === 3) }))
  const marks = { 1: 2 }
  addPresets(marks, requirements, { ...usual, isSwitchedOff: true })
  expect(marks).toEqual({ 1: 2, 2: 3 })
  resetMarks(marks, requirements, { ...usual, isAutoFilled: false })
  expect(marks).toEqual({ 1: 2, 2: 0 })
})

test('a small goods lift takes its slot whatever its drive', () => {
  const types = [{ id: '9', field: 'Malyy_gruzovoy' }]
  const slot = (ltp: number, maindrive: number) => requirementsSlot({ ltp, maindrive }, types, 1)
  // The type is looked up before the drive, and its id '9' matches the number 9. Only for other
  // types does the drive decide: 4 for hydraulic, else the electric slot that was passed in, 1.
  expect([slot(9, 0), slot(9, 1), slot(7, 1), slot(7, 0)]).toEqual([5, 5, 4, 1])
})

test('a source is failed while any item names it; an edit moves the mark, and the item to the end', () => {
  const document = { ...tested(), requirements: { 5: 0, 6: 3 }, metal: { 8: { 0: 0, 2: 0 } } }
  const change = (old?: ActItem, next?: ActItem) => changeItem(document, old, next, linksOf(document))
  const [first, second, moved] = [item({ val: 77 }), item({ val: 77 }), item({ tv: 6 })]
  change(undefined, first)
  change(undefined, second)
  // Requirement 5 and visual item 4 stay failed here, since `second` still names both; removing
  // that one clears them.
  change(first, moved)
  expect(itemsOf(document)).toEqual([second, moved])
  expect(document).toMatchObject({ requirements: { 5: 2, 6: 2 }, visualelka: { 4: false } })
  change(second)
  expect(document).toMatchObject({ requirements: { 5: 1, 6: 2 }, visualelka: { 4: true } })
  const other = item({ tv: 6 })
  change(undefined, other)
  document.requirements[6] = 3
  // The first removal leaves an item that names the requirement, the second leaves none. Neither
  // may touch the 3: a removed item never marks anew, and clearing applies only to a mark that is
  // still failed.
  for (const one of [moved, other]) {
    change(one)
    expect(document.requirements[6], 'changed by hand since').toBe(3)
  }
  const worn = item({ tab: 'metal', tv: 8, tp: 2 })
  change(undefined, worn)
  change(worn, { ...worn, tp: 0 })
  // The kind that the item has left goes from 3, defective, to 1, sound, and the new kind becomes
  // 3. These codes differ from those of the requirements, where 2 is failed.
  expect(document.metal[8]).toEqual({ 0: 3, 2: 1 })
})

/** Both results after they were built again. */
function results(document: TestDocument, of = lift) {
  for (const table of checkTables) genRes(document, table, of)
  const { res_ub, res_isp } = actOf(document)
  return [res_ub, res_isp]
}

const incomplete = 'Не все проверки пройдены.'

test('each result lists the items of its own table, and without any it is positive only when every check of both has passed', () => {
  const document = tested()
  const positive = [
    'В результате испытаний лифта, проведенных по ГОСТ Р 53783 – 2010, В.3.1.1, В.3.1.2 (приложение В) установлено, что лифт испытания выдержал.',
    'В результате проверки функционирования устройств безопасности лифта по ГОСТ Р 53783 – 2010, В.4.1.1 - В.4.1.3 (приложение В) выявлено, что устройства безопасности лифта функционируют в соответствии с установленными требованиями.',
  ]
  expect(results(document)).toEqual(positive)
  expect(results(document, { ...lift, gost: 1, maindrive: 1 })).toEqual([
    expect.stringContaining('ГОСТ 34583 – 2019, Е.3.1.3 (приложение Е)'),
    expect.stringContaining('ГОСТ 34583 – 2019, Е.4.1.1 - Е.4.1.3 (приложение Е)'),
  ])
  // A single check that is not assessed, in either table, takes the positive text from both
  // results.
  setOutcome(document, brake, 0)
  expect(results(document)).toEqual([incomplete, incomplete])
  setOutcome(document, brake, 1)
  // The failed checks belong to `safety`, so the first result lists them. The second has no items
  // of its own, yet it can't be positive while a check of the other table has failed.
  for (const check of checksOf('safety', 5).slice(0, 2)) setOutcome(document, check, 2)
  const [failed, other] = results(document)
  expect(other).toBe(incomplete)
  expect(failed?.slice(failed.indexOf('НЕ '))).toBe(
    'НЕ выдержал: \n\t— Буфер кабины не ограничивает перемещение кабины вниз;\n\t— Среднее ускорение кабины при посадке на буфер кабины превышает величину, установленную ГОСТ.',
  )
  // Emptying the list leaves the outcomes at 2, so a missing item must not turn into a positive
  // result.
  actOf(document).items = []
  expect(results(document)).toEqual([incomplete, incomplete])
})

test('a lift whose every check is not applicable has not been tested', () => {
  const document = tested()
  const exclude = (tab: CheckTable) => {
    for (const { row } of checksOf(tab)) setApplicable(document, tab, row, false, false)
    return results(document)[0]
  }
  // The rows of `safety` still apply and have passed, which is enough for a positive text. Once
  // they are excluded as well, no failed check is left, but nothing has been tested either.
  expect(exclude('elv')).toMatch(/испытания выдержал\.$/)
  expect(exclude('safety')).toBe(incomplete)
})

test('an act gets the results that it lacks; what is typed stays, and nothing says that an untested lift has passed', () => {
  const readings = { caeit: { 1: { m: '', ab: 500, ch: 1 } }, grounding: { 1: { c: 1, z: 0.03, ch: 1 } } }
  const [sound, open] = [{ ...tested(), ...readings }, tested()]
  const [positive, working] = results(sound)
  // A positive text built for another drive. It has to be recognised as generated and be replaced
  // on an untested lift, even though it differs from the text for the current drive.
  const [hydraulic] = results(sound, { ...lift, maindrive: 1 })
  setOutcome(open, brake, 0)
  const own = 'Своими словами'
  const visual = expect.stringMatching(/положительные\.$/)
  const typed = { res_ub: own, res_isp: own }
  const dark = { ...sound, visualelka: { 1: true } }
  const noInsulation = { ...sound, caeit: { 1: { m: 'ВВГ', n: 1000, d: 1, ab: 0, ch: 1 } } }
  const lowInsulation = { ...sound, caeit: { 1: { m: 'ВВГ', d: 0.5, ab: 0.01, ch: 1 } } }
  const noEarthing = { ...sound, grounding: { 1: { c: 4, z: 0, ch: 1 } } }
  // 'obsled1' gets all three results, 'full1' only `res_ub`, though a `res_isp` that it already
  // holds is still corrected. Where the expected act has no `res_visual`, the visual check, a
  // reading or an item stands against a positive text, and none may be filled in.
  const cases: [document: TestDocument, mname: string, act: AssessmentAct, after: object][] = [
    [sound, 'obsled1', {}, { res_ub: positive, res_isp: expect.any(String), res_visual: visual }],
    [
      sound,
      'obsled1',
      { res_isp: own, res_visual: own },
      { res_ub: positive, res_isp: own, res_visual: own },
    ],
    [sound, 'full1', {}, { res_ub: positive }],
    [open, 'full1', { res_ub: positive }, { res_ub: incomplete }],
    [open, 'full1', { res_ub: hydraulic }, { res_ub: incomplete }],
    [open, 'full1', { res_ub: own, res_isp: working }, { res_ub: own, res_isp: incomplete }],
    [dark, 'obsled1', typed, typed],
    [noInsulation, 'obsled1', typed, typed],
    [lowInsulation, 'obsled1', typed, typed],
    [noEarthing, 'obsled1', typed, typed],
    [dark, 'obsled1', { ...typed, res_visual: own }, { ...typed, res_visual: own }],
    [
      sound,
      'obsled1',
      { ...typed, items: [item({ tab: 'visualelka' })] },
      { ...typed, items: expect.any(Array) },
    ],
  ]
  for (const [place, [tables, mname, act, after]] of cases.entries()) {
    // Several cases share one document, and building the texts above has given `sound` an act. A
    // copy with its own act keeps the cases apart.
    const document: TestDocument = { ...tables, act: { ...act } as TestDocument['act'] }
    completeResults(document, { ...lift, mname })
    expect(document.act, `case ${place}`).toEqual(after)
  }
})

test('a failed check owns its item, and takes it along when it is not applicable; without it the check stays failed', () => {
  const document = tested()
  setOutcome(document, brake, 2)
  expect(itemsOf(document)).toMatchObject([{ tab: 'elv', tv: 1, tn: '1', val: 2, crit: 9, mod: 'tIsp' }])
  setApplicable(document, 'elv', 1, false, false)
  expect(itemsOf(document)).toEqual([])
  setApplicable(document, 'elv', 1, true, true)

  setOutcome(document, brake, 2)
  changeItem(document, itemsOf(document)[0], undefined, linksOf(document))
  expect(document).toMatchObject({ elv: { 1: { 1: 2, 2: 1 } }, act: { items: [], res_isp: incomplete } })
  // The next change in its row raises it again, and leaves alone what somebody has made of another.
  setOutcome(document, checksOf('elv')[1]!, 2)
  const [first, second] = itemsOf(document)
  changeItem(document, first, { ...first!, text: 'Тормоз изношен' }, linksOf(document))
  // The edited item keeps its `val` 2, equal to the stored outcome, and is therefore skipped along
  // with its new text. Check 2 has passed, so its item goes.
  setOutcome(document, checksOf('elv')[1]!, 1)
  expect([first?.tn, second?.tn]).toEqual(['1', '2'])
  expect(itemsOf(document)).toMatchObject([{ tn: '1', text: 'Тормоз изношен' }])
})

test('the counterweight rows and devices follow the lift and keep what was entered', () => {
  const document = tested()
  followGear(document, true, false)
  // Both rows already apply, so nothing is written, not even an empty act.
  expect(document).toEqual(tested())
  followGear(document, false, false)
  expect(document.safety).toMatchObject({ 2: null, 4: null })
  const devices: SafetyDevices = {}
  completeDevices(devices, lift, true)
  Object.assign(devices[1]!, { n: 1 })
  const excluded = () => Object.values(devices).flatMap(({ i, n }) => (n ? i : []))
  followLift(devices, lift)
  // Device 1 was excluded by hand and stays so. 3 and 5 are absent because `has_lp` is 1, and 8
  // because the drive is not hydraulic.
  expect(excluded()).toEqual([1, 3, 5, 8])
  followLift(devices, { maindrive: 1, has_lp: 2 }, true)
  // The changed lift has 3, 5 and 8, and the reset clears the user's exclusion of device 1.
  expect(excluded()).toEqual([])
  expect(['РОССИЯ', 'Южная Корея', ''].map((country) => makerOf('Завод', country))).toEqual([
    'Завод, Россия',
    'Завод, Южная Корея',
    'Завод',
  ])
})

test('only a new metal table gets default states', () => {
  const states: MetalStates = {}
  const elements = [
    { id: 1, title: '' },
    { id: 2, title: '', n_rdoor: 1 },
  ]
  addElements(states, elements, lift, true)
  // The table is no longer empty, so the new element 3 starts unchecked, while the states of 1 and
  // 2 are kept. Element 2 was absent from the start: it has `n_rdoor` 1 and the lift's `door` is
  // 0.
  addElements(states, [...elements, { id: 3, title: '' }], lift, true)
  expect(Object.values(states).map((cells) => Object.values(cells).join(''))).toEqual([
    '1111',
    '2222',
    '0000',
  ])
})
