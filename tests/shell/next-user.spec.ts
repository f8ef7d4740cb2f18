import type { Page } from '@playwright/test'
import { publicAddress } from '#server/modules/getinfo/codes.ts'
import { startStandin } from '#server/standin.ts'
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { expect, signIn, test, unlock } from '../korvim.ts'
import { button, connected, dialog, lastFields, open, question, row, toast } from '../locators.ts'

const user = (page: Page) => page.locator('.sidebar-top .user-name')

async function enter(page: Page, login: string, server?: string) {
  if (server) await page.getByRole('textbox', { name: 'Сервер' }).fill(server)
  await page.getByRole('textbox', { name: 'Логин' }).fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill(login)
  await button(page, 'Войти').click()
}

/** Whoever is asked whether the page may go, says no. */
function refuseReloads(page: Page): string[] {
  const asked: string[] = []
  page.on('dialog', (prompt) => {
    asked.push(prompt.type())
    prompt.dismiss()
  })
  return asked
}

test('the next user finds nothing of the last one, whose work waits in its window until somebody decides', async ({
  page,
  context,
  door,
}) => {
  await signIn(page)
  const other = await context.newPage()
  await addGalleryPage(other, 'form-page')
  await other.goto('/')
  await open(other, '/gallery/form-page')
  const number = other.getByLabel('Заводской номер')
  await number.fill('А-17')
  const asked = refuseReloads(other)

  await connected(page)
  await door.push({ cmd: 'badge', data: { my_tasks: 5 } }, 1)
  await door.push({ cmd: 'atsAction', action: 'incoming_call', id: 'c1', phone: '1', from: '2', cid: '2' }, 1)
  await expect(toast(page, 'Звонок на 1')).toBeVisible()
  for (const tab of [page, other]) await tab.evaluate(() => sessionStorage.setItem('KV_RemoteSupport', '1'))

  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await expect(other).toHaveURL(/#\/auth\/lock/)
  const { token } = await (
    await page.request.post('/api/auth/gettoken', { data: { login: 'engineer', pwd: btoa('engineer') } })
  ).json()
  await door.reply({ path: 'auth/gettoken', body: { token } })
  await other.route('**/*.js', (route) => route.abort())
  await enter(page, 'engineer')
  await expect(
    other.getByRole('textbox', { name: 'Логин' }),
    'at once, also without a connection',
  ).toBeVisible()
  await other.unrouteAll()
  await enter(other, 'engineer')
  await expect(question(other)).toContainText('Орлова')
  await button(question(other), 'Войти, работа пропадёт').click()
  for (const tab of [page, other]) {
    await expect(user(tab)).toHaveText('Соколов Илья')
    expect(await tab.evaluate(() => sessionStorage.getItem('KV_RemoteSupport'))).toBeNull()
    expect(await tab.evaluate(() => window.ZURizi.user.adm)).toBe(0)
  }
  await expect(toast(page, 'Звонок на 1')).toHaveCount(0)
  await expect(number, 'his page is loaded anew').toHaveValue('')
  await other.goBack()
  await other.goForward()
  await expect(number).toHaveValue('')
  expect(asked).toEqual([])
})

test('a window that the browser had put away makes up for what it has missed', async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  await other.addInitScript(() =>
    window.addEventListener('storage', (event) => event.stopImmediatePropagation()),
  )
  await other.goto('/')
  await expect(user(other)).toHaveText('Орлова Марина')
  await signIn(page, 'engineer')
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
  const own = await token()
  await button(page, 'Войти как инженер').click()
  await expect(user(page)).toHaveText('Соколов Илья')
  const borrowed = await token()
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  await button(page, 'Войти').click()
  await page.locator('.user-toggle').click()
  await expect(page.locator('.user-menu')).toBeVisible()
  await expect(page.locator('.BackToHomeUser')).toHaveCount(0)
  const ended = await door.requests('system/logout')
  expect(ended.map(({ headers }) => headers.token)).toEqual([borrowed, own])
})

