/*
 * Checks how a session begins, is locked, ends and is restored, by the address the browser lands
 * on and by the requests that reached the server. `door` serves both ends: it prepares replies in
 * advance and hands back what was sent, in order. A plain gallery page is put at
 * `/laboratory/list` before each test, so that there is a page to be sent away from and to return
 * to.
 */
import { addGalleryPage } from './gallery.ts'
import { expect, signIn, test } from './korvim.ts'

const dialog = '.question'

test.beforeEach(({ page }) => addGalleryPage(page, 'plain', { path: '/laboratory/list' }))

async function typePassword(page: import('@playwright/test').Page, password: string) {
  await page.getByLabel('Пароль', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
}

test('a page without a session leads to the sign-in, and the sign-in back to the page', async ({
  page,
  door,
}) => {
  await page.goto('/#/laboratory/list')
  await expect(page).toHaveURL(/#\/auth\/login\?from=\/laboratory\/list$/)

  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'не тот')
  await expect(page.locator(dialog)).toContainText('Неверный')
  // The message is closed and the field seen empty before typing again, so the second attempt
  // starts from a clean form.
  await page.keyboard.press('Escape')
  await expect(page.getByLabel('Пароль', { exact: true })).toHaveValue('')

  await typePassword(page, 'admin')
  await expect(page).toHaveURL(/#\/laboratory\/list$/)
  // Requests come in the order sent, so the refused attempt is first. The password travels in
  // base64, and no `token` header may go along before there is a session.
  const [wrong, right] = await door.requests('auth/gettoken')
  expect(right?.fields).toEqual({ login: 'admin', pwd: btoa('admin'), long: false, etp: false })
  expect(wrong?.headers).not.toHaveProperty('token')
})

test('without a server in the field nothing is sent', async ({ page, door }) => {
  await page.goto('/')
  // A lone space must count as an empty field.
  await page.getByRole('textbox', { name: 'Сервер' }).fill(' ')
  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'admin')
  await expect(page.locator(dialog)).toContainText('Ошибка!')
  await expect(page.locator(dialog)).toContainText('Не указан сервер')
  // Looked at only after the message is on screen; earlier, an empty list would prove nothing.
  expect(await door.requests('auth/gettoken')).toEqual([])
})

test('a sign-in reply without a token is a failure', async ({ page, door }) => {
  // The reply has a user but no token, so a successful status alone must not let anyone in.
  await door.reply({ path: 'auth/gettoken', body: { user: { id: 1 } } })
  await page.goto('/')
  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'admin')
  await expect(page.locator(dialog)).toContainText('Что-то пошло не так...')
})

test('a refused session locks the screen once, and the password leads back', async ({ page, door }) => {
  await signIn(page)
  await page.goto('/#/laboratory/list')
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await door.reply({ path: 'system/like', status: 401, body: {}, times: 0 })
  await page.evaluate(() => {
    // The three posts leave together, so more refusals can arrive while the first is being
    // handled. One notice and one `system/logout` show that they end in a single lock.
    for (const id of [1, 2, 3]) window.ZURizi.post('system/like', { data: { id } })
  })

  await expect(page).toHaveURL(/#\/auth\/lock\?from=#\/laboratory\/list$/)
  await expect(page.getByText('Для продолжения работы необходимо повторно ввести пароль')).toHaveCount(1)
  expect(await door.requests('system/logout')).toHaveLength(1)
  // The lock has to outlast a reload, still knowing whom to greet.
  await page.reload()
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
  await typePassword(page, 'admin')
  await expect(page).toHaveURL(/#\/laboratory\/list$/)
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
})

test('a session that has ended on the server leads to the sign-in', async ({ page, door }) => {
  await signIn(page)
  await page.goto('/#/laboratory/list')
  // 419 leads to the full sign-in, where 401 in the test above leads to the lock screen, which
  // asks for the password alone.
  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await expect(page).toHaveURL(/#\/auth\/login\?from=#\/laboratory\/list$/)
})

test('signing out tells the server, forgets the session and keeps the server', async ({
  page,
  door,
  standin,
}) => {
  await signIn(page)
  // Both stores are joined into one string, so the word would be found as a key as well as inside
  // a value.
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))
  expect(stored).not.toContain('tokenid')
  await page.evaluate(() => window.ZURizi.funcs.logout())
  await expect(page.getByRole('textbox', { name: 'Логин' })).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Сервер' })).toHaveValue(standin.url.replace(/\/$/, ''))
  expect(await door.requests('system/logout')).toHaveLength(1)
  // The sign-in form alone could be just a change of page; a protected address that leads back to
  // it shows that the session is really gone.
  await page.goto('/#/laboratory/list')
  await expect(page).toHaveURL(/#\/auth\/login/)
})

test('the session data: one load, one refresh of changed rights, one informer after a lock', async ({
  page,
  door,
}) => {
  // The clock is replaced before the page sets any timer, so that `runFor` can move them all.
  await page.clock.install()
  await signIn(page)
  await expect.poll(() => door.requests('system/crmlist')).toHaveLength(1)
  const remoteId = await page.evaluate(() => sessionStorage.getItem('KV_RemoteID'))
  expect(remoteId).toMatch(/^\d+-\d{3}-\d{3}$/)
  const polls = () => door.requests('dashboard/data/indicators')
  await expect.poll(polls, 'the start page asks at once').toHaveLength(1)
  await page.clock.runFor(600)
  // The count runs through the test: 1 from the start page, 2 with the informer, 3 and 4 for the
  // same pair after the lock.
  await expect.poll(polls, 'the informer half a second later').toHaveLength(2)

  await page.evaluate(() => window.ZURizi.funcs.lock())
  await typePassword(page, 'admin')
  await expect(page.locator('body')).not.toHaveClass(/account/)
  await expect.poll(polls).toHaveLength(3)
  await page.clock.runFor(600)
  await expect.poll(polls).toHaveLength(4)
  // The long stretch brings one more request, 4 + 1 = 5. An informer that had survived the lock
  // would add a sixth.
  await page.clock.runFor(40_500)
  await expect.poll(polls, 'one informer, not two').toHaveLength(5)

  const before = (await door.requests('system/crmlist')).length
  await door.reply({ path: 'system/crmlist', body: { sets: {}, access: 'другой штамп', RemoteID: '1' } })
  await page.evaluate(() => window.ZURizi.updateList())
  // Two requests for one update: the first reply carries a changed `access` stamp, which makes the
  // client ask again with `getAccess` for the rights themselves.
  await expect.poll(() => door.requests('system/crmlist')).toHaveLength(before + 2)
  const sent = await door.requests('system/crmlist')
  expect(sent.at(-1)?.fields).toEqual({ getAccess: 'get' })
  expect(sent[0]?.fields).toEqual({ v: expect.stringMatching(/^\d+\.\d+\.\d+$/) })
  // The reply offered `1` as `RemoteID`, but the id made at sign-in must stay.
  expect(await page.evaluate(() => sessionStorage.getItem('KV_RemoteID'))).toBe(remoteId)
})
