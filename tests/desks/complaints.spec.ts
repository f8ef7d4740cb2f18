/*
 * Drives the complaints pages of the maintenance and intercom desks in a browser: intake,
 * answering, certificates, sending, closing and the settings of answers. The tests act through
 * labels and field names, then compare what the page shows with the fields that reached the
 * server, which `door` reports. Expected records come from the server's own sample functions, so
 * ids, numbers and counts are derived and follow the samples when these change. Replies that a
 * test fakes, refuses or holds back have to be arranged before the click that causes the request.
 */
import type { Locator, Page } from '@playwright/test'
import { sampleComplaints } from '#server/modules/desks/complaints/samples.ts'
import { numbered } from '#server/samples/records.ts'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { field, markup, select, tab } from './desk.ts'

/**
 * Order matters here: `findLast` below takes the latest match of a kind, and the last sample is
 * expected at the top of the list page.
 */
const samples = numbered(sampleComplaints('maintenance'))

/** Both desks have such complaints under the same ids. */
const complaints = {
  unanswered: samples.findLast(({ complaint, answer }) => complaint && !answer)!,
  certificate: samples.findLast(({ complaint }) => !complaint)!,
  answered: samples.findLast(({ answer, enddat }) => answer && !enddat)!,
  closed: samples.findLast(({ enddat }) => enddat)!,
}

/**
 * Options of other lists may be in the page but hidden, hence the filter. The locator is resolved
 * anew at each use, so one expression serves list after list.
 */
const firstOption = (page: Page) => page.getByRole('option').filter({ visible: true }).first()

/** Types what was done for the answer to tell of; `known` is what stands in the first field by then. */
async function correct(page: Page, typed: Record<string, string>, known = '') {
  const measures = page.locator('#FormComplaintWorked')
  await button(page, 'Кор.работы').click()
  // Waiting for the known value shows that the form has been filled in; text typed earlier could
  // be overwritten. 'Замена' entered once is expected back as 'замена'.
  await expect(field(measures, 'cor_1')).toHaveValue(known)
  // Fields that `typed` does not name keep what they hold, so a second call can add measures to
  // the first one's.
  for (const [name, text] of Object.entries(typed)) await field(measures, name).fill(text)
  await button(measures, 'Готово').click()
}

async function pickLift(page: Page, form: Locator) {
  // These are the fields that get the focus after a choice: the house leads to `front`, the
  // entrance to `lift`, the lift to `agtp`. The list of houses must be open already.
  for (const next of ['front', 'lift', 'agtp']) {
    await firstOption(page).click()
    // Without this wait the next click could hit an option of the list that was just used.
    await expect(select(form, next)).toBeFocused()
  }
}

for (const desk of ['maintenance', 'intercom'])
  test(`${desk}: a caller's complaint is taken with its deadline and the lift's customer`, async ({
    page,
    door,
  }) => {
    await signIn(page, 'admin', `/${desk}/complaints?action=addComplaint&rphone=79001112233&rrname=Анна`)
    const form = dialog(page)
    await expect(field(form, 'phone_o')).toHaveValue('79001112233')
    await pickLift(page, form)
    // The address comes with the customer of the chosen lift, so this also waits for that look-up.
    await expect(field(form, 'email')).toHaveValue(/@/)
    const checks = (await door.requests(`${desk}/helper`)).filter(
      ({ fields }) => fields.onAgree === 'address',
    )
    // One check follows the choice of the house, with no entrance yet, and one follows the
    // entrance '1'. The comparison is exact, so a repeated check or one for the lift would fail.
    expect(checks.map(({ fields }) => [fields.complaints, fields.front])).toEqual([
      ['true', ''],
      ['true', '1'],
    ])

    await field(form, 'begindat').fill('2024-03-02')
    await field(form, 'protal').check()
    await choose(select(form, 'agtp'), 'По телефону')
    // The address that came with the customer has to go once the answer is to be given by
    // telephone.
    await expect(field(form, 'email')).toHaveValue('')
    await field(form, 'complaint').fill(markup)
    await button(form, 'Добавить').click()
    const sent = await lastFields(door, `${desk}/complaints/add`)
    // The test fills in 2024-03-02 as the date and leaves `resptime` alone, so the deadline four
    // days later, 2024-03-06, has been worked out for it.
    expect(sent).toMatchObject({ resptime: '2024-03-06', agname: 'Анна', phone: '79001112233', tocont: '2' })
    expect(sent).not.toHaveProperty('protal')

    await expect(page).toHaveURL(new RegExp(`#/${desk}/complaints/\\d+$`))
    // Passes only if the tags are shown as characters; parsed as HTML, the complaint would read
    // just 'текст'.
    await expect(page.locator('.complaint')).toContainText(markup)
    await expect(page.locator('#FormComplaintAnswer')).toHaveCount(desk === 'maintenance' ? 1 : 0)
    // `includeHidden` also counts a link that is out of view, so 0 at the intercom desk means that
    // it is absent, not merely hidden.
    await expect(page.getByRole('link', { name: 'Информация по лифту', includeHidden: true })).toHaveCount(
      desk === 'maintenance' ? 1 : 0,
    )
  })

