/*
 * Drives the register of commercial proposals: its dictionaries, its mail settings, and the form
 * of a single proposal. The tests fix replies through `door`, act in the page and then compare the
 * visible state with the recorded fields. Several of them go on to a second save or a second
 * attempt, and pass a count of 2 to `lastFields` so that it doesn't return the first request.
 * Checks that something is absent come after a wait for something present, since they would pass
 * on a page that is still empty.
 */
import { parties } from '#server/outside/suggestions/parties.ts'
import { chooseFile, input, pick, submit, tab, wordType } from '../customers/steps.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, toast } from '../locators.ts'
import { mayClose } from '../surroundings.ts'

test('dictionaries take new entries one after another, and a service its template', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/registers/offers')
  await tab(page, 'Справочники').click()
  await button(page, 'Добавить канал привлечения').click()
  await expect(dialog(page)).toContainText('Добавление канала привлечения')
  // Keeps the dialog open after a save, which is why it is closed by hand after the loop.
  await dialog(page).getByLabel('Добавить еще').check()
  for (const name of ['Выставка', 'Радио']) {
    await input(page, 'iname').fill(name)
    await submit(page)
    await expect(page.locator('#RegOffersChannelTab')).toContainText(name)
    // The next name may be filled in only after the field was emptied, or the late clearing would
    // wipe it.
    await expect(input(page, 'iname')).toHaveValue('')
  }
  await button(dialog(page), 'Отменить').click()

  await button(page, 'Отказ').click()
  await input(page, 'iname').fill('Отклонено')
  await submit(page)
  await expect(page.locator('#RegOffersStatusTab')).toContainText('Отклонено')

  const service = page.locator('#RegOffersItemsTab tr', { hasText: 'Консультация' })
  await expect(service).toContainText('20 %')
  await service.getByRole('button').click()
  await expect(input(page, 'nds')).toHaveValue('20')
  // There is nothing to download until the service has a template; the link is used after the
  // dialog is opened again.
  await expect(page.locator('#DownloadThisSample')).toHaveCount(0)
  await chooseFile(dialog(page).locator('.dZone button').first(), 'Образец.docx', wordType)
  await submit(page)
  await expect(service.getByTitle('Есть')).toBeVisible()
  await service.getByRole('button').click()
  const downloading = page.waitForEvent('download')
  await page.locator('#DownloadThisSample').click()
  // The name is made from the service, not from the uploaded `Образец.docx`.
  expect((await downloading).suggestedFilename()).toBe('Шаблон КП Консультация специалиста.docx')

  // The reply carries one dictionary out of several. After the save that list must be replaced by
  // its single entry, while the payment list, which the reply doesn't mention, keeps its three
  // rows.
  await door.reply({
    path: 'registers/offers/get',
    body: { status: { 1: { id: 1, iname: 'Единственный' } } },
  })
  await submit(page)
  await expect(page.locator('#RegOffersStatusTab tr')).toHaveText(['Единственный'])
  await expect(page.locator('#RegOffersPayTab tr')).toHaveCount(3)
})

