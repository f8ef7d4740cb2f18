/*
 * Drives the page of one instrument record in a browser, with the server's replies scripted
 * beforehand, and checks what a user sees and which requests went out. Each test starts signed in
 * with the record page already added. A test sets a reply first and then does what makes the page
 * ask for it; the order matters, because opening, reloading and leaving a field send their
 * requests at once. The requests the door has recorded are counted from the start of the test, so
 * an expected length includes the first load.
 */
import type { Page } from '@playwright/test'
import { addGalleryPage } from '../gallery.ts'
import { type Door, expect, holdReplies, signIn, test, unlock } from '../korvim.ts'

/**
 * The zeros are deliberate: a weight of 0 has to read "0 кг" and a lowest temperature of 0 has to
 * fill its field with "0", so a page that treats 0 as missing fails. There is no phone, which
 * brings up the note about it.
 */
const instrument = {
  id: 7,
  invn: 'СИ-7',
  title: 'Люксметр',
  status: 8,
  cid: 3,
  cid_txt: 'ООО «Подъём»',
  dbuy: '2024-03-05',
  price: 12500,
  weight: 0,
  model: 'ТКА',
  tempmin: 0,
  comment: 'В кейсе',
  track: 1,
}

const place = (id: number) => ({ id, dplace: '2026-01-12', dto: `Склад ${id}` })

/**
 * Fields in change are laid over the instrument, null included, and the rest keep their values: {
 * status: 9 } gives the same record with another status.
 */
const info = (door: Door, change = {}) =>
  door.reply({ path: 'gallery/info', body: { res: { ...instrument, ...change } } })

/**
 * Assigning an address that is just a hash doesn't reload the document, so scripts and unsaved
 * state live on, as when a user follows a link inside the application.
 */
const goTo = (page: Page, hash: string) => page.evaluate((address) => location.assign(address), hash)
const open = (page: Page, rest = '7?page=main') => goTo(page, `#/gallery/record/${rest}`)
const reload = (page: Page) => page.getByRole('button', { name: 'Перечитать' }).click()
const fact = (page: Page, name: string) => page.locator(`[cn=${name}]`)

test.beforeEach(async ({ page }) => {
  await addGalleryPage(page, 'record', { path: '/gallery/record/:id' })
  await signIn(page)
})

test('a reload redraws header, facts and tabs, and leaves the open list running', async ({ page, door }) => {
  await info(door)
  await open(page, '7?page=orders')
  const heading = page.locator('.page h2')
  await expect(heading).toHaveText(/Прибор СИ-7\s*Действующее/)
  await expect(fact(page, 'weight')).toHaveText('0 кг')
  await expect(fact(page, 'price')).toHaveText('12 500 руб.')
  await expect(page.getByText('Не указан телефон')).toBeVisible()
  const firstRow = page.locator('#Orders [row-index="0"] [col-id=num]')
  // The list has to be filled before the reload; the checks below then tell a list that was left
  // alone from one that was loaded twice.
  await expect(firstRow).not.toBeEmpty()

  await info(door, { status: 9, phone: '79001234567', price: null, weight: null, cid_txt: 'АО «Высота»' })
  await reload(page)
  await expect(heading).toContainText('Списано')
  await expect(page.locator('.breadcrumb a')).toHaveText(['Журналы', 'АО «Высота»'])
  await expect(fact(page, 'price')).toHaveText('–')
  // Null removes the weight altogether, while a price of null leaves a dash. Together with the "0
  // кг" above this pins down that the weight goes for null and not for zero.
  await expect(fact(page, 'weight')).toHaveCount(0)
  await expect(page.getByText('Не указан телефон')).toHaveCount(0)
  await expect(page.getByRole('tab')).toHaveText(['Общая информация', 'Приказы'])
  await expect(firstRow).toBeVisible()
  // One request is the one from opening the tab; a reload that also restarted the list would make
  // it two.
  expect(await door.requests('registers/decree/list')).toHaveLength(1)
  expect(await door.requests('gallery/places'), 'a tab that was never shown').toHaveLength(0)
})

