/*
 * Checks what happens to unsaved input when a user leaves, is locked out or is interrupted by
 * another dialog, and that nothing is held back without need. GConf.ConfBack is the page's flag
 * for unsaved changes: while it is set, a change of address brings up a question and the page
 * stays. Some tests set the flag directly to reach a moment that typing can't time, while others
 * type and let the page set it. Helpers hold replies back or lock the screen in the middle of an
 * action.
 */
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { cell, open, row } from '../locators.ts'
import { mayClose } from '../surroundings.ts'

test('what a dialog holds outlives a slow refusal, another dialog and the lock screen', async ({
  page,
  door,
}) => {
  const path = 'samples/records/add'
  await visitGallery(page, 'forms')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const title = page.getByLabel('Наименование документа')
  await title.fill('Акт')
  await door.reply({ path, body: { error: 1 } })
  const refuse = await holdReplies(page, path)
  await title.press('Enter')
  // These keys are pressed while the form is on its way to the server.
  await page.keyboard.type(' осмотра')
  await refuse()
  await expect(page.getByRole('alertdialog')).toBeVisible()
  await page.keyboard.press('Escape')
  const [refused] = await door.requests(path)
  // The field must still hold what was sent, or the refusal would speak of another text than the
  // one shown. It is compared with the request itself, so the check doesn't depend on when the
  // keys arrived.
  await expect(title).toHaveValue(String(refused?.fields.title))
  await expect(title).toBeFocused()
  await title.fill('Акт')

  // A second dialog hides the first without destroying it, and cancelling it brings back the text
  // as well as the focus.
  await page.evaluate(`ZURizi.modal('system', 'FormAddComment')`)
  await expect(title).toBeHidden()
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить' }).click()
  await expect(title).toBeFocused()

  // A 401 puts up the lock screen in the middle of saving. The dialog goes from view and must
  // return with its text, ready to be sent again.
  await door.reply({ path, status: 401, body: {} })
  await title.press('Enter')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await unlock(page)
  await expect(title).toHaveValue('Акт')
  await title.press('Enter')
  await expect(page.locator('#GalleryList')).toHaveText('Акт')
})

test('the form of a page holds it, waits behind the lock screen and makes way for the next record', async ({
  page,
  door,
}) => {
  await door.reply({ path: 'gallery/lifts/add', body: { ok: true, id: 5 } })
  await visitGallery(page, 'form-page')
  await expect(page.locator('.page h2')).toHaveText('Новый лифт')
  const number = page.getByLabel('Заводской номер')
  await number.fill('А-17')
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await unlock(page)
  await expect(number).toHaveValue('А-17')
  await expect(page.locator('.page h2')).toHaveText('Новый лифт')

  // The form has been behind the lock screen by now and must still count as changed.
  await page.evaluate(() => {
    location.hash = '#/dashboard'
  })
  await page.getByRole('button', { name: 'Остаться' }).click()
  // The decimal comma is typed the Russian way and sent as a point, 630.5.
  await page.getByLabel('Грузоподъёмность').pressSequentially('630,5')
  await page.getByRole('button', { name: 'Добавить' }).click()
  // The page stays for the next record with an empty form. Nothing is unsaved any more, so the
  // second attempt to leave goes through without a question.
  await expect(number).toHaveValue('')
  expect((await door.requests('gallery/lifts/add'))[0]?.fields).toEqual({ num: 'А-17', load: '630.5' })
  await page.evaluate(() => {
    location.hash = '#/dashboard'
  })
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
})

test('a late reply of the page that waits behind the lock screen keeps nobody out, and counts when he is back', async ({
  page,
}) => {
  await visitGallery(page, 'form-page')
  const number = page.getByLabel('Заводской номер')
  // Setting the value from a script fires no input event, so the page doesn't learn of the change.
  // The flag is then governed by the test alone.
  await number.evaluate((field) => Object.assign(field, { value: 'А-17' }))
  await page.evaluate('GConf.ConfBack = true')
  for (const isUnsaved of [true, false]) {
    await page.evaluate(() => window.ZURizi.funcs.lock())
    await expect(page.getByLabel('Пароль', { exact: true })).toBeVisible()
    // A page that is open to everybody.
    await open(page, '/gi/si/1')
    await expect(page.locator('.public-page')).toBeVisible()
    // This stands for a reply that comes late, while the form is waiting and a public page is
    // shown. Even when it sets the flag, the public page can be left without a question.
    await page.evaluate(`GConf.ConfBack = ${isUnsaved}`)
    await open(page, '/dashboard')
    await unlock(page)
    await expect(number).toHaveValue('А-17')
  }
  // The last round cleared the flag while the form was out of sight. That has to count now, so the
  // form lets go without asking.
  await open(page, '/dashboard')
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
})

