/*
 * Checks what happens to windows, tokens and unsaved work when a session ends and the same or
 * another user signs in. Windows opened from one browser context share local storage, while
 * session storage belongs to each tab, so several tests open a second window and look at both.
 * Sessions are ended by a 401 or 419 reply, a pushed command or funcs.lock(), and the tests then
 * read the user name, the tokens and the form fields. Replies given to door.reply must be in place
 * before the action that asks for them.
 */
import type { Page } from '@playwright/test'
import { startStandin } from '#server/standin.ts'
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, connected, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import { refuseToStore } from '../surroundings.ts'

const user = (page: Page) => page.locator('.sidebar-top .user-name')

/**
 * Fills the full sign-in form, with the login as password too. The server field is touched only
 * when an address is given. The lock screen asks for the password alone, so tests that unlock fill
 * that field themselves.
 */
async function enter(page: Page, login: string, server?: string) {
  if (server) await page.getByRole('textbox', { name: 'Сервер' }).fill(server)
  await page.getByRole('textbox', { name: 'Логин' }).fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill(login)
  await button(page, 'Войти').click()
}

/** Answers "stay" to the browser's question whether to leave the page. */
function refuseReloads(page: Page): string[] {
  // The handler goes on filling this array after it is returned, so a test can check at its end
  // that no question came up.
  const asked: string[] = []
  page.on('dialog', (prompt) => {
    asked.push(prompt.type())
    // Playwright leaves a dialog open once a listener is attached, so it must be answered here.
    // Dismissing a leave-page question keeps the page, hence a reload that asks is both recorded
    // and prevented.
    prompt.dismiss()
  })
  return asked
}

test('the next user finds nothing of the last one, in any window', async ({ page, context, door }) => {
  await signIn(page)
  const other = await context.newPage()
  await addGalleryPage(other, 'form-page')
  await other.goto('/')
  await open(other, '/gallery/form-page')
  const number = other.getByLabel('Заводской номер')
  // Unsaved text makes this the window where a reload could raise a question and where the old
  // user's work could survive.
  await number.fill('А-17')
  const asked = refuseReloads(other)

  await connected(page)
  await door.push({ cmd: 'badge', data: { my_tasks: 5 } }, 1)
  await door.push({ cmd: 'atsAction', action: 'incoming_call', id: 'c1', phone: '1', from: '2', cid: '2' }, 1)
  await expect(toast(page, 'Звонок на 1')).toBeVisible()
  // Session storage isn't shared between tabs, so the mark is set in both and later looked for in
  // both.
  for (const tab of [page, other]) await tab.evaluate(() => sessionStorage.setItem('KV_RemoteSupport', '1'))

  // One 419 reply to an ordinary post ends the session, and the other window has to follow to the
  // lock screen without a request of its own.
  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await expect(other).toHaveURL(/#\/auth\/lock/)
  // Fetches a real token for the engineer outside the page. The reply set next hands it to the
  // sign-in form in a body that holds the token and nothing else.
  const { token } = await (
    await page.request.post('/api/auth/gettoken', { data: { login: 'engineer', pwd: btoa('engineer') } })
  ).json()
  await door.reply({ path: 'auth/gettoken', body: { token } })
  await enter(page, 'engineer')
  for (const tab of [page, other]) {
    await expect(user(tab)).toHaveText('Соколов Илья')
    expect(await tab.evaluate(() => sessionStorage.getItem('KV_RemoteSupport'))).toBeNull()
    expect(await tab.evaluate(() => window.ZURizi.user.adm)).toBe(0)
  }
  await expect(toast(page, 'Звонок на 1')).toHaveCount(0)
  await expect(number, 'his page is loaded anew').toHaveValue('')
  // Walking through the history must not bring back the form with the old text either.
  await other.goBack()
  await other.goForward()
  await expect(number).toHaveValue('')
  // An empty list proves that the reloads went through without asking, although the form had
  // unsaved text.
  expect(asked).toEqual([])
})

test('a window that the browser had put away makes up for what it has missed', async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  // The init script runs before the page's own scripts, so this listener is first on the window
  // and stops storage events from reaching the later ones. The window thus can't hear of the other
  // sign-in, as if it had been put away.
  await other.addInitScript(() =>
    window.addEventListener('storage', (event) => event.stopImmediatePropagation()),
  )
  await other.goto('/')
  await expect(user(other)).toHaveText('Орлова Марина')
  await signIn(page, 'engineer')
  // Imitates the event a browser fires when it restores a page from its back/forward cache.
  // persisted is what tells this apart from an ordinary load.
  await other.evaluate(() => {
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  })
  await expect(user(other)).toHaveText('Соколов Илья')
})

