/*
 * Checks the frame around the pages as a user handles it with mouse and touch: the menu and its
 * order, the side panel, the way to the top, full screen, restart and notices. The menu tests put
 * three sections of their own in place before the client starts and then read the order back from
 * the list elements. Sizes are measured in the browser and compared in pixels, once at desktop
 * width and once at 390 px, the width of a phone.
 */
import type { Page } from '@playwright/test'
import { visitGallery } from '../gallery.ts'
import { expect, signIn, test } from '../korvim.ts'
import { open } from '../locators.ts'
import { configure } from '../surroundings.ts'

/**
 * Three sections with two pages each. The path in `ac`, such as "alpha/one", is also what the menu
 * items carry as `data-link`, by which the helpers below find them.
 */
const sections = ['alpha', 'beta', 'gamma'].map((parent) => ({
  parent,
  name: parent,
  ico: 'fas fa-cube',
  children: ['one', 'two'].map((url) => ({
    name: `${parent} ${url}`,
    url,
    ico: 'fas fa-cube',
    ac: `${parent}/${url}`,
  })),
}))

async function withMenu(page: Page) {
  // Runs on every load, so after a reload the menu starts from the same three sections. Any other
  // order seen then must come from what was saved.
  await page.addInitScript((menu) => {
    window.GMenus = [...menu]
  }, sections)
}

/**
 * Reads the direct children only, so pages inside a section do not mix with the sections. Another
 * list can be named to read the order within one section.
 */
const order = (page: Page, list = '.nav-sidebar') =>
  page.locator(`${list} > li`).evaluateAll((items) => items.map((item) => item.getAttribute('data-link')))

/**
 * The menu may hold other entries as well. Leaving them out makes the comparison depend only on
 * the order of the three sections among themselves.
 */
const ofOurs = (links: (string | null)[]) =>
  links.filter((link) => ['alpha', 'beta', 'gamma'].includes(link ?? ''))

/**
 * Drags one entry over another with real mouse moves. The pointer goes to 12 px below the target's
 * upper edge and then up to 4 px below it, in small steps, because dragging reacts to movement and
 * the upper part of the target means a place above it.
 */
async function dragAbove(page: Page, link: string, target: string) {
  await page.locator(`.nav-sidebar [data-link="${link}"] > a`).hover()
  await page.mouse.down()
  // Measured after the button is down, so the target's place is the one it has while the drag is
  // under way.
  const place = (await page.locator(`.nav-sidebar [data-link="${target}"] > a`).boundingBox())!
  await page.mouse.move(place.x + 60, place.y + 12, { steps: 8 })
  await page.mouse.move(place.x + 60, place.y + 4, { steps: 4 })
  await page.mouse.up()
}

