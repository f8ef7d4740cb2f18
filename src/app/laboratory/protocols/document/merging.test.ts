/*
 * Checks the three-way merge of two pages that edited the same document. `merge` takes this page's
 * document, the other page's and the `base` that both started from, writes the result into the
 * first and returns the places where both changed one value differently. While such conflicts
 * remain, the document keeps its own content; a second call with `keepsOwn` settles them. Values
 * that follow from others, such as currents, marks and verdicts, are worked out again after the
 * merge instead of being asked about.
 */
import { expect, test } from '@playwright/test'
import { defset, layoutOf, computed as ofPhaseZero } from '../tables/measurements/overcurrent/phase-zero.ts'
import { type Finding, followingFindings } from './act/act.ts'
import { concludeSafety } from './act/periodic.ts'
import { type ActItem, actOf, itemsOf } from './assessment/act.ts'
import { checksOf, completeChecks, setOutcome } from './assessment/checks.ts'
import { changeItem, followingItems } from './assessment/items.ts'
import { completeResults, genRes } from './assessment/result-texts.ts'
import { parsed, type TestDocument } from './document.ts'
import { type MergedTable, merge } from './merging.ts'

/**
 * A table with a `layout` can't be merged value by value once the two pages lay it out
 * differently: the conflict is then the table as a whole, as with fuses against a breaker, or with
 * `fire` when the lift stops carrying firefighters. `computed` names what is derived from the
 * merged content. For the act, `val` doubles as the number of the visual item that a finding
 * fails.
 */
const tables: MergedTable[] = [
  { key: 'overcurrent', layout: layoutOf, computed: ofPhaseZero },
  { key: 'fire', layout: ({ main }) => main?.fire },
  { key: 'act', computed: followingFindings(({ val }) => Number(val), ['act', 'res', '1'], concludeSafety) },
]

/**
 * The trip through text gives each call objects of its own, so a merge can't leak into the shared
 * case data. It also sets up the older key, so a table given as `tab6` is reached as
 * `overcurrent`.
 */
const read = (document: object) => parsed(JSON.stringify(document), { overcurrent: 'tab6' })

const finding = (text: string, rid: number, val = 0): Finding => ({ text, gost: 'п. 1', rid, val })
/**
 * The first two share row 7, so deleting one of them must leave the row failed while the other
 * stands. The third fails row 8 and, by its `val`, visual item 4.
 */
const [rope, door, lamp] = [finding('Износ', 7), finding('Перекос', 7), finding('Темно', 8, 4)]

/**
 * One row under key 1, with the given readings laid over the defaults. As they come last, they
 * also replace `nt`, which lets a base hold '' where the pages hold 0; that difference between two
 * empty values must not count as a change.
 */
const breaker = (readings: object) => ({ overcurrent: { 1: { ...defset(), nt: 0, ...readings } } })

/**
 * The numbers of the loop cases follow from voltage / resistance. When one page measures 0.5 and
 * the other 230, the current is 230 / 0.5 = 460, neither page's own 440 or 575. With 220 / 0.4 =
 * 550, a breaker of 16 and a `min` of 160 give the ratios 550 / 16 = 34.4 and 550 / 160 = 3.44. A
 * typed current of 500, which doesn't match its readings, is kept.
 */