test('an employee who signs in after an administrator has acted for him finds no way back', async ({
  page,
  door,
}) => {
  const token = () => page.evaluate(() => window.ZURizi.token.token)
  await visitGallery(page, 'another-user')
  // The administrator's own token, read before he switches, to be told apart from the borrowed one
  // at the end.
  const own = await token()
  await button(page, 'Войти как инженер').click()
  await expect(user(page)).toHaveText('Соколов Илья')
  const borrowed = await token()
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  await button(page, 'Войти').click()
  await page.locator('.user-toggle').click()
  // The menu must be open before the next check, otherwise the entry for going back could be
  // absent merely because nothing is shown.
  await expect(page.locator('.user-menu')).toBeVisible()
  await expect(page.locator('.BackToHomeUser')).toHaveCount(0)
  const ended = await door.requests('system/logout')
  // Both sessions are ended on the server, the borrowed one first and then the administrator's
  // own. A token left alive there would be a way back.
  expect(ended.map(({ headers }) => headers.token)).toEqual([borrowed, own])
})

test('a browser that can’t store the way back from another user leaves everything as it is', async ({
  page,
  context,
}) => {
  await visitGallery(page, 'another-user')
  const other = await context.newPage()
  await addGalleryPage(other, 'form-page')
  await other.goto('/#/gallery/form-page')
  const number = other.getByLabel('Заводской номер')
  await number.fill('А-17')
  // Blocks the key in the page that is already loaded, just before the switch that needs it.
  await page.evaluate(refuseToStore, 'erm_admin')
  await button(page, 'Войти как инженер').click()
  await expect(question(page)).toContainText('Вы остались в своей учётной записи')
  // The reload proves that the stored account is unchanged too, not only the name on the screen.
  await page.reload()
  await expect(user(page)).toHaveText('Орлова Марина')
  // The text survives only if the other window was neither reloaded nor given another user.
  await expect(number).toHaveValue('А-17')
})

test('whoever ends a session, it ends in a fresh window, and nobody is asked about its work', async ({
  page,
  door,
}) => {
  await addGalleryPage(page, 'form-page')
  const asked = refuseReloads(page)
  const number = page.getByLabel('Заводской номер')
  // Each key also serves as the message of the checks in the loop, so a failure names the way that
  // caused it.
  const ways = {
    'the server': async () =>
      door.push({ cmd: 'logout', token: await page.evaluate(() => window.ZURizi.token.token) }),
    'an administrator': () => door.push({ cmd: 'sys_user_access', data: { action: 'block' } }),
    'somebody at the lock screen': async () => {
      await page.evaluate(() => window.ZURizi.funcs.lock())
      await button(page, 'Это не я').click()
    },
  }
  for (const [who, end] of Object.entries(ways)) {
    await signIn(page, 'admin', '/gallery/form-page')
    await number.fill('А-17')
    // Two of the three ways are pushed messages, which need an open channel to arrive.
    await connected(page)
    await end()
    await expect(page.getByRole('textbox', { name: 'Логин' }), who).toBeVisible()
    await enter(page, 'admin')
    await expect(user(page)).toHaveText('Орлова Марина')
    // The form is opened again by the same user, so an empty field shows that the page was built
    // afresh and not merely hidden behind the sign-in.
    await open(page, '/gallery/form-page')
    await expect(number, who).toHaveValue('')
  }
  expect(asked).toEqual([])
})

test('a field whose save met the end of the session is saved after the next sign-in', async ({
  page,
  door,
}) => {
  const path = 'gallery/settings'
  await door.reply({ path, body: { res: {} } })
  await visitGallery(page, 'settings')
  // The reply above serves the opening of the page. These two are for the save: first the 401 that
  // ends the session, then the success for the repeated request.
  await door.reply({ path, status: 401, body: {} })
  await door.reply({ path, body: { ok: true } })
  await page.getByLabel('Приставка номера').fill('ТО')
  // Leaving the field is what triggers the save.
  await page.keyboard.press('Tab')
  await unlock(page)
  await expect(page.getByTitle('Записано')).toBeVisible()
  expect(await lastFields(door, path, 3)).toMatchObject({ val: 'ТО' })
})

