/*
 * Tests the live channel to the server and what its messages do: reconnecting, counters, rights,
 * the end of a session and cards for incoming calls. Messages go out through door.push, and their
 * effect is read from the page, from local storage or from window.moduleLog, where the gallery
 * module notes its starts and the requests handed to it. Each test begins on the module page with
 * an open channel and a finished first poll, so that poll can't overwrite counters halfway
 * through.
 */
import type { Page, WebSocketRoute } from '@playwright/test'
import { visitGallery } from '../gallery.ts'
import { type Door, expect, test } from '../korvim.ts'
import { connected } from '../locators.ts'

const moduleLog = (page: Page) => page.evaluate(() => window.moduleLog)

/** Waits for the first reply to the poll of the counters. The next poll comes 40 seconds later. */
const counted = (page: Page) =>
  expect.poll(() => page.evaluate(() => localStorage.getItem('dash-indicators'))).not.toBeNull()

test.beforeEach(async ({ page }) => {
  await visitGallery(page, 'module')
  await connected(page)
  await counted(page)
})

test('the channel opens with the session, comes back when it is lost, and like a service starts anew after a lock', async ({
  page,
}) => {
  // One list of sent frames for each socket. The listener is attached after the first connection,
  // so only the replacements are counted.
  const sockets: string[][] = []
  page.on('websocket', (socket) => {
    const sent: string[] = []
    sockets.push(sent)
    // Playwright gives text frames as strings and binary ones as buffers, so the leading word
    // tells the kind: 'object' means binary.
    socket.on('framesent', ({ payload }) => sent.push(`${typeof payload} ${payload}`))
  })
  await page.evaluate(() => (window.ZURizi.ws as WebSocket).close())
  await expect(page.locator('.korvim-connection-ico > span')).toHaveCSS('color', 'rgb(244, 67, 54)')
  await connected(page)
  expect(sockets).toHaveLength(1)
  // Splits at the first space only, because the rest is captured as one group: 'object {"cmd":1}'
  // gives 'object' and '{"cmd":1}'. The s flag lets the group run over line breaks.
  const [kind, text = ''] = sockets[0]![0]!.split(/ (.*)/s)
  expect(kind).toBe('object')
  expect(Object.keys(JSON.parse(text))).toEqual(['cmd', 'Lang', 'Out', 'uid', 'token', 'TokenID'])
  const { token, uid, TokenID } = JSON.parse(text)
  expect([typeof uid, typeof TokenID]).toEqual(['number', 'number'])

  await page.evaluate(() => window.ZURizi.funcs.lock())
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await connected(page)
  expect(await moduleLog(page)).toEqual(['started', 'ended', 'started'])
  expect(sockets).toHaveLength(2)
  // The lock ended the old session, so the new socket must introduce itself with another token.
  expect(JSON.parse(sockets[1]![0]!.slice('object '.length)).token).not.toBe(token)
})

test('a socket that died without a word is replaced when the network or a poll is lost, and never stands beside another', async ({
  page,
}) => {
  const sockets: WebSocketRoute[] = []
  let open = 0
  // Without the stored counters, counted() can wait for a fresh poll after the reload.
  await page.evaluate(() => localStorage.removeItem('dash-indicators'))
  await page.clock.install()
  // Matches a port of five digits starting with 2. The route answers in place of the server, and
  // it must exist before the reload that opens the first socket.
  await page.routeWebSocket(/:2\d{4}/, (socket) => {
    sockets.push(socket)
    open++
    // Counts the sockets not yet closed, so nextSocket can demand exactly one after each
    // replacement.
    socket.onClose(() => open--)
  })
  await page.reload()
  const nextSocket = async (count: number) => {
    await expect.poll(() => sockets.length).toBe(count)
    await connected(page)
    expect(open).toBe(1)
  }
  await nextSocket(1)
  await page.evaluate(() => window.dispatchEvent(new Event('offline')))
  await nextSocket(2)
  // The first poll must have succeeded before the next is made to fail. Jumping 41 seconds passes
  // the 40 second interval, and the lost poll alone then has to replace the socket.
  await counted(page)
  await page.route('**/dashboard/data/indicators', (route) => route.abort())
  await page.clock.fastForward(41_000)
  await nextSocket(3)
})

test('messages change counts, rights and the session; others change nothing', async ({ page, door }) => {
  // A poll that went through would put the server's counts over the pushed ones.
  await page.route('**/dashboard/data/indicators', (route) => route.abort())
  await page.evaluate(() => {
    document.body.insertAdjacentHTML(
      'beforeend',
      '<b class="badge badge_my_tasks"></b><b class="badge badge_other"></b><b class="badge badge_req_task"></b>',
    )
    localStorage.setItem('dash-indicators', JSON.stringify({ badge: { req_task: 1, other: 1 } }))
    // A handler that throws must not stop the messages after it.
    window.ZURizi.cmd.broken = () => {
      throw new Error('сбой')
    }
  })
  // 'constructor' is inherited by every ordinary object, so a plain lookup by name would find a
  // function that is no command.
  for (const cmd of ['unknown', 'broken', 'access', 'constructor', 'newCall']) await door.push({ cmd })
  // A logout for a foreign token must be ignored. The counters changed afterwards show that the
  // session goes on.
  await door.push({ cmd: 'logout', token: 'чужой' })
  await door.push({ cmd: 'myTasks', count: 4 })
  await door.push({ cmd: 'badge', data: { other: 7 } })
  await door.push({ cmd: 'NullPlan', c: 9 })
  await expect(page.locator('b.badge_my_tasks')).toHaveText('4')
  await expect(page.locator('.badge_other')).toHaveText('7')
  await expect(page.locator('b.badge_req_task')).toHaveText('9')

  // The rights that load after the sign-in would replace an earlier change.
  await expect(async () => {
    await door.push({
      cmd: 'sys_user_access',
      data: { method: 'extra', action: 'add', access: 2, rx: ['edit'] },
    })
    expect(await page.evaluate(() => window.ZURizi.access)).toMatchObject({ extra: 2, rx__extra: ['edit'] })
  }).toPass()

  const token = await page.evaluate(() => window.ZURizi.token.token)
  await door.push({ cmd: 'logout', token })
  await expect(page.getByRole('textbox', { name: 'Логин' })).toBeVisible()
  // The server ended this session itself, so the client sends it no logout.
  expect(await door.requests('system/logout')).toEqual([])
})

