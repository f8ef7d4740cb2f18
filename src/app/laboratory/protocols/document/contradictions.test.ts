/*
 * Checks which texts contradicted reports for an act beside its tables of marks and readings.
 * Small builders make the documents, and each case lays an act and a header over one. A single
 * loop compares the reported texts by fragment, in order and in number. A second loop covers a
 * document with nothing filled in.
 */
import { expect, test } from '@playwright/test'
import { defset } from '../tables/measurements/overcurrent/phase-zero.ts'
import type { Finding } from './act/act.ts'
import type { ActItem } from './assessment/act.ts'
import { checksOf, completeChecks, setApplicable, setOutcome } from './assessment/checks.ts'
import { visualPassed } from './assessment/result-texts.ts'
import { contradicted } from './conclusion.ts'
import type { Catalogue } from './contradictions.ts'
import type { TestDocument } from './document.ts'

const visualelka = { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true }
/**
 * A case's tables replace this block whole, so the five passed marks have to be repeated here.
 */
const dark = { visualelka: { ...visualelka, 4: false } }
const breaker = { ...defset(), to: 'ВА47', tp: 'C', nt: 16, az: 0.4, av: 220, ar: 550 }
const weak = { overcurrent: { 1: { ...breaker, ar: 150 } } }

/**
 * With d at 0.5, the cases expect an ab of 0.4 to be reported and 0.5 to pass; bc at 0 adds no
 * text.
 */
const insulated = (ab: number) => ({ caeit: { 8: { m: '', ch: 1, d: 0.5, ab, bc: 0 } } })

const fuse = { ...defset(), to: 'ПН-2', nt: 25 }
const fuses = { 1: { ...fuse, ar: 250 }, 2: fuse, 3: fuse }

/** The hint 77 concerns the lighting. */
const catalogue: Catalogue = {
  titleOf: (table, id) => `${table} ${id}`,
  // Ties an entry with val 77 to item 4, the one that dark fails, so such a finding can account
  // for the dark lighting.
  visualItemOf: ({ val }) => (Number(val) === 77 ? 4 : 0),
}

/**
 * The rid leads to a row of marks: finding(5) in def accounts for the failed row 5 of tab2, so
 * nothing is expected there.
 */
const finding = (rid: number, val = 0): Finding => ({ text: 'Люфт', gost: 'п. 1', rid, val })
/**
 * Speaks against the lift by default; crit 2 makes it one of low risk. It belongs to row 5 of
 * requirements.
 */
const item = (more: Partial<ActItem>): ActItem => ({
  ...{ val: 0, tab: 'requirements', tn: 1, tv: 5, crit: 1, days: 0, text: 'Износ' },
  ...more,
})

/**
 * The edit runs after the checks are completed, so that it changes finished outcomes. Each call
 * starts from a new document.
 */
function tested(edit?: (document: TestDocument) => unknown): TestDocument {
  const document: TestDocument = {}
  completeChecks(document, true)
  edit?.(document)
  return document
}

/**
 * The expected texts about the brake rely on this check being the first of its table.
 */
const [brake] = checksOf('elv')
/**
 * Both 9 and 2 are expected to be reported beside a conforming verdict: a low risk alone doesn't
 * excuse the failure.
 */
const failed = (crit: number) => tested((document) => setOutcome(document, brake!, 2, crit))
const open = tested((document) => setOutcome(document, brake!, 0))
const excluded = tested((document) => {
  for (const tab of ['safety', 'elv'] as const)
    for (const { row } of checksOf(tab)) setApplicable(document, tab, row, false, false)
})

const extended = { recomend: { 1: false, 2: true } }
const conforms = { res_assessment: 100 }
const safe = { res: { 1: true } }
/**
 * With 7 the weak loop is expected to be reported; with 1 instead, the same readings and the dark
 * lighting are not.
 */
const cabinet = { mname: 'chast1', wparams: ['7'] }
const unsound = ['Тормоз не останавливает привод лифта']
const unlit = ['Освещение']
const loop = ['фаза A', 'электромагнитный расцепитель']

/**
 * An empty list means that nothing may be reported. What counts depends on what the act claims: at
 * 55 the verdict is partly, which only checks refute, so the failed brake is expected but not the
 * dark lighting. At 0 the verdict claims nothing, yet a result text that isn't a generated
 * negative one still counts as a claim, and the brake refutes it.
 */
