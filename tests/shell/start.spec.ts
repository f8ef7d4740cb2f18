/*
 * Browser tests of what surrounds the pages: hash routing and the guard on unsaved edits, pages
 * whose code fails to load, controls and menu entries closed by rights, and the questions and
 * notices that tell of failures. A gallery page called plain is added before each test, which
 * gives the tests a small page to open, leave and return to. Server trouble is made in two ways:
 * door.reply sets the answer for a path, while page.route catches the request in the browser. The
 * application's window globals are called straight from page.evaluate, and the results are read
 * back from the drawn page, the address and PageParams.
 */
import { addGalleryPage, place } from '../gallery.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, connected } from '../locators.ts'

// The promise is returned, so a test body starts only after the page has been added.
test.beforeEach(({ page }) => addGalleryPage(page, 'plain'))

// The data-shown elements hold counts. Opening the page gives first = 1; after the second tab is
// chosen and the page is left and reopened, second must be 1 and first 0.
test('a second tab is open again after a return, and its handler runs once a showing', async ({ page }) => {
  await signIn(page)
  await page.goto('/#/gallery/plain')
  await expect(page.locator('[data-shown=first]')).toHaveText('1')
  await page.getByRole('tab', { name: 'second' }).click()
  await page.goto('/#/404')
  await expect(page.getByText('Ошибка 404')).toBeVisible()
  await page.goBack()

  // The tab is expected open with no click after goBack, so the choice has to outlive the page
  // that was left.
  await expect(page.locator('[data-shown=second]')).toBeVisible()
  await expect(page.locator('[data-shown=second]')).toHaveText('1')
  // A return that opened the first tab and then switched to the second would leave 1 here. The 0
  // also shows that counting began afresh.
  await expect(page.locator('[data-shown=first]')).toHaveText('0')
})

test('unsaved edits hold the page until the user lets them go', async ({ page }) => {
  // Adds the page again under a path with a parameter, which lets the test watch both the address
  // and the parsed id while a move is refused or allowed.
  await addGalleryPage(page, 'plain', { path: '/gallery/id/:id' })
  await signIn(page)
  await page.goto('/#/gallery/id/12')
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  // ConfBack is the flag that marks unsaved edits. It is set in the same call that changes the
  // hash, so it is already true when the application hears of the move.
  await page.evaluate(() => {
    window.GConf!.ConfBack = true
    location.hash = '#/gallery/plain'
  })
  const question = page.getByRole('alertdialog')
  await expect(question).toContainText('Есть не сохраненные изменения')
  // Escape has to count as staying: the question closes, id 12 is still the current parameter and
  // the address returns to id/12, although the hash had already been changed.
  await page.keyboard.press('Escape')
  await expect(question).toBeHidden()
  // The id arrives as the number 12, not the string '12' that stands in the address.
  expect(await page.evaluate(() => window.PageParams)).toEqual({ id: 12 })
  await expect(page).toHaveURL(/id\/12$/)

  // ConfBack is not set again here. The question must come back by itself, so refusing to leave
  // may not clear the flag.
  await page.evaluate(() => {
    location.hash = '#/gallery/plain'
  })
  await question.getByRole('button', { name: 'Покинуть станицу' }).click()
  await expect(page).toHaveURL(/gallery\/plain$/)
  await page.evaluate(() => {
    location.hash = '#/gallery/id/abc'
  })
  // An id that is not a number becomes 0. Polling is needed because the parameters change some
  // time after the hash does. This move must also pass without a question, since the user has
  // already let the edits go.
  await expect.poll(() => page.evaluate(() => window.PageParams)).toEqual({ id: 0 })
})

test('unsaved edits hold the page against the history too, which stays as it was', async ({ page }) => {
  await signIn(page)
  // Assigning an address that differs only in its hash adds a history entry without loading the
  // document again. Three calls therefore leave 404, plain and 403 in that order.
  const goTo = (hash: string) => page.evaluate((address) => location.assign(address), hash)
  await goTo('#/404')
  await goTo('#/gallery/plain')
  await goTo('#/403')
  await expect(page.getByText('Ошибка 403')).toBeVisible()
  // Stepping back puts the test on the middle entry, with 404 behind it and 403 ahead, so both
  // directions can be tried.
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await page.evaluate(() => Object.assign(window.GConf!, { ConfBack: true }))
  const question = page.getByRole('alertdialog')

  // The browser has already moved to the 404 entry when the question is asked. Staying must bring
  // it back to the plain entry by moving through the history: adding a new entry instead would
  // drop 403 from the forward side, and the goForward below would have nowhere to go.
  await page.goBack()
  await question.getByRole('button', { name: 'Остаться' }).click()
  await expect(page).toHaveURL(/gallery\/plain$/)
  await page.goForward()
  await question.getByRole('button', { name: 'Покинуть станицу' }).click()
  await expect(page.getByText('Ошибка 403')).toBeVisible()
  // Two steps back from 403 must meet plain and then 404, which shows that the refused and the
  // allowed move neither added nor lost an entry.
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await page.goBack()
  await expect(page.getByText('Ошибка 404')).toBeVisible()
})