test('a record and its panels that have waited behind the lock screen are shown as they are now', async ({
  page,
  door,
}) => {
  await info(door)
  await door.reply({ path: 'gallery/places', body: { res: [place(1)] } })
  await open(page)
  await expect(page.locator('#Places')).toContainText('Склад 1')
  // With ConfBack set the page counts as having unsaved changes when the lock screen takes its
  // place.
  await page.evaluate('GConf.ConfBack = true; ZURizi.funcs.lock()')
  // Both replies are changed before unlocking, since coming back may ask for them straight away.
  // Status 9 and place 2 can appear only if the record and the panel are asked for again; what
  // they held before was status 8 and place 1.
  await info(door, { status: 9 })
  await door.reply({ path: 'gallery/places', body: { res: [place(2)] } })
  await unlock(page)
  await expect(page.locator('.page h2')).toContainText('Списано')
  await expect(page.locator('#Places')).toContainText('Склад 2')
})

test('a menu button works from the keyboard, and a tab that goes makes way for the next', async ({
  page,
  door,
}) => {
  await info(door)
  await door.reply({ path: 'gallery/places', body: { res: [] } })
  // No tab is named in the address here, so the page picks the one to show by itself.
  await open(page, '7')
  await expect(page.getByText('Прибор можно выдать')).toBeVisible()
  const button = page.getByRole('button', { name: 'Действия' })
  await button.click()
  // The second click has to close what the first one opened. Enter then opens the menu again, and
  // from there on the arrows move the focus through its items.
  await button.click()
  await expect(page.getByRole('menu')).toHaveCount(0)
  await button.press('Enter')
  await page.keyboard.press('ArrowDown')
  await expect(page.getByRole('menuitem', { name: 'Журналы' })).toBeFocused()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // Choosing an item gives the focus back to the button, so a keyboard user doesn't lose his
  // place.
  await expect(button).toBeFocused()
  await expect(page.getByText('Прибор не выдавался')).toBeVisible()
})