test('the customer goes with the lift, and the intake leaves the address card where it is', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/maintenance/address/1')
  await tab(page, 'Жалобы').click()
  expect(await lastFields(door, 'maintenance/complaints/list')).toMatchObject({ address_id: '1', tab: 'All' })
  await button(page, 'Добавить справку, справка').click()
  const form = dialog(page)
  await expect(field(form, 'complaint')).toBeHidden()
  // A dispatched event skips Playwright's checks that the element is visible and uncovered, for
  // which `check()` would wait.
  await field(form, 'protal').dispatchEvent('click')
  await pickLift(page, form)
  await expect(field(form, 'email')).toHaveValue(/@/)
  await expect(field(form, 'protal')).toBeChecked()

  // The list of contacts starts with a single option and grows when the customer's people arrive.
  // `inputValue` below reads once without retrying, so the waiting has to be done before it.
  await expect(field(form, 'tocont').locator('option')).not.toHaveCount(1)
  const ofOrganisation = await field(form, 'email').inputValue()
  // Matches an option that begins with two capitalised words, that is, a person and not the
  // organisation.
  await choose(select(form, 'tocont'), /^[А-Я][а-я]+ [А-Я][а-я]+/)
  await expect(field(form, 'email')).not.toHaveValue(ofOrganisation)

  await choose(select(form, 'front'), '2')
  // Another entrance makes the chosen lift void, and the customer found through that lift must go
  // with it.
  for (const name of ['ClientID', 'ClientEmail', 'ClientPhone', 'email'])
    await expect(field(form, name)).toHaveValue('')
  // Different look-ups share this address, so the body tells them apart: the customer's gets a
  // 404, while lists of lifts and the like still reach the server.
  await page.route('**/maintenance/helper', (route) =>
    route.request().postData()?.includes('whoClient')
      ? route.fulfill({ status: 404, json: {} })
      : route.continue(),
  )
  await firstOption(page).click()
  await expect(form.locator('#elClientName')).toHaveText('Заказчик не найден')
  await expect(field(form, 'ClientID')).toHaveValue('')

  await button(form, 'Отменить').click()
  await open(page, '/maintenance/complaints')
  // The intake was cancelled, so the last sample still heads the list.
  await expect(row(page, 0)).toContainText(String(samples.at(-1)!.num))
})

