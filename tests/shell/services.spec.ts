import type { Page } from '@playwright/test'
import { version } from '../../version.ts'
import { visitGallery } from '../gallery.ts'
import { expect, foreignVersion, holdReplies, laterPatch, signIn, test } from '../korvim.ts'
import { button, connected, dialog, question, typeQuickly } from '../locators.ts'

test('the search asks once for a typed text, and the latest answer stays', async ({ page, door }) => {
  await signIn(page)
  // The second item has no title. The text checks below give one string, which Playwright accepts
  // for a single matching element only, so they pass only if item 8 produces no hit.
  const found = (title: string) => ({ clients: { items: [{ id: 7, title, hint: null }, { id: 8 }] } })
  await door.reply({ path: 'system/globalsearch', body: found('Старый ответ') })
  await door.reply({ path: 'system/globalsearch', body: found('<b>Лифт</b>') })
  // Holds back one reply, the one to the first request. The second reply goes through at once, so
  // the answers reach the page in reverse order when `arrive` lets the first one go.
  const arrive = await holdReplies(page, 'system/globalsearch', { times: 1 })
  const field = page.getByRole('searchbox', { name: 'Поиск по всей системе' })
  await typeQuickly(field, 'лиф')
  // The first request must have left before the last letter is typed. Otherwise both pieces of
  // typing could end in a single request for "лифт", and the list of two queries at the end would
  // not match.
  await expect.poll(() => door.requests('system/globalsearch')).toHaveLength(1)
  await typeQuickly(field, 'т')
  const results = page.locator('.dummy-media-object')
  // The tags have to be readable as characters. If the title were inserted as markup, the text
  // content would be just "Лифт" and the comparison would fail.
  await expect(results).toHaveText('<b>Лифт</b>')
  // Now the answer to "лиф" comes in, later than the answer to "лифт". It is out of date and must
  // not replace the hit on the screen.
  await arrive()
  await expect(results).toHaveText('<b>Лифт</b>')
  const requests = await door.requests('system/globalsearch')
  // Two requests for four letters: "лиф" was typed quickly and asked for as a whole, with no
  // request for "л" or "ли".
  expect(requests.map(({ fields }) => fields.q)).toEqual(['лиф', 'лифт'])

  await results.click()
  await expect(page).toHaveURL(/#\/system\/customers\/info\/7$/)
  await field.focus()
  // The click lands in the search panel and not in the field, so Escape has to clear and close the
  // search from there as well.
  await page.locator('.morphsearch-content').click()
  await page.keyboard.press('Escape')
  await expect(field).toHaveValue('')
  await expect(page.locator('.page-content')).toBeVisible()
})

test('the keyboard reaches the content, the search and its hits without walking the menu', async ({
  page,
  door,
}) => {
  await signIn(page)
  // The Tab presses are counted from the top of a freshly loaded document. Without the reload they
  // would start from wherever the sign-in left the focus.
  await page.reload()
  await connected(page)
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  // The second stop leads to the search. The first one, used at the end of this test, leads to the
  // main content.
  await press('Tab', 'Tab', 'Enter')
  const items = [7, 8].map((id) => ({ id, title: `Фирма ${id}` }))
  await door.reply({ path: 'system/globalsearch', body: { clients: { items } } })
  await page.keyboard.type('фирма')
  await expect(page.locator('.dummy-media-object')).toHaveCount(2)
  // ArrowDown goes from the field to the first hit (7), Tab to the second (8), and Enter opens it,
  // hence the 8 in the address.
  await press('ArrowDown', 'Tab', 'Enter')
  await expect(page).toHaveURL(/#\/system\/customers\/info\/8$/)
  // Opening a hit also moves the focus into the content, so a keyboard user goes on reading there
  // and not in the menu.
  await expect(page.getByRole('main')).toBeFocused()

  await page.reload()
  await connected(page)
  await press('Tab', 'Enter')
  await expect(page.getByRole('main')).toBeFocused()
})

test('a server of another patch is told of once; one of another version stops the client', async ({
  page,
  door,
}) => {
  await signIn(page)
  await connected(page)
  await door.push({ cmd: 'auth', version: laterPatch })
  await expect(question(page)).toContainText('Ваша клиентская версия устарела')
  // Space must not dismiss the question: the next line still has to find its OK button.
  await page.keyboard.press('Space')
  await question(page).getByRole('button', { name: '- OK -' }).click()
  const sign = page.getByTitle('Версия сервера отличается от версии клиента!')
  await sign.click()
  await expect(page.getByRole('dialog')).toContainText(version)
  await page.keyboard.press('Escape')
  // The page's clock is taken over here, so that a second of waiting for an unwanted question can
  // be run through at once.
  await page.clock.install()
  // The wait for the response is set up together with the push. Started after it, the wait could
  // miss a response that had already come.
  await Promise.all([
    page.waitForResponse(`**/${laterPatch}`),
    door.push({ cmd: 'auth', version: laterPatch }),
  ])
  // Gives the page's timers a full second in which a second question could appear. Without this
  // the count of zero could be read before the client had reacted.
  await page.clock.runFor(1000)
  await expect(question(page)).toHaveCount(0)

  await door.push({ cmd: 'auth', version: foreignVersion })
  await expect(question(page)).toContainText('Обновите Korvim!')
  await expect(page.locator('.shell')).toBeHidden()
})

test('the phone app downloads its newer package, tells how much of it has come, and installs it', async ({
  page,
  door,
}) => {
  await signIn(page)
  // The query stands before the hash, so this address loads the document anew and the client
  // starts with the device set. A change of the hash alone would keep the running page.
  await page.goto('/?device=android#/dashboard')
  await connected(page)
  await door.push({ cmd: 'auth', version: laterPatch })
  await button(page, 'Обновить сейчас').click()
  await expect(dialog(page).locator('.progress-bar')).toHaveText('19.07 Мб.')
  await expect(dialog(page)).toContainText('Установка обновления')
})

/**
 * Leaves the page signed in, started as the phone app and connected, so a test can go straight on
 * to dialogs, pushes or events.
 */
async function startPhoneApp(page: Page) {
  await signIn(page)
  await page.goto('/?device=android#/dashboard')
  await connected(page)
}

test('an update of the phone app comes from the server, and one that fails says at which step', async ({
  page,
  door,
  standin,
}) => {
  await startPhoneApp(page)
  async function update() {
    // The newer version is queued again with every call, just before the dialog that offers the
    // update is opened.
    await door.reply({ path: 'system/crmlist', body: { sets: { system: { version: '0.0.9999' } } } })
    await page.getByTitle('Пользователь').click()
    await button(page, 'О программе').click()
    await dialog(page).getByRole('link', { name: 'обновить' }).click()
  }
  // Deliberately not awaited: the promise settles when the client calls `download`, which happens
  // during `update()` below. Awaiting it here would block the test before the click that resolves
  // it.
  const address = page.evaluate(
    () =>
      new Promise((resolve) => {
        const install = () => Promise.reject(new Error('Нет места'))
        // `download` reports the address it was given and succeeds, while `install` rejects. The
        // failure therefore falls on the second step, and the message has to name the
        // installation.
        Object.assign(window.ApkUpdater!, { download: async (from: string) => resolve(from), install })
      }),
  )
  await update()
  await expect(dialog(page)).toContainText('Ошибка установки обновления')
  expect(await address).toBe(`${standin.url}_dist/Korvim.apk`)
  await page.keyboard.press('Escape')

  await page.evaluate(() => {
    // Only `download` is replaced. `install` still rejects from the first round, because the page
    // was not reloaded, so the message about downloading shows that the client stopped at the
    // first step.
    window.ApkUpdater!.download = () => Promise.reject(new Error('Нет связи'))
  })
  await update()
  await expect(dialog(page)).toContainText('Ошибка загрузки обновления')
})

test('a link opens its page in the phone app, and one without an address leaves the user where he is', async ({
  page,
}) => {
  await startPhoneApp(page)
  const follow = (hash?: string) =>
    page.evaluate((detail) => dispatchEvent(new CustomEvent('openPage', { detail })), { hash })
  await follow('/registers/decree')
  await expect(page.getByRole('heading', { name: 'Приказы' })).toBeVisible()
  // An empty address and an undefined one are both sent while the page shows the decrees. The hash
  // read afterwards must still be the one from the first event.
  for (const hash of ['', undefined]) await follow(hash)
  expect(await page.evaluate(() => location.hash)).toBe('#/registers/decree')
})

test('the window moves to the client of the server, once and not amid work', async ({
  page,
  door,
  baseURL,
}) => {
  const loads: string[] = []
  await page.route(`**/${laterPatch}`, async (route) => {
    // Counts navigations only. Other requests to the same address do not move the window and must
    // not be mistaken for a move.
    if (route.request().isNavigationRequest()) loads.push(route.request().url())
    // Serves the present client under the address of the later patch. The window really moves, but
    // the client that starts there still has its old version, which the last part of the test
    // relies on.
    await route.continue({ url: baseURL })
  })
  await signIn(page)
  await connected(page)
  await page.evaluate(() => {
    // While this flag is true the client treats the user as being amid work and must put off the
    // move. It is set before the push, so there is no moment in which the window could go.
    window.GConf!.ConfBack = true
  })
  await door.push({ cmd: 'auth', version: laterPatch })
  await expect(page.getByText('страница обновится сама')).toBeVisible()
  await question(page).waitFor()
  await page.keyboard.press('Escape')
  expect(loads).toEqual([])
  await page.evaluate(() => {
    window.GConf!.ConfBack = false
  })
  // Nothing but the flag has changed, so the client has to notice by itself that the work is over.
  // The part after the hash is carried along, and the user stays on the same page.
  await expect(page).toHaveURL(`/${laterPatch}#/dashboard`)
  await connected(page)
  // The client still differs from the server after the move. A second move would end in the same
  // place and could repeat forever, so it has to show the sign instead, and `loads` stays at one.
  await door.push({ cmd: 'auth', version: laterPatch })
  await expect(page.getByTitle('Версия сервера отличается от версии клиента!')).toBeVisible()
  expect(loads).toHaveLength(1)
})

test('on a phone a dialog can be finished while a new version waits', async ({ page, door, baseURL }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await page.route(`**/${laterPatch}`, (route) => route.continue({ url: baseURL }))
  await signIn(page, 'admin', '/system/customers/info/1')
  await connected(page)
  await page.evaluate(() => sessionStorage.setItem('notCorrectVersion', '1'))
  await page.evaluate(`ZURizi.modal('system/customers', 'FormContractEditor')`)
  await door.push({ cmd: 'auth', version: laterPatch })
  await expect(page.getByText('страница обновится сама')).toBeVisible()
  // The message about the new version must not cover or block the dialog at this width. Once the
  // dialog is closed, the window moves by itself and keeps the customer's address.
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить' }).click()
  await expect(page).toHaveURL(`/${laterPatch}#/system/customers/info/1`)
})

test('a client that can not work with the server gives way to the one that can', async ({
  page,
  door,
  baseURL,
}) => {
  await page.route(`**/${foreignVersion}`, (route) => route.continue({ url: baseURL }))
  await signIn(page, 'admin', '/registers/decree')
  await connected(page)
  // The cursor stands in a field when the push comes. Unlike a later patch, which waits for the
  // work to end, a foreign version moves the window all the same.
  await page.getByRole('searchbox').first().focus()
  await door.push({ cmd: 'auth', version: foreignVersion })
  await expect(page).toHaveURL(`/${foreignVersion}#/registers/decree`)
})

test('a web root that leads every address to the start page has no other client', async ({ page, door }) => {
  // The address of the other client answers with a redirect to the start page. The client must not
  // take that for a client of the wanted version, so it tells the user instead of moving there.
  await page.route(`**/${laterPatch}`, (route) => route.fulfill({ status: 302, headers: { location: '/' } }))
  await signIn(page)
  await connected(page)
  await Promise.all([
    page.waitForResponse(`**/${laterPatch}`),
    door.push({ cmd: 'auth', version: laterPatch }),
  ])
  await expect(question(page)).toContainText('Ваша клиентская версия устарела')
})

test('support sees the window only with consent, until the user ends it', async ({ page }) => {
  await signIn(page)
  await connected(page)
  // The agent's script element carries the channel as an attribute, so the number of such elements
  // tells whether the window is being shared.
  const agent = page.locator('script[data-consolejs-channel]')
  const openSupport = async () => {
    await page.getByTitle('Пользователь').click()
    await page.getByRole('button', { name: 'Техническая поддержка' }).click()
  }
  await openSupport()
  await question(page).getByRole('button', { name: 'Отменить' }).click()
  await expect(agent).toHaveCount(0)

  await openSupport()
  await question(page).getByRole('button', { name: 'Предоставить' }).click()
  await expect(question(page)).toContainText('Сообщите данный код специалисту')
  // The code is read from the session storage of the page and compared with both the text shown to
  // the user and the channel. For a code 12-345-678 the channel would be korvim-12-345-678.
  const code = await page.evaluate(() => sessionStorage.getItem('KV_RemoteID'))
  await expect(question(page)).toContainText(String(code))
  await expect(agent).toHaveAttribute('data-consolejs-channel', `korvim-${code}`)

  // Consent holds across a reload: the agent is back without a new question.
  await page.reload()
  await expect(agent).toHaveCount(1)
  await openSupport()
  await question(page).getByRole('button', { name: 'Закрыть доступ' }).click()
  await expect(question(page)).toContainText('Доступ закрыт')
  await expect(agent).toHaveCount(0)
  await page.reload()
  // Waits until the client has started. Right after the reload the script would be absent in any
  // case, and the count of zero would say nothing.
  await connected(page)
  await expect(agent).toHaveCount(0)
})

test('a changed support agent is not run, and the user learns it', async ({ page }) => {
  // The replacement differs from the expected agent and leaves a mark on `window` if it runs. The
  // last line looks for that mark after the message has appeared, when the attempt is over.
  await page.route('**/outside/agent.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'window.wasRun = true' }),
  )
  await signIn(page)
  await connected(page)
  await page.getByTitle('Пользователь').click()
  await page.getByRole('button', { name: 'Техническая поддержка' }).click()
  await question(page).getByRole('button', { name: 'Предоставить' }).click()
  await expect(question(page)).toContainText('Что-то пошло не так...')
  expect(await page.evaluate(() => 'wasRun' in window)).toBe(false)
})

/** A camera that sees one code, drawn row by row. */
async function cameraSees(page: Page, rows: string) {
  // Runs before the page's own scripts on each load, so the client never meets the real camera.
  // The function is executed in the browser and can't see the test's variables, which is why
  // `rows` is passed as an argument.
  await page.addInitScript((rows) => {
    const side = 12
    const canvas = Object.assign(document.createElement('canvas'), { width: 420, height: 420 })
    const drawing = canvas.getContext('2d')!
    // Paints the code as 21 by 21 squares of 12 px, which is 252 px, with a white margin of 84 px
    // on every side, 420 in all. Each row is a hex number whose bits are the dots. Leading zeros
    // get lost in `toString(2)`, so they are padded back: a row 000003 gives "11", and after
    // padding the dots stand in columns 19 and 20, at x 312 and 324.
    const draw = () => {
      drawing.fillStyle = 'white'
      drawing.fillRect(0, 0, 420, 420)
      drawing.fillStyle = 'black'
      for (const [y, row] of rows.split(' ').entries())
        for (const [x, dot] of [...Number.parseInt(row, 16).toString(2).padStart(21, '0')].entries())
          if (dot === '1') drawing.fillRect(84 + x * side, 84 + y * side, side, side)
    }
    // A canvas stream delivers a new frame only when the canvas has been painted, so the same
    // picture is drawn again and again to keep the video running.
    setInterval(draw, 50)
    // `mediaDevices` has a getter and no setter on the navigator, so a plain assignment would not
    // replace it.
    Object.defineProperty(navigator, 'mediaDevices', {
      value: { getUserMedia: async () => canvas.captureStream(20), enumerateDevices: async () => [] },
    })
  }, rows)
}

/**
 * One hex number for each of the 21 rows, from top to bottom, separated by spaces as `cameraSees`
 * expects.
 */
const codeOfProtocol34 =
  '1fd97f 104941 17555d 17525d 175c5d 104041 1fd57f 000c00 1e549d 1cb523 0b49fd 049582 1e4a98 0010aa 1fc0dc 1043c4 174647 17509a 175694 105f59 1fd720'

test('the code on a protocol opens it', async ({ page, door }) => {
  await cameraSees(page, codeOfProtocol34)
  await signIn(page)
  await page.getByTitle('Сканировать QR код').click()
  await expect(page).toHaveURL(/#\/laboratory\/protocols\/34$/)
  // The video element has to be gone once the code is read, otherwise the scanner would go on over
  // the opened page.
  await expect(page.locator('#qr-video')).toHaveCount(0)
  const [request] = await door.requests('system/qr_decode')
  // The client sends the text of the code to the server as it was read, here "p:34", and ends up
  // at protocol 34.
  expect(request?.fields).toEqual({ data: 'p:34' })
})

test('only the configured extension gets the session', async ({ page, door }) => {
  await page.addInitScript(() => {
    // Added before the page's scripts and in the capture phase, so it runs ahead of their
    // listeners and keeps the event from them until `isOpen` is set. Until then no announcement
    // but the test's own can get through.
    const holdBack = (event: Event) => 'isOpen' in window || event.stopImmediatePropagation()
    document.addEventListener('KorvimExtension', holdBack, true)
  })
  const told: string[] = []
  page.on('console', (message) => told.push(message.text()))
  await signIn(page)
  await connected(page)
  const announce = (id: string) =>
    page.evaluate((id) => {
      Object.assign(window, { isOpen: true })
      // Sends an unknown action first and then the two others, all with the same id, so that the
      // id alone decides whether the session is handed over.
      for (const action of ['unknown', 'id', 'init'])
        document.dispatchEvent(new CustomEvent('KorvimExtension', { detail: { action, id } }))
    }, id)
  const greet = () => door.push({ cmd: 'auth', version })
  await announce('other')
  await greet()
  // A marker: once the badge shows 7, the greeting pushed before it has been dealt with too, and
  // the absence of a console line is not just a matter of being early.
  await door.push({ cmd: 'badge', data: { my_tasks: 7 } })
  await expect(page.locator('.nav-sidebar .badge_my_tasks')).toHaveText('7')
  expect(told.filter((text) => text.startsWith('Расширению'))).toEqual([])
  await announce('korvim-sync')
  await greet()
  await expect.poll(() => told).toContain('Расширению: auth')
})

test('the map opens without a network and shows its places', async ({ page }) => {
  // No tile ever loads, so the map has to open and place its markers without them.
  await page.route('**/outside/tiles**', (route) => route.abort())
  await visitGallery(page, 'map')
  await expect(page.locator('.leaflet-container')).toHaveCount(1)
  await expect(page.locator('.marker-cluster')).toHaveText('2')
  await page.getByTitle('Полевая, 5').waitFor()
  const centre = await page.evaluate(async () => {
    const { maps } = window.ZURizi as unknown as {
      maps: {
        init: (id: string) => Promise<boolean>
        map: { getCenter: () => { lat: number; lng: number }; getZoom: () => number }
      }
    }
    // Opens the map again in the same container. It must start afresh with the given centre and
    // zoom, and the last check shows that none of the earlier places are left on it.
    if (!(await maps.init('map'))) return undefined
    const { lat, lng } = maps.map.getCenter()
    // Four decimals are enough to tell the place and hide the tiny differences that the conversion
    // between pixels and degrees can bring.
    return [lat.toFixed(4), lng.toFixed(4), maps.map.getZoom()]
  })
  expect(centre).toEqual(['55.7509', '37.6160', 11])
  await expect(page.locator('.map-pin, .marker-cluster')).toHaveCount(0)
})

test('a map that goes in the middle of a zoom raises no error', async ({ page }) => {
  await visitGallery(page, 'map')
  await page.getByTitle('Полевая, 5').waitFor()
  await page.evaluate(async () => {
    const pane = document.querySelector('.leaflet-map-pane')!
    const frame = () => new Promise(requestAnimationFrame)
    // Clicks once per frame until the library marks the pane as being in a zoom animation. A
    // single click might come before the map can zoom, and the route must change while the
    // animation is still running.
    while (!pane.matches('.leaflet-zoom-anim')) {
      document.querySelector<HTMLElement>('.leaflet-control-zoom-out')!.click()
      await frame()
    }
    location.hash = '#/404'
    // Runs after the library's timer that ends the zoom.
    await new Promise((resolve) => setTimeout(resolve, 300))
  })
  await expect(page.locator('.leaflet-container')).toHaveCount(0)
})