test('an unknown address needs a session, then shows 404 and stays in the address line', async ({ page }) => {
  await page.goto('/#/nothing/here')
  // Without a session the wanted address is kept in the from parameter of the login page, and no
  // 404 is shown yet.
  await expect(page).toHaveURL(/#\/auth\/login\?from=\/nothing\/here$/)
  await signIn(page)
  // Once signed in, the same address gives the 404 page while the address line keeps what was
  // typed, with no redirect to an error address.
  await page.goto('/#/nothing/here')
  await expect(page.getByText('Ошибка 404')).toBeVisible()
  await expect(page).toHaveURL(/#\/nothing\/here$/)
})

test('a page whose code does not arrive says so, and opens once the connection is back', async ({ page }) => {
  await signIn(page)
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  // The group in the pattern is optional, so it fits an address that ends in a slash as well as a
  // decree script. Both kinds of request fail as they would without a network.
  await page.route(/\/(decree-[^/]*\.js)?$/, (route) => route.abort())
  // The application is already loaded and only the hash changes, so this step does not ask for the
  // document that the route above would abort.
  await page.goto('/#/registers/decree')
  await expect(page.getByText('Не удалось загрузить страницу')).toBeVisible()
  await expect(page.getByRole('progressbar', { name: 'Загрузка страницы' })).toBeHidden()
  const retry = page.getByRole('button', { name: 'Повторить' })
  // A retry while requests still fail must explain itself in a question, and closing that question
  // must leave the retry button usable for the second attempt.
  await retry.click()
  await expect(page.getByRole('alertdialog')).toContainText('Нет связи с сервером')
  await page.keyboard.press('Escape')

  // Lifting the routes brings the connection back. The page must then open from the same button,
  // without a reload.
  await page.unrouteAll()
  await retry.click()
  await expect(page.getByRole('heading', { name: 'Приказы' })).toBeVisible()
})

test('code that does not arrive is told, and the session data are asked for until they come', async ({
  page,
  door,
}) => {
  // The clock is replaced before the application opens, so that the timers it starts can be moved
  // by fastForward below instead of being waited for.
  await page.clock.install()
  await page.route(/\/grid-[^/]*\.js$/, (route) => route.abort())
  // Nothing withdraws this reply later. The test relies on the 502 no longer being given when the
  // data are asked for again.
  await door.reply({ path: 'system/crmlist', status: 502, body: '' })
  await signIn(page, 'admin', '/registers/decree')
  const told: string[] = []
  // The two strings only name the rounds. Each round reads whichever question is shown and closes
  // it, so that the other failure can be read in the next one.
  for (const _ of ['the code', 'the session data']) {
    told.push(await page.locator('.question-text').innerText())
    await button(page, 'ОК').click()
  }
  // The script and the session data fail independently, so either may be told first; sorting the
  // texts makes the comparison indifferent to the order.
  expect(told.sort()).toEqual([
    expect.stringContaining('обновите страницу'),
    expect.stringContaining('Сервер сейчас недоступен'),
  ])
  // Fifteen seconds pass at once, which must be enough for the data to be asked for again and for
  // the page to connect.
  await page.clock.fastForward(15_000)
  await connected(page)
})

test('a control drawn later is closed to a user without its right, also by keyboard', async ({ page }) => {
  await signIn(page, 'engineer')
  await page.goto('/#/gallery/plain')
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  // The links are added after the page was drawn, so rights applied once at drawing would miss
  // them. The gac attribute names the right a control needs: the engineer lacks system/users/add,
  // while all is open to everyone.
  await place(
    page,
    '<a href="#/403" gac="system/users/add">Закрыто</a> <a href="#/404" gac="all">Открыто</a>',
  )
  // Focus and Enter go round the pointer: a link closed by styling alone would still be followed
  // from the keyboard.
  await page.getByText('Закрыто').focus()
  await page.keyboard.press('Enter')
  // An anchor has no disabled state of its own, so this check depends on aria-disabled being set.
  await expect(page.getByText('Закрыто')).toBeDisabled()
  await expect(page).toHaveURL(/gallery\/plain$/)
  // The open link is pressed the same way and must lead to 404; otherwise the address staying
  // unchanged above would prove little.
  await page.getByText('Открыто').press('Enter')
  await expect(page).toHaveURL(/404$/)
})

test('parameters and a function given with a link reach the page once it is shown', async ({ page }) => {
  await signIn(page)
  // The promise is resolved only by the function given with the link, so the result is what the
  // page held at the moment that function ran. A heading already present means the page was drawn
  // first, and rphone has to arrive as the same string of digits. If the function were not called,
  // the test would run out of time.
  const seen = await page.evaluate(
    () =>
      new Promise((resolve) =>
        window.ZURizi.funcs.openLinkFunc('gallery/plain', { rphone: '79001234567' }, () =>
          resolve([document.querySelector('.page h2')?.textContent?.trim(), window.PageParams]),
        ),
      ),
  )
  expect(seen).toEqual(['Проба', { rphone: '79001234567' }])
})

test('a title that comes after its page was left changes nothing', async ({ page }) => {
  await signIn(page)
  await page.goto('/#/gallery/plain')
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  // There is no element with the id late yet, so the title change is still waiting when the hash
  // moves to the dashboard.
  await page.evaluate(() => {
    const { waitLoad, ChangeTitle } = window.ZURizi
    waitLoad('#late', () => ChangeTitle({ t: 'Чужой заголовок' }))
    location.hash = '#/dashboard'
  })
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  // The awaited element now appears inside a different page. A wait that outlived its own page
  // would fire here and rename the dashboard.
  await page.evaluate(() => {
    document.querySelector('.page')!.append(Object.assign(document.createElement('i'), { id: 'late' }))
  })
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  await expect(page.getByText('Чужой заголовок')).toHaveCount(0)
})

test('failures are told by their status', async ({ page, door }) => {
  await signIn(page)
  // A text body is shown under a title made from the status; a body with title and mess supplies
  // both; a 200 that is not JSON still counts as a failure. In the second case the text is
  // 'раздва' because the line break adds no white space to the element's text and the script is
  // dropped together with its content.
  const cases = [
    { reply: { status: 500, body: 'сбой базы' }, title: '500 Ошибка на сервере!', text: 'сбой базы' },
    {
      reply: { status: 403, body: { title: 'Нельзя', mess: 'раз\nдва<script>x</script>' } },
      title: 'Нельзя',
      text: 'раздва',
    },
    { reply: { status: 200, body: 'не json' }, title: 'Ошибка на сервере!', text: 'не json' },
  ]
  for (const { reply, title, text } of cases) {
    await door.reply({ path: 'system/like', ...reply })
    await page.evaluate(() => window.ZURizi.post('system/like'))
    const question = page.getByRole('alertdialog')
    await expect(question.getByRole('heading')).toHaveText(title)
    await expect(question.locator('.question-text')).toHaveText(text)
    // The question is closed before the next round, so the locators there meet one dialog and not
    // the text of the previous case.
    await page.keyboard.press('Escape')
  }
  // An aborted request has no status at all, so the title carries no number.
  await page.route('**/api/system/like', (route) => route.abort())
  await page.evaluate(() => window.ZURizi.post('system/like'))
  await expect(page.getByRole('alertdialog').getByRole('heading')).toHaveText('Ошибка на сервере!')
  // The pattern allows a single full stop, at the very end, so the message must be one sentence
  // with nothing appended.
  await expect(page.locator('.question-text')).toHaveText(/^Нет связи с сервером[^.]*\.$/)
})

test('a form that fails without a word from the server says what happened, and keeps its text', async ({
  page,
  door,
}) => {
  await page.clock.install()
  await signIn(page)
  await place(
    page,
    '<form class="api" action="system/like"><input name="id" value="7"><button>Отправить</button></form>',
  )
  // A 502 with a page of HTML is an answer from something in front of the server. The user must be
  // told that the data may already be written, and must not see the body of that page.
  await door.reply({ path: 'system/like', status: 502, body: '<html><body>Bad Gateway</body></html>' })
  await page.getByRole('button', { name: 'Отправить' }).click()
  await expect(page.locator('.question-text')).toHaveText(
    /^Сервер не ответил.*уже записаны.*остались в форме\.$/,
  )
  await expect(page.locator('[name=id]')).toHaveValue('7')

  await page.keyboard.press('Escape')
  // The handler neither answers nor aborts, so the request hangs and only the application's own
  // time limit can end it.
  await page.route('**/api/system/like', () => {})
  await page.getByRole('button', { name: 'Отправить' }).click()
  await expect(page.locator('form > .wait-overlay')).toBeVisible()
  // A minute passes at once and must exceed that limit. The form then warns about a possible
  // earlier write, keeps its text and loses its overlay, so it can be used again.
  await page.clock.fastForward(60_000)
  await expect(page.locator('.question-text')).toHaveText(/уже записаны: проверьте.*остались в форме\.$/)
  await expect(page.locator('form > .wait-overlay')).toHaveCount(0)
})

test('the eleventh notice waits for a place', async ({ page }) => {
  await signIn(page)
  await page.evaluate(() => {
    // One more than the ten that may be shown together, so exactly one notice is left waiting.
    for (let number = 1; number <= 11; number++) window.ShowMess({ div: `<b>Уведомление ${number}</b>` })
  })
  const notices = page.locator('.notice')
  await expect(notices).toHaveCount(10)
  await notices.first().getByRole('button', { name: 'Закрыть' }).click()
  // The text is checked before the count: ten was already true before the closing, so the count
  // alone could pass too early.
  await expect(notices.last()).toHaveText('Уведомление 11')
  await expect(notices).toHaveCount(10)
})

test('the menu greys out what the rights do not cover, and sums up its badges', async ({ page }) => {
  // An init script runs before the page's own scripts, so the menu is in place when the
  // application starts.
  await page.addInitScript(() => {
    window.GMenus = [
      {
        parent: 'workshop',
        name: 'Мастерская',
        ico: 'fas fa-flask',
        ac: 'all',
        children: [
          {
            name: 'Протоколы',
            url: 'protocols',
            ac: 'registers/quality_records/list',
            badge: 'waiting',
          },
          { name: 'Архив', url: 'archive', ac: 'nobody/may/list', badge: 'late' },
        ],
      },
    ]
  })
  await signIn(page, 'engineer')
  const section = page.locator('.nav-sidebar > li[data-link=workshop]')
  // The link of an entry is its parent and url joined, here workshop and archive. The engineer
  // lacks nobody/may/list but has the right named by the protocols entry.
  await expect(section.locator('li[data-link="workshop/archive"]')).toHaveClass(/nonUAccess/)
  await expect(section.locator('li[data-link="workshop/protocols"]')).not.toHaveClass(/nonUAccess/)
  // 700 and 400 make 1100, shown as 999+. The badge of the greyed entry is counted too, since 700
  // alone would be shown in full.
  await page.evaluate(() => {
    window.ZURizi.funcs.badgeChange('waiting', 700)
    window.ZURizi.funcs.badgeChange('late', 400)
  })
  await expect(section.locator('.m-r-20')).toHaveText('999+')
  await page.evaluate(() => window.ZURizi.funcs.badgeChange('late', 0))
  await expect(section.locator('.m-r-20')).toHaveText('700')
})

test('scripts in markup do not run', async ({ page }) => {
  await page.goto('/')
  // A script made with createElement normally runs as soon as it is appended, unlike one written
  // through innerHTML. If wasRun is missing, the page itself refused the script.
  await page.evaluate(() => {
    const script = document.createElement('script')
    script.textContent = 'window.wasRun = true'
    document.body.append(script)
  })
  expect(await page.evaluate(() => 'wasRun' in window)).toBe(false)
})

test('on plain http a copy that failed is not called done', async ({ page, standin }) => {
  // A named host on plain http is not a secure context, whereas localhost is, so the browser
  // offers no navigator.clipboard here.
  const open = 'http://korvim.example/'
  await page.route(`${open}**`, async (route) => {
    // The part that is replaced includes the slash after the host, so standin.url has to end in a
    // slash as well for the rest of the path to join on correctly.
    const url = route.request().url().replace(open, standin.url)
    await route.fulfill({ response: await route.fetch({ url }) })
  })
  await page.goto(open)
  const question = page.getByRole('alertdialog')
  await page.getByText('Забыли пароль?').click()
  await page.getByLabel('Должность').fill('Инженер')
  await page.getByRole('button', { name: 'Восстановить' }).click()
  // When copying fails, the question must show the data themselves, so that the user can pass them
  // on by hand.
  await expect(question).toContainText('Отправьте эти данные')
  await expect(question).toContainText('Должность: Инженер')
})