test('a complaint waits for its customer and keeps a typed address; the next one has no caller', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/maintenance/complaints?action=addComplaint&rphone=79001112233')
  const form = dialog(page)
  await page.route('**/maintenance/helper', async (route) => {
    // Holds the customer's look-up until the loading notice is up, so that its reply cannot come
    // before then. Other look-ups pass at once, as `pickLift` needs their lists.
    if (route.request().postData()?.includes('whoClient')) await page.getByText('Загрузка данных').waitFor()
    await route.continue()
  })
  await pickLift(page, form)
  await field(form, 'email').fill('typed@mail.example')
  await field(form, 'complaint').fill('Шум')
  await form.getByLabel('Добавить еще').check()
  await button(form, 'Добавить').click()
  const sent = await lastFields(door, 'maintenance/complaints/add')
  // A numeric `ClientID` shows that the complaint was sent after the customer had arrived; the
  // typed address shows that the arrival did not overwrite it.
  expect(sent).toMatchObject({ email: 'typed@mail.example', ClientID: expect.stringMatching(/^\d+$/) })
  await expect(field(form, 'phone')).toHaveValue('')
  // The first request for the list came with the page, and the second must follow the saving.
  await lastFields(door, 'maintenance/complaints/list', 2)
})

test('an answer keeps its measures and its special control through saving', async ({ page, door }) => {
  await signIn(page, 'admin', `/maintenance/complaints/${complaints.unanswered.id}`)
  const form = page.locator('#FormComplaintAnswer')
  const letter = form.locator('.jodit-wysiwyg')
  await expect(letter).toBeVisible()
  await button(form, 'Начало').click()
  await correct(page, { cor_1: 'Замена' })
  await expect(letter.locator('p').last()).toHaveText(/, а именно замена$/)
  await expect(letter.locator('p').first()).toContainText('В ответ на Ваше обращение')
  await field(form, 'controlData').fill('2031-01-15')
  await correct(page, { cor_2: markup, cor_4: 'Смазка' }, 'замена')
  // A new paragraph is begun right behind the marked one. It must not inherit the mark, or it
  // would vanish with the special control further down.
  await letter.locator('.onControlData').click()
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.keyboard.type('Приписка')
  await button(form, 'Записать').click()
  await expect(page.locator('.complaint')).toContainText('Лифт на доп. контроле до 15.01.2031')

  await button(page, 'Подготовить ответ').click()
  // Several measures turn the sentence into an introduction with a numbered list behind it. The
  // empty `cor_3` leaves no gap, and the markup stays text.
  await expect(letter.locator('p.answerList + ol.answerList > li')).toHaveText(['замена', markup, 'Смазка'])
  await field(form, 'controlDataCH').uncheck()
  await expect(letter).not.toContainText('особый контроль')
  await expect(letter).toContainText('Приписка')
  // The saved measures now stand in `cor_1` to `cor_3`, 'Смазка' having moved up from `cor_4`.
  // Clearing these three leaves none, so the list goes and the sentence ends at 'а именно'.
  await correct(page, { cor_1: '', cor_2: '', cor_3: '' }, 'замена')
  await expect(letter.locator('.answerList')).toHaveText([/а именно$/])
  expect(await door.requests('maintenance/complaints/answer')).toHaveLength(1)
})

test('a paragraph typed after a marked one is plain text, also right after the answer was saved', async ({
  page,
}) => {
  await signIn(page, 'admin', `/maintenance/complaints/${complaints.unanswered.id}`)
  const form = page.locator('#FormComplaintAnswer')
  const letter = form.locator('.jodit-wysiwyg')
  await expect(letter).toBeVisible()
  await correct(page, { cor_1: 'Замена' })
  await field(form, 'controlDataCH').check()
  for (const mark of ['.answerOne', '.onControlData']) {
    await letter.locator(mark).click()
    await page.keyboard.press('End')
    await page.keyboard.press('Enter')
    await page.keyboard.type('Приписка')
  }
  // Ends switched off. Taking the marked paragraph out and putting it back must spare the two
  // typed ones.
  for (const isOn of [false, true, false]) await field(form, 'controlDataCH').setChecked(isOn)

  // The card's new data is held back so that the answer is reopened while it is still on its way;
  // `reloadCard` lets it in below.
  const reloadCard = await holdReplies(page, 'maintenance/complaints/info')
  await button(form, 'Записать').click()
  await expect(form).toHaveCount(0)
  await button(page, 'Подготовить ответ').click()
  await expect(letter.locator('p')).toHaveText([/а именно замена$/, 'Приписка', 'Приписка'])
  await reloadCard()
  await button(form, 'Кор.работы').click()
  // The typed paragraphs must not be taken for measures: only 'замена' is read back, and the
  // second field stays empty.
  for (const [name, text] of Object.entries({ cor_1: 'замена', cor_2: '' }))
    await expect(field(page.locator('#FormComplaintWorked'), name)).toHaveValue(text)
})