test('one section of the menu is open at a time', async ({ page }) => {
  await withMenu(page)
  await signIn(page)
  await page.getByRole('link', { name: 'alpha', exact: true }).click()
  await expect(page.getByRole('link', { name: 'alpha one' })).toBeVisible()
  await page.getByRole('link', { name: 'beta', exact: true }).click()
  await expect(page.getByRole('link', { name: 'alpha one' })).toBeHidden()
  // A second click on the open section closes it. None of these clicks may lead to another page,
  // which the address at the end confirms.
  await page.getByRole('link', { name: 'beta', exact: true }).click()
  await expect(page.getByRole('link', { name: 'beta one' })).toBeHidden()
  await expect(page).toHaveURL(/#\/dashboard$/)
})

test('the order that the user gives the menu stays, what he takes off comes back', async ({ page, door }) => {
  await withMenu(page)
  await signIn(page)
  await page.getByRole('link', { name: 'alpha', exact: true }).click()
  await page.getByRole('button', { name: 'Сортировать меню' }).click()
  // Repeats the drag together with its check until the order is right. Another try does no harm,
  // since gamma above alpha is the aim each time.
  await expect(async () => {
    await dragAbove(page, 'gamma', 'alpha')
    expect(ofOurs(await order(page))).toEqual(['gamma', 'alpha', 'beta'])
  }).toPass()
  await dragAbove(page, 'alpha/two', 'alpha/one')
  await page.getByRole('button', { name: 'Закончить сортировку' }).click()
  // Two drags, one request: the order is sent when the sorting is finished, not after every move.
  await expect.poll(async () => (await door.requests('system/users/crm_settings')).length).toBe(1)

  await page.getByRole('button', { name: 'Удалить из меню' }).click()
  // In this mode a click takes the section out of the menu instead of opening it.
  await page.getByRole('link', { name: 'beta', exact: true }).click()
  await expect(page.getByRole('link', { name: 'beta', exact: true })).toHaveCount(0)
  await page.getByRole('button', { name: 'Закончить удаление' }).click()

  await page.reload()
  // After the reload beta is back in the menu, while the order of the sections and of the pages
  // within alpha is still the user's.
  await expect.poll(async () => ofOurs(await order(page))).toEqual(['gamma', 'alpha', 'beta'])
  expect(await order(page, '[data-link=alpha] > .children')).toEqual(['alpha/two', 'alpha/one'])
})

test('names that people have given are text, and the type of the product markup', async ({ page, door }) => {
  // The same kind of text in two places: the firm's name must show its tags as characters, while
  // the title of the product is inserted as markup and yields a real `b` element.
  const system = { title: '<b>Лифты</b>', personal: { h1: '<i>Фирма</i>' } }
  await door.reply({ path: 'system/crmlist', body: { sets: { system } } })
  await signIn(page)
  await expect(page.locator('.logopanel')).toContainText('<i>Фирма</i>')
  await expect(page.locator('.logopanel .kv-type b')).toHaveText('Лифты')
})

// Every row becomes a test of its own. The list is set to a different server before the client
// starts, so the one in use is not on it: the address must give a 404, and the menu must have no
// entry for it.
for (const [servers, section, address] of [
  ['backOfficeServers', 'LicenseView', '/LicenseView/site_users'],
  ['helpCentreServers', 'helpcenter', '/helpcenter/faq'],
] as const)
  test(`a server that is not among the ${servers} has no ${section}`, async ({ page }) => {
    await configure(page, `GConf.outside.${servers} = 'https://maker.example/'`)
    await signIn(page, 'admin', address)
    await expect(page.locator('.page')).toContainText('404')
    await expect(page.locator(`[data-link="${section}"]`)).toHaveCount(0)
  })

test('a click into the page closes the panel at the side', async ({ page }) => {
  await signIn(page)
  const panel = page.locator('#quickview-sidebar')
  await page.locator('#quickview-toggle').click()
  await expect(panel).toHaveClass(/open/)
  await page.locator('#quickview-toggle').click()
  await expect(panel).not.toHaveClass(/open/)
  await page.locator('#quickview-toggle').click()
  await expect(panel).toHaveClass(/open/)
  await page.locator('.page-content').click({ position: { x: 200, y: 500 } })
  // Waits for the closing to end as well. A check for `open` alone would pass while the panel is
  // still sliding away.
  await expect(panel).not.toHaveClass(/open|closing/)
})

test('the way back to the top shows after more than 100 px', async ({ page }) => {
  await visitGallery(page, 'shell-panels')
  await expect(page.getByRole('heading', { name: 'Панели' })).toBeVisible()
  const up = page.getByRole('button', { name: 'Наверх' })
  // The jump is instant, so the position is exact when the button is checked. At 101 px it shows
  // and at 100 px it is hidden, which fixes the limit as "more than 100".
  await page.evaluate(() => window.scrollTo({ top: 101, behavior: 'instant' }))
  await expect(up).toBeVisible()
  await page.evaluate(() => window.scrollTo({ top: 100, behavior: 'instant' }))
  await expect(up).toBeHidden()
  await page.evaluate(() => window.scrollTo({ top: 800, behavior: 'instant' }))
  await up.click()
  // The way up may take several frames, so the position is asked for until it is 0.
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
})

test('full screen and a new start are one click away', async ({ page }) => {
  await signIn(page)
  const isFull = () => page.evaluate(() => document.fullscreenElement !== null)
  const fullScreen = page.locator('.sidebar').getByRole('button', { name: 'Во весь экран' })
  await fullScreen.click()
  await expect.poll(isFull).toBe(true)
  // The same button leads back out of full screen.
  await fullScreen.click()
  await expect.poll(isFull).toBe(false)

  const restart = async () => {
    await page.getByRole('button', { name: 'Пользователь' }).click()
    await page.getByRole('button', { name: 'Перезапустить' }).click()
    await expect(page.getByRole('alertdialog')).toContainText('Перезапустить Korvim?')
  }
  // A mark on `window` lives as long as the document does. After "Нет, отменить" it must still be
  // there; after the restart it has to be gone, which proves that the page was really loaded anew.
  await page.evaluate(() => Object.assign(window, { isOld: true }))
  await restart()
  await page.getByRole('button', { name: 'Нет, отменить' }).click()
  expect(await page.evaluate(() => 'isOld' in window)).toBe(true)
  await restart()
  await page.getByRole('button', { name: 'Да, перезапустить!' }).click()
  await expect.poll(() => page.evaluate(() => 'isOld' in window)).toBe(false)
})

test('notices stand clear of the side bar', async ({ page }) => {
  await signIn(page)
  await page.evaluate(() => window.ShowMess({ div: 'Готово', position: 'bottomLeft' }))
  // Gives `undefined` as long as the notice has no box on the screen, and the polls below simply
  // ask again.
  const left = async () => (await page.locator('#notices-bottomLeft .notice').boundingBox())?.x
  const sidebar = (await page.locator('.sidebar').boundingBox())!.width
  // The notice keeps 20 px from the side bar: with a bar 240 px wide it would start at 260. At
  // phone width it starts 20 px from the edge of the window, and the notice already shown has to
  // move there.
  await expect.poll(left).toBe(sidebar + 20)
  await page.setViewportSize({ width: 390, height: 844 })
  await expect.poll(left).toBe(20)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } })

  test('the menu slides in, and goes with the choice or a touch beside it', async ({ page }) => {
    await withMenu(page)
    await signIn(page)
    const menu = page.getByRole('button', { name: 'Свернуть или развернуть меню' })
    await menu.click()
    // Opening a section must leave the menu in place, since the page is still to be chosen. The
    // choice of a page is what closes it.
    await page.getByRole('link', { name: 'alpha', exact: true }).click()
    await page.getByRole('link', { name: 'alpha one' }).click()
    await expect(page).toHaveURL(/alpha\/one$/)
    await expect(page.locator('.sidebar')).toBeHidden()
    await menu.click()
    // A point near the right edge of the 390 px window, beside the menu that has slid in.
    await page.mouse.click(370, 500)
    await expect(page.locator('.sidebar')).toBeHidden()
  })

  test('nothing scrolls sideways', async ({ page }) => {
    // Comes first because it signs in and makes the gallery page known, which the first route of
    // the loop needs.
    await visitGallery(page, 'shell-look')
    for (const [route, text] of [
      ['/gallery/shell-look', 'Заявка ЛБ-1107/24'],
      ['/dashboard', 'Погода в Москве'],
      ['/404', 'Ошибка 404'],
      ['/registers', 'Корреспонденция'],
    ] as const) {
      await open(page, route)
      await expect(page.locator('.page-content')).toContainText(text)
      // Anything that sticks out to the right makes the document wider than 390. The window's
      // width is compared too, since a phone's browser may widen the view to fit such content. The
      // route is given as the message, so a failure tells which page is too wide.
      const widths = await page.evaluate(() => [document.documentElement.scrollWidth, window.innerWidth])
      expect(widths, route).toEqual([390, 390])
    }
  })
})