const cases: {
  name: string
  base: object
  theirs: object
  own: object
  /**
   * Left out where something is asked: the document must then equal `own`, without even the
   * changes that don't conflict.
   */
  merged?: object
  /** The last keys of what is asked about. */
  asked?: string[]
}[] = [
  {
    name: 'cells of one row',
    base: { caeit: { 5: { ab: 0, bc: 0 } } },
    theirs: { caeit: { 5: { ab: 20, bc: 0 } } },
    own: { caeit: { 5: { ab: 0, bc: 30 } } },
    merged: { caeit: { 5: { ab: 20, bc: 30 } } },
  },
  {
    name: 'the same cell, and another one that waits for the answer',
    base: { caeit: { 5: { ab: 0, bc: 0 } } },
    theirs: { caeit: { 5: { ab: 20, bc: 7 } } },
    own: { caeit: { 5: { ab: 30, bc: 0 } } },
    asked: ['ab'],
  },
  {
    name: 'the same value on both',
    base: { tab2: { 7: null } },
    theirs: { tab2: { 7: 1 } },
    own: { tab2: { 7: 1 } },
    merged: { tab2: { 7: 1 } },
  },
  {
    name: 'a row that an older document lacks: its empty cells are nobody’s change',
    base: { caeit: { 1: { ab: 0 } } },
    theirs: { caeit: { 1: { ab: 0 }, 5: { ab: 20, bc: 0 } } },
    own: { caeit: { 1: { ab: 0 }, 5: { ab: 0, bc: 30 } } },
    merged: { caeit: { 1: { ab: 0 }, 5: { ab: 20, bc: 30 } } },
  },
  {
    name: 'rows that came and went with new data of the lift, one of them just marked here',
    base: { requirements: { 6: 1, 7: 1, 8: 1 } },
    theirs: { requirements: { 8: 1, 9: 0 } },
    own: { requirements: { 6: 1, 7: 2, 8: 2 } },
    merged: { requirements: { 8: 2, 9: 0 } },
  },
  {
    name: 'rows that went with new data of the lift here, one of them just marked there',
    base: { requirements: { 6: 1, 7: 1 } },
    theirs: { requirements: { 6: 1, 7: 2 } },
    own: { requirements: { 8: 1 } },
  },
  {
    name: 'a table that the server lacks, and one that nobody knows here',
    base: { grounding: { 1: { z: 5 } } },
    theirs: { grounding: [], later: { a: 1 } },
    own: { grounding: { 1: { z: 5 } } },
    merged: { grounding: { 1: { z: 5 } }, later: { a: 1 } },
  },
  {
    name: 'an older key',
    base: { tab6: { 1: { to: '' } } },
    theirs: { tab6: { 1: { to: 'АП50' } } },
    own: { tab6: { 1: { to: '' } } },
    merged: { tab6: { 1: { to: 'АП50' } }, overcurrent: { 1: { to: 'АП50' } } },
  },
  {
    name: 'a breaker there, and here the loops that it is judged by',
    base: breaker({ nt: '' }),
    theirs: breaker({ to: 'АП50', tp: 'C', nt: 16, min: 160 }),
    own: breaker({ az: 0.4, av: 220, ar: 550 }),
    merged: breaker({
      to: 'АП50',
      tp: 'C',
      nt: 16,
      min: 160,
      az: 0.4,
      av: 220,
      ar: 550,
      tr: 34.4,
      emr: 3.44,
    }),
  },
  {
    name: 'a loop there and its voltage here, where the current was typed',
    base: breaker({ ar: 500 }),
    theirs: breaker({ ar: 500, az: 0.4 }),
    own: breaker({ ar: 500, av: 230 }),
    merged: breaker({ ar: 500, az: 0.4, av: 230 }),
  },
  {
    name: 'both have measured again, and each page has worked out a current of its own',
    base: breaker({ az: 0.4, av: 220, ar: 550 }),
    theirs: breaker({ az: 0.5, av: 220, ar: 440 }),
    own: breaker({ az: 0.4, av: 230, ar: 575 }),
    merged: breaker({ az: 0.5, av: 230, ar: 460 }),
  },
  {
    name: 'fuses there, and a reading at the breaker here',
    base: { overcurrent: { 1: { to: '', az: 0 } } },
    theirs: { overcurrent: { 1: { to: 'ПН-25', az: 0 }, 2: {}, 3: {} } },
    own: { overcurrent: { 1: { to: '', az: 0.4 } } },
    asked: ['overcurrent'],
  },
  {
    name: 'a reading at a fuse there, and a breaker here',
    base: { overcurrent: { 1: { az: 0 }, 2: { bz: 0 }, 3: { cz: 0 } } },
    theirs: { overcurrent: { 1: { az: 0 }, 2: { bz: 0.4 }, 3: { cz: 0 } } },
    own: { overcurrent: { 1: { az: 0 } } },
    asked: ['overcurrent'],
  },
  {
    name: 'a lift that carries no firefighters there, and a mark for one that does here',
    base: { main: { fire: 2, mr: 1 }, fire: { 7: 0, 8: 0 } },
    theirs: { main: { fire: 1, mr: 2 }, fire: { 7: 3, 8: 3 } },
    own: { main: { fire: 2, mr: 1 }, fire: { 7: 1, 8: 0 } },
    asked: ['fire'],
  },
  {
    name: 'findings of both pages, and a visual item that one of them fails',
    base: { act: { crit: {}, res: { 1: true } }, tab2: { 7: 1, 8: 1 }, visualelka: { 4: true } },
    theirs: { act: { crit: [lamp], res: { 1: false } }, tab2: { 7: 1, 8: 2 }, visualelka: { 4: false } },
    own: { act: { crit: [rope], res: { 1: false } }, tab2: { 7: 2, 8: 1 }, visualelka: { 4: true } },
    merged: {
      act: { crit: [rope, lamp], res: { 1: false } },
      tab2: { 7: 2, 8: 2 },
      visualelka: { 4: false },
    },
  },
  {
    name: 'the last finding is deleted here while another one comes to the same row there',
    base: { act: { crit: [rope], res: { 1: false } }, tab2: { 7: 2 } },
    theirs: { act: { crit: [rope, door], res: { 1: false } }, tab2: { 7: 2 } },
    own: { act: { crit: [], res: { 1: true } }, tab2: { 7: 1 } },
    merged: { act: { crit: [door], res: { 1: false } }, tab2: { 7: 2 } },
  },
  {
    name: 'each page deletes one of two findings of a row',
    base: { act: { crit: [rope, door], res: { 1: false } }, tab2: { 7: 2 } },
    theirs: { act: { crit: [rope], res: { 1: false } }, tab2: { 7: 2 } },
    own: { act: { crit: [door], res: { 1: false } }, tab2: { 7: 2 } },
    merged: { act: { crit: [], res: { 1: true } }, tab2: { 7: 1 } },
  },
  {
    name: 'a note is removed there and another one added here',
    base: { zmt: { 1: { text: 'ключ', val: 0 } } },
    theirs: { zmt: [] },
    own: { zmt: { 1: { text: 'ключ', val: 0 }, 2: { text: 'код', val: 0 } } },
    merged: { zmt: { 2: { text: 'код', val: 0 } } },
  },
]