test('a card that answers after it was left opens nothing, and a call opens the intake', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/maintenance/complaints')
  const release = await holdReplies(page, 'maintenance/complaints/info')
  await open(page, `/maintenance/complaints/${complaints.unanswered.id}`)
  // Waits until the card has been asked for; leaving sooner would mean that there is no late reply
  // to test.
  await lastFields(door, 'maintenance/complaints/info')
  await open(page, `/intercom/complaints/${complaints.closed.id}`)
  await expect(page.locator('.status-badge')).toContainText('Жалоба закрыта: ')
  await release()

  const call = { id: 1, from: '79161112233', btn: ['newMComplaints'] }
  await door.push({ cmd: 'atsAction', action: 'incoming_call', ...call })
  await expect(page.locator('.call-notice')).toBeVisible()
  // Neither the late card nor the ringing itself may open a dialog; that takes the click below.
  await expect(dialog(page)).toHaveCount(0)
  await page.getByTitle('Новая жалоба').click()
  await expect(field(dialog(page), 'phone_o')).toHaveValue(call.from)
  await expect(page).toHaveURL(/#\/maintenance\/complaints$/)
})

test('only administrators see and load the settings', async ({ page, door }) => {
  await signIn(page, 'engineer', '/maintenance/settings')
  await expect(tab(page, 'Оборудование')).toBeVisible()
  await expect(tab(page, 'Настройки')).toBeHidden()
  // A hidden tab would not be enough: its data must not have been asked for either.
  for (const path of ['settings', 'params/stopCodes/list'])
    expect(await door.requests(`maintenance/${path}`)).toEqual([])
})

test('a stored answer is cleaned when it is edited, and keeps its pictures and marks', async ({
  page,
  door,
}) => {
  const answer =
    '<p class="answerList"><strong>Да</strong> <span class="answerOne">так</span><img src="/x.png" onerror="alert(1)"></p>'
  const body = { id: 1, info: { num: 1, answer }, btn: { end: '<em onclick="alert(1)">Конец</em>' } }
  // `times: 0` keeps this reply in force, as the card is needed again after the first saving.
  await door.reply({ path: 'maintenance/complaints/info', body, times: 0 })
  await signIn(page, 'admin', '/maintenance/complaints/1')
  const path = 'maintenance/complaints/answer'
  await button(page, 'Подготовить ответ').click()
  await expect(page.locator('.jodit-wysiwyg')).toBeVisible()
  await dialog(page).getByLabel('Новый срок ответа').fill('2031-05-06')
  await button(dialog(page), 'Записать').click()
  // Only the deadline was changed, so the stored text goes back character for character.
  expect((await lastFields(door, path)).answer).toBe(answer)

  await button(page, 'Подготовить ответ').click()
  await expect(page.locator('.jodit-wysiwyg')).toBeVisible()
  for (const name of ['Начало', 'Конец', 'Записать']) await button(dialog(page), name).click()
  // Once the text is edited, both event handlers are gone, while classes, picture and emphasis
  // remain. `btn` has just `end`, so 'Начало' adds nothing here.
  expect((await lastFields(door, path, 2)).answer).toBe(
    `${answer.replace(' onerror="alert(1)"', '')}<p><em>Конец</em></p>`,
  )
})

test('a certificate is put together by itself', async ({ page }) => {
  await signIn(page, 'admin', `/maintenance/complaints/${complaints.certificate.id}`)
  // No click on 'Кор.работы' is needed, as the form of measures is open already. Nothing is
  // entered, so the middle paragraph ends at 'а именно'.
  await button(page.locator('#FormComplaintWorked'), 'Готово').click()
  await expect(page.locator('.jodit-wysiwyg p')).toHaveText([
    /^Настоящая справка/,
    /а именно$/,
    /^Справка дана/,
  ])
})