/**
 * The given fields are spread last and replace the defaults. Calls that keep the id 'c1' belong to
 * the same card.
 */
const ring = (door: Door, call: object = {}) =>
  door.push({
    cmd: 'atsAction',
    action: 'incoming_call',
    id: 'c1',
    phone: '84951234567',
    from: '79161112233',
    cid: '+7 916 111-22-33',
    btn: ['newMRequest', 'newMComplaints', 'newOffer', 'unknown'],
    ...call,
  })

test('a call shows one card, which grows with the call and goes with it', async ({ page, door }) => {
  await ring(door, { name: '<img src=x onerror=alert(1)>Анна', from_type: 'client', from_id: 12 })
  // The repeated call carries no name. There must still be one card, with the name from the first
  // message.
  await ring(door)
  const card = page.locator('.call-notice')
  await expect(card).toHaveCount(1)
  await expect(card).toContainText('Звонок на 84951234567')
  await expect(card).toContainText('от 79161112233')
  // The tags are expected as visible text, so the caller's name must not be read as markup.
  await expect(card).toContainText('<img src=x onerror=alert(1)>Анна')
  await expect(card).toHaveAttribute('data-phone', '79161112233')
  // The list is exact and ordered, so the unknown button name may add no link.
  await expect(card.locator('.call-links > *')).toHaveText(['заявка', 'Новое КП', 'Контрагент'])

  const tell = (details: object) =>
    door.push({ cmd: 'atsAction', action: 'incoming_text', id: 'c1', ...details })
  await tell({ mess: 'Лифт стоит', problem: 'Не едет', problemType: 'Stuck', address: 'Лесная, 1' })
  await expect(card.locator('.call-urgent')).toBeVisible()
  // The second text has an empty address and no problem. The earlier values must stay, as the
  // request opened from the card still gets both.
  await tell({ mess: 'Внутри люди', address: '' })
  await expect(card).toContainText('Внутри люди')
  await card.getByRole('button', { name: 'заявка' }).click()
  expect((await moduleLog(page)).at(-1)).toMatchObject({
    rphone: '79161112233',
    complaint: 'Не едет',
    address: 'Лесная, 1',
  })

  await door.push({ cmd: 'atsAction', action: 'end_call', id: 'c1' })
  await expect(card).toHaveCount(0)
})

test('ten calls stand within reach over an open dialog, and out of sight while the window is locked', async ({
  page,
  door,
}) => {
  await page.getByTitle('Пользователь').click()
  await page.getByRole('button', { name: 'О программе' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  // Ten different ids make ten separate cards.
  for (let id = 1; id <= 10; id++) await ring(door, { id })
  const cards = page.locator('.call-notice')
  await expect(cards).toHaveCount(10)
  // A ratio of 1 demands the whole card inside the window, not just an edge of it.
  for (const card of await cards.all()) await expect(card).toBeInViewport({ ratio: 1 })
  await cards.last().getByRole('button', { name: 'Новое КП' }).click()
  await expect(page).toHaveURL(/#\/registers\/offers\/0$/)
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page.getByRole('heading', { name: 'С возвращением' })).toBeVisible()
  await expect(cards.filter({ visible: true })).toHaveCount(0)
})

test('a call leaves the controls at the top of a page, and open menus, within reach', async ({
  page,
  door,
}) => {
  await page.goto('/#/laboratory/protocols/4')
  const approval = page.getByRole('button', { name: 'На утверждение' })
  await expect(approval).toBeVisible()
  await ring(door)
  await expect(page.locator('.call-notice')).toBeVisible()
  // A trial click runs the checks before a click, including whether something covers the button,
  // but doesn't press it. A card lying over the control would make it fail.
  await approval.click({ trial: true })
  await page.goto('/#/laboratory/protocols')
  await page.getByPlaceholder('Быстрый поиск').click({ trial: true })
  await page.getByTitle('Пользователь').click()
  await page.getByRole('button', { name: 'О программе' }).click({ trial: true })
})

test('a caller can be put on the black list', async ({ page, door }) => {
  await ring(door)
  await page.getByRole('button', { name: 'Добавить в черный список' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Заблокировать' }).click()
  await expect.poll(() => door.requests('system/ats/blacklist')).toHaveLength(1)
  const [request] = await door.requests('system/ats/blacklist')
  // The number blocked is the caller's, from the field from, and not the line that was called.
  expect(request?.fields).toEqual({ action: 'add', phone: '79161112233' })
})

test('another window may ask for a new dispatcher request, and for nothing else', async ({ page }) => {
  await page.evaluate(() => {
    // A channel doesn't hear its own messages, but another channel of the same name in the same
    // page does, so one page can play the other window.
    const channel = new BroadcastChannel('korvim-data')
    // The refused request goes first. Messages keep their order, so once the second is in the log,
    // the first has been dealt with and has left no entry.
    channel.postMessage({ func: 'addComplaint', params: { rphone: '1' } })
    channel.postMessage({ func: 'addDispRequest', params: { rphone: '2' } })
  })
  await expect.poll(() => moduleLog(page)).toEqual(['started', { rphone: '2' }])
})