/**
 * Stands in for a row that the base lacks. In the case of the older document both pages have
 * gained row 5, and only against these zeros is it clear that one changed `ab` and the other `bc`.
 */
const defaults = { caeit: { 5: { ab: 0, bc: 0 } } } as unknown as TestDocument

test('what another page has changed comes in value by value; only the same value on both is asked about', () => {
  for (const { name, base, theirs, own, merged = own, asked = [] } of cases) {
    const document = read(own)
    const conflicts = merge(document, read(theirs), { base: read(base), defaults, tables })
    // Sorted on both sides, since the order of the conflicts is no part of the rule.
    expect(conflicts.map(({ place }) => place.at(-1)).toSorted(), name).toEqual(asked.toSorted())
    // Compared as saved text, where the older key shows as a plain value and undefined fields drop
    // out.
    expect(JSON.parse(JSON.stringify(document)), name).toEqual(JSON.parse(JSON.stringify(merged)))
  }
})

test('the answer touches the conflicting values only, and what follows from them', () => {
  for (const isOwnKept of [true, false]) {
    const document = read(breaker({ nt: 25, min: 300, az: 0.4 }))
    const theirs = read(breaker({ nt: 16, min: 192, to: 'АП50' }))
    const base = read(breaker({}))
    const answered = { base, defaults, tables, keepsOwn: () => isOwnKept }
    // Both pages also differ in `min`, yet only `nt` is asked about. This call leaves the document
    // as it was, so the next one can answer for the same state.
    expect(merge(document, theirs, { base, defaults, tables }).map(({ place }) => place.at(-1))).toEqual([
      'nt',
    ])
    expect(merge(document, theirs, answered)).toEqual([])
    // `min` goes with the `nt` that was chosen, so 25 never ends up beside 192. The reading `az`
    // from here and `to` from there come through with either answer.
    const [nt, min] = isOwnKept ? [25, 300] : [16, 192]
    expect(document.overcurrent).toEqual(breaker({ nt, min, az: 0.4, to: 'АП50' }).overcurrent)
  }
})