const cases: [name: string, record: object, act: object, tables: TestDocument, expected: string[]][] = [
  ['periodic: a defect', { mname: 'per1' }, { ...safe, def: [finding(5)] }, { tab2: { 5: 2 } }, []],
  ['periodic: a violation', { mname: 'per1' }, { ...safe, crit: [finding(5)] }, { tab2: { 5: 1 } }, ['Люфт']],
  ['periodic: a negative result', { mname: 'per1' }, { res: { 1: false }, crit: [finding(5)] }, {}, []],
  ['periodic: a failed mark', { mname: 'per1' }, safe, { tab2: { 5: 2 } }, ['tab2 5']],
  ['periodic: a defect of the lighting', { mname: 'per1' }, { ...safe, def: [finding(0, 77)] }, dark, []],
  ['periodic: the lighting', { mname: 'per1' }, safe, dark, unlit],
  [
    'periodic: only the electrical result',
    { mname: 'per1', gost: 1 },
    { res: { 1: false, 2: true } },
    dark,
    unlit,
  ],
  ['periodic: the insulation', { mname: 'per1' }, safe, insulated(0.4), ['Обмотка трансформатора']],
  ['periodic: no results', { mname: 'per1' }, { res: {} }, {}, ['нет результатов']],
  ['partial: any finding', cabinet, { ...extended, crit: { 1: finding(5) } }, {}, ['Люфт']],
  ['partial: suspended', cabinet, { recomend: { 1: true, 2: false }, crit: { 1: finding(5) } }, {}, []],
  [
    'partial: suspended, yet with positive results',
    cabinet,
    { recomend: { 1: true }, res: { 1: true, 2: true }, crit: { 1: finding(5) } },
    {},
    ['Люфт'],
  ],
  [
    'partial: suspended, with a negative result',
    cabinet,
    { recomend: { 1: true }, res: { 1: true, 2: false }, crit: { 1: finding(5) } },
    {},
    [],
  ],
  [
    'partial: neither',
    cabinet,
    { recomend: { 1: false, 2: false }, res: { 1: true } },
    {},
    ['приостановить или продлить'],
  ],
  ['partial: both', cabinet, { recomend: { 1: true, 2: true } }, {}, ['Использование лифта приостановлено']],
  ['partial: the loop', cabinet, extended, weak, loop],
  ['partial: no cabinet', { mname: 'chast1', wparams: ['1'] }, extended, { ...dark, ...weak }, []],
  ['full: its results are hidden', { mname: 'full1' }, { ...safe, items: [item({})] }, tested(), []],
  [
    'full: an item of low risk',
    { mname: 'full1' },
    { items: [item({ crit: 2 })] },
    { ...tested(), requirements: { 5: 2 } },
    [],
  ],
  [
    'full: a visual item in own words stands for one',
    { mname: 'full1' },
    { items: [item({ crit: 2, tab: 'visualelka', tv: 0 })] },
    { ...tested(), visualelka: { ...visualelka, 4: false, 5: false } },
    ['Освещение', 'Заземление'],
  ],
  ['full: fuses', { mname: 'full1' }, {}, { ...tested(), overcurrent: fuses }, ['фаза A']],
  ['full: an open check', { mname: 'full1' }, {}, open, ['Тормозная система']],
  ['examination: sound', {}, conforms, { ...tested(), ...insulated(0.5), overcurrent: { 1: breaker } }, []],
  ['examination: no verdict', {}, {}, { ...tested(), ...dark }, ['Нет вывода']],
  ['examination: a critical item', {}, { ...conforms, items: [item({})] }, tested(), ['Износ']],
  ['examination: a failed check', {}, conforms, failed(9), unsound],
  ['examination: one of low risk', {}, conforms, failed(2), unsound],
  ['examination: nothing tested', {}, conforms, excluded, ['ни одна проверка не применима']],
  ['examination: partly', {}, { res_assessment: 55 }, { ...failed(9), ...dark }, unsound],
  ['examination: negative', {}, { res_assessment: 0 }, failed(9), []],
  [
    'examination: negative, yet extended',
    {},
    { res_assessment: 0, res_extend: '2030-01' },
    tested(),
    ['Указан'],
  ],
  [
    'examination: an admissible defect of the lighting, but a positive visual check',
    {},
    { ...conforms, res_visual: visualPassed, items: [item({ crit: 2, val: 77 })] },
    { ...tested(), ...dark },
    unlit,
  ],
  ['examination: only extended', {}, { res_extend: '2030-01' }, { ...tested(), ...dark }, unlit],
  [
    'examination: a typed result',
    {},
    { res_isp: 'Устройства безопасности функционируют' },
    failed(9),
    ['Нет вывода', ...unsound],
  ],
  [
    'examination: a result in own words',
    {},
    { res_assessment: 0, res_isp: 'Лифт испытаний не прошёл' },
    failed(9),
    unsound,
  ],
  [
    'examination: a positive result beside a failed check of the other table',
    {},
    { res_assessment: 0, res_ub: 'Лифт испытания выдержал' },
    failed(9),
    unsound,
  ],
  [
    'examination: a result that was built from items, and one of an open table',
    {},
    {
      res_assessment: 0,
      res_ub: 'Лифт испытания НЕ выдержал: \n\t— Люфт.',
      res_isp: 'Не все проверки пройдены.',
    },
    failed(9),
    [],
  ],
  ['examination: a metal defect', {}, conforms, { ...tested(), metal: { 8: { 2: 3 } } }, ['metal 8 (износ)']],
]

test('only what speaks against a positive conclusion contradicts it', () => {
  for (const [name, record, act, tables, expected] of cases) {
    // The case's act goes over the one in its tables key by key, so other keys set while building
    // the document stay.
    const document = { visualelka, ...tables, act: { ...tables.act, ...act } }
    // The kind obsled1 has no branch of its own, so these cases are judged by verdict and result
    // texts.
    const found = contradicted(document, { mname: 'obsled1', gost: 0, ...record }, catalogue)
    // All cases share one test, so the name is passed as the message that tells which one failed.
    expect(
      found.map(({ text }) => text),
      name,
    ).toEqual(expected.map((text) => expect.stringContaining(text)))
  }
  // Emptiness is tested before the kind of inspection, so even full1, which needs no conclusion,
  // gets this text. It goes in front of other contradictions, hence the first one is read.
  for (const mname of ['per1', 'chast1', 'full1', 'obsled1'])
    expect(contradicted({ tab2: {} }, { mname, gost: 0 })[0]?.text, mname).toBe('Протокол не заполнен')
})
