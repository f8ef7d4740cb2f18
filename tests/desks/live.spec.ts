/*
 * Checks how the lift desk keeps up with pushed messages, lost connections, late replies and
 * address parameters. Most tests push a message through the door and then read the grid, the alarm
 * bar or the map; counting the requests that reached the door tells an update in place from a
 * reload. Where timing matters, a reply is held back and released only after the page has moved
 * on. The fake clock has to be installed before the desk opens, so that the page's own timers run
 * on it.
 */
import type { WebSocketRoute } from '@playwright/test'
import { expect, holdReplies, test } from '../korvim.ts'
import { button, cell, dialog, lastFields, open, row } from '../locators.ts'
import { counters, field, liftDesk, markup, openDesk, pushedRequest, requests, tab } from './desk.ts'

test('counters and the alarm follow the last message, on every page', async ({ page, door }) => {
  await page.clock.install()
  await openDesk(page)
  const bar = page.locator('.alarm-bar .alarm-row')
  // splice(0) returns what has played and empties the array, so each call reports only the sounds
  // since the call before. The bare call further down throws away whatever played while the desk
  // was loading.
  const sounds = () => page.evaluate(() => window.played.splice(0))
  await expect(bar).toContainText(`№ ${requests.stuck.num}`)
  await door.push(counters({}))
  await expect(page.locator('#danger-request, #RequestsFromApi, .alarm-bar')).toHaveCount(0)
  await sounds()

  const stuck = { id: requests.stuck.id, num: 77, time: 75, address: markup }
  await door.push(counters({ actual: 5, danger: [stuck] }))
  // 75 minutes is 1 hour and 15 minutes. The address is markup and has to appear as plain text,
  // not as elements.
  await expect(bar).toHaveText(`№ 77 1 ч. 15 мин. ${markup}`)
  await expect(page.locator('.actualRequests, .badge_mt_requests')).toHaveText(['5', '5'])
  expect(await sounds()).toEqual(['siren.ogg'])
  // The same stuck request comes again one minute older, so the siren must stay silent; only the
  // rise of fromApi to 2 is heard.
  await door.push(counters({ actual: 5, fromApi: 2, danger: [{ ...stuck, time: 76 }] }))
  await expect(bar).toContainText('1 ч. 16 мин.')
  expect(await sounds()).toEqual(['newRequest.ogg'])
  // Two minutes on top of 76 give 78, or 1 hour 18 minutes, with no new message. fastForward fires
  // each due timer at most once, so the text has to follow elapsed time, not a count of ticks.
  await page.clock.fastForward('02:00')
  await expect(bar).toContainText('1 ч. 18 мин.')

  await open(page, '/maintenance')
  await button(page, 'Застревания: 1').click()
  await page.locator('#danger-request .alarm-row').click()
  // The message called this request number 77, yet the card shows the number of the stored request
  // with that id.
  await expect(dialog(page)).toContainText(`Заявка № ${requests.stuck.num}`)
  await page.keyboard.press('Escape')
  await door.push({ cmd: 'dispatcher_edit', data: { id: stuck.id, outtime: '2024-03-05 10:15:00' } })
  await expect(page.locator('#danger-request')).toHaveCount(0)

  await button(page, 'Новые обращения: 2').click()
  await expect(page.locator('#fromAPI')).toBeVisible()
  await expect(page.locator('.actualRequests')).toHaveCount(1)
})

test('pushes change the open requests in place', async ({ page, door }) => {
  await openDesk(page)
  await expect(cell(page, 0, 'typecomplaint').locator('b.text-danger')).toHaveText('Застревание')
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(900, { typecomplaint: 1 }) })
  // A broken message must not stop the others of the same burst.
  await door.push({ cmd: 'dispatcher_add' })
  // Id 900 is already in the list, so this second add must replace its row: "Снова" is in row 0
  // and the stuck request directly below it, in row 1.
  await door.push({
    cmd: 'dispatcher_add',
    data: pushedRequest(900, { typecomplaint: 1, complaint: 'Снова' }),
  })
  await expect(cell(page, 0, 'complaint')).toHaveText('Снова')
  await expect(cell(page, 1, 'num')).toHaveText(String(requests.stuck.num))
  await expect(page.locator('.request-stuck:visible', { hasText: 'Снова' })).toHaveCount(1)

  await door.push({
    cmd: 'dispatcher_edit',
    data: pushedRequest(900, { typecomplaint: 1, outtime: '2024-03-05 10:30:00' }),
  })
  await expect(cell(page, 0, 'typecomplaint').locator('b')).toHaveCount(0)
  await door.push({ cmd: 'dispatcher_edit', data: pushedRequest(900, { enddat: '2024-03-05 11:00:00' }) })
  await expect(cell(page, 0, 'num')).toHaveText(String(requests.stuck.num))
  // One list request in all means that the adds, the edits and the removal above were applied
  // without a reload.
  expect(await door.requests('maintenance/requests/list')).toHaveLength(1)

  await button(page, 'Показать не переданные').click()
  expect(await lastFields(door, 'maintenance/requests/list', 2)).toMatchObject({
    tab: 'WorkingList',
    'filterModel[conveyed][values][]': '0',
  })
})

