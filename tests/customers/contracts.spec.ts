/*
 * Checks a contract's way through the customer pages: its editor, card, agreements, files,
 * templates and links to other sections. The tests act as the admin on sample contracts, whose
 * values also serve as expected ones. Where a test needs an awkward answer, it gives door.reply a
 * body first; where order matters, holdReplies keeps answers back and returns a function that lets
 * them go. So a hold has to be set before the step that sends the request, and released once the
 * page has moved on.
 */
import { sampleContracts } from '#server/modules/contracts/samples.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { chooseFile, input, menuItem, submit, tab, wordType } from './steps.ts'

const first = sampleContracts()[0]!
const firstCard = '/system/customers/contract/1'

test("a proposal's link opens the editor once; a taken number warns and is saved", async ({ page, door }) => {
  await signIn(page, 'admin', '/system/customers/info/5?action=addAgree&tp=4&price=100&quan=3')
  await expect(input(page, 'price_sur')).toHaveValue('100')
  await button(dialog(page), 'Отменить').click()
  await button(page, 'Изменить данные').click()
  await input(page, 'comment').fill('Сверено')
  await submit(page)
  await lastFields(door, 'customers/info', 2)
  await button(page, 'Добавить договор').click()
  await expect(dialog(page).locator('[data-part=mc] .field-sign')).toHaveAttribute(
    'title',
    / от \d\d\.\d\d\.\d{4}\n/,
  )
  // One request came from the editor the link opened, one from the button. A third would mean that
  // the reload of the card after the save had followed the link again.
  expect(await door.requests('customers/contracts/lasts')).toHaveLength(2)

  await door.reply({ path: 'customers/contracts/lasts', body: { res: [{ cnum: 'чужой' }] } })
  // The prepared answer goes to the request for index 1 and is held, while index 0 gets its own.
  // Released last, it belongs to a choice no longer made and must not reach the sign.
  const listContracts = await holdReplies(page, 'customers/contracts/lasts', { times: 1 })
  for (const index of [1, 0]) await input(page, 'mc').selectOption({ index }, { force: true })
  await lastFields(door, 'customers/contracts/lasts', 4)
  await listContracts()
  await expect(dialog(page).locator('[data-part=mc] .field-sign')).not.toHaveAttribute('title', /чужой/)

  await door.reply({ path: 'customers/helper', body: { id: 0 } })
  // The answer about '1' is held and says that nothing was found, while the check of the taken
  // number is answered at once. When the late answer arrives, the warning has to stay, so it is
  // looked for again further down.
  const findNone = await holdReplies(page, 'customers/helper', { times: 1 })
  for (const number of ['1', first.cnum]) {
    await input(page, 'cnum').fill(number)
    await input(page, 'cnum').blur()
  }
  await expect(dialog(page).getByTitle('Номер уже есть')).toBeVisible()
  await findNone()
  await input(page, 'dsing').fill('2024-03-01')
  await choose(dialog(page).getByLabel('Контракт'), 'Разовый')
  await input(page, 'cndd').fill('5')
  await choose(dialog(page).getByLabel('Оплата', { exact: true }), 'Частичная')
  await choose(dialog(page).getByLabel('Единица'), '%')
  await expect(dialog(page).getByTitle('Номер уже есть')).toBeVisible()
  // 101% is refused before sending: the single add request expected below carries 30.
  await input(page, 'prepay').fill('101')
  await submit(page)
  await input(page, 'prepay').fill('30')
  await submit(page)

  await expect(page).toHaveURL(/customers\/contract\/\d+$/)
  // The arrays must match in length too, so this also proves that one contract was added. Of the
  // dates only dsing was typed: dstart follows it, and dend is five working days on. 1 March 2024
  // is a Friday, the weekend is skipped, and 4 to 8 March make five.
  expect((await door.requests('customers/contracts/add')).map(({ fields }) => fields)).toMatchObject([
    { cid: '5', cnum: first.cnum, tp: '10', mc: '1', dstart: '2024-03-01', dend: '2024-03-08', prepay: '30' },
  ])
  // 300 is the link's price of 100 times its quan of 3; neither was typed in this editor.
  for (const text of [
    'Цена контракта: 300 руб.',
    'Предоплата 30%',
    '5 рабочих дней',
    'Контрольная дата: 08.03.2024',
    'Доп.соглашения отсутствуют',
  ])
    await expect(page.locator('#ContrInfo')).toContainText(text)
})

