/*
 * Checks in a browser the pages that a code in the address opens, a protocol and an instrument,
 * for strangers and for people with a session. The tests use `door` to prepare replies for a path
 * and to look at the requests that were made to it. A reply has to be prepared before the step
 * that causes its request. Most checks then compare the text of the information panel and the
 * address, which shows whether the reader was led away.
 */
import { publicAddress } from '#server/modules/getinfo/codes.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, lastFields, open, question } from '../locators.ts'

/**
 * Both addresses come from the server's own function, so the tests hold no copy of how a code is
 * made.
 */
const approvedProtocol = publicAddress('', 'pr', 6)
const instrument = publicAddress('', 'si', 1)
const information = '.public-page .panel-content'

test('a stranger reads a protocol by its code, and nothing by another', async ({ page, door }) => {
  await page.goto(approvedProtocol)
  await expect(page.locator(information)).toHaveText(
    /Протокол № \S+ от \d\d\.\d\d\.\d{4}\s+Адрес: .+\s+Статус: Утвержден/,
  )
  await expect(page).toHaveURL(approvedProtocol)

  await open(page, '/gi/pr/006')
  await expect(question(page)).toContainText('Код не распознан')
  // The code has to reach the server as typed: '006' with its zeros, not the number 6.
  expect(await lastFields(door, 'laboratory/getinfo/pr', 2)).toMatchObject({ id: '006' })
  await expect(page.locator(information)).not.toContainText('Статус')
})