test('a request keeps its colour and its click when another one comes on top', async ({ page, door }) => {
  await openDesk(page)
  const stuck = page.locator('.request-stuck:visible')
  await expect(cell(page, 0, 'num')).toHaveText(String(requests.stuck.num))
  const before = await stuck.count()
  await cell(page, 0, 'complaint').hover()
  await page.mouse.down()
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(900, { typecomplaint: 3 }) })
  // Waiting for the new number in row 0 makes sure the rows have shifted while the button is down.
  // The release then happens over another row than the press, and the pressed request must still
  // open.
  await expect(cell(page, 0, 'num')).toHaveText(String(pushedRequest(900).num))
  await page.mouse.up()
  await expect(dialog(page)).toContainText(`Заявка № ${requests.stuck.num}`)
  // The new request has type 3 and gets no stuck colour. An equal count, with the class now on row
  // 1, shows that the colour moved along with its request.
  await expect(stuck).toHaveCount(before)
  await expect(row(page, 0)).not.toHaveClass(/request-stuck/)
  await expect(row(page, 1)).toHaveClass(/request-stuck/)
})

test('after a lost channel the open requests, the inboxes and the map reload once', async ({
  page,
  door,
}) => {
  const sockets: WebSocketRoute[] = []
  // The route has to be in place before the desk opens its socket. Each connection is passed on to
  // the real server and also kept, so that the test can cut it later.
  await page.routeWebSocket(/:2\d{4}/, (socket) => {
    sockets.push(socket)
    socket.connectToServer()
  })
  await openDesk(page)
  const paths = ['list', 'us/list', 'mc/list', 'onMaps'].map((path) => `maintenance/requests/${path}`)
  const counts = () => Promise.all(paths.map(async (path) => (await door.requests(path)).length))
  for (const name of ['Выполненные', 'Обращения', 'Ответы сотрудников', 'Карта'])
    await tab(page, name).click()
  // The list is fetched twice, once for the open requests and once for the completed ones; the two
  // inboxes and the map are fetched once each.
  await expect.poll(counts).toEqual([2, 1, 1, 1])

  await sockets[0]!.close()
  // Each count grows by exactly one. For the list that one fetch must be the open requests,
  // although the completed tab was visited as well.
  await expect.poll(counts).toEqual([3, 2, 2, 2])
  expect((await lastFields(door, paths[0]!)).tab).toBe('WorkingList')

  // The server is still down: the requests on screen stay.
  await tab(page, 'Текущие').click()
  await door.reply({ path: paths[0]!, status: 502 })
  await sockets.at(-1)!.close()
  await expect(button(page, 'Повторить')).toBeVisible()
  // The first connection and two reconnections make three sockets. Pushing before the third exists
  // could lose the message.
  await expect.poll(() => sockets.length).toBe(3)
  for (const [id, complaint] of [
    [900, 'Первая'],
    [901, 'Вторая'],
  ] as const) {
    await door.push({ cmd: 'dispatcher_add', data: pushedRequest(id, { complaint }) })
    await expect(cell(page, 0, 'complaint')).toHaveText(complaint)
  }
  await button(page, 'Повторить').click()
  await expect(button(page, 'Повторить')).toHaveCount(0)
})

