/*
 * Follows a session through its whole life: sign-in, lock, return by password, sign-out, the loan
 * of another user's account, and what other windows notice of it. The tests call the client's own
 * functions inside the page and then compare the address and the screen with the requests that
 * `door` has recorded. A lock and a sign-out both tell the server that the session is over, so the
 * number of logout requests and their tokens show which session ended and how often. Windows of
 * one browser context share their storage, which is what the tests with two windows build on.
 */
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'

const dialog = '.question'

// Prepares the "plain" page for the fixture's `page` only. A test that opens a further window has
// to add it there itself.
test.beforeEach(({ page }) => addGalleryPage(page, 'plain'))

/**
 * Leaves the login name alone, so it serves both the sign-in form, where the test fills in the
 * name, and the lock screen, which asks for nothing but the password.
 */
async function typePassword(page: import('@playwright/test').Page, password: string) {
  await page.getByLabel('Пароль', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
}

test('a page without a session leads to the sign-in, and the sign-in back to the page', async ({
  page,
  door,
}) => {
  await page.goto('/#/gallery/plain')
  // On a first visit the way back is kept without the hash sign. After a lock or an ended session,
  // as in later tests, it is kept with it, and both forms have to lead back.
  await expect(page).toHaveURL(/#\/auth\/login\?from=\/gallery\/plain$/)

  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'не тот')
  await expect(page.locator(dialog)).toContainText('Неверный')
  await page.keyboard.press('Escape')
  // After the message is closed the field is empty and has the focus, so the next attempt can be
  // typed at once. The login name stays, which is why only the password is entered again below.
  await expect(page.getByLabel('Пароль', { exact: true })).toHaveValue('')
  await expect(page.getByLabel('Пароль', { exact: true })).toBeFocused()

  await typePassword(page, 'admin')
  await expect(page).toHaveURL(/#\/gallery\/plain$/)
  const [wrong, right] = await door.requests('auth/gettoken')
  // The password travels in base64 under `pwd`, beside the plain login and the two options that
  // were not chosen. `door` lists requests in order of arrival, so the second one is the correct
  // attempt.
  expect(right?.fields).toEqual({ login: 'admin', pwd: btoa('admin'), long: false, etp: false })
  expect(wrong?.headers).not.toHaveProperty('token')
})

test('without a server in the field nothing is sent', async ({ page, door }) => {
  await page.goto('/')
  // A single space has to count as an empty field; the check at the end shows that no request went
  // out.
  await page.getByRole('textbox', { name: 'Сервер' }).fill(' ')
  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'admin')
  await expect(page.locator(dialog)).toContainText('Ошибка!')
  await expect(page.locator(dialog)).toContainText('Не указан сервер')
  expect(await door.requests('auth/gettoken')).toEqual([])
})

test('a sign-in reply without a token is a failure, with the reason that it gives', async ({
  page,
  door,
}) => {
  // The reply succeeds and even names a user, but has no token. The client must judge by the token
  // and show `mess` as the reason.
  await door.reply({ path: 'auth/gettoken', body: { user: { id: 1 }, mess: 'Доступ не оплачен' } })
  await page.goto('/')
  await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
  await typePassword(page, 'admin')
  await expect(page.locator(dialog)).toContainText('Что-то пошло не так...')
  await expect(page.locator(dialog)).toContainText('Доступ не оплачен')
})

test('a refused session locks the screen once, and the password leads back', async ({ page, door }) => {
  await signIn(page)
  await page.goto('/#/gallery/plain')
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  // With `times: 0` the refusal stays in force for every request to this path, since three of them
  // follow.
  await door.reply({ path: 'system/like', status: 401, body: {}, times: 0 })
  await page.evaluate(() => {
    // The posts are not awaited, so three refusals come back close together. They must lead to one
    // lock screen and one logout request, not three.
    for (const id of [1, 2, 3]) window.ZURizi.post('system/like', { data: { id } })
  })

  await expect(page).toHaveURL(/#\/auth\/lock\?from=#\/gallery\/plain$/)
  await expect(page.getByText('Для продолжения работы необходимо повторно ввести пароль')).toHaveCount(1)
  await expect.poll(() => door.requests('system/logout')).toHaveLength(1)
  // The lock has to survive a reload, and the client still has to know whose session it was, as
  // the greeting by name shows.
  await page.reload()
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
  await typePassword(page, 'admin')
  await expect(page).toHaveURL(/#\/gallery\/plain$/)
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
})

test('a session that has ended on the server leads to the sign-in', async ({ page, door }) => {
  await signIn(page)
  await page.goto('/#/gallery/plain')
  // Status 419 leads to the full sign-in, unlike 401 in the test above, which leads to the lock
  // screen.
  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await expect(page).toHaveURL(/#\/auth\/login\?from=#\/gallery\/plain$/)
})

test('signing out asks about unsaved edits alone, tells the server and forgets all but its address', async ({
  page,
  door,
  standin,
}) => {
  await signIn(page)
  // Joins the keys and values of both storages into one string, so a trace in either of them would
  // be found.
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))
  expect(stored).not.toContain('tokenid')
  await page.evaluate(() => {
    // A listener like this makes the browser ask its own question when the document is left. The
    // sign-out has to get through with the client's question alone.
    window.addEventListener('beforeunload', (event) => event.preventDefault())
    window.GConf!.ConfBack = true
  })
  // The first answer stays and the second leaves. The flag is checked at the start of both rounds:
  // after "Остаться" the edits must still count as unsaved, or the second question would not come.
  for (const answer of ['Остаться', 'Покинуть станицу']) {
    expect(await page.evaluate(() => window.GConf!.ConfBack)).toBe(true)
    await page.locator('.user-toggle').click()
    await page.locator('.user-menu').getByRole('button', { name: 'Выйти' }).click()
    await page.locator(dialog).getByRole('button', { name: answer }).click()
  }
  await expect(page.getByRole('textbox', { name: 'Логин' })).toBeVisible()
  // The server's address is the one thing that is kept; the field shows it without the slash at
  // its end.
  await expect(page.getByRole('textbox', { name: 'Сервер' })).toHaveValue(standin.url.replace(/\/$/, ''))
  // One request for two attempts: the answer to stay has sent nothing.
  expect(await door.requests('system/logout')).toHaveLength(1)
  await page.goto('/#/gallery/plain')
  await expect(page).toHaveURL(/#\/auth\/login/)
})

test('the session data: one load, one refresh of changed rights, one informer after a lock', async ({
  page,
  door,
}) => {
  const start = new Date()
  await page.clock.install({ time: start })
  // Stops the page's clock one second after the start. From here its timers fire only when a test
  // step runs the clock forward.
  await page.clock.pauseAt(start.getTime() + 1000)
  const polls = () => door.requests('dashboard/data/indicators')
  /** The page's clock only moves by these steps, however slow the machine is. */
  const informerAsks = (count: number, step: number) =>
    expect
      .poll(async () => {
        // Runs the clock a little further before every count, until the expected number is
        // reached. The step must stay well below the informer's interval, or one run could jump
        // past the number.
        await page.clock.runFor(step)
        return (await polls()).length
      })
      .toBe(count)

  await signIn(page)
  await expect.poll(() => door.requests('system/crmlist')).toHaveLength(1)
  await expect.poll(polls, 'the start page asks at once').toHaveLength(1)
  // The first indicator request came from the start page itself; the second one is the informer's.
  await informerAsks(2, 500)
  const remoteId = await page.evaluate(() => sessionStorage.getItem('KV_RemoteID'))
  expect(remoteId).toMatch(/^\d+-\d{3}-\d{3}$/)

  await page.evaluate(() => window.ZURizi.funcs.lock())
  await typePassword(page, 'admin')
  await expect(page.locator('body')).not.toHaveClass(/account/)
  // After the lock the start page is shown again and asks once more, which makes three. The fourth
  // request is the informer's again.
  await expect.poll(polls).toHaveLength(3)
  await informerAsks(4, 500)
  // Stays within the pause between two requests of one informer. An informer left over from before
  // the lock would have its own rhythm and ask in this time.
  await page.clock.runFor(39_000)
  await page.evaluate(() => window.ZURizi.post('system/like'))
  // Used as a marker: when this request has reached the server, the page has been active after the
  // 39 seconds, and the count of four can be read.
  await expect.poll(() => door.requests('system/like')).toHaveLength(1)
  expect(await polls(), 'one informer, not two').toHaveLength(4)
  await informerAsks(5, 500)

  const before = (await door.requests('system/crmlist')).length
  // A new value of `access` tells the client that its rights are out of date. It also brings a
  // `RemoteID`, which must not replace the one the window already has.
  await door.reply({ path: 'system/crmlist', body: { sets: {}, access: 'другой штамп', RemoteID: '1' } })
  await page.evaluate(() => window.ZURizi.updateList())
  // Two more requests: the refresh itself, and a second one with `getAccess` because the stamp
  // differs.
  await expect.poll(() => door.requests('system/crmlist')).toHaveLength(before + 2)
  const sent = await door.requests('system/crmlist')
  expect(sent.at(-1)?.fields).toEqual({ getAccess: 'get' })
  expect(sent[0]?.fields).toEqual({ v: expect.stringMatching(/^\d+\.\d+\.\d+$/) })
  expect(await page.evaluate(() => sessionStorage.getItem('KV_RemoteID'))).toBe(remoteId)
})

test('a sign-in, a lock and a sign-out hold in every window', async ({ page, context, door }) => {
  await signIn(page)
  // A window of the same context shares the storage of the first, so it is signed in without a
  // password.
  const other = await context.newPage()
  await addGalleryPage(other, 'plain')
  await other.goto('/#/gallery/plain')
  await expect(other.getByRole('heading', { name: 'Проба' })).toBeVisible()

  // Raises an error message in the second window and leaves it open. `void` drops the result, so
  // `evaluate` has nothing to wait for.
  await other.evaluate(() => void window.ZURizi.ajaxError({ status: 500, text: 'Сбой' } as never))
  await expect(other.locator(dialog)).toContainText('Сбой')
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(other).toHaveURL(/#\/auth\/lock\?from=#\/gallery\/plain$/)
  // The message is hidden while the screen is locked, and it has to be there again after the
  // password, because nobody has closed it yet.
  await expect(other.locator(dialog)).toHaveCount(0)
  await typePassword(page, 'admin')
  await expect(other.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await expect(other.locator(dialog), 'a message that was not read yet').toContainText('Сбой')
  await other.evaluate(() => window.ZURizi.post('system/like'))
  const headers = async () => (await door.requests('system/like')).map((request) => request.headers.token)
  // Signing in again gives a new token. The second window must send that one, though the password
  // was typed in the first.
  await expect.poll(headers).toEqual([await page.evaluate(() => window.ZURizi.token.token)])

  await other.evaluate(() => window.ZURizi.funcs.logout())
  for (const window of [other, page])
    await expect(window.getByRole('textbox', { name: 'Логин' })).toBeVisible()
  // One request for the lock and one for the sign-out. The window that merely follows the other
  // must not add its own.
  expect(await door.requests('system/logout')).toHaveLength(2)
})

test('an answer that comes after the next sign-in does not lock it, whenever its request was sent', async ({
  page,
  door,
}) => {
  await signIn(page)
  await door.reply({ path: 'system/like', status: 401, body: {}, times: 2 })
  const arrive = await holdReplies(page, 'system/like')
  // One request leaves before the lock and one after it; awaiting `lock()` keeps that order. The
  // posts themselves are not awaited, because their answers are held back until the next sign-in.
  await page.evaluate(async () => {
    window.ZURizi.post('system/like')
    await window.ZURizi.funcs.lock()
    window.ZURizi.post('system/like')
  })
  let answers = 0
  // The listener is added before the answers are let go, so neither can slip past the count.
  page.on('response', (response) => {
    if (response.url().endsWith('system/like')) answers++
  })
  await typePassword(page, 'admin')
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  await arrive()
  // Both refusals must have arrived before the address is checked. Read earlier, it would show the
  // dashboard whatever the client did with them.
  await expect.poll(() => answers).toBe(2)
  await expect(page).toHaveURL(/#\/dashboard$/)
})

test('a session that has just begun or ended outlives a reload', async ({ page }) => {
  await signIn(page)
  // Reloads straight after the sign-in, without waiting for anything else, so the session must
  // have been stored by then.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page).toHaveURL(/lock/)
  // Asking for another page by its address must not get round the lock.
  await page.goto('/#/gallery/plain')
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
})

test('an administrator goes on as another user, and comes back to his own session', async ({
  page,
  context,
  door,
}) => {
  await visitGallery(page, 'another-user')
  const session = () => page.evaluate(() => window.ZURizi.token.token)
  const own = await session()
  // A setting of the administrator. It has to be out of sight while he works as the engineer and
  // return together with his own session.
  await page.evaluate(() => localStorage.setItem('saveFilter_list', 'мой'))
  await page.getByRole('button', { name: 'Войти как инженер' }).click()
  await expect(page.locator('.sidebar-top .user-name')).toHaveText('Соколов Илья')
  expect(await page.evaluate(() => localStorage.getItem('saveFilter_list'))).toBeNull()
  const borrowed = await session()
  const late = await context.newPage()
  // This window never hears about changes in the storage: the listener is added before the
  // client's and stops the event. It therefore still holds the borrowed session after the first
  // window has gone back.
  await late.addInitScript(() =>
    window.addEventListener('storage', (event) => event.stopImmediatePropagation()),
  )
  await late.goto('/')
  await expect(late.locator('.sidebar-top .user-name')).toHaveText('Соколов Илья')

  await page.getByRole('button', { name: 'Пользователь' }).click()
  await page.getByRole('button', { name: 'Вернуться к своей учётной записи' }).click()
  await expect(page.locator('.sidebar-top .user-name')).toHaveText('Орлова Марина')
  expect(await session()).toBe(own)
  expect(await page.evaluate(() => localStorage.getItem('saveFilter_list'))).toBe('мой')
  // A window that hasn't heard of the new session yet must not lock it.
  await late.evaluate(() => void window.ZURizi.post('system/news/list'))
  await expect(late.locator('.sidebar-top .user-name')).toHaveText('Орлова Марина')
  const ended = await door.requests('system/logout')
  // Only the borrowed session is ended on the server. A logout with the administrator's own token
  // would leave him nothing to come back to.
  expect(ended.map(({ headers }) => headers.token)).toEqual([borrowed])
})
