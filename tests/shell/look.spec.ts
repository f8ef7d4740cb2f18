/*
 * Drives the appearance settings of the shell in a real browser: colour scheme, boxed page, side
 * bar and dark mode. A test clicks a control, waits for the class on the body, then checks where
 * the choice was kept: in a cookie of the browser context, or in the requests to
 * system/users/crm_settings that the door fixture recorded. That list grows through a test, so its
 * lengths are totals and not counts since the last step.
 */
import type { Page } from '@playwright/test'
import { visitGallery } from '../gallery.ts'
import { type Door, expect, signIn, test } from '../korvim.ts'

/**
 * Gives undefined when the browser holds no cookie of that name, which is how the dark mode tests
 * state that nothing is remembered.
 */
const cookie = async (page: Page, name: string) =>
  (await page.context().cookies()).find((one) => one.name === name)?.value

const savedLooks = (door: Door) => door.requests('system/users/crm_settings')
const body = (page: Page) => page.locator('body')

/**
 * Returns only once the panel carries the open class, so the clicks that follow in a test meet an
 * opened panel.
 */
async function openBuilder(page: Page) {
  await page.getByRole('button', { name: 'Оформление' }).first().click()
  await expect(page.locator('#builder')).toHaveClass(/open/)
}

test('the overlay is gone half a second after everything has loaded', async ({ page }) => {
  await page.goto('/')
  await expect(page.locator('.loader-overlay')).toHaveClass(/loaded/)
  await expect.poll(() => page.evaluate(() => window.ZURizi.pageInitF.loaded)).toBe(true)
})

test('a scheme is current at once, saved alone, and comes back on another machine without a post', async ({
  page,
  door,
  secondPage: elsewhere,
}) => {
  await signIn(page)
  await openBuilder(page)
  await page.locator('#builder [data-main=red]').click()
  await expect(body(page)).toHaveClass(/color-red/)
  // Read once without polling: the cookie has to be there as soon as the class is.
  expect(await cookie(page, 'main-name')).toBe('red')
  // The whole list is compared, so the click may cause one request only, and that request may
  // carry the scheme name but no other setting.
  await expect
    .poll(async () => (await savedLooks(door)).map(({ fields }) => fields))
    .toEqual([{ type: 'kv9.0', one: 'true', 'params[Theme][name]': 'red' }])
  await page.getByLabel('Страница по центру').check()
  // The second save must have arrived before the other machine signs in, or that machine could
  // load a look without the boxed page.
  await expect.poll(async () => (await savedLooks(door)).length).toBe(2)

  await signIn(elsewhere)
  await expect(body(elsewhere)).toHaveClass(/color-red/)
  await expect(body(elsewhere)).toHaveClass(/boxed/)
  // Still two: applying the saved look on the other machine must not save it again.
  expect(await savedLooks(door)).toHaveLength(2)
})

test('the look of a new user is one click away', async ({ page, door }) => {
  await signIn(page)
  await openBuilder(page)
  await page.locator('#builder [data-main=blue]').click()
  await page.getByLabel('Страница по центру').check()
  await page.getByRole('button', { name: 'Вернуть исходный вид' }).click()
  await expect(body(page)).toHaveClass(/color-default/)
  await expect(body(page)).not.toHaveClass(/boxed/)
  // Only the last request counts here, since the scheme and the check box were saved before it. It
  // sends an empty Theme entry in place of the single settings, so neither name nor boxed may
  // stand beside it.
  await expect
    .poll(async () => (await savedLooks(door)).at(-1)?.fields)
    .toEqual({
      type: 'kv9.0',
      'params[Theme][]': '',
    })
})

test("the deployment's look counts from two keys up", async ({ page, door }) => {
  const own = { user: { 'kv9.0': { Theme: { name: 'green', boxed: 'true' } } } }
  // With one key in personals the user's own green, boxed look wins. With two keys the
  // deployment's blue wins, and the user's boxed setting is dropped along with his colour.
  const cases = [
    { personals: { name: 'blue' }, current: /color-green/, isBoxed: true },
    { personals: { name: 'blue', theme: 'sltl' }, current: /color-blue/, isBoxed: false },
  ]
  for (const { personals, current, isBoxed } of cases) {
    // The look is also kept in cookies, so those of the previous case must go before the next one
    // loads.
    await page.context().clearCookies()
    await door.reply({ path: 'system/crmlist', body: { sets: { ...own, personals } } })
    // isBoxed is true for the first case alone, so it also decides between signing in and
    // reloading the page that is already open.
    if (isBoxed) await signIn(page)
    else await page.reload()
    await expect(body(page)).toHaveClass(current)
    expect(await body(page).evaluate(({ classList }) => classList.contains('boxed'))).toBe(isBoxed)
  }
})