test('a complaint is downloaded, sent, closed and returned to work', async ({ page, door }) => {
  const { id, num, email } = complaints.answered
  await signIn(page, 'admin', `/maintenance/complaints/${id}`)
  await button(page, 'Скачать').click()
  // Not awaited yet: the listener has to exist before the click, or the download could be missed.
  const file = page.waitForEvent('download')
  await page.getByRole('menuitem', { name: 'Word' }).click()
  expect((await file).suggestedFilename()).toMatch(new RegExp(String.raw`^${num} - .+\.docx$`))

  await button(page, 'Ответить по email').click()
  await button(dialog(page), 'Отправить').click()
  expect(await lastFields(door, 'maintenance/complaints/sendAnswer')).toEqual({ id: String(id), email })
  await expect(dialog(page)).toBeHidden()

  // Refuses the first attempt alone. The question stays open after it, so the second 'Да' goes
  // through without another click on 'Готово'.
  await door.reply({ path: 'maintenance/complaints/answer', body: { ok: false, mess: 'Рано закрывать' } })
  await button(page, 'Готово').click()
  await button(page, 'Да').click()
  await expect(page.getByText('Рано закрывать')).toBeVisible()
  await button(page, 'Да').click()
  await expect(page.locator('.status-badge')).toContainText('Жалоба закрыта: ')
  // The complaint just closed is still open in the samples, hence the minus one: six open samples
  // would leave 5 on the badge.
  const left = samples.filter(({ enddat }) => !enddat).length - 1
  await expect(page.locator('.badge_mt_complaints').first()).toHaveText(String(left))
  await button(page, 'Вернуть в работу').click()
  await button(page, 'Да').click()
  await expect(page.locator('.status-badge')).toHaveText('Жалоба не закрыта')

  await open(page, `/intercom/complaints/${complaints.closed.id}`)
  await expect(page.locator('.status-badge')).toContainText('Жалоба закрыта: ')
  await expect(button(page, 'Вернуть в работу')).toHaveCount(0)
  await expect(question(page)).toHaveCount(0)
})

test('what was sent just as the session ended does not look done after the sign-in', async ({
  page,
  door,
}) => {
  // Answers one coming request as if the session had ended. It is called right before the click
  // concerned, so that no other request uses it up.
  const ended = (action: string) =>
    door.reply({ path: `maintenance/complaints/${action}`, status: 401, body: {} })
  await signIn(page, 'admin', `/maintenance/complaints/${complaints.answered.id}`)
  await button(page, 'Готово').click()
  await ended('answer')
  await button(page, 'Да').click()
  await unlock(page)
  // The question comes back after the sign-in with a note that it was not carried out.
  await expect(question(page)).toContainText(/Не выполнено\s+Жалоба полностью отработана\?/)
  await button(question(page), 'ОК').click()

  await button(page, 'Ответить по email').click()
  await ended('sendAnswer')
  await button(dialog(page), 'Отправить').click()
  await unlock(page)
  await button(dialog(page), 'Отправить').click()
  await expect(dialog(page)).toBeHidden()
  // The refused request and its repetition. The dialog had stayed open, so the letter could be
  // sent again from it.
  expect(await door.requests('maintenance/complaints/sendAnswer')).toHaveLength(2)
})

test("a company's answer settings are changed", async ({ page }) => {
  await signIn(page, 'admin', '/intercom/complaints')
  await tab(page, 'Настройки').click()
  const company = page.locator('#CompSettingsList tbody tr').first()
  await company.click()
  const form = dialog(page)
  await expect(button(form, 'Скачать текущий')).toBeVisible()
  await choose(select(form, 'smtp'), 'Запрещено')
  await button(form, 'Сохранить').click()
  // A company's row has four such marks, and forbidding `smtp` turns one of them to 'Нет'.
  await expect(company.getByRole('img', { name: 'Нет' })).toHaveCount(1)
  await expect(company.getByRole('img', { name: 'Есть' })).toHaveCount(3)
})
