/*
 * Each path serves as its own route value, so a result names the pattern that won.
 */
import { expect, test } from '@playwright/test'
import { routeTable } from './route-table.ts'

const tableOf = (paths: string[]) => routeTable(paths.map((path) => [path, path]))

test('the most precise route wins, in whatever order they were defined', () => {
  const paths = ['/lab/:id', '/lab/rk-:id', '/lab/rk-new', '/lab/:id/acts', '/:area/list/acts', '/']
  // `/lab/list/acts` also fits `/:area/list/acts`, but the leftmost difference decides and plain
  // `lab` beats a parameter. `rk-` alone leaves `rk-:id` nothing to capture.
  const cases = [
    ['/lab/12', '/lab/:id', { id: '12' }],
    ['/lab/rk-7', '/lab/rk-:id', { id: '7' }],
    ['/lab/rk-', '/lab/:id', { id: 'rk-' }],
    ['/lab/rk-new/', '/lab/rk-new', {}],
    ['/lab/list/acts', '/lab/:id/acts', { id: 'list' }],
    ['/lab/%D0%AF', '/lab/:id', { id: 'Я' }],
    ['/', '/', {}],
  ] as const
  for (const find of [tableOf(paths), tableOf(paths.toReversed())]) {
    for (const [path, route, params] of cases) expect(find(path), path).toEqual({ route, params })
    expect(find('/lab')).toBeUndefined()
  }
})

test('a route defined twice throws, also under another parameter name', () => {
  // Both paths reduce to the shape `lab/:`, and their differing values make that a clash.
  expect(() => tableOf(['/lab/:id', '/lab/:key/'])).toThrow('/lab/:key/ is defined twice')
})
