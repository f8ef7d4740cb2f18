/*
 * Tests of the alarm for trapped passengers and of the socket that brings it. Pushes from door
 * play the server, and alarms come both from its counters and from single edits that release
 * somebody. Other tests put a route between page and server to drop, count or silence sockets,
 * with a fake clock to skip the waiting. Routes and clock must be in place before the desk opens,
 * because its first socket and timers would otherwise escape them.
 */
import type { Page, WebSocketRoute } from '@playwright/test'
import { sampleLiftRequests } from '#server/modules/desks/requests/samples.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, connected, dialog, lastFields, open, row } from '../locators.ts'
import { call, counters, field, liftDesk, openDesk, pushedRequest, select } from './desk.ts'

const list = 'maintenance/requests/list'
const stuck = (id: number) => ({ id, num: id, time: 3, address: 'ул Лесная, д 1' })
/**
 * An outtime marks the passengers as released, which takes the request out of the alarm.
 */
const release = (id: number) => ({ cmd: 'dispatcher_edit', data: { id, outtime: '2024-03-05 10:15:00' } })
const alarmRows = (page: Page) => page.locator('.desk-alarm .alarm-row')

test('an alarm that came before the desk was opened is there at once, less those released since', async ({
  page,
  door,
}) => {
  await signIn(page)
  await expect(page.getByRole('img', { name: 'Связь с сервером есть' })).toBeVisible()
  await door.push(counters({ danger: [stuck(7), stuck(8)] }))
  await door.push(release(7))
  // Messages of a socket arrive in order. Once this number shows, the alarm and the release sent
  // before it have arrived as well.
  await door.push({ cmd: 'complaints_info', actual: 77 })
  await expect(page.locator('.badge_mt_complaints')).toHaveText('77')
  await expect(page.locator('#danger-request')).toHaveCount(0)
  await open(page, liftDesk)
  await expect(alarmRows(page)).toHaveText([/№ 8/])
})

test('a new alarm stands above an open form without disturbing it, and a refused sound shows', async ({
  page,
  door,
}) => {
  await openDesk(page)
  const [notice, muted] = [page.locator('.alarm-notice'), page.getByRole('img', { name: 'включить звук' })]
  await expect(muted).toBeVisible()
  await expect(notice).toHaveCount(0)
  await door.push(counters({}))
  await call(page, { elevator: 2 })
  await expect(field(dialog(page), 'complaint')).toBeFocused()
  await page.keyboard.type('Скрип')
  await page.keyboard.press('End')
  await expect(muted).toHaveCount(0)

  await door.push(counters({ danger: [stuck(7)] }))
  await expect(notice).toContainText('№ 7')
  // Nothing is clicked before typing, so the words reach the complaint only if the notice left the
  // focus where it was.
  await page.keyboard.type(' дверей')
  await notice.locator('.alarm-row').click()
  await expect(dialog(page)).toContainText('ID: 7')
  // Closes the card of the alarm but not the form below. The focus must return to the end of the
  // complaint, where the next word is typed.
  await page.keyboard.press('Escape')
  await page.keyboard.type(' лифта')
  await expect(field(dialog(page), 'complaint')).toHaveValue('Скрип дверей лифта')
  await door.push(release(7))
  await expect(notice).toHaveCount(0)
})

test('pushes that overtake the reply of the list hold over it', async ({ page, door }) => {
  // The samples end with the newest request, while the list shows it on top. Hence the order of
  // the names.
  const [fourth, third, second, newest] = sampleLiftRequests().slice(-4)
  // The list is held back, so the pushes below reach a desk that has no rows yet.
  const arrive = await holdReplies(page, list)
  await signIn(page, 'admin', liftDesk)
  // The alarm is there although the list is still held, so it doesn't depend on the list.
  await expect(alarmRows(page)).toHaveCount(1)
  await lastFields(door, list)
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(900, { typecomplaint: 1 }) })
  await door.push({
    cmd: 'dispatcher_edit',
    data: pushedRequest(second!.id, { enddat: '2024-03-05 11:00:00' }),
  })
  // An added request whose id the held list also contains. It must replace that row and not stand
  // there twice.
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(third!.id, { num: 22 }) })
  await door.push(release(newest!.id))
  await expect(alarmRows(page)).toHaveCount(0)
  await arrive()
  // Row 0 is the new 900, row 1 the newest sample and row 2 the third, with its pushed text. The
  // second was closed and has left, so the fourth comes up to row 3.
  await expect(row(page, 3)).toContainText(String(fourth!.num))
  await expect(row(page, 0)).toContainText('Заявка 900')
  await expect(row(page, 2)).toContainText(`Заявка ${third!.id}`)
  // This is 900. The late list must not make the newest sample stuck again after its release.
  await expect(page.locator('.request-stuck:visible')).toHaveCount(1)
})