test('a stored session is sent without the shell, and leads on only with an id', async ({ page, door }) => {
  // This reply has no id, so the page stays where it is and shows the address. The later visit to
  // the approved protocol gets no prepared reply, and there the reader is led on to record 6
  // inside the shell.
  await door.reply({ path: 'laboratory/getinfo/pr', body: { ok: true, res: { address: 'Лесная, 1' } } })
  await signIn(page, 'engineer', '/gi/pr/unknown')
  await expect(page.locator(information)).toHaveText('Адрес: Лесная, 1')
  await expect(page).toHaveURL(/gi\/pr\/unknown$/)
  // The uid in the header shows that the stored session went along with the request, although the
  // page has no sidebar.
  expect((await door.requests('laboratory/getinfo/pr'))[0]?.headers).toMatchObject({ uid: '2' })
  await expect(page.locator('.sidebar > *')).toHaveCount(0)

  await page.goto(approvedProtocol)
  await expect(page).toHaveURL(/#\/laboratory\/protocols\/6$/)
  await expect(page.locator('.sidebar a').first()).toBeVisible()
})

test('a sign-in and a lock in another window leave the page with its reader', async ({
  page,
  context,
  door,
}) => {
  await page.goto(instrument)
  await expect(page.locator(information)).toContainText('Зав.№')
  const other = await context.newPage()
  await signIn(other, 'engineer')
  // The first window learns of the sign-in made in the second one at some later moment, hence the
  // poll.
  await expect.poll(() => page.evaluate(() => window.ZURizi.token.uid)).toBe(2)
  await other.evaluate(() => window.ZURizi.funcs.lock())
  // The first request came from opening the page, and the lock has to cause exactly one more.
  await expect.poll(async () => (await door.requests('laboratory/getinfo/si')).length).toBe(2)
  await expect(page.locator(information)).toContainText('Зав.№')
  await expect(page).toHaveURL(instrument)
  // One request is expected in all, so the public page must not add one of its own when it takes
  // up the session.
  expect(await door.requests('system/crmlist')).toHaveLength(1)
})

test('a session that has ended keeps nobody from a public page, nor does a refusal lead away', async ({
  page,
  door,
}) => {
  const path = 'laboratory/getinfo/si'
  await door.reply({ path, status: 401, body: {} })
  // `signIn` takes the route without the hash, as in '/gi/pr/unknown' above, so the address is cut
  // at it.
  await signIn(page, 'engineer', instrument.split('#')[1])
  await expect(page.locator(information)).toContainText('Зав.№')
  // After a single 401 the page still showed the instrument, so it must ask again by itself. Two
  // in a row use up that second try and leave the error message, and the request made by the
  // button then gets a real answer.
  await door.reply({ path, status: 401, body: {}, times: 2 })
  await page.reload()
  await expect(page.locator(information)).toContainText('Не удалось получить информацию')
  await expect(page).toHaveURL(instrument)
  await button(page, 'Повторить').click()
  await expect(page.locator(information)).toContainText('Зав.№')
})

test('an instrument that is open to staff only offers the sign-in and the way back', async ({
  page,
  door,
}) => {
  // The refusal is meant for the stranger's first request; after the sign-in the page asks again
  // and has to be back at the same address.
  await door.reply({ path: 'laboratory/getinfo/si', status: 403 })
  await page.goto(instrument)
  await expect(page.getByRole('heading', { name: 'Доступ ограничен!' })).toBeVisible()
  await page.getByRole('link', { name: 'Авторизоваться' }).click()
  await page.getByRole('textbox', { name: 'Логин' }).fill('engineer')
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  await button(page, 'Войти').click()
  await expect(page).toHaveURL(instrument)
  await expect(page.locator(information)).toHaveText(/Зав\.№ .+Поверка:\s*Поверка действует по \d\d\./s)
  await expect(page.locator(information)).not.toContainText('Производство')
  await expect(page.locator('.topbar')).toBeHidden()
})

test('an instrument shows what arrived, as text, and links only to the web', async ({ page, door }) => {
  const files = [
    { name: 'Паспорт', file: 'https://files.example/1.pdf' },
    { name: 'Ловушка', file: ' javascript:alert(1)' },
  ]
  // The markup in the title has to appear as typed. The commissioning date comes from `dent` and
  // not from `dprim`: '2020-02-03' is shown as 03.02.2020.
  const res = {
    title: '<i>Рулетка</i>',
    year: 2019,
    dprim: '2020-01-02',
    dent: '2020-02-03',
    pover: { lab: '' },
    files,
  }
  await door.reply({ path: 'laboratory/getinfo/si', body: { res } })
  await page.goto(instrument)
  // An array here checks the number and the order of the elements too, so an extra line would fail
  // the test.
  await expect(page.locator(information).locator('h2, h3, p, li')).toHaveText([
    '<i>Рулетка</i>',
    'Производство: (2019г.)',
    'Введено в эксплуатацию: 03.02.2020',
    'Файлы:',
    'Паспорт',
    'Ловушка',
  ])
  // The locator has to match exactly one element, so this also proves that the second file, whose
  // address is not a web one, is shown by name without a link.
  await expect(page.locator(information).getByRole('link')).toHaveAttribute(
    'href',
    'https://files.example/1.pdf',
  )
})

test("the laboratory's setting decides who reads an instrument and its files; the scanner knows its code", async ({
  page,
  door,
  secondPage: stranger,
  baseURL,
}) => {
  await signIn(page, 'admin', '/404')
  await lastFields(door, 'system/crmlist')
  // The token is read from the headers of a request that the signed-in page has made, so such a
  // request must have gone out first.
  const token = String((await door.requests('system/crmlist'))[0]?.headers.token)
  const ask = async (path: string, form: Record<string, string | number | boolean>) =>
    (await page.request.post(`/api/${path}`, { form, headers: { token } })).json()
  // The scanner is given the whole address, base included, and has to return the number 1 that
  // `instrument` was made from.
  expect(await ask('system/qr_decode', { data: baseURL + instrument.slice(1) })).toEqual({ type: 'm', id: 1 })

  // The order of the two settings matters: the file is fetched while the instrument is still open
  // to a stranger, because after `openSI[for]` is set to 1 the reloaded page refuses access.
  await ask('laboratory/settings', { save: true, name: 'openSI[files]', val: true })
  await stranger.goto(instrument)
  const file = await stranger.getByRole('link', { name: 'Паспорт' }).getAttribute('href')
  expect((await stranger.request.get(file!)).ok()).toBe(true)

  await ask('laboratory/settings', { save: true, name: 'openSI[for]', val: 1 })
  await stranger.reload()
  await expect(stranger.locator(information)).toContainText('Доступ ограничен!')
})