test('failed checks and items of both pages stand in one result, and the requirement that they name stays failed', () => {
  const lift = { gost: 0, maindrive: 0, mname: 'obsled1' }
  const item = (text: string): ActItem => ({
    ...{ text, val: 0, tab: 'requirements', tn: 1, tv: 5, crit: 1, days: 10 },
  })
  // Both name row 5 of `requirements`. The first is in the base and gets deleted here, the second
  // is added by the other page.
  const [rust, crack] = [item('Ржавчина'), item('Трещина')]
  const base: TestDocument = { requirements: { 5: 2 } }
  completeChecks(base, true)
  actOf(base).items = [rust]
  // Copied only after the base is complete, so that whatever differs later is a change made by one
  // page.
  const document = structuredClone(base)
  const links = { lift, marksOf: () => document.requirements, visualItemOf: () => 0 }
  const theirs = structuredClone(base)
  // Two different checks with the same number, one to fail on each page; neither may displace the
  // other in the result.
  const [first, , third] = checksOf('safety').filter(({ number }) => number === 1)
  for (const [one, check] of [
    [document, first!],
    [theirs, third!],
  ] as const) {
    setOutcome(one, check, 2)
    genRes(one, 'safety', lift)
  }
  // Without a replacement the item is removed. Row 5 has then lost its only item on this page.
  changeItem(document, itemsOf(document)[0], undefined, links)
  actOf(theirs).items = [...itemsOf(theirs), crack]
  const act = { key: 'act', computed: followingItems(() => links) }
  expect(merge(document, theirs, { base, defaults: {}, tables: [act] })).toEqual([])
  // Outcome 2 has its text at index 1, as outcome 0 means not made and has no text.
  const failures = [first!, third!].map(({ outcomes }) => outcomes[1])
  expect(
    itemsOf(document)
      .map(({ text }) => text)
      .toSorted(),
  ).toEqual([...failures, crack.text].toSorted())
  // Each page wrote this result knowing only its own failure, so the merged text has to be made
  // anew from both.
  for (const text of failures) expect(actOf(document).res_ub).toContain(text)
  // The item deleted here no longer holds the mark at 2, but the other page's item for the same
  // row does.
  expect(document.requirements).toEqual({ 5: 2 })
})

test('a check that one page fails leaves no positive result from the other page, and what is typed stays', () => {
  const lift = { gost: 0, maindrive: 0, mname: 'obsled1' }
  const [device, brake] = [checksOf('safety')[0]!, checksOf('elv')[0]!]
  const links = { lift, marksOf: () => undefined, visualItemOf: () => 0 }
  const tables = [{ key: 'act', computed: followingItems(() => links) }]
  // Runs once with a generated `res_isp` and once with a typed one, which the merge must not
  // overwrite.
  for (const typed of [undefined, 'Своими словами']) {
    const base: TestDocument = {}
    completeChecks(base, true)
    // Left open in the base, so that the other page can complete the results by passing it while
    // this page fails a different check.
    setOutcome(base, brake, 0)
    actOf(base).res_isp = typed
    completeResults(base, lift)
    const [document, theirs] = [structuredClone(base), structuredClone(base)]
    setOutcome(document, device, 2)
    genRes(document, 'safety', lift)
    setOutcome(theirs, brake, 1)
    completeResults(theirs, lift)
    expect(actOf(theirs).res_ub).toMatch(/ выдержал\.$/)
    expect(merge(document, theirs, { base, defaults: {}, tables })).toEqual([])
    // The failure decides `res_ub` although the other page's text is newer than the base too.
    // `res_isp` turns negative only where nobody typed it.
    expect(actOf(document)).toMatchObject({
      res_ub: expect.stringContaining('НЕ выдержал'),
      res_isp: typed ?? 'Не все проверки пройдены.',
    })
  }
})

test('whoever holds a block goes on with its new content', () => {
  const document = read({ tab6: { 1: { az: 0 } } })
  // Taken before the merge: if the merge put a new object under the key, this reference would
  // still show `az` as 0.
  const held = document.overcurrent
  // The base is read from the unchanged document before `merge` runs, so 0.4 is the other page's
  // change alone.
  merge(document, read({ tab6: { 1: { az: 0.4 } } }), { base: read(document), defaults, tables })
  expect(held).toMatchObject({ 1: { az: 0.4 } })
})
