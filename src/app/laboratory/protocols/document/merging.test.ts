import { expect, test } from '@playwright/test'
import type { Finding } from './act/act.ts'
import { parsed } from './document.ts'
import { changesIn, takeBlocks } from './merging.ts'

const finding = (rid: number, val = 0): Finding => ({ text: 'Износ', gost: 'п. 5.1', rid, val })
const catalogue = { visualItemOf: ({ val }: { val: number | string }) => Number(val) }
const olderKeys = { overcurrent: 'tab6' }

const [none, one, other] = [{ 1: { z: 0 } }, { 1: { z: 0.05 } }, { 1: { z: 0.09 } }]

/** What this page knew, what the server holds now, what this page holds; then what comes, and what is asked about. */
const cases: Record<
  string,
  [known: object[], stored: object, own: object, theirs: string[], disputed?: string[]]
> = {
  'a reading of the other tester': [
    [{ grounding: none }],
    { grounding: one },
    { grounding: none },
    ['grounding'],
  ],
  'a reading of this page': [[{ grounding: none }], { grounding: none }, { grounding: one }, []],
  'different tables': [
    [{ grounding: none, caeit: none }],
    { grounding: one, caeit: none },
    { grounding: none, caeit: other },
    ['grounding'],
  ],
  'the same reading on both': [[{ grounding: none }], { grounding: one }, { grounding: one }, []],
  'a table changed on both': [
    [{ grounding: one }],
    { grounding: other },
    { grounding: none },
    [],
    ['grounding'],
  ],
  'a table that nobody knows': [[{}], { later: [1] }, {}, ['later']],
  'a table that only this page has': [[{}], {}, { techrec: one }, []],
  'a cleared list': [[{ zmt: { 1: 'ключ' } }], { zmt: [] }, { zmt: { 1: 'ключ' } }, ['zmt']],
  'an empty record that came back as a list': [[{ zmt: {} }], { zmt: [] }, { zmt: { 1: 'ключ' } }, []],
  'a row that does not apply': [
    [{ elv: { 2: { 1: 0 } } }],
    { elv: { 2: null } },
    { elv: { 2: { 1: 0 } } },
    ['elv'],
  ],
  'a save whose answer was lost': [[{ caeit: none }, { caeit: one }], { caeit: one }, { caeit: other }, []],
  'marks beside an act without findings': [
    [{ act: {}, tab2: { 7: 0 } }],
    { act: {}, tab2: { 7: 1 } },
    { act: { recomend: { txt: 'a' } }, tab2: { 7: 0 } },
    ['tab2'],
  ],
  'a finding, and marks made here': [
    [{ act: {}, tab2: { 7: 0 }, visualelka: { 4: true } }],
    { act: { crit: [finding(7)] }, tab2: { 7: 2 }, visualelka: { 4: true } },
    { act: {}, tab2: { 7: 0 }, visualelka: { 4: false } },
    ['act', 'tab2'],
  ],
  'a finding of the visual check, and its item': [
    [{ act: {}, visualelka: { 4: true, 5: true } }],
    { act: { crit: [finding(0, 4)] }, visualelka: { 4: false, 5: true } },
    { act: {}, visualelka: { 4: true, 5: false } },
    [],
    ['act', 'visualelka'],
  ],
  'a removed item, and a mark of its table': [
    [{ act: { items: [{ tab: 'fire', tv: 7 }] }, fire: { 7: 2, 8: 0 } }],
    { act: { items: [] }, fire: { 7: 1, 8: 0 } },
    { act: { items: [{ tab: 'fire', tv: 7 }] }, fire: { 7: 2, 8: 1 } },
    [],
    ['act', 'fire'],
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

test('what one tester has changed comes by itself; what both have changed is disputed', () => {
  for (const [name, [known, stored, own, theirs, disputed = []]] of Object.entries(cases)) {
    const before = linked(known[0]!)
    const versions = { known: known.map(linked), stored: linked(stored), own: linked(own), before }
    const changes = changesIn(versions, catalogue, olderKeys)
    expect([changes.theirs.toSorted(), changes.disputed.toSorted()], name).toEqual([theirs, disputed])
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
    [empty, ['grounding']],
    [cleared, ['grounding']],
  ] as const)
    expect(changesIn({ known: [own!], stored: stored!, own: own!, before: empty! }).disputed).toEqual(
      disputed,
    )
})

test('a block that comes replaces the content, and whoever holds the block goes on with it', () => {
  const [own, stored] = [{ tab6: { 1: { nt: 16 }, 2: {} } }, { tab6: { 1: { nt: 25 } } }].map(linked)
  const held = own!.overcurrent!
  takeBlocks(own!, stored!, ['overcurrent', 'tab6'])
  expect(held).toEqual({ 1: { nt: 25 } })
  expect(JSON.parse(JSON.stringify(own))).toEqual({ tab6: held, overcurrent: held })
  held[1]!.nt = 40
  expect(stored!.overcurrent![1]!.nt).toBe(25)
})
