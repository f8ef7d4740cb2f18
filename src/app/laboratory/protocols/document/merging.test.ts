import { expect, test } from '@playwright/test'
import type { Finding } from './act/act.ts'
import { checksOf, checkTables, completeChecks, Outcome, setOutcome } from './assessment/checks.ts'
import { genRes, visualPassed } from './assessment/result-texts.ts'
import { byContent, type Place, textIn } from './by-content.ts'
import { changesIn, noteCompleted, noteFollowed, notePutBack, withFollowed } from './changes.ts'
import { parsed, type TestDocument } from './document.ts'
import { merge, takePlaces } from './merging.ts'

const finding = (rid: number, val = 0): Finding => ({ text: 'Износ', gost: 'п. 5.1', rid, val })
const catalogue = { visualItemOf: ({ val }: { val: number | string }) => Number(val) }
const olderKeys = { overcurrent: 'tab6' }

const [none, one, other] = [{ 1: { z: 0 } }, { 1: { z: 0.05 } }, { 1: { z: 0.09 } }]

const [tested, failed, unticked] = [
  { act: { items: [], res_visual: visualPassed }, elv: { 1: { 1: 0 } }, visualelka: { 3: true } },
  {
    act: { items: [{ tab: 'elv', tv: 1, text: 'a' }], res_visual: visualPassed },
    elv: { 1: { 1: 2 } },
    visualelka: { 3: true },
  },
  { act: { items: [], res_visual: '' }, elv: { 1: { 1: 0 } }, visualelka: { 3: false } },
]

/** What this page knew, what the server holds now, what this page holds; then what comes, and what is asked about. */
const cases: Record<
  string,
  [known: object[], stored: object, own: object, theirs: string[], disputed?: string[]]