test('the boxed page leaves the edge only where there is room', async ({ page }) => {
  await signIn(page)
  await page.getByRole('button', { name: 'Вид этого окна' }).click()
  await page.locator('#quickview-sidebar [data-toggle=boxed]').click()
  await expect(body(page)).toHaveClass(/boxed/)
  expect(await cookie(page, 'boxed-layout')).toBe('1')
  const logoLeft = () => page.locator('.logopanel').evaluate((logo) => logo.getBoundingClientRect().left)
  // At 1221 px the logo starts at 10.5, half of the 21 px that a centred box of 1200 px leaves
  // over. At 1220 px the same sum would give 10, but 0 is expected: the margin starts one pixel
  // later.
  for (const [width, left] of [
    [1221, 10.5],
    [1220, 0],
  ] as const) {
    await page.setViewportSize({ width, height: 800 })
    await expect.poll(logoLeft).toBe(left)
  }
})

test('a scrolling side bar is never narrow below 1024 px, and keeps its cookie', async ({ page }) => {
  await signIn(page)
  await page.getByRole('button', { name: 'Вид этого окна' }).click()
  await page.locator('[data-toggle=sidebar-behaviour]').click()
  await page.locator('.topbar [data-toggle=sidebar-collapsed]').click()
  await expect(body(page)).toHaveClass(/sidebar-collapsed/)
  // 1023 is the widest window below the limit. The class goes, yet the cookie stays '1', so the
  // user's choice outlives the narrow window.
  await page.setViewportSize({ width: 1023, height: 800 })
  await expect(body(page)).not.toHaveClass(/sidebar-collapsed/)
  expect(await cookie(page, 'sidebar-collapsed')).toBe('1')
})

test('the night is remembered, and charts keep what they show', async ({ page }) => {
  await visitGallery(page, 'shell-charts')
  const chart = page.locator('#bars canvas')
  await expect(chart).toBeVisible()
  // The optional call gives undefined where the page has no such function. The check for a month
  // name below then fails, so two undefined values can't pass as unchanged charts.
  const shown = () => page.evaluate(() => window.shownByCharts?.())
  const before = await shown()
  expect(JSON.stringify(before)).toContain('Ноябрь')
  await page.locator('#nightmodeCtrlBtn').click()
  await expect(body(page)).toHaveClass(/dark/)
  await expect(page.locator('html')).toHaveAttribute('data-bs-theme', 'dark')
  expect(await cookie(page, 'night-theme')).toBe('true')
  expect(await shown()).toEqual(before)

  // After a reload the class can only come from what was stored, not from the click.
  await page.reload()
  await expect(body(page)).toHaveClass(/dark/)
  await page.locator('#nightmodeCtrlBtn').click()
  await expect(body(page)).not.toHaveClass(/dark/)
  // Switching the night off removes the cookie instead of storing 'false'.
  expect(await cookie(page, 'night-theme')).toBeUndefined()
})

test('the second dark switch leaves the first one as it was', async ({ page }) => {
  await signIn(page)
  await page.getByRole('button', { name: 'Вид этого окна' }).click()
  await page.getByRole('button', { name: 'Затемнить до перезагрузки' }).click()
  await expect(body(page)).toHaveClass(/dark/)
  expect(await cookie(page, 'night-theme')).toBeUndefined()
  // The page is dark already, but the first switch still counts as off, so this click turns it on
  // and writes the cookie. A switch that judged by the dark class would turn the night off here.
  // The pattern accepts the two classes in either order.
  await page.locator('#nightmodeCtrlBtn').click()
  await expect(body(page)).toHaveClass(/dark theme-sdtd|theme-sdtd.*dark/)
  expect(await cookie(page, 'night-theme')).toBe('true')
})
