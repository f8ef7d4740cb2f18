import { expect, test } from '@playwright/test'
import type { TestDocument } from '../document.ts'
import { type ActItem, actOf, itemsOf } from './act.ts'
import type { CheckTable } from './check-texts.ts'
import { checksOf, completeChecks, followGear, setApplicable, setOutcome } from './checks.ts'
import { completeDevices, followLift, makerOf, type SafetyDevices } from './devices.ts'
import { changeItem, type Links } from './items.ts'
import { addElements, type MetalStates } from './metal.ts'
import { addPresets, type DocumentRequirement, presetOf, requirementsSlot, resetMarks } from './presets.ts'
import {
  changeChecks,
  followVisualCheck,
  rebuildResults,
  refreshResults,
  resultText,
} from './result-texts.ts'

const year = new Date().getFullYear()
const lift = { gost: 0, maindrive: 0, door: 0, has_lp: 1, ystart: year - 24, stops: '5', ltp: 7 }
const usual = { lift, isSwitchedOff: false, isAutoFilled: true, named: [] }
const brake = checksOf('elv')[0]!

function tested(): TestDocument {
  const document: TestDocument = { visualelka: { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true } }
  completeChecks(document, true)
  return document
}

const linksOf = (document: TestDocument): Links => ({
  lift,
  marksOf: (tab) => (tab === 'requirements' ? document.requirements : undefined),
  visualItemOf: ({ val }) => (val === 77 ? 4 : 0),
})

const item = (fields: Partial<ActItem>): ActItem => ({
  ...{ val: 0, tab: 'requirements', tn: 1, tv: 5, crit: 1, days: 10, text: 'Износ' },
  ...fields,
})

test('presets follow the lift', () => {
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
  const requirements = [1, 2, 3].map((id) => ({ id, title: '', def: 1, status: Number(id === 3) }))
  const marks = { 1: 2 }
  addPresets(marks, requirements, { ...usual, isSwitchedOff: true })
  expect(marks).toEqual({ 1: 2, 2: 3 })
  resetMarks(marks, requirements, { ...usual, isAutoFilled: false })
  expect(marks).toEqual({ 1: 2, 2: 0 })
  resetMarks(marks, requirements, { ...usual, named: [2] })
  expect(marks).toEqual({ 1: 2, 2: 2 })
})

test('a small goods lift takes its slot whatever its drive', () => {
  const types = [{ id: '9', field: 'Malyy_gruzovoy' }]
  const slot = (ltp: number, maindrive: number) => requirementsSlot({ ltp, maindrive }, types, 1)
  expect([slot(9, 0), slot(9, 1), slot(7, 1), slot(7, 0)]).toEqual([5, 5, 4, 1])
})

test('a source is failed while any item names it, and an edit moves the mark in one step', () => {
  const document = { ...tested(), requirements: { 5: 0, 6: 3 }, metal: { 8: { 0: 0, 2: 0 } } }
  const change = (old?: ActItem, next?: ActItem) => changeItem(document, old, next, linksOf(document))
  const [first, second, moved] = [item({ val: 77 }), item({ val: 77 }), item({ tv: 6 })]
  change(undefined, first)
  change(undefined, second)
  change(first, moved)
  expect(itemsOf(document)).toEqual([moved, second])
  expect(document).toMatchObject({ requirements: { 5: 2, 6: 2 }, visualelka: { 4: false } })
  change(second)
  expect(document).toMatchObject({ requirements: { 5: 1, 6: 2 }, visualelka: { 4: true } })
  const worn = item({ tab: 'metal', tv: 8, tp: 2 })
  change(undefined, worn)
  change(worn, { ...worn, tp: 0 })
  expect(document.metal[8]).toEqual({ 0: 3, 2: 1 })
})

test('no result is positive while a check of either table is open or has failed', () => {
  const document = tested()
  const both = () => [resultText('res_ub', document, lift), resultText('res_isp', document, lift)]
  expect(both()).toEqual([
    'В результате испытаний лифта, проведенных по ГОСТ Р 53783 – 2010, В.3.1.1, В.3.1.2 (приложение В) установлено, что лифт испытания выдержал.',
    expect.stringMatching(/лифта функционируют в соответствии с установленными требованиями\.$/),
  ])
  expect(resultText('res_ub', document, { gost: 1, maindrive: 1 })).toContain(
    'ГОСТ 34583 – 2019, Е.3.1.3 (приложение Е)',
  )
  setOutcome(document, brake, 0)
  expect(both()).toEqual(Array(2).fill('Проверки выполнены не полностью.'))
  setOutcome(document, brake, 2)
  setOutcome(document, checksOf('safety', 5)[0]!, 2)
  const list =
    '\n\t— Тормоз не останавливает привод лифта;\n\t— Буфер кабины не ограничивает перемещение кабины вниз.'
  expect(both().map((text) => text.slice(text.indexOf('НЕ ')))).toEqual([
    `НЕ выдержал: ${list}`,
    `НЕ функционируют в соответствии с установленными требованиями: ${list}`,
  ])
  actOf(document).items = []
  expect(both()[0]).toContain('Тормоз не останавливает')
})

test('a lift whose every check is not applicable has not been tested', () => {
  const document = tested()
  const exclude = (tab: CheckTable) => {
    for (const { row } of checksOf(tab)) setApplicable(document, tab, row, false, false)
    return resultText('res_ub', document, lift)
  }
  expect(exclude('elv')).toMatch(/испытания выдержал\.$/)
  expect(exclude('safety')).toBe('Проверки выполнены не полностью.')
})