> = {
  'a reading of the other tester': [
    [{ grounding: none }],
    { grounding: one },
    { grounding: none },
    ['grounding 1'],
  ],
  'a reading of this page': [[{ grounding: none }], { grounding: none }, { grounding: one }, []],
  'different tables': [
    [{ grounding: none, caeit: none }],
    { grounding: one, caeit: none },
    { grounding: none, caeit: other },
    ['grounding 1'],
  ],
  'different rows of one table': [
    [{ grounding: { 1: 0, 2: 0, 3: 0 } }],
    { grounding: { 1: 5, 2: 5, 3: 0 } },
    { grounding: { 1: 0, 2: 7, 3: 7 } },
    ['grounding 1'],
    ['grounding 2'],
  ],
  'a row that was added, and one that was removed': [
    [{ requirements: { 7: 1 } }],
    { requirements: { 8: 1 } },
    { requirements: { 7: 1, 9: 1 } },
    ['requirements 7', 'requirements 8'],
  ],
  'different stops': [
    [{ techrec: { zmo: { 1: 0, 2: 0 } } }],
    { techrec: { zmo: { 1: 5, 2: 0 }, zmi: { 2: 4 } } },
    { techrec: { zmo: { 1: 0, 2: 7 } } },
    ['techrec zmi 2', 'techrec zmo 1'],
  ],
  'a breaker here, fuses there': [
    [{ overcurrent: { 1: { nt: 16 } } }],
    { overcurrent: { 1: { nt: 25 }, 2: { nt: 25 }, 3: { nt: 25 } } },
    { overcurrent: { 1: { nt: 16, az: 0.4 } } },
    [],
    ['overcurrent', 'tab6'],
  ],
  'the same reading on both': [[{ grounding: none }], { grounding: one }, { grounding: one }, []],
  'a table changed on both': [
    [{ grounding: one }],
    { grounding: other },
    { grounding: none },
    [],
    ['grounding 1'],
  ],
  'a table that nobody knows': [[{}], { later: [1] }, {}, ['later']],
  'a table that only this page has': [[{}], {}, { techrec: one }, []],
  'a cleared list': [
    [{ zmt: { 1: { text: 'ключ' } } }],
    { zmt: [] },
    { zmt: { 1: { text: 'ключ' } } },
    ['zmt ключ'],
  ],
  'an empty record that came back as a list': [
    [{ zmt: {} }],
    { zmt: [] },
    { zmt: { 1: { text: 'ключ' } } },
    [],
  ],
  'a row that does not apply': [
    [{ elv: { 2: { 1: 0 } } }],
    { elv: { 2: null } },
    { elv: { 2: { 1: 0 } } },
    ['elv 2'],
  ],
  'a save whose answer was lost': [[{ caeit: none }, { caeit: one }], { caeit: one }, { caeit: other }, []],
  'marks beside an act without findings': [
    [{ act: {}, tab2: { 7: 0 } }],
    { act: {}, tab2: { 7: 1 } },
    { act: { recomend: { txt: 'a' } }, tab2: { 7: 0 } },
    ['tab2 7'],
  ],
  'a finding, and marks made here': [
    [{ act: {}, tab2: { 7: 0, 8: 0 }, visualelka: { 4: true } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2, 8: 0 }, visualelka: { 4: true } },
    { act: {}, tab2: { 7: 0, 8: 1 }, visualelka: { 4: false } },
    ['act crit Износ', 'tab2 7'],
  ],
  'a finding, and its own mark changed here': [
    [{ act: {}, tab2: { 7: 0, 8: 0 } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2, 8: 1 } },
    { act: {}, tab2: { 7: 3, 8: 0 } },
    ['tab2 8'],
    ['act crit Износ', 'tab2 7'],
  ],
  'a finding, and the mark of another one that nobody has touched': [
    [{ act: { crit: [finding(7)] }, tab2: { 7: 2, 8: 0 } }],
    { act: { crit: [finding(7), finding(8)] }, tab2: { 7: 2, 8: 2 } },
    { act: { crit: [finding(7)] }, tab2: { 7: 1, 8: 0 } },
    ['act crit Износ', 'tab2 8'],
  ],
  'findings of different rows': [
    [{ act: { crit: [] }, tab2: { 7: 0, 8: 0 } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2, 8: 0 } },
    { act: { crit: [finding(8)] }, tab2: { 7: 0, 8: 2 } },
    ['act crit Износ', 'tab2 7'],
  ],
  'a finding that was removed here and worded anew there': [
    [{ act: { crit: [finding(7)] }, tab2: { 7: 2 } }],
    { act: { crit: [{ ...finding(7), text: 'Обрыв' }] }, tab2: { 7: 2 } },
    { act: { crit: [] }, tab2: { 7: 1 } },
    [],
    ['act crit Обрыв', 'tab2 7'],
  ],
  'items of different rows, and a verdict about one of them': [
    [{ act: { items: [] }, requirements: { 7: 1, 8: 1 } }],
    {
      act: { items: [{ tab: 'requirements', tv: 7, text: 'a' }], res_assessment: 50 },
      requirements: { 7: 2, 8: 1 },
    },
    { act: { items: [{ tab: 'requirements', tv: 8, text: 'b' }] }, requirements: { 7: 1, 8: 2 } },
    [],
    ['act items a', 'act items b', 'act res_assessment', 'requirements 7', 'requirements 8'],
  ],
  'a finding of the visual check, and its item': [
    [{ act: {}, visualelka: { 4: true, 5: true } }],
    { act: { crit: [finding(0, 4)] }, visualelka: { 4: false, 5: true } },
    { act: { recomend: { txt: 'a' } }, visualelka: { 4: true, 5: false } },
    ['act crit Износ'],
  ],
  'findings of one row': [
    [{ act: { crit: [] }, tab2: { 7: 0 } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2 } },
    { act: { crit: [{ ...finding(7), text: 'Обрыв' }] }, tab2: { 7: 2 } },
    ['act crit Износ'],
  ],
  'a finding that was removed here, and another one of its row': [
    [{ act: { crit: [finding(7)] }, tab2: { 7: 2 } }],
    { act: { crit: [finding(7), { ...finding(7), text: 'Обрыв' }] }, tab2: { 7: 2 } },
    { act: { crit: [] }, tab2: { 7: 1 } },
    ['act crit Обрыв'],
  ],
  'a finding that both have worded anew': [
    [{ act: { crit: [finding(7)] }, tab2: { 7: 2 } }],
    { act: { crit: [{ ...finding(7), text: 'Обрыв' }] }, tab2: { 7: 2 } },
    { act: { crit: [{ ...finding(7), text: 'Трещина' }] }, tab2: { 7: 2 } },
    [],
    ['act crit Обрыв', 'act crit Трещина'],
  ],
  'a finding there, and its row marked by hand here': [
    [{ act: { crit: [] }, tab2: { 7: 0 } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2 } },
    { act: { crit: [] }, tab2: { 7: 1 } },
    [],
    ['act crit Износ', 'tab2 7'],
  ],
  'a removed item, and a mark of its row': [
    [{ act: { items: [{ tab: 'requirements', tv: 7, text: 'a' }] }, requirements: { 7: 2, 8: 0 } }],
    { act: { items: [] }, requirements: { 7: 1, 8: 0 } },
    { act: { items: [{ tab: 'requirements', tv: 7, text: 'a' }] }, requirements: { 7: 3, 8: 1 } },
    [],
    ['act items a', 'requirements 7'],
  ],
  'a text of the act on both, beside an item that nobody has touched': [
    [{ act: { items: [{ tab: 'requirements', tv: 7 }] }, requirements: { 7: 2 } }],
    { act: { items: [{ tab: 'requirements', tv: 7 }], res_dop: 'a' }, requirements: { 7: 2 } },
    { act: { items: [{ tab: 'requirements', tv: 7 }], res_dop: 'b' }, requirements: { 7: 2 } },
    [],
    ['act res_dop'],
  ],
  'a failed check, and another one of its table': [
    [{ act: { items: [] }, elv: { 1: { 1: 0 }, 3: { 1: 0 } } }],
    { act: { items: [{ tab: 'elv', tv: 1, text: 'a' }] }, elv: { 1: { 1: 2 }, 3: { 1: 0 } } },
    { act: { items: [] }, elv: { 1: { 1: 0 }, 3: { 1: 1 } } },
    ['act items a', 'elv 1'],
  ],
  'a failed check there, and here a tick that the act follows': [
    [tested],
    failed,
    unticked,
    ['act items a', 'elv 1'],
  ],
  'a failed check here, and there a tick that the act follows': [
    [tested],
    unticked,
    failed,
    ['act res_visual', 'visualelka 3'],
  ],
  'a lift that carries nobody special, and marks for one that does': [
    [{ main: { fire: 2, mr: 1 }, fire: { 7: 0, 8: 0 } }],
    { main: { fire: 1, mr: 2 }, fire: { 7: 3, 8: 3 } },
    { main: { fire: 2, mr: 1 }, fire: { 7: 1, 8: 0 } },
    ['main mr'],
    ['fire 7', 'fire 8', 'main fire'],
  ],
  'different marks for a lift that carries firefighters': [
    [{ main: { fire: 2 }, fire: { 7: 0, 8: 0 } }],
    { main: { fire: 2 }, fire: { 7: 1, 8: 0 } },
    { main: { fire: 2 }, fire: { 7: 0, 8: 1 } },
    ['fire 7'],
  ],
  'an older key': [[{ tab6: none }], { tab6: one }, { tab6: none }, ['overcurrent', 'tab6']],
  'an older key, changed on both': [
    [{ tab6: none }],
    { tab6: one },
    { tab6: other },
    [],
    ['overcurrent', 'tab6'],
  ],
}

