/*
 * Registers one test for each pairing of a walker and a share, plus one for a visitor who never
 * signs in. A signed-in test reads the route table from the open page, keeps the routes of its
 * share, turns them into addresses and hands these to a `Walk`. The walk gathers faults instead of
 * stopping at the first, so the final comparison with an empty list shows all that it collected.
 */
import { publicAddress } from '#server/modules/getinfo/codes.ts'
import { expect, type SampleUser, signIn, test } from '../korvim.ts'
import { routesOf, Walk } from './walk.ts'

/** Parameters of routes for which the record number 1 isn't enough. */
const addresses: Record<string, string[]> = {
  '/laboratory/protocols/:id': [4, 14, 24, 34].map((id) => `/laboratory/protocols/${id}`),
  '/system/users/id/:id': ['/system/users/id/2'],
  '/system/users/access/:t/:id': ['/system/users/access/u/2', '/system/users/access/d/1'],
  '/maintenance/contract/:cid/:action/:aid/:to': ['/maintenance/contract/1/add/0/in'],
  // The same page as `/maintenance/addresses`.
  '/maintenance/address': [],
  '/gi/pr/:qr': [publicAddress('', 'pr', 6).slice('/#'.length)],
  '/gi/si/:qr': [publicAddress('', 'si', 1).slice('/#'.length)],
  // These end the session, and have tests of their own.
  '/auth': [],
  '/auth/login': [],
  '/auth/lock': [],
}

/**
 * The routes are divided into parts, which run side by side. A route belongs to the first part with which it begins.
 */
const shares = [
  '/laboratory/protocols',
  '/laboratory/settings',
  '/laboratory',
  '/maintenance',
  '/intercom',
  '/registers',
  '/helpcenter',
  '/system/customers',
  '/system/settings',
  '/system',
  '/',
]

const walkers: { who: SampleUser; width: number; theme: 'light' | 'dark' }[] = [
  { who: 'admin', width: 1280, theme: 'light' },
  { who: 'admin', width: 390, theme: 'dark' },
  { who: 'engineer', width: 390, theme: 'light' },
]

for (const { who, width, theme } of walkers)
  for (const share of shares)
    test(`every page and tab of ${share} is sound for ${who}, ${theme} at ${width} px`, async ({ page }) => {
      test.setTimeout(240_000)
      await page.setViewportSize({ width, height: 800 })
      // Anyone but the admin may be refused a page or find a list empty without this counting as a
      // fault.
      const walk = new Walk(page, `${who}-${theme}-${width}`, who !== 'admin')
      await signIn(page, who, '/404')
      if (theme === 'dark') await page.locator('#nightmodeCtrlBtn').dispatchEvent('click')

      // `find` takes the first match, so `/laboratory/protocols/:id` belongs to
      // `/laboratory/protocols`, not to `/laboratory` or `/`. A longer prefix must therefore stand
      // before a shorter one in `shares`.
      const routes = (await routesOf(page)).filter(
        (route) => shares.find((one) => route.startsWith(one)) === share,
      )
      // A share without routes would visit nothing and pass unnoticed.
      expect(routes).not.toEqual([])
      // Without an entry in `addresses`, each parameter becomes 1; an empty entry skips the route.
      for (const route of routes)
        for (const address of addresses[route] ?? [route.replace(/:\w+/g, '1')]) await walk.visit(address)
      expect(walk.faults).toEqual([])
    })

test('the public pages are sound for a stranger with a phone', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  const walk = new Walk(page, 'stranger', false)
  await page.goto('/')
  await expect(page).toHaveURL(/auth\/login/)
  for (const address of [...addresses['/gi/pr/:qr']!, ...addresses['/gi/si/:qr']!]) await walk.visit(address)
  expect(walk.faults).toEqual([])
})
