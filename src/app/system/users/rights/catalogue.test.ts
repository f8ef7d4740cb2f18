/*
 * Checks two rules of the catalogue: which level a newly granted method gets, and how a flat list
 * of methods becomes a tree.
 */
import { expect, test } from '@playwright/test'
import { type Branch, type Entry, firstLevel, treeOf } from './catalogue.ts'

const entry = (own: Partial<Entry>): Entry => ({ id: 1, path: ['a'], restriction: 0, ...own })

test('a method is granted with its narrowest level', () => {
  // The narrowest level is the highest number, here 5. The case with 9 and 10 fails if levels are
  // compared as strings, since '9' sorts after '10'.
  const rt = { 0: 'все', 2: 'отдел', 5: 'свои' }
  const cases: [Partial<Entry>, number][] = [
    [{ restriction: 0, rt }, 0],
    [{ restriction: 1, rt: null }, 1],
    [{ restriction: 2 }, 1],
    [{ restriction: 3, rt }, 5],
    [{ restriction: 1, rt: { 9: 'девять', 10: 'десять' } }, 10],
  ]
  for (const [own, level] of cases) expect(firstLevel(entry(own))).toBe(level)
})

test('the tree follows ids and paths, and loses no method that shares a name', () => {
  const outline = ({ name, entry, children }: Branch): unknown => [
    entry?.method ?? name,
    ...children.map(outline),
  ]
  // Ids 2 and 5 share one path and must stay two branches. Id 3 belongs to their parent, which
  // already exists without an entry when its turn comes.
  const tree = treeOf({
    'b/twin': entry({ id: 5, path: ['B', 'List'] }),
    'b/list': entry({ id: 2, path: ['B', 'List'] }),
    b: entry({ id: 3, path: ['B'] }),
    'a/list': entry({ id: 1, path: ['A', 'List'] }),
  })
  expect(tree.map(outline)).toEqual([
    ['A', ['a/list']],
    ['b', ['b/list'], ['b/twin']],
  ])
})