const linked = (document: object) => parsed(JSON.stringify(document), olderKeys)
const compared = (document: object) => byContent(linked(document))

const named = (places: Place[]) =>
  places.map((place) => place.map((key) => textIn(key) ?? key).join(' ')).toSorted()

test('what one page has changed comes by itself; what both have changed is disputed', () => {
  for (const [name, [known, stored, own, theirs, disputed = []]] of Object.entries(cases)) {
    const before = compared(known[0]!)
    const versions = { known: known.map(compared), stored: compared(stored), own: compared(own), before }
    const changes = changesIn(versions, catalogue, olderKeys)
    expect([named(changes.theirs), named(changes.disputed)], name).toEqual([theirs, disputed])
  }
})

test('what was saved here is asked about only when the stored block lacks it', () => {
  const [empty, own, more, cleared] = [
    { 1: { z: 0 }, 2: { z: 0 } },
    { 1: { z: 0.05 }, 2: { z: 0 } },
    { 1: { z: 0.05 }, 2: { z: 0.09 } },
    { 2: { z: 0 } },
  ].map((grounding) => linked({ grounding }))
  for (const [stored, disputed] of [
    [more, []],
    [empty, ['grounding 1']],
    [cleared, ['grounding 1']],
  ] as const)
    expect(named(changesIn({ known: [own!], stored: stored!, own: own!, before: empty! }).disputed)).toEqual(
      disputed,
    )
})