test('a mail has the template and the chosen files; a failed one is not called done', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/registers/offers')
  await tab(page, 'Почта').click()
  await page.locator('#SMTPSettings [contenteditable=true]').fill('Добрый')
  // Goes to the element that `fill` has focused, and continues its text.
  await page.keyboard.type(' день')
  // Leaves the page right after typing, so the last letters must be saved even though the editor
  // goes away.
  await open(page, '/registers')
  // Polls the content as well, because an earlier save may have held just the first word.
  await expect
    .poll(async () => (await lastFields(door, 'registers/offers/smtp_sett')).html)
    .toContain('Добрый день')

  await open(page, '/registers/offers/1')
  await button(page, 'Отправить по почте').click()
  await expect(dialog(page).locator('[contenteditable=true]')).toHaveText('Добрый день')
  await expect(dialog(page).getByLabel('КП Word')).not.toBeChecked()
  await dialog(page).getByLabel('Перечень лифтов.xlsx').uncheck()
  // An empty answer reports no success, so the client has to treat it as a failure. It serves one
  // request: the second submit gets the ordinary reply.
  await door.reply({ path: 'registers/offers/sendMail', body: {} })
  await submit(page)
  await expect(question(page)).toContainText('Проверьте настройки SMTP или попробуйте позже')
  await expect(toast(page, 'Выполнено')).toHaveCount(0)
  await button(question(page), 'ОК').click()
  await submit(page)
  await expect(question(page)).toContainText('Коммерческое предложение успешно отправлено')
  // Compares the names in their order, so a further field, such as one for a file that isn't
  // ticked, would fail here.
  expect(Object.keys(await lastFields(door, 'registers/offers/sendMail', 2))).toEqual([
    ...['id', 'email', 'subject', 'message'],
    ...['add_pdf', 'sysfiles[]'],
  ])
  await button(question(page), 'ОК').click()

  await open(page, '/registers/offers')
  await expect(page.locator('#SMTPSettings [contenteditable=true]')).toHaveText('Добрый день')
  await page.locator('#SMTPSettings [contenteditable=true]').fill('Здравствуйте')
  // Has to be asked before the save is through: leaving is held up while the new text is unsaved,
  // and allowed again once the mark shows.
  expect(await mayClose(page)).toBe(false)
  await expect(page.getByTitle('Записано')).toBeVisible()
  expect(await mayClose(page)).toBe(true)
  await choose(page.getByLabel('Почтовый сервер'), 'Запрещено')
  // Looks for the mark inside the server's own part, so that the one from the text saved before
  // doesn't count.
  await expect(page.locator('[data-part=srv]').getByTitle('Записано')).toBeVisible()
  await open(page, '/registers/offers/1')
  // Shows that the proposal has loaded; without it the missing mail button would prove nothing.
  await expect(button(page, 'PDF')).toBeVisible()
  await expect(button(page, 'Отправить по почте')).toHaveCount(0)
})

test('nothing stays of a former representative, and nothing goes out that is not saved', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/registers/offers/5')
  await expect(button(page, 'Добавить договор')).toBeVisible()
  await expect(button(page, 'PDF')).toHaveCount(0)
  const name = await page.getByLabel('ФИО').inputValue()
  const [company, entrepreneur] = [parties()[0]!, parties()[9]!]
  await pick(page.getByLabel('Кому'), entrepreneur.data.inn, entrepreneur.value)
  // The pick empties the position, leaves the full name as it was and fills the surname. A full
  // name typed by hand then empties the surname, which belonged to the former person.
  await expect(page.getByLabel('Должность')).toHaveValue('')
  await expect(page.getByLabel('ФИО')).toHaveValue(name)
  await expect(page.getByLabel('Фамилия')).not.toHaveValue('')
  await page.getByLabel('ФИО').fill('Петров')
  await expect(page.getByLabel('Фамилия')).toHaveValue('')
  await pick(page.getByLabel('Кому'), company.data.inn, company.value)
  // A typed name replaces the picked firm, so its details disappear, and the save below must carry
  // neither its INN nor any `dd-` field.
  await page.getByLabel('Кому').fill('Совет дома')
  await expect(page.locator('.CustInf')).toBeHidden()
  await choose(page.getByLabel('Услуга'), 'Полное')
  await chooseFile(page.locator('.dZone button').first(), 'Расчёт.docx', wordType)

  // The form has unsaved changes and a newly chosen file, so the contract is refused until they
  // are saved.
  await button(page, 'Добавить договор').click()
  await expect(question(page)).toContainText('Сначала сохраните КП')
  await button(question(page), 'ОК').click()
  await button(page, 'Сохранить').click()
  await expect(button(page, 'PDF')).toBeVisible()
  const saved = await lastFields(door, 'registers/offers/edit')
  // The emptied fields are sent as empty strings and not left out, so the request itself says that
  // they hold nothing now.
  expect(saved).toMatchObject({ id: '5', inn: '', rep_fname: '', rep_oname: '', rep_gender: '0' })
  expect(Object.keys(saved).filter((name) => name.startsWith('dd-'))).toEqual([])

  await button(page, 'Сохранить').click()
  // The file went out with the first save; a second one must not send it again.
  expect(Object.keys(await lastFields(door, 'registers/offers/edit', 2)).join()).not.toContain('tmpFile')
  // An id of 0 means that no client was created: the user gets a message and stays on the
  // proposal.
  await door.reply({ path: 'registers/offers/add_client', body: { cid: 0 } })
  await button(page, 'Добавить договор').click()
  await button(question(page), 'Да').click()
  await expect(question(page)).toContainText('Не удалось создать контрагента')
  await expect(page).toHaveURL(/offers\/5$/)
})

