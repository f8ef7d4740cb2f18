import { expect, test } from '@playwright/test'
import type { Row } from '../../../server/request.ts'
import type { Block } from './level.ts'
import { RowStore } from './store.ts'

/** A server with 23 records, or with groups `A` and `B` above them, which counts its requests. */
function sampleStore(isGrouped = false) {
  // An entry is the group keys and the block's first row: `5` is the second block of the top
  // level, `A 5` the second block inside group `A`.
  const asked: string[] = []
  // Sliced anew at each request, so a test that changes this array changes what the server gives
  // from then on.
  const records = Array.from({ length: 23 }, (_, index): Row => ({ id: index + 1 }))
  const groups: Row[] = [{ id: 'group.A' }, { id: 'group.B' }]
  const ask = async ({ startRow, endRow, groupKeys }: Block) => {
    const level = isGrouped && !groupKeys.length ? groups : records
    asked.push([...groupKeys, startRow].join(' '))
    return { rows: level.slice(startRow, endRow), count: level.length }
  }
  return { store: new RowStore(ask, 5), asked, records, groups }
}

const ids = (rows: Row[]) => rows.map(({ id }) => id).join(' ')

test('blocks are asked for once, and only those that are needed', async () => {
  const { store, asked } = sampleStore()
  const [first, later] = await Promise.all([store.rows(0, 4), store.rows(3, 7)])
  expect([ids(first), ids(later)]).toEqual(['1 2 3 4', '4 5 6 7'])
  expect(ids(await store.rows(20, 30))).toBe('21 22 23')
  // Places 0 to 4 and 3 to 7 both need block 0, yet it is asked for once. Blocks 10 and 15 are
  // never touched.
  expect(asked).toEqual(['0', '5', '20'])
})

test('a row taken out leaves no gap, and none of the others is lost', async () => {
  const { store, records, asked } = sampleStore()
  await Promise.all([store.rows(0, 10), store.rows(15, 20)])
  records.splice(2, 1)
  expect(store.remove(3)).toBe(true)
  expect(store.remove(99)).toBe(false)
  expect(ids(await store.rows(0, 30))).toBe(records.map(({ id }) => id).join(' '))
  // The first three requests were for blocks 0, 5 and 15. Blocks 5 and 15 are fetched again
  // because their rows moved up by one; block 0 is not.
  expect(asked.slice(3)).toEqual(['5', '10', '15', '20'])
})

test('rows put on top stay there while the rest is loaded', async () => {
  const { store } = sampleStore()
  await store.rows(0, 5)
  store.add([{ id: 50 }])
  expect(ids(await store.rows(0, 8))).toBe('50 1 2 3 4 5 6 7')
  expect(store.height).toBe(24)
})

test('an opened group stands below its heading, block by block', async () => {
  const { store, groups, asked } = sampleStore(true)
  await store.rows(0, 2)
  // `load` only fetches the group's first block. Nothing changes on screen until the returned
  // function is called.
  const open = await store.load(groups[0]!, 'A')
  open()
  // Two headings and the 23 records of `A`, though only five of those are loaded yet.
  expect(store.height).toBe(25)
  expect(ids(await store.rows(0, 9))).toBe('group.A 1 2 3 4 5 6 7 8')
  // The heading of `A` has place 0, so record 22 has place 22, and `group.B` follows the last
  // record at 24.
  expect(ids(await store.rows(22, 25))).toBe('22 23 group.B')
  expect(asked).toEqual(['0', 'A 0', 'A 5', 'A 20'])
  expect([1, 22, 'group.B'].map((id) => store.placeOf(id))).toEqual([1, 22, 24])
  store.close(groups[0]!)
  expect(ids(await store.rows(0, 9))).toBe('group.A group.B')
})

test('a server that gives fewer rows than it promised is not asked for ever', async () => {
  const store = new RowStore(async () => ({ rows: [{ id: 1 }], count: 12 }), 5)
  // `rows` repeats until no place is empty, so a short reply must still fill its block or the loop
  // would not end.
  expect(await store.rows(0, 10)).toHaveLength(10)
})