test('a requirement that applies again after a change of the lift is marked on either page unasked', () => {
  const [first, excluded, free, marked] = [null, 3, 0, 1].map(
    (mark) => ({ tab2: { 1: mark } }) as TestDocument,
  )
  const there = { known: [free!], stored: marked!, own: free!, before: excluded! }
  expect(changesIn(there)).toEqual({ theirs: [['tab2', '1']], disputed: [] })
  const here = { known: [first!], stored: free!, own: marked!, before: first! }
  expect(changesIn(here)).toEqual({ theirs: [], disputed: [] })
})

test('an earlier save that comes late takes back nothing, also not what another page had added', () => {
  const marks = (one: number, two: number, three: number) => ({ tab2: { 1: one, 2: two, 3: three } })
  const versions = { known: [marks(1, 2, 1)], own: marks(1, 2, 1), before: marks(0, 2, 0) }
  for (const [stored, theirs] of [
    [marks(1, 0, 0), []],
    // Here the other page has put back its own mark, and knows all that was made here.
    [marks(1, 0, 1), ['tab2 2']],
  ] as const)
    expect(named(changesIn({ ...versions, stored, overtaken: [stored] }).theirs)).toEqual(theirs)
})

test('requirements that the lift no longer has stay away, also when a crossing save brings them back', () => {
  const drive = { ...catalogue, titleOf: (_table: string, id: number) => (id === 8 ? 'Плунжер' : undefined) }
  const [before, own] = [
    { requirements: { 7: 1 }, pribors: { 1: true } },
    { requirements: { 8: 0 }, pribors: { 1: false } },
  ]
  const marked = { requirements: { 7: 2, 8: 0 }, pribors: { 1: true } }
  const changer = { known: [own], overtaken: [before], stored: marked, own, before }
  expect(changesIn(changer, drive)).toEqual({ theirs: [], disputed: [] })
  const other = { known: [marked], stored: { ...marked, requirements: { 8: 0 } }, own: marked, before }
  expect(changesIn(other, drive)).toEqual({ theirs: [['requirements', '7']], disputed: [] })
  // Here this page had brought the row itself by a change of the lift, and another one has followed since.
  const earlier = { requirements: { 8: 0 }, pribors: { 1: true } }
  const stored = { ...earlier, requirements: { 8: 0, 9: 0 } }
  const late = { known: [marked], overtaken: [earlier], stored, own: marked, before: earlier }
  expect(named(changesIn({ ...late, isOtherLift: true }).theirs)).toEqual([
    'requirements 7',
    'requirements 9',
  ])
})

test('a crossing save takes no reading, also from a page whose marks have followed the lift meanwhile', () => {
  const [before, own, stored] = [
    { tab2: { 5: 1, 6: 1 }, zero: { 1: { z: 0 } } },
    { tab2: { 5: 3, 6: 3 }, zero: { 1: { z: 9 } } },
    { tab2: { 5: 2, 6: 1 }, zero: { 1: { z: 0 } } },
  ]
  const unentered = withFollowed(before!, { tab2: own!.tab2 })
  const versions = { known: [own!], overtaken: [before!], stored: stored!, own: own!, before: before! }
  const { theirs, disputed } = changesIn({ ...versions, unentered, saved: own! })
  expect([named(theirs), disputed]).toEqual([['tab2 5'], []])
})

test('a change of the lift on one page takes neither the new marks made there nor a finding of an earlier requirement', () => {
  const titles: Record<number, string> = { 7: 'Канаты', 8: 'Плунжер' }
  const listOf = (id: number) => ({
    ...catalogue,
    titleOf: (_table: string, row: number) => (row === id ? titles[id] : undefined),
  })
  const item = { tab: 'requirements', tv: 7, text: 'a' }
  const [before, found, followed] = [
    { act: { items: [] }, requirements: { 7: 0 } },
    { act: { items: [item] }, requirements: { 7: 2 } },
    { act: { items: [] }, requirements: { 8: 1 } },
  ].map(compared)
  // Where the lift was changed, the finding comes, without its row.
  const changer = { known: [before!], stored: found!, own: followed!, before: before! }
  const { theirs, disputed } = changesIn(changer, listOf(8))
  expect([named(theirs), disputed]).toEqual([['act items a'], []])
  // Where it was found, the list is still that of the earlier lift.
  const finder = { known: [before!], stored: followed!, own: found!, before: before!, isOtherLift: true }
  const changes = changesIn(finder, listOf(7))
  expect([named(changes.theirs), changes.disputed]).toEqual([['requirements 7', 'requirements 8'], []])
})