test('what is typed while the next page is on its way holds the page', async ({ page }) => {
  await visitGallery(page, 'form-page')
  const arrive = await holdReplies(page, /decree.*js/)
  // The wait begins before the address changes, or the request for the script could pass
  // unnoticed.
  const requested = page.waitForRequest(/decree.*js/)
  await open(page, '/registers/decree')
  // The form was still empty when leaving began. The number is typed after that moment, so the
  // page has to look again once the script is there.
  await requested
  const number = page.getByLabel('Заводской номер')
  await number.fill('А-17')
  await arrive()
  await page.getByRole('button', { name: 'Остаться' }).click()
  await expect(number).toHaveValue('А-17')
})

test('ticked protocols and their search outlive the lock screen, and hold no window', async ({ page }) => {
  await signIn(page, 'admin', '/laboratory/protocols')
  const search = page.getByPlaceholder('Быстрый поиск…')
  await search.fill('Митинская')
  // The rows have to be the found ones before they are ticked, or the ticks would land on rows
  // that the search takes away.
  await expect(row(page, 1)).toContainText('Митинская')
  for (const place of [0, 1]) await cell(page, place, 'tp').click()
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page).toHaveURL(/#\/auth\/lock/)
  // Ticks and a search are worth restoring but are no unsaved work, so the browser window may be
  // closed.
  expect(await mayClose(page)).toBe(true)
  await unlock(page)
  await expect(page.locator('.grid-status-selected')).toHaveText('Выделено: 2')
  await expect(search).toHaveValue('Митинская')
})

test('the cross, Escape and Back ask before a changed dialog goes', async ({ page }) => {
  await addGalleryPage(page, 'forms')
  await signIn(page)
  // Going to the gallery after signing in leaves an earlier page in the history for Back to return
  // to.
  await open(page, '/gallery/forms')
  const dialog = page.getByRole('dialog')
  const question = page.getByRole('alertdialog', { name: 'Есть не сохраненные изменения' })
  const title = page.getByLabel('Наименование документа')
  // Going back leaves the whole page, so its button has other words. It must come last, as the
  // button that opens the dialog goes with the page.
  const ways: [leave: () => Promise<unknown>, agree: string][] = [
    [() => dialog.getByRole('button', { name: 'Закрыть' }).click(), 'Закрыть без сохранения'],
    [() => title.press('Escape'), 'Закрыть без сохранения'],
    [() => page.evaluate(() => history.back()), 'Покинуть станицу'],
  ]
  // Each way is tried twice: staying must keep the text and the address, and agreeing must close
  // the dialog. After a refusal the same way has to ask again.
  for (const [leave, agree] of ways) {
    await page.getByRole('button', { name: 'Добавить', exact: true }).click()
    await title.fill('Акт')
    await leave()
    await question.getByRole('button', { name: 'Остаться' }).click()
    await expect(title).toHaveValue('Акт')
    await expect(page).toHaveURL(/gallery/)
    await leave()
    await question.getByRole('button', { name: agree }).click()
    await expect(dialog).toHaveCount(0)
  }
  await expect(page).not.toHaveURL(/gallery/)
})

test('a formatted text holds its page once it is edited, not for having been opened', async ({ page }) => {
  const text = page.locator('[contenteditable=true]')
  await signIn(page, 'admin', '/system/news/edit/1')
  await expect(text).not.toBeEmpty()
  // The text was loaded into the editor but not touched, so the page can be left without a
  // question.
  await open(page, '/system/news')
  await expect(text).toHaveCount(0)

  await open(page, '/system/news/edit/1')
  await expect(text).not.toBeEmpty()
  // Bold changes no letter of the text, yet it is an edit and has to hold the page.
  await text.selectText()
  await page.locator('[data-ref=bold] button').first().click()
  await open(page, '/system/news')
  await expect(page.getByRole('alertdialog')).toContainText('Есть не сохраненные изменения')
})

test('the question about leaving goes with a page that was saved and left meanwhile', async ({ page }) => {
  await visitGallery(page, 'forms')
  const question = page.getByRole('alertdialog', { name: 'Есть не сохраненные изменения' })
  await page.evaluate(`GConf.ConfBack = true; location.hash = '/404'`)
  await expect(question).toBeVisible()
  await expect(page).toHaveURL(/gallery/)
  // The address was put back to the gallery when the question appeared, so the same hash counts as
  // a new change. With the flag cleared the page goes, and the open question must go with it.
  await page.evaluate(`GConf.ConfBack = false; location.hash = '/404'`)
  await expect(page.getByText('Ошибка 404')).toBeVisible()
  await expect(question).toHaveCount(0)
})

test('a double click on its opener leaves one dialog', async ({ page }) => {
  await visitGallery(page, 'forms')
  // Both calls start before either dialog is there, as with a quick double click. The empty then()
  // keeps their results from being passed back to the test.
  await page.evaluate(
    `Promise.all([1, 2].map(() => ZURizi.modal('system', 'FormAddComment'))).then(() => {})`,
  )
  // A single cancel has to clear the screen; a second dialog would be left standing.
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