test('opening and saving a stored contract changes none of its dates and marks', async ({ page, door }) => {
  await signIn(page, 'admin', firstCard)
  const stored = {
    id: 1,
    cid: 1,
    cnum: '1',
    tp: 40,
    mc: 1,
    pay: 3,
    ctp: 1,
    cndd: 5,
    dsing: '2024-03-01',
    dstart: '2024-03-01',
  }
  // Neither date is what the editor would work out: five working days from 1 March end on 8 March.
  // Had opening the editor recalculated them, the saved fields would differ.
  const dates = { dend: '2024-12-31', cndat: '2024-06-01' }
  await expect(page.getByLabel('Подписан', { exact: true })).toBeChecked()
  for (const [index, cntp] of [0, 5].entries()) {
    await door.reply({ path: 'customers/contracts/info', body: { res: { ...stored, ...dates, cntp } } })
    await button(page, 'Редактировать').click()
    await expect(input(page, 'cnum')).toHaveValue('1')
    await submit(page)
    expect(await lastFields(door, 'customers/contracts/edit', index + 1)).toMatchObject({
      ...dates,
      tp: '40',
    })
    // Counts the info requests: one when the card opened, then two a round, for the editor and for
    // the reload after the save. That makes 3, then 5. The wait keeps the next prepared answer
    // from going to the reload.
    await lastFields(door, 'customers/contracts/info', 3 + 2 * index)
  }
  await expect(page.locator('#moreCInf')).toContainText('Срок исполнения: 01.06.2024')
  await page.getByLabel('Подписан', { exact: true }).click()
  await expect(page.getByRole('status', { name: 'Записано' })).toBeVisible()
  // The first two edits are the saves of the loop. The mark goes alone with the id, since toEqual
  // allows no other field.
  expect((await door.requests('customers/contracts/edit')).slice(2).map(({ fields }) => fields)).toEqual([
    { id: '1', ch_sg: '0' },
  ])
})

test('the register sets a mark of one row, and shows a kind without a name as its code', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/customers/info/1')
  const installation = sampleContracts().find(({ tp }) => tp === 50)!
  await expect(cell(page, installation.cnum, 'tp')).toHaveText('50')
  await cell(page, installation.cnum, 'cnum').click({ button: 'right' })
  for (const name of ['Параметры договора', 'Подписан', 'Нет']) await menuItem(page, name).click()
  await expect(cell(page, installation.cnum, 'ch_sg').getByRole('img')).toHaveAccessibleName('Нет')
  expect(await lastFields(door, 'customers/contracts/edit')).toEqual({
    id: String(installation.id),
    ch_sg: '0',
  })

  await cell(page, installation.cnum, 'cnum').click({ button: 'right' })
  await menuItem(page, 'Редактировать договор').click()
  await expect(input(page, 'cnum')).toHaveValue(installation.cnum)
  await input(page, 'cnum').fill('М-новый')
  await submit(page)
  await expect(row(page, 'М-новый')).toBeVisible()

  await open(page, '/system/customers')
  await tab(page, 'Договоры').click()
  await cell(page.locator('#TTabContracts'), 0, 'cname').click()
  await expect(page).toHaveURL(/customers\/contract\/\d+$/)
})

