/*
 * Runs the client in its phone mode, which the device parameter of the address switches on. The
 * updater and the event that opens a page are driven from inside the page, so no phone is needed.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, connected, dialog } from '../locators.ts'

async function startApp(page: Page) {
  await signIn(page)
  // The new query loads the whole page again, so the session from the sign-in has to carry over.
  await page.goto('/?device=android#/dashboard')
  await connected(page)
}

test('an update comes from the server, and one that fails says at which step', async ({
  page,
  door,
  standin,
}) => {
  await startApp(page)
  async function update() {
    // The server's version must be in place before the dialog is opened, as the update link is
    // looked for in it.
    await door.reply({ path: 'system/crmlist', body: { sets: { system: { version: '0.0.9999' } } } })
    await page.getByTitle('Пользователь').click()
    await button(page, 'О программе').click()
    await dialog(page).getByRole('link', { name: 'обновить' }).click()
  }
  // Deliberately not awaited: the promise settles only when download is called, which happens in
  // update() further down. Download then succeeds and install fails, so the message must name the
  // installation.
  const address = page.evaluate(
    () =>
      new Promise((resolve) => {
        const install = () => Promise.reject(new Error('Нет места'))
        Object.assign(window.ApkUpdater!, { download: async (from: string) => resolve(from), install })
      }),
  )
  await update()
  await expect(dialog(page)).toContainText('Ошибка установки обновления')
  expect(await address).toBe(`${standin.url}_dist/Korvim.apk`)
  await page.keyboard.press('Escape')

  await page.evaluate(() => {
    // Only download is replaced. The failing install is still there, so the text shows that the
    // update stopped at the first step.
    window.ApkUpdater!.download = () => Promise.reject(new Error('Нет связи'))
  })
  await update()
  await expect(dialog(page)).toContainText('Ошибка загрузки обновления')
})

test('a link opens its page in the app, and one without an address leaves the user where he is', async ({
  page,
}) => {
  await startApp(page)
  const follow = (hash?: string) =>
    page.evaluate((detail) => dispatchEvent(new CustomEvent('openPage', { detail })), { hash })
  await follow('/registers/decree')
  await expect(page.getByRole('heading', { name: 'Приказы' })).toBeVisible()
  // An empty and a missing address are both tried, and the page opened before must stay.
  for (const hash of ['', undefined]) await follow(hash)
  expect(await page.evaluate(() => location.hash)).toBe('#/registers/decree')
})