test('what comes for a user who has left waits until he is back', async ({ page, door }) => {
  const path = 'samples/records/add'
  await visitGallery(page, 'forms')
  await button(page, 'Добавить').click()
  const title = dialog(page).getByLabel('Наименование документа')
  await title.fill('Акт')
  await door.reply({ path, body: { error: 1, mess: 'Такой акт уже есть' } })
  // The reply is held back from here on, so the refusal can be let go later, while the window is
  // locked.
  const refuse = await holdReplies(page, path)
  await title.press('Enter')
  await page.evaluate(async () => {
    // One message is shown before the lock and one during it. Neither may be visible on the lock
    // screen, and both must appear after the return.
    window.ShowMess({ div: 'Записан акт 1' })
    await window.ZURizi.funcs.lock()
    window.ShowMess({ div: 'Записан акт 2' })
  })
  await refuse()
  // The lock screen's own error has to show although other messages wait. Once it is closed, no
  // question may remain, so the held refusal must not slip in behind it.
  await page.getByLabel('Пароль', { exact: true }).fill('не тот')
  await button(page, 'Войти').click()
  await expect(question(page)).toContainText('Неверный')
  await page.keyboard.press('Escape')
  await expect(question(page)).toHaveCount(0)
  await expect(page.getByText('Записан акт').filter({ visible: true })).toHaveCount(0)
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await button(page, 'Войти').click()
  await expect(question(page)).toContainText('Такой акт уже есть')
  await expect(page.getByText('Записан акт').filter({ visible: true })).toHaveCount(2)
  // The dialog and its text outlive the lock when the same user returns.
  await expect(title).toHaveValue('Акт')
})

test('a lock takes the questions along and leaves no token, also when the server does not hear of it', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/users')
  await row(page, 1).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Пометить уволенным' }).click()
  // Reports a server error while the question from the menu is still open. void keeps evaluate
  // from waiting for whatever the call returns.
  await page.evaluate(() => void window.ZURizi.ajaxError({ status: 500, text: '' } as never))
  await expect(question(page)).toContainText('уволен')

  await door.reply({ path: 'system/logout', status: 500, body: {} })
  // With scripts blocked, the lock has to manage with what is already loaded.
  await page.route('**/*.js', (route) => route.abort())
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
  await expect(question(page)).toHaveCount(0)
  await page.unrouteAll()
  // Only the language and the output format are left in the headers: nothing that belongs to the
  // user goes along with later requests.
  expect(await page.evaluate(() => window.ZURizi.header)).toEqual({ Lang: 'ru', Out: 'json' })
  await page.evaluate(() => localStorage.removeItem('protected:erm_token'))
  // The changed query forces a full load, where a change of the hash alone would keep the running
  // page. The token entry is gone from storage by then, and the lock screen must still come up.
  await page.goto('/?again#/system/users')
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
})

test('a token stays with its server, whatever the configuration and other windows say', async ({
  page,
  context,
  door,
}) => {
  const second = await startStandin({ door: true })
  // Lists the token header of each request that the second server recorded for a path.
  const heardOf = async (path: string) =>
    (await (await fetch(`${second.url}standin/requests?path=${path}`)).json()).map(
      ({ headers }: { headers: Record<string, string> }) => headers.token,
    )
  const token = () => page.evaluate(() => window.ZURizi.token.token)
  await visitGallery(page, 'forms')
  await button(page, 'Добавить').click()
  await dialog(page).getByLabel('Наименование документа').fill('Акт')
  const other = await context.newPage()
  await other.goto('/')
  await expect(user(other)).toHaveText('Орлова Марина')
  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  // The login is the same but the server is another, so equal user ids no longer mean the same
  // person, and the open dialog must not be handed over.
  await enter(page, 'admin', second.url)

  await expect(button(page, 'Добавить')).toBeVisible()
  await expect(dialog(page), 'the same id is another person there').toHaveCount(0)
  await page.reload()
  for (const tab of [page, other]) {
    // The other window learns of the new server by itself, so its address is polled before it
    // posts.
    await expect.poll(() => tab.evaluate(() => window.ZURizi.url)).toBe(second.url)
    await tab.evaluate(() => window.ZURizi.post('system/news/list'))
  }
  // Both windows have posted by now. Comparing sets lets the number of requests vary but demands a
  // single token, the new one.
  expect(new Set(await heardOf('system/news/list'))).toEqual(new Set([await token()]))
  const atHome = await Promise.all(['system/news/list', 'system/crmlist'].map((path) => door.requests(path)))
  // The reverse check: the first server must never have received the second server's token.
  expect(atHome.flat().map(({ headers }) => headers.token)).not.toContain(await token())
  await second.close()
})