test('an address opens its card or its tab once', async ({ page, door }) => {
  await openDesk(page, `${liftDesk}?id=15`)
  await expect(field(dialog(page), 'tab_name')).toHaveValue('WorkingList')
  // The query is gone from the address once the card is open, which is why the reload below
  // doesn't open it again.
  expect(page.url()).toMatch(/#\/maintenance\/dispatcher$/)
  await page.keyboard.press('Escape')
  await open(page, `${liftDesk}?id=15`)
  await expect(dialog(page)).toContainText('ID: 15')
  await page.reload()
  await expect(row(page, 0)).toBeVisible()
  // Two visits with an id make two card requests, and the reload adds none. Row 0 is awaited
  // first, so the page has loaded by the time they are counted.
  expect(await door.requests('maintenance/requests/info')).toHaveLength(2)

  await open(page, `${liftDesk}?tab=plane`)
  await expect(page.locator('#PlaneList')).toBeVisible()
  await open(page, `${liftDesk}?action=addRequest&id=15`)
  await expect(page.locator('#FormAddDispRequest')).toBeVisible()
  expect(await door.requests('maintenance/requests/info')).toHaveLength(2)
})

test('the map has one marker for an address, and follows its requests', async ({ page, door }) => {
  const path = 'maintenance/requests/onMaps'
  const at = (id: number, complaint: string) => ({
    id,
    complaint,
    begindat: '2024-03-05 10:15:00',
    front: 2,
    elevator: 'Грузовой',
    capacity: 630,
  })
  // Replies are used in the order they are queued: this one answers the first map request, which
  // is held back, and the next one answers the request made after the filter changes.
  await door.reply({ path, body: { 9: { info: { lat: 55.6, lon: 37.4 }, data: [at(9, 'Поздно')] } } })
  await door.reply({
    path,
    body: {
      1: { info: { lat: 55.75, lon: 37.6 }, data: [at(1, markup), at(2, 'Вторая')] },
      2: { info: { lat: null, lon: null }, data: [at(3, 'Без координат')] },
    },
  })
  await openDesk(page)
  const arrive = await holdReplies(page, path, { times: 1 })
  await tab(page, 'Карта').click()
  await lastFields(door, path)
  await page.getByLabel('Плановые', { exact: true }).uncheck()
  expect(await lastFields(door, path, 2)).toEqual({ isWork: 'true', notWork: 'true', plane: 'false' })
  const [markers, paragraphs] = [page.locator('.map-pin'), page.locator('.leaflet-popup [data-complaint]')]
  // Address 1 has two requests but one marker, and address 2 has no coordinates and so gets none.
  await expect(markers).toHaveCount(1)
  await arrive()
  // The late reply also holds one address, so the count alone can't tell the two replies apart.
  // The paragraphs below do, as "Поздно" must not be among them.
  await expect(markers).toHaveCount(1)

  // Request 901 belongs to address 5, which has no marker, and must not add one, though it still
  // shows in the list at the end. Request 900 joins the existing marker, above the older two.
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(901, { address_id: 5 }) })
  await door.push({ cmd: 'dispatcher_add', data: pushedRequest(900) })
  await expect(paragraphs).toHaveText([
    /п\. 2 от 05.03.2024 в 10:15/,
    /п\.2 от .*\s+2\) Грузовой \(630 кг\)\s+<img/,
    /Вторая/,
  ])
  await expect(markers).toHaveCount(1)
  // Closing 900 and 1 leaves the marker with its last request; it goes only when request 2 is
  // closed too.
  for (const id of [900, 1])
    await door.push({ cmd: 'dispatcher_edit', data: { id, enddat: '2024-03-05 11:00:00' } })
  await expect(paragraphs).toHaveText([/Вторая/])
  await door.push({ cmd: 'dispatcher_edit', data: { id: 2, enddat: '2024-03-05 11:00:00' } })
  await expect(markers).toHaveCount(0)

  await tab(page, 'Текущие').click()
  await expect(row(page, 'Заявка 901')).toBeVisible()
})

test('a late card and the flights and resizing of the map end with the visit', async ({ page, door }) => {
  await page.clock.install()
  await openDesk(page)
  await tab(page, 'Карта').click()
  await expect(page.locator('.leaflet-marker-icon').first()).toBeVisible()
  // A handle keeps hold of this very element after it leaves the page, where a locator would
  // search again and find nothing.
  const map = (await page.locator('#requestMap').elementHandle())!
  for (const id of [901, 902])
    await door.push({
      cmd: 'dispatcher_add',
      data: pushedRequest(id, { address_id: id, geo_lat: 55.7, geo_lon: id / 24 }),
    })
  // The row is counted rather than expected to be visible, because the map tab is in front; its
  // presence shows that both pushes have been handled.
  await expect(page.locator('[row-id="902"]')).toHaveCount(1)
  const arrive = await holdReplies(page, 'maintenance/requests/info')
  await page.locator('.alarm-bar .alarm-row').click()
  // The card request must have reached the door before the page is left, or there would be no late
  // reply to release.
  await lastFields(door, 'maintenance/requests/info')

  await open(page, '/maintenance')
  await expect(page.locator('#requestMap')).toHaveCount(0)
  // If the map's element came back, a forgotten listener would resize it.
  await map.evaluate((element) => document.body.append(element))
  const height = await map.getAttribute('style')
  await arrive()
  await page.setViewportSize({ width: 1100, height: 1500 })
  // Running eleven seconds of page time fires the timers due in that span, so a flight or resize
  // left over from the map would show in the style or as a popup.
  await page.clock.runFor(11_000)
  expect(await map.getAttribute('style')).toBe(height)
  await expect(page.locator('.leaflet-popup, .modal.show')).toHaveCount(0)
})

test('a narrow screen drops the signs and the district', async ({ page }) => {
  // The init script runs before the page's own code, so the desk already sees the narrow width
  // when it picks its columns. The address then comes first in the row.
  await page.addInitScript(() => Object.defineProperty(screen, 'availWidth', { value: 799 }))
  await openDesk(page)
  await expect(row(page, 0).locator('.ag-cell').first()).toHaveAttribute('col-id', 'address_txt')
})