test('"conforms" and its extension go when something is found after the analysis', () => {
  const check = (outcome: number) => (document: TestDocument) =>
    changeChecks(document, lift, () => setOutcome(document, brake, outcome))
  const finding = (crit: number) => (document: TestDocument) =>
    changeItem(document, undefined, item({ crit }), linksOf(document))
  const cases: [verdict: number, change: ReturnType<typeof finding>, stays: boolean][] = [
    [100, check(1), true],
    [100, check(2), false],
    [100, check(0), false],
    [100, finding(1), false],
    [100, finding(2), true],
    [55, finding(1), true],
  ]
  for (const [place, [res_assessment, change, stays]] of cases.entries()) {
    // The verdict may have been forced: what the expert has known before doesn't count.
    const document = { ...tested(), metal: { 8: { 0: 3 } } }
    const act = Object.assign(actOf(document), { res_assessment, res_extend: '2030-04' })
    change(document)
    expect(['res_assessment' in act, 'res_extend' in act], `case ${place}`).toEqual([stays, stays])
  }
})

test('a stored positive result of an untested lift is built anew, a typed one stays', () => {
  const document = tested()
  rebuildResults(document, lift)
  actOf(document).res_isp = 'Своими словами'
  setOutcome(document, brake, 0)
  refreshResults(document, { ...lift, maindrive: 1 })
  expect(document.act).toMatchObject({
    res_ub: 'Проверки выполнены не полностью.',
    res_isp: 'Своими словами',
  })
})

test('a result that names the failures of its own table alone, as older ones do, follows the checks', () => {
  const [both, ofElv] = [tested(), tested()]
  const gear = checksOf('safety')[0]!
  for (const document of [both, ofElv]) setOutcome(document, brake, 2)
  setOutcome(both, gear, 2)
  actOf(both).res_isp = resultText('res_isp', ofElv, lift)
  for (const check of [gear, brake]) changeChecks(both, lift, () => setOutcome(both, check, 1))
  expect(actOf(both).res_isp).toBe(resultText('res_isp', tested(), lift))
})

test("a result in somebody's own words outlives a failed check, but not in an act that doesn't show it", () => {
  for (const [mname, res_ub] of [
    ['obsled1', 'Своими словами'],
    ['full1', expect.stringContaining('НЕ выдержал')],
  ] as const) {
    const document = tested()
    rebuildResults(document, lift)
    actOf(document).res_ub = 'Своими словами'
    changeChecks(document, { ...lift, mname }, () => setOutcome(document, brake, 2))
    expect(document.act).toMatchObject({ res_ub, res_isp: expect.stringContaining('НЕ функционируют') })
  }
})

test('the item of a check outlives "not applicable", and its deletion reopens the check', () => {
  const document = tested()
  setOutcome(document, brake, 2)
  setApplicable(document, 'elv', 1, false, false)
  expect(itemsOf(document)).toMatchObject([{ tab: 'elv', tv: 1, tn: '1', val: 2, crit: 9, mod: 'tIsp' }])
  setApplicable(document, 'elv', 1, true, true)
  expect(itemsOf(document)).toEqual([])
  setOutcome(document, brake, 2)
  changeItem(document, itemsOf(document)[0], undefined, linksOf(document))
  expect(document).toMatchObject({
    elv: { 1: { 1: 0, 2: 1 } },
    act: { res_ub: 'Проверки выполнены не полностью.' },
  })
})

test('the counterweight rows and devices follow the lift and keep what was entered', () => {
  const document = tested()
  followGear(document, true, false)
  expect(document).toEqual(tested())
  followGear(document, false, false)
  expect(document.safety).toMatchObject({ 2: null, 4: null })
  const devices: SafetyDevices = {}
  completeDevices(devices, lift, true)
  Object.assign(devices[1]!, { n: 1 })
  const excluded = () => Object.values(devices).flatMap(({ i, n }) => (n ? i : []))
  followLift(devices, lift)
  expect(excluded()).toEqual([1, 3, 5, 8])
  followLift(devices, { maindrive: 1, has_lp: 2 }, true)
  expect(excluded()).toEqual([])
  expect(['РОССИЯ', 'Южная Корея', ''].map((country) => makerOf('Завод', country))).toEqual([
    'Завод, Россия',
    'Завод, Южная Корея',
    'Завод',
  ])
})

test('the generated result of the visual check follows the ticks, a typed one stays', () => {
  const document = tested()
  const after = (res_visual: string | undefined, isTicked: boolean) => {
    Object.assign(actOf(document), res_visual === undefined ? {} : { res_visual })
    Object.assign(document.visualelka!, { 6: isTicked })
    followVisualCheck(document)
    return actOf(document).res_visual
  }
  expect(after('', true)).toMatch(/положительные\.$/)
  expect(after(undefined, false)).toBe('')
  actOf(document).items = [item({ tab: 'caeit' })]
  expect(after('', true)).toBe('')
  expect(after('Своими словами', false)).toBe('Своими словами')
})

test('only a new metal table gets default states', () => {
  const states: MetalStates = {}
  const elements = [
    { id: 1, title: '' },
    { id: 2, title: '', n_rdoor: 1 },
  ]
  addElements(states, elements, lift, true)
  addElements(states, [...elements, { id: 3, title: '' }], lift, true)
  expect(Object.values(states).map((cells) => Object.values(cells).join(''))).toEqual([
    '1111',
    '2222',
    '0000',
  ])
})