test('what has only followed from a change of the lift is no entry of the user, unlike what he has marked since', () => {
  const before = compared({ requirements: { 7: 1 }, safety: { 2: null } })
  const known = compared({ requirements: { 8: 0, 9: 0 }, safety: { 2: { 1: 0 } } })
  const followed: TestDocument = {}
  noteFollowed(followed, before, known)
  const own = compared({ requirements: { 8: 0, 9: 3 }, safety: { 2: { 1: 0 } } })
  const stored = compared({ requirements: { 8: 1, 9: 1 }, safety: { 2: { 1: 1 } } })
  const changes = changesIn({ known: [known], stored, own, before, saved: withFollowed(before, followed) })
  expect(named(changes.theirs)).toEqual(['requirements 8', 'safety 2'])
  expect(named(changes.disputed)).toEqual(['requirements 9'])
})

test('a finding on a row that no longer applies since this page has changed the lift comes without a question', () => {
  const before = compared({ tab2: { 7: 0 }, act: { def: [] } })
  const own = compared({ tab2: { 7: 3 }, act: { def: [] } })
  const stored = compared({ tab2: { 7: 2 }, act: { def: [{ text: 'a leak', gost: '', rid: 7, val: 0 }] } })
  const changes = changesIn({ known: [before], stored, own, before, unentered: own, saved: before })
  expect([changes.theirs.length, changes.disputed]).toEqual([2, []])
})

test('what two pages have given a new document is no change that the first reading on one of them meets', () => {
  const before = compared({ pribors: { 1: true, 2: true }, grounding: { 6: { z: null } } })
  const own = compared({ pribors: { 1: false, 2: true }, grounding: { 6: { z: 0.05 } } })
  expect(changesIn({ known: [{}], stored: before, own, before, saved: {} })).toEqual({
    theirs: [],
    disputed: [],
  })
})

test('findings of both pages stand in one order, and the conclusion of one of them gives way', () => {
  const lift = { gost: 0, maindrive: 0 }
  const act = (findings: Finding[], isExtended: boolean) => ({
    crit: Object.fromEntries(findings.map((one, place) => [place + 1, one])),
    recomend: { 1: !isExtended, 2: isExtended },
  })
  const [old, own, other] = [finding(7), finding(8), finding(9)]
  for (const [known, stored, here, merged] of [
    [act([old], false), act([old, other], false), act([old, own], false), act([old, other, own], false)],
    // The other page has removed the only one that it knew.
    [act([old], false), act([], true), act([old, own], false), act([own], false)],
  ]) {
    const [document, there] = [linked({ act: here }), linked({ act: stored })]
    const versions = { known: [compared({ act: known })], stored: byContent(there), own: byContent(document) }
    const { theirs, disputed } = changesIn({ ...versions, before: versions.known[0]! })
    expect(disputed).toEqual([])
    merge(document, there, theirs, { ...lift, mname: 'chast1' })
    expect(document.act).toMatchObject(merged!)
    expect(document.act!.crit).toEqual(merged!.crit)
  }
})

test('a row and the result of an act follow the findings of both pages, unless somebody knew them all', () => {
  const lift = { gost: 0, maindrive: 0, mname: 'per1' }
  const [one, other] = [finding(7), { ...finding(7), text: 'Обрыв' }]
  const document = (crit: Finding[], isPositive = !crit.length) => ({
    act: { crit, res: { 1: isPositive } },
    tab2: { 7: crit.length ? 2 : 1 },
  })
  for (const [known, stored, here, merged] of [
    [document([one]), document([one, other]), document([]), document([other])],
    [document([one, other]), document([one]), document([other]), document([])],
    [document([one]), document([one], true), document([one, other]), document([one, other])],
    [document([one]), document([one], true), document([one]), document([one], true)],
  ]) {
    const [own, there, before] = [linked(here!), linked(stored!), linked(known!)]
    const versions = { known: [byContent(before)], stored: byContent(there), own: byContent(own) }
    const { theirs, disputed } = changesIn({ ...versions, before: versions.known[0]! })
    expect(disputed).toEqual([])
    merge(own, there, theirs, lift)
    expect(own).toEqual(merged)
  }
})