test('what an administrator has typed in another window waits while he acts as an employee', async ({
  page,
  context,
}) => {
  await visitGallery(page, 'another-user')
  const engineer = button(page, 'Войти как инженер')
  const other = await context.newPage()
  await addGalleryPage(other, 'form-page')
  await other.goto('/#/gallery/form-page')
  const number = other.getByLabel('Заводской номер')
  await number.fill('А-17')

  // A browser that can't store the way back leaves everything as it is.
  await page.evaluate(() => {
    const { setItem } = Storage.prototype
    Storage.prototype.setItem = function (name, value) {
      if (name.includes('erm_admin')) throw new DOMException('', 'QuotaExceededError')
      setItem.call(this, name, value)
    }
  })
  await engineer.click()
  await expect(question(page)).toContainText('Вы остались в своей учётной записи')
  await page.reload()
  await expect(number).toHaveValue('А-17')

  await engineer.click()
  await expect(other.getByRole('textbox', { name: 'Логин' })).toBeVisible()
  await expect(user(page)).toHaveText('Соколов Илья')
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page.getByText('С возвращением, Илья!')).toBeVisible()
  await button(page, 'Это не я').click()
  await enter(other, 'никто')
  await expect(question(other)).toBeVisible()
  await enter(page, 'admin')
  await expect(number).toHaveValue('А-17')
  await expect(question(other), 'about a sign-in that no longer matters').toHaveCount(0)

  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(other.getByText('С возвращением, Марина!')).toBeVisible()
  const publicPage = publicAddress('', 'pr', 6).slice('/#'.length)
  await open(other, publicPage)
  await expect(other.locator('.page')).toContainText('Информация о выпущенном протоколе')
  await button(page, 'Это не я').click()
  await enter(other, 'admin')
  await open(other, '/')
  await expect(number).toHaveValue('А-17')
})

test('a sign-out that nobody was asked about takes no typed work along', async ({ page, door }) => {
  await addGalleryPage(page, 'form-page')
  await signIn(page, 'admin', '/gallery/form-page')
  const number = page.getByLabel('Заводской номер')
  await number.fill('А-17')
  await connected(page)
  await door.push({ cmd: 'logout', token: await page.evaluate(() => window.ZURizi.token.token) })
  await enter(page, 'admin')
  await expect(number).toHaveValue('А-17')

  await page.evaluate(() => window.ZURizi.funcs.lock())
  await button(page, 'Это не я').click()
  await enter(page, 'engineer')
  await button(question(page), 'Не входить').click()
  await enter(page, 'admin')
  await expect(number).toHaveValue('А-17')
  const ended = await door.requests('system/logout')
  expect(ended.map(({ headers }) => headers.uid)).toEqual(['1', '2'])
})

test('what is being typed into a field that saves itself waits for its user too', async ({
  page,
  context,
  door,
}) => {
  const path = 'gallery/settings'
  await door.reply({ path, body: { res: {} } })
  await visitGallery(page, 'settings')
  await page.getByLabel('Приставка номера').pressSequentially('СИ')
  await signIn(await context.newPage(), 'engineer')
  await door.reply({ path, body: { ok: true } })
  await enter(page, 'admin')
  await expect(page.getByTitle('Записано')).toBeVisible()
  const [, ...saves] = await door.requests(path)
  expect(saves.map(({ headers, fields }) => [headers.uid, fields.val])).toEqual([['1', 'СИ']])

  // So does what was being saved when the server ended the session.
  await door.reply({ path, status: 401, body: {} })
  await door.reply({ path, body: { ok: true } })
  await page.getByLabel('Приставка номера').fill('ТО')
  await page.keyboard.press('Tab')
  await unlock(page)
  expect(await lastFields(door, path, 4)).toMatchObject({ val: 'ТО' })
  await expect(page.locator('.save-error')).toHaveCount(0)
})