test('a record that fails to load can be asked for again; a missing one leads away', async ({
  page,
  door,
}) => {
  await door.reply({ path: 'gallery/info', status: 500, body: { title: 'База занята' } })
  await open(page, '7')
  await expect(page.getByRole('alertdialog')).toContainText('База занята')
  await page.keyboard.press('Escape')
  // A reply of false is a successful answer saying that there is no such record, unlike the 500
  // before it: it gets its own message and a move to the registers instead of another chance to
  // retry.
  await door.reply({ path: 'gallery/info', body: { res: false } })
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('Прибор не найден')
  await expect(page).toHaveURL(/#\/registers$/)
})

test('fields save themselves, and a reload never overwrites what is newer than it', async ({
  page,
  door,
}) => {
  const path = 'gallery/edit'
  await info(door)
  await door.reply({ path: 'gallery/places', body: { res: [] } })
  await open(page)
  const title = page.getByLabel('Наименование')
  const model = page.getByLabel('Модель')
  const temperature = page.getByLabel('Температура')
  // Waiting for this value also makes sure that the record has filled the form before anything is
  // typed into it.
  await expect(temperature).toHaveValue('0')

  // A reply with a message and no ok is a refusal. The model stays "ТКА-2" on the page although it
  // isn't saved, and that is the first of three values the reload must spare.
  await door.reply({ path, body: { mess: 'Такой модели нет' } })
  await model.fill('ТКА-2')
  await model.blur()
  await expect(page.getByTitle('Такой модели нет')).toBeVisible()

  // From here the record's reply is kept back until arrive() is called, so the edits below fall
  // between the request and its answer.
  const arrive = await holdReplies(page, 'gallery/info')
  await info(door, { invn: 'СИ-8', comment: null, track: 0 })
  await reload(page)
  await door.reply({ path, body: { ok: true } })
  await title.fill('Яркомер')
  await title.blur()
  await expect(page.getByTitle('Записано')).toBeVisible()
  // The field is filled but not left, so nothing is sent for it yet; its save comes when the
  // checkbox below takes the focus.
  await temperature.fill('5')
  await arrive()
  // Untouched fields take the late reply: the number changes, a null comment becomes empty and a
  // track of 0 unticks the box. The model was refused, the title was saved after the reload had
  // been asked for and the temperature is still being typed, so these three keep what the user
  // entered.
  await expect(page.locator('.page h2')).toContainText('СИ-8')
  await expect(page.getByLabel('Комментарий')).toHaveValue('')
  await expect(page.getByLabel('На контроле')).not.toBeChecked()
  await expect(model).toHaveValue('ТКА-2')
  await expect(title).toHaveValue('Яркомер')
  await expect(temperature).toHaveValue('5')

  // Two replies are needed: ticking the box takes the focus from the temperature, which saves 5,
  // and then saves the tick itself.
  await door.reply({ path, body: { ok: true }, times: 2 })
  await page.getByLabel('На контроле').check()
  await expect
    .poll(async () => (await door.requests(path)).map(({ fields }) => fields))
    .toEqual([
      { id: '7', model: 'ТКА-2' },
      { id: '7', title: 'Яркомер' },
      { id: '7', tempmin: '5' },
      { id: '7', track: '1' },
    ])

  await goTo(page, '#/registers')
  await page.getByRole('button', { name: 'Остаться' }).click()
  await expect(model, 'a value that was refused holds the page').toHaveValue('ТКА-2')
  // An accepted value lifts the refusal, and with it the hold on the page.
  await door.reply({ path, body: { ok: true } })
  await model.fill('ТКА-4')
  await model.blur()
  await expect(page.getByTitle('Такой модели нет')).toBeHidden()

  await door.reply({ path, status: 500, body: { title: 'Запись заблокирована' } })
  // The field isn't left before the address changes, so leaving the page has to send the value.
  // The page is gone when the refusal comes, which is why the message repeats the label and the
  // value.
  await model.fill('ТКА-3')
  await goTo(page, '#/registers')
  await expect(page.getByRole('alertdialog'), 'a save that fails after leaving').toContainText(
    /Не сохранено: Модель\s*ТКА-3\s*Запись заблокирована/,
  )
})

test('a typed date is saved once it is whole, and an address in Cyrillic as it was typed', async ({
  page,
  door,
}) => {
  await info(door)
  await door.reply({ path: 'gallery/places', body: { res: [] } })
  await door.reply({ path: 'gallery/edit', body: { ok: true }, times: 0 })
  await open(page)
  const day = page.getByLabel('Проверен')
  // Eight digits make a whole date, 05.05.2024, which is sent as 2024-05-05.
  await day.pressSequentially('05052024')
  await day.press('Enter')
  await expect(page.getByTitle('Записано')).toBeVisible()
  await page.getByLabel('Почта').fill('info@лифт.рф')
  await page.getByLabel('Комментарий').focus()
  await expect
    .poll(async () => (await door.requests('gallery/edit')).map(({ fields }) => fields))
    .toEqual([
      { id: '7', dcheck: '2024-05-05' },
      { id: '7', email: 'info@лифт.рф' },
    ])
  // Six digits leave just two for the year. The date is marked instead of sent, so the count stays
  // at the two saves above.
  await day.pressSequentially('050324')
  await day.blur()
  await expect(page.getByTitle('Укажите год четырьмя цифрами')).toBeVisible()
  expect(await door.requests('gallery/edit')).toHaveLength(2)
})

test('a list panel pages, keeps its rows through a failure and goes on a 403', async ({ page, door }) => {
  const path = 'gallery/places'
  await info(door)
  await door.reply({ path, body: { count: 6, res: [1, 2, 3, 4, 5].map(place) } })
  await open(page)
  const panel = page.locator('#Places')
  const rows = panel.locator('tbody tr')
  await expect(rows).toHaveCount(5)

  await door.reply({ path, body: { count: 6, res: [place(16)] } })
  await panel.getByRole('button', { name: '2' }).click()
  // The numbering runs on across pages: with five rows on the first page, the first row of the
  // second is 6, whatever its id.
  await expect(rows.locator('td')).toHaveText(['6', 'Склад 16', '12.01.2026'])
  expect((await door.requests(path))[1]?.fields).toEqual({ id: '7', page: '2' })

  // A failed refresh reports inside the panel and leaves the one row of page 2 standing.
  await door.reply({ path, status: 500, body: {} })
  await panel.getByRole('button', { name: 'Обновить' }).click()
  await expect(panel.getByRole('alert')).toContainText('Не удалось обновить список')
  await expect(rows).toHaveCount(1)

  // A 403 means that the list isn't for this user: the panel is taken away without any message.
  await door.reply({ path, status: 403, body: {} })
  await panel.getByRole('button', { name: 'Повторить' }).click()
  await expect(panel).toHaveCount(0)
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
})