test('a first value that was put back counts as changed', () => {
  const [own, before, saved] = [
    { elv: { 1: { 1: 1 }, 2: { 1: 2 } }, grounding: none, techdoc: { 7: 1 } },
    { elv: { 1: { 1: 1 }, 2: { 1: 0 } }, grounding: none, techdoc: { 7: 1 } },
    { elv: { 1: { 1: 2 }, 2: { 1: 0 } }, grounding: one },
  ].map(linked)
  notePutBack(own!, before!, saved!)
  expect(before).toEqual({ ...saved, techdoc: { 7: 1 } })
})

test('marks that a table has completed are no change of the user, be they late or not yet saved', () => {
  const item = { tab: 'requirements', tv: 7 }
  const stored = compared({ act: { items: [item] }, requirements: { 7: 2, 8: 1 } })
  for (const requirements of [{}, [], null, undefined]) {
    const [lacking, own] = [{ requirements } as TestDocument, { requirements: { 7: 1, 8: 1 } }]
    const [late, unsaved] = [structuredClone(lacking), structuredClone(own)]
    noteCompleted(late, lacking, own)
    notePutBack(own, unsaved, lacking)
    for (const before of [late, unsaved])
      expect(changesIn({ known: [lacking], stored, own, before }).disputed).toEqual([])
  }
})

test('a block that comes replaces the content, and whoever holds the block goes on with it', () => {
  const [own, stored] = [{ tab6: { 1: { nt: 16 }, 2: {} } }, { tab6: { 1: { nt: 25 } } }].map(linked)
  const held = own!.overcurrent!
  takePlaces(own!, stored!, [['overcurrent'], ['tab6']])
  expect(held).toEqual({ 1: { nt: 25 } })
  expect(JSON.parse(JSON.stringify(own))).toEqual({ tab6: held, overcurrent: held })
  held[1]!.nt = 40
  expect(stored!.overcurrent![1]!.nt).toBe(25)
})

test('the results of an act follow the tables of both pages', () => {
  const lift = { mname: 'obsled1', gost: 1, maindrive: 0 }
  const known: TestDocument = {}
  completeChecks(known, true)
  known.elv![2] = { 1: 0 }
  for (const table of checkTables) genRes(known, table, lift)
  const [own, stored] = [structuredClone(known), structuredClone(known)]
  setOutcome(stored, checksOf('elv', 2)[0]!, Outcome.passed)
  genRes(stored, 'elv', lift)
  setOutcome(own, checksOf('safety', 1)[0]!, Outcome.none)
  genRes(own, 'safety', lift)
  const { theirs, disputed } = changesIn({ known: [known], stored, own, before: known })
  merge(own, stored, theirs, lift)
  expect(disputed).toEqual([])
  expect(own).toMatchObject({
    elv: { 2: { 1: 1 } },
    safety: { 1: { 1: 0 } },
    act: { res_ub: 'Проверки выполнены не полностью.', res_isp: expect.stringMatching(/требованиями\.$/) },
  })
})

test('an entry that comes leaves its neighbours alone', () => {
  const own = linked({ grounding: { 1: { z: 0 }, 2: { z: 7 }, 3: { z: 1 } } })
  const stored = linked({ grounding: { 1: { z: 5 }, 2: { z: 0 } }, techrec: { zmo: { 2: { z: 4 } } } })
  const held = own.grounding
  takePlaces(own, stored, [
    ['grounding', '1'],
    ['grounding', '3'],
    ['techrec', 'zmo', '2'],
  ])
  expect(held).toEqual({ 1: { z: 5 }, 2: { z: 7 } })
  expect(own).toEqual({ grounding: held, techrec: { zmo: { 2: { z: 4 } } } })
})