test('the desk says that it is cut off while it is, also by a server that drops each socket at once', async ({
  page,
  door,
}) => {
  let socket: WebSocketRoute | undefined
  let isDown = false
  let dropped = 0
  await page.clock.install()
  // Decides for every new socket: while isDown holds, it is closed as soon as it opens and
  // counted, otherwise it is passed on to the server.
  await page.routeWebSocket(/:2\d{4}/, (opened) => {
    socket = opened
    if (isDown) opened.close().then(() => dropped++)
    else opened.connectToServer()
  })
  await openDesk(page)
  const before = (await door.requests(list)).length
  isDown = true
  await socket!.close()
  await expect(page.getByRole('img', { name: 'Нет связи с сервером' })).toBeVisible()
  await page.clock.fastForward(5000)
  await expect(page.locator('.desk-offline')).toContainText('Нет связи с сервером')
  await expect(alarmRows(page)).toHaveCount(1)
  // Each jump of two seconds must bring at least one more attempt that is dropped. The short
  // openings in between must not take the warning away.
  for (let count = 0; count < 3; count++) {
    const before = dropped
    await page.clock.fastForward(2000)
    await expect.poll(() => dropped).toBeGreaterThan(before)
  }
  await expect(page.locator('.desk-offline .alert')).toBeVisible()
  // Attempts that fail at once must not each read the list again, so fewer than three readings are
  // allowed over the whole outage.
  expect((await door.requests(list)).length - before).toBeLessThan(3)
  isDown = false
  await page.clock.fastForward(2000)
  await expect(page.locator('.desk-offline .alert')).toHaveCount(0)
})

test('a socket that has been silent for three minutes is renewed unseen, and the list is current', async ({
  page,
  door,
}) => {
  const sockets: WebSocketRoute[] = []
  await page.clock.install()
  await page.routeWebSocket(/:2\d{4}/, (socket) => {
    sockets.push(socket)
    socket.connectToServer()
  })
  // A jump in time cuts off the requests under way, and a lost poll would renew the socket, too.
  const polled = async () => (await page.waitForResponse('**/dashboard/data/indicators')).finished()
  // The wait for the poll starts together with the jump, so its reply can't slip by unnoticed.
  const pass = (minutes: number) => Promise.all([polled(), page.clock.fastForward(minutes * 60_000)])
  await Promise.all([polled(), openDesk(page)])
  await connected(page)
  // With a place that the form doesn't know, it sends nothing that a jump could cut off.
  await call(page, { isPlaceNamed: true })
  await expect(select(dialog(page), 'address_id')).toBeFocused()
  await field(dialog(page), 'complaint').fill('Скрип')
  const before = (await door.requests(list)).length
  await pass(2)
  await door.push(counters({ actual: 77 }))
  await expect(page.locator('.actualRequests')).toHaveText('77')
  // Four minutes have passed, but the push in the middle broke the silence. Two minutes count, and
  // the socket stays. One more makes three, and the second socket opens.
  await pass(2)
  expect(sockets).toHaveLength(1)
  await pass(1)
  await expect.poll(() => sockets.length).toBe(2)
  // Exactly one further reading: the renewal refreshes the list once.
  await expect.poll(async () => (await door.requests(list)).length).toBe(before + 1)
  // The server sends its counters to each new socket. The silence begins after them.
  await expect(page.locator('.actualRequests')).not.toHaveText('77')
  // Meant for the reading after the next renewal. Its failure shows at the list, while the form
  // keeps its text and focus.
  await door.reply({ path: list, status: 502 })
  await pass(3)
  await expect(page.locator('.grid-trouble:visible')).toBeVisible()
  await expect(field(dialog(page), 'complaint')).toHaveValue('Скрип')
  await expect(field(dialog(page), 'complaint')).toBeFocused()
  await expect(page.locator('.desk-offline .alert')).toHaveCount(0)
})

test('after the lock screen the typed request is back and the list is current', async ({ page, door }) => {
  await openDesk(page)
  await call(page, { elevator: 2 })
  await field(dialog(page), 'complaint').fill('Скрип')
  await page.evaluate(() => window.ZURizi.funcs.lock())
  // Prepared while locked, so that the reading after the login gets it.
  await door.reply({ path: list, body: { rows: [pushedRequest(900)], records: 1, recordsFiltered: 1 } })
  await page.getByLabel('Пароль', { exact: true }).fill('admin')
  await button(page, 'Войти').click()
  await expect(field(dialog(page), 'complaint')).toHaveValue('Скрип')
  await expect(row(page, 0)).toContainText('Заявка 900')
  await expect(alarmRows(page)).toHaveCount(1)
})

test('the next user of the window does not inherit the alarm', async ({ page }) => {
  let isFirst = true
  // Later sockets open but never reach the server, so no counters come to the second user. An
  // alarm on the page could then only be left over from the first.
  await page.routeWebSocket(/:2\d{4}/, (socket) => isFirst && socket.connectToServer())
  await openDesk(page)
  isFirst = false
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page).toHaveURL(/auth\/lock/)
  await open(page, '/auth/login')
  // The hidden field of the same name is ruled out, since filling needs a single, editable match.
  await page.locator('[name=login]:not([type=hidden])').fill('engineer')
  await page.getByLabel('Пароль', { exact: true }).fill('engineer')
  await button(page, 'Войти').click()
  await expect(page.locator('.sidebar-top .user-name')).toHaveText('Соколов Илья')
  await expect(page.locator('#danger-request')).toHaveCount(0)
})