test("a supply contract's card shows its papers, and nothing of the card before it", async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', firstCard)
  await expect(button(page.locator('.agreement').first(), 'Заявки')).toBeVisible()
  // Values that are easy to draw wrongly: a number with markup has to appear as text, dates come
  // in two notations but are shown in one, and null in ch_gc still ticks the box.
  const res = {
    ...{ id: 2, cid: 1, cnum: '<i>7</i>', tp: 199, scan: null, ch_gc: null, edo_status: 5 },
    invoice: [{ id: 1, num: '11', date: '01.03.2024', price: 500, paid: null }],
    act: [{ id: 1, num: '12', date: '2024-03-05', signed: 1 }],
    ufiles: [{ file: 'a.pdf', name: 'Приложение.pdf' }],
  }
  await door.reply({ path: 'customers/contracts/info', body: { res } })
  const arrive = await holdReplies(page, 'customers/contracts/info')
  // The failed list of agreements brings up a question, but the rest of the card has to be drawn
  // all the same.
  await door.reply({ path: 'customers/contracts/agreement/list', status: 500, body: {} })
  await open(page, '/system/customers/contract/2')
  // While the info is held the title has no number and the first card's button is already gone.
  await expect(page.locator('.header-title')).toHaveText('Договор')
  await expect(button(page, 'Заявки')).toHaveCount(0)
  await arrive()
  await button(question(page), 'ОК').click()
  await expect(page.locator('.header-title')).toHaveText('Договор № <i>7</i>')
  for (const text of ['Договор поставки', 'Приложение.pdf', 'Не указан контактный номер телефона!'])
    await expect(page.locator('#ContrInfo')).toContainText(text)
  await expect(page.locator('[cn=edoStatus]')).toHaveText('Подписан')
  await expect(page.getByTitle('Счет не оплачен')).toHaveText('№11 от 01.03.2024 (500 руб.)')
  await expect(page.getByTitle('Подписан')).toHaveText('№12 от 05.03.2024')
  await expect(page.getByLabel('Гос.контракт')).toBeChecked()
  await expect(button(page, 'Заявки').or(button(page, 'Скачать скан'))).toHaveCount(0)
})

test('an agreement starts from the conditions in force, keeps files and takes a request', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', firstCard)
  await button(page, 'Добавить доп.соглашение').click()
  await input(page, 'quan').fill('7')
  const path = 'customers/contracts/helper'
  await door.reply({ path, body: { h: { price_per: 1 } } })
  // The held answer, with a price of 1, is for 2001 and is let go once 2099 has been asked about.
  // The price must be that of the later date, 200 above the contract's own, and the typed quan of
  // 7 outlives both answers.
  const arrive = await holdReplies(page, path, { times: 1 })
  await input(page, 'dstart').fill('2001-01-01')
  await lastFields(door, path)
  await input(page, 'dstart').fill('2099-01-01')
  await lastFields(door, path, 2)
  await arrive()
  await input(page, 'dnum').fill('3')
  await expect(input(page, 'price_per')).toHaveValue(String(first.price_per! + 200))
  await expect(input(page, 'quan')).toHaveValue('7')

  const adding = 'customers/contracts/agreement/add'
  await door.reply({ path, body: { h: { price_per: 4321, quan: 1 } } })
  // The form is submitted while the conditions are still on their way. The save has to wait for
  // them, or it would send the old price instead of 4321. quan is 1 in the answer, but the typed 7
  // wins.
  const price = await holdReplies(page, path)
  await input(page, 'dstart').fill('2099-01-01')
  await submit(page)
  await price()
  expect(await lastFields(door, adding)).toMatchObject({ price_per: '4321', quan: '7' })
  const agreements = page.locator('.agreement')
  await expect(agreements.locator('h4')).toHaveText([/№3/, /№2/, /№1/])

  await chooseFile(button(agreements.first(), 'добавить файл'), 'скан.pdf', 'application/pdf')
  await button(agreements.first(), 'скан.pdf').click()
  await page.getByLabel('Имя файла').fill('Соглашение.pdf')
  await page.getByLabel('Имя файла').blur()
  // The rename carries the agreement's id, which the request made from this agreement must send as
  // agrid.
  const { id } = await lastFields(door, 'customers/contracts/agreement/editFile')
  await page.reload()
  await expect(agreements.first().locator('.attachments li')).toHaveText(['Соглашение.pdf'])

  // This rename fails. The pattern for the delete button below takes either file name, and the
  // file has to be removable after the failure.
  await door.reply({ path: 'customers/contracts/agreement/editFile', status: 500, body: {} })
  await button(agreements.first(), 'Соглашение.pdf').click()
  await page.getByLabel('Имя файла').fill('Акт.pdf')
  await page.getByLabel('Имя файла').blur()
  await button(question(page), 'ОК').click()
  await agreements
    .first()
    .getByRole('button', { name: /^Удалить .*pdf$/ })
    .click()
  await expect(agreements.first().locator('.attachments li')).toHaveCount(0)

  await button(agreements.first(), 'Заявки').click()
  await menuItem(page, 'Добавить заявку').click()
  await button(dialog(page), 'Добавить').click()
  await expect(page).toHaveURL(/laboratory\/list\/id\/\d+$/)
  expect(await lastFields(door, 'laboratory/requests/add')).toMatchObject({
    cid: '1',
    aid: '1',
    agrid: id,
    tp: '1',
    cnt: '40',
    dsing: first.dsing,
  })
})