test('a proposal that did not load cannot be saved', async ({ page, door }) => {
  // Fixed before signing in, because that already opens the proposal. The failure serves one
  // request, so the retry below loads the real data.
  await door.reply({ path: 'registers/offers/info', status: 500, body: {} })
  await signIn(page, 'engineer', '/registers/offers/1')
  await button(question(page), 'ОК').click()
  // Saving a form that never got its data could overwrite the stored proposal with blanks, so the
  // button must be missing.
  await expect(button(page, 'Сохранить')).toHaveCount(0)
  await button(page, 'Повторить').click()
  await expect(page.getByLabel('Номер')).toHaveValue('1')
})

test("another name goes without a picked firm's INN, a stored or typed one stays; a save keeps the cursor", async ({
  page,
  door,
}) => {
  const { value, data } = parties()[0]!
  await signIn(page, 'admin', '/registers/offers/5')
  await expect(button(page, 'Добавить договор')).toBeVisible()
  // `inputValue` reads at once, so this waits until the stored INN is in the field.
  await expect(page.getByLabel('ИНН')).not.toHaveValue('')
  const stored = await page.getByLabel('ИНН').inputValue()
  await page.getByLabel('Кому').press('End')
  // A space at the end raises an input event but leaves the name the same, so the INN must stay,
  // here the stored one and further down the picked one.
  await page.keyboard.type(' ')
  await expect(page.getByLabel('ИНН')).toHaveValue(stored)
  await pick(page.getByLabel('Кому'), data.inn, value)
  await expect(page.locator('#cust_inn_view')).toHaveText(data.inn)
  await page.getByLabel('Кому').press('End')
  await page.keyboard.type(' ')
  await expect(page.getByLabel('ИНН')).toHaveValue(data.inn)
  await page.getByLabel('Кому').fill('ТСЖ')
  await expect(page.getByLabel('ИНН')).toHaveValue('')
  await pick(page.getByLabel('Кому'), data.inn, value)
  // Typed by hand after the pick, this INN no longer belongs to the firm and so outlives the
  // change of name that follows.
  await page.getByLabel('ИНН').fill('7700000000')
  await page.getByLabel('Кому').fill('Совет дома')
  // Enter saves the form from within the price field, and the last check expects the focus to be
  // there still.
  await page.getByLabel('Цена').press('Enter')
  const saved = await lastFields(door, 'registers/offers/edit')
  expect(saved).toMatchObject({ inn: '7700000000' })
  // The array makes the text one key; as a plain string its brackets would be read as a path into
  // nested objects.
  expect(saved).not.toHaveProperty(['dd-compinf[inn]'])
  await expect(page.locator('.header')).toContainText('Совет дома')
  await expect(page.getByLabel('Цена')).toBeFocused()
})

test('an entry opened right after its save is the saved one', async ({ page, door }) => {
  await signIn(page, 'admin', '/registers/offers')
  await tab(page, 'Справочники').click()
  await button(page, 'Отказ').click()
  await input(page, 'iname').fill('Отклонено')
  await door.reply({ path: 'registers/offers/get', body: { status: { 4: { id: 4, iname: 'Отклонено' } } } })
  // Holds back the list that is fetched after the save, so the entry is opened again while the
  // page still has the old list. The dialog must show the saved name all the same.
  const arrive = await holdReplies(page, 'registers/offers/get')
  await submit(page)
  await button(page, 'Отказ').click()
  await arrive()
  await expect(input(page, 'iname')).toHaveValue('Отклонено')
})