test('what an administrator typed as an employee is still there after the session has ended', async ({
  page,
  context,
  door,
}) => {
  await addGalleryPage(page, 'form-page')
  await visitGallery(page, 'another-user')
  await button(page, 'Войти как инженер').click()
  await expect(user(page)).toHaveText('Соколов Илья')
  await open(page, '/gallery/form-page')
  const number = page.getByLabel('Заводской номер')
  await number.fill('А-17')
  await door.reply({ path: 'system/like', status: 419, body: {} })
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await enter(page, 'admin')
  await button(question(page), 'Не входить').click()

  const other = await context.newPage()
  await visitGallery(other, 'another-user')
  await button(other, 'Войти как инженер').click()
  await expect(number).toHaveValue('А-17')
  await expect(user(page)).toHaveText('Соколов Илья')
})

test('an answer to a sign-in that comes too late takes no window from whoever was quicker', async ({
  page,
  context,
  door,
}) => {
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/auth/gettoken', (route) => held.then(() => route.continue()))
  await page.goto('/')
  await enter(page, 'admin')
  const other = await context.newPage()
  await signIn(other, 'engineer')
  await expect(user(page)).toHaveText('Соколов Илья')
  answer()
  await expect.poll(() => door.requests('system/logout')).toHaveLength(1)
  for (const tab of [page, other]) {
    await tab.reload()
    await expect(user(tab)).toHaveText('Соколов Илья')
  }
})

test('what comes for a user who has left waits until he is back', async ({ page, door }) => {
  const path = 'samples/records/add'
  await visitGallery(page, 'forms')
  await button(page, 'Добавить').click()
  const title = dialog(page).getByLabel('Наименование документа')
  await title.fill('Акт')
  await door.reply({ path, body: { error: 1, mess: 'Такой акт уже есть' }, delay: 1500 })
  const refusal = page.waitForResponse(`**/${path}`)
  await title.press('Enter')
  await page.evaluate(async () => {
    window.ShowMess({ div: 'Записан акт 1' })
    await window.ZURizi.funcs.lock()
    window.ShowMess({ div: 'Записан акт 2' })
  })
  await refusal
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
  await expect(title).toHaveValue('Акт')
})

test('a lock takes the questions along and leaves no token, also when the server does not hear of it', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/users')
  await row(page, 1).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Пометить уволенным' }).click()
  await page.evaluate(() => void window.ZURizi.ajaxError({ status: 500, text: '' } as never))
  await expect(question(page)).toContainText('уволен')

  await door.reply({ path: 'system/logout', status: 500, body: {} })
  await page.route('**/*.js', (route) => route.abort())
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
  await expect(question(page)).toHaveCount(0)
  await page.unrouteAll()
  expect(await page.evaluate(() => window.ZURizi.header)).toEqual({ Lang: 'ru', Out: 'json' })
  await page.evaluate(() => localStorage.removeItem('protected:erm_token'))
  await page.goto('/?again#/system/users')
  await expect(page.getByText('С возвращением, Марина!')).toBeVisible()
})

test('a token stays with its server, whatever the configuration and other windows say', async ({
  page,
  context,
  door,
}) => {
  const second = await startStandin({ door: true })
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
  await enter(page, 'admin', second.url)
  await button(question(page), 'Войти, работа пропадёт').click()

  await expect(button(page, 'Добавить')).toBeVisible()
  await expect(dialog(page), 'the same id is another person there').toHaveCount(0)
  await page.reload()
  for (const tab of [page, other]) {
    await expect.poll(() => tab.evaluate(() => window.ZURizi.url)).toBe(second.url)
    await tab.evaluate(() => window.ZURizi.post('system/news/list'))
  }
  expect(new Set(await heardOf('system/news/list'))).toEqual(new Set([await token()]))
  const atHome = await Promise.all(['system/news/list', 'system/crmlist'].map((path) => door.requests(path)))
  expect(atHome.flat().map(({ headers }) => headers.token)).not.toContain(await token())
  await second.close()
})