test('the scan is removed and uploaded, and an empty act form is refused', async ({ page, door }) => {
  await signIn(page, 'admin', firstCard)
  // The reload after the scan's removal is held while another file is being renamed. When it
  // arrives, the scan button goes but the half-typed name has to survive, and Enter then saves it.
  const arrive = await holdReplies(page, 'customers/contracts/info')
  await button(page, 'Удалить скан').click()
  await button(question(page), 'Да, удалить').click()
  await button(page, 'Адресный список.pdf').click()
  const fileName = page.getByLabel('Имя файла')
  await fileName.fill('Список адресов')
  await arrive()
  await expect(button(page, 'Скачать скан')).toBeHidden()
  await fileName.press('Enter')
  const renamed = await lastFields(door, 'customers/contracts/editFile')
  expect(Object.values(renamed)).toContain('Список адресов')
  await chooseFile(page.locator('#AddScanContract button'), 'скан.png', 'image/png')
  const downloading = page.waitForEvent('download')
  await button(page, 'Скачать скан').click()
  expect((await downloading).suggestedFilename()).toMatch(/^Договор ИЛ-101.*\.png$/)

  // The sizes stand on either side of the limit: 11 839 is refused as an empty document, 11 840 is
  // taken. The loop breaks before looking for a question that won't come, and the one actForm
  // request below shows that the refused file was not sent.
  for (const size of [11_839, 11_840]) {
    await button(page, 'Форма акта').click()
    await chooseFile(menuItem(page, 'Загрузить новый'), 'акт.docx', wordType, size)
    if (size === 11_840) break
    await expect(question(page)).toContainText('Документ пустой')
    await button(question(page), 'ОК').click()
  }
  await expect(page.getByText('Шаблон загружен')).toBeVisible()
  expect((await door.requests('customers/contracts/actForm')).map(({ fields }) => fields)).toMatchObject([
    { id: '1', tp: 'u' },
  ])
})

test("templates are added one after another, and make a contract's document", async ({ page, door }) => {
  await signIn(page, 'admin', '/system/customers?tab=list-tsettings')
  await page.getByLabel('Не контролировать').check()
  expect(await lastFields(door, 'customers/settings', 2)).toEqual({
    save: 'true',
    name: 'cust_cont_d_notcontr',
    val: 'true',
  })
  await button(page, 'Добавить шаблон').click()
  await input(page, 'iname').fill('Срочный')
  await input(page, 'extime').fill('3')
  await input(page, 'addmore').check()
  await chooseFile(button(dialog(page), 'добавить файл'), 'срочный.docx', wordType)
  await submit(page)
  await expect(input(page, 'iname')).toHaveValue('')
  await expect(dialog(page)).not.toContainText('срочный.docx')
  await button(dialog(page), 'Отменить').click()
  await page.locator('#RegOffersItemsTab').getByText('Срочный').click()
  await expect(button(page, 'Скачать шаблон')).toBeVisible()

  await page.reload()
  await open(page, '/system/customers/info/1?action=addAgree')
  await expect(input(page, 'notctrl')).toBeChecked()
  await open(page, firstCard)
  // The empty answer serves one request, so the second click gets the real templates. The same
  // goes for the empty generate answer below: the dialog stays open and the next submit downloads
  // the file.
  await door.reply({ path: 'customers/contracts/samples/info', body: {} })
  await button(page, 'Сформировать').click()
  await expect(question(page)).toContainText('Не настроены шаблоны')
  await button(question(page), 'ОК').click()
  await button(page, 'Сформировать').click()
  // 3 is the extime of the template added above. Choosing the other one puts in its own values, so
  // 15 and 100 are sent without being typed.
  await expect(input(page, 'time')).toHaveValue('3')
  await expect(input(page, 'avans')).toHaveValue('')
  await choose(dialog(page).getByLabel('Шаблон'), 'Полное')
  await choose(dialog(page).getByLabel('Заявка'), '№ 2 ')
  await door.reply({ path: 'customers/contracts/samples/generate', body: {} })
  await submit(page)
  await expect(question(page)).toContainText('Сервер не сформировал файл')
  await button(question(page), 'ОК').click()
  const downloading = page.waitForEvent('download')
  await submit(page)
  expect((await downloading).suggestedFilename()).toMatch(/^ИЛ-101.*\.docx$/)
  expect(await lastFields(door, 'customers/contracts/samples/generate')).toMatchObject({
    id: '1',
    tp: '3',
    avans: '100',
    time: '15',
    quan: '40',
    RequestId: '2',
  })
})

test('a maintenance contract and its agreements lead to the binding of lifts', async ({ page, door }) => {
  const { id } = sampleContracts().find(({ tp }) => tp === 30)!
  const binding = `/maintenance/contract/${id}`
  await door.reply({ path: 'customers/contracts/agreement/list', body: { list: [{ id: 7, dnum: '1' }] } })
  await signIn(page, 'admin', `/system/customers/contract/${id}`)
  // The 7 in the second link is the id of the agreement in the prepared list; the first link has 0
  // in that place.
  for (const [menu, entry, path] of [
    ['Привязанное оборудование', 'Добавить', 'add/0/in'],
    ['Исключенные', 'Убрать', 'remove/7/out'],
  ] as const) {
    await button(page, menu).click()
    await expect(menuItem(page, entry)).toHaveAttribute('href', `#${binding}/${path}`)
    await page.keyboard.press('Escape')
  }
  await expect(button(page.locator('.agreement'), 'Заявки')).toHaveCount(0)
})

test('with the exchange connected, a document can go to its drafts', async ({ page }) => {
  await signIn(page, 'admin', '/system/customers')
  // The setting is posted by the page's own client, in a string that runs in the browser. The
  // reload then lets the page read it anew.
  await page.evaluate("ZURizi.post('customers/settings', { data: { save: true, name: 'sbis', val: true } })")
  await page.reload()
  await open(page, '/system/customers/info/1')
  await expect(page.locator('.edo')).toHaveText(/^подключен к /)
  await open(page, firstCard)
  await button(page, 'Сформировать').click()
  await input(page, 'sendEdo').check()
  await submit(page)
  await expect(question(page)).toContainText('Договор отправлен в черновик ЭДО Сбис')
  await expect(page.locator('[cn=edoStatus]')).toHaveText('Черновик')
})
