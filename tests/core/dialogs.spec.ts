/*
 * Tests the dialogs, questions, notices and failure alerts of the interface on a gallery page. The
 * page's own globals are called through evaluate where no button leads to the case, and held or
 * prepared answers fix the order of events. Much of it concerns stacking: what lies on top has the
 * focus, and closing a layer gives it back to what was beneath. Each test starts from a fresh
 * gallery of forms.
 */
import { place, visitGallery } from '../gallery.ts'
import { expect, holdReplies, test } from '../korvim.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

test('a dialog opens by area and id, stays when clicked beside and moves by its header', async ({ page }) => {
  const main = page.locator('#MWindow')
  // The id is given with a hash here and without one further down; both forms must work.
  await page.evaluate(`ZURizi.modal('system', '#FormAboutKorvim')`)
  const dialog = main.locator('#FormAboutKorvim')
  await expect(dialog).toBeVisible()
  await page.mouse.click(5, 400)
  await expect(dialog).toBeVisible()

  const header = dialog.locator('.modal-header')
  const before = (await header.boundingBox())!
  // The pointer takes the header 40 px from its left edge and is released at 140, so the dialog
  // must have moved by 100. The steps produce the moves in between that a drag is made of.
  await header.hover({ position: { x: 40, y: 10 } })
  await page.mouse.down()
  await page.mouse.move(before.x + 140, before.y + 60, { steps: 4 })
  await page.mouse.up()
  await expect.poll(async () => Math.round((await header.boundingBox())!.x - before.x)).toBe(100)

  // Hiding and opening run in one go, so the new form arrives while the old one is still being put
  // away.
  await page.evaluate(`ZURizi.modalF.hide(); ZURizi.modal('system', 'FormAddComment')`)
  await expect(main.locator('#FormAddComment')).toBeVisible()
  // MWindow is taken by the comment form, so the form opened from it lands in MDWindow.
  await page.evaluate(`ZURizi.modal('auth', 'FormAuthETP', undefined, false, 'MWindow')`)
  await expect(page.locator('#MDWindow #FormAuthETP')).toBeVisible()
})

test('a record is loaded, changed and saved, and its list shows it', async ({ page, door }) => {
  await page.getByRole('button', { name: 'Открыть' }).click()
  const dialog = page.getByRole('dialog', { name: 'Редактирование записи' })
  const title = dialog.getByLabel('Наименование документа')
  // The record must have arrived before the title is changed, or its loading could overwrite the
  // new text.
  await expect(title).not.toHaveValue('')
  await expect(dialog.getByLabel('Дата выполнения')).toBeVisible()
  await expect(dialog.getByLabel('Добавить еще')).toHaveCount(0)
  await title.fill('Журнал лифтёра')

  await dialog.getByRole('button', { name: 'Сохранить' }).click()
  await expect(dialog).toBeHidden()
  await expect(page.locator('#GalleryList')).toHaveText('Журнал лифтёра')
  const [saved] = await door.requests('samples/records/edit')
  expect(saved?.fields).toMatchObject({ id: '7', title: 'Журнал лифтёра' })
})

test('the toast of one save is not in the way of the next, nor a wait out of sight', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 640 })
  const dialog = page.getByRole('dialog', { name: 'Редактирование записи' })
  const save = dialog.getByRole('button', { name: 'Сохранить' })
  // In the second round the first toast is still up, and Playwright clicks only what is not
  // covered, so a toast over a button would fail the click.
  for (const _ of [1, 2]) {
    await page.getByRole('button', { name: 'Открыть' }).click()
    await expect(dialog.getByLabel('Наименование документа')).not.toHaveValue('')
    await save.click()
    await expect(dialog).toBeHidden()
  }
  await expect(page.locator('.toast-notice')).toHaveCount(2)

  await place(page, '<div id="Long" style="height: 5000px"><p>Строки</p></div>')
  // The block is 5000 px high in a window of 640, so a message centred in it would be out of
  // sight. It must also stay in view after the scroll.
  await page.evaluate(`blockUI(document.getElementById('Long'))`)
  const message = page.getByText('Пожалуйста, подождите...')
  await expect(message).toBeInViewport()
  await page.mouse.wheel(0, 3000)
  await expect(message).toBeInViewport()
})

test('another new record follows when asked for', async ({ page, door }) => {
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Новая запись' })
  const title = dialog.getByLabel('Наименование документа')
  await title.fill('Первый')
  await dialog.getByLabel('Добавить еще').check()
  await title.press('Enter')
  await expect(title).toHaveValue('')
  await expect(dialog.getByLabel('Дата выполнения')).toHaveCount(0)
  // The box for another record is not ticked again, and this Enter closes the dialog: the choice
  // holds for one save.
  await title.fill('Второй')
  await title.press('Enter')
  await expect(dialog).toBeHidden()
  await expect(page.locator('#GalleryList')).toHaveText('Второй, Первый')
  expect(await door.requests('samples/records/add')).toHaveLength(2)
})

test('a record that comes late or not at all touches no other dialog', async ({ page, door }) => {
  const path = 'samples/records/info'
  await door.reply({ path, body: { res: { id: 7, title: 'Поздняя' } } })
  // The record is held until its dialog has been closed and another opened with text in the same
  // field, which the late answer must not touch.
  const arrive = await holdReplies(page, path)
  await page.getByRole('button', { name: 'Открыть' }).click()
  await expect(page.getByRole('dialog')).toContainText('Пожалуйста, подождите...')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const title = page.getByLabel('Наименование документа')
  await title.fill('Новая')
  await arrive()
  await expect(title).toHaveValue('Новая')
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить' }).click()

  // An answer without res counts as not found: the alert is shown and no empty form stays behind.
  await door.reply({ path, body: {} })
  await page.getByRole('button', { name: 'Открыть' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('Информация не найдена')
  await expect(page.locator('#MWindow')).toBeHidden()
})

test('a question with fields stays open until its answer is checked and the server takes it', async ({
  page,
  door,
}) => {
  const path = 'gallery/requests/cancel'
  await page.getByRole('button', { name: 'Вопрос' }).click()
  const question = page.getByRole('alertdialog', { name: 'Отменить заявку?' })
  const confirm = question.getByRole('button', { name: 'Отменить заявку' })
  await confirm.click()
  await expect(question.getByRole('alert')).toHaveText('Укажите причину')

  // Typed without a click, so the failed check must have put the focus into the reason field.
  await page.keyboard.type('Дубль')
  await question.getByLabel('Частичка').check()
  // An error inside an ordinary answer keeps the question open with its fields, and the next press
  // sends the same values again.
  await door.reply({ path, body: { error: 1, mess: 'Заявка уже в работе' } })
  await confirm.click()
  await expect(question.getByRole('alert')).toHaveText('Заявка уже в работе')
  await door.reply({ path, body: { ok: true } })
  await confirm.click()
  await expect(page.locator('#GalleryList')).toHaveText('Отменена')
  const sent = { id: '7', reason: 'Дубль', kind: '2', uid: '101' }
  // Two requests for three presses: the one without a reason was stopped in the page.
  expect((await door.requests(path)).map(({ fields }) => fields)).toEqual([sent, sent])

  await page.getByRole('button', { name: 'Вопрос' }).click()
  await page.keyboard.press('Escape')
  await expect(page.locator('#GalleryList')).toHaveText('Оставлена')
})

test('locked presets outlast the rules of the form and are sent; the opener hears of the save', async ({
  page,
  door,
}) => {
  const path = 'gallery/requests/add'
  await door.reply({ path, body: { ok: true, id: 12 } })
  await door.reply({ path: 'gallery/requests/helper', body: { items: [] }, times: 0 })
  await page.getByRole('button', { name: 'Для заказчика' }).click()
  await page.getByLabel('Тип').click()
  await page.getByRole('option', { name: 'Полное' }).click()
  // Choosing the type reruns the form's rules, which must leave the preset locked. Browsers leave
  // disabled fields out of a submitted form, yet cid has to be among the fields sent.
  await expect(page.getByLabel('Заказчик')).toBeDisabled()
  await expect(page.getByLabel('Заказчик')).toHaveValue('ТСЖ Маяк')
  await page.getByLabel('Подъезд').press('Enter')
  await expect(page.locator('#GalleryList')).toHaveText('Заявка 12')
  expect((await door.requests(path))[0]?.fields).toMatchObject({ tp: '3', cid: '4', source: 'card' })
})

test('a held Enter saves one record', async ({ page, door }) => {
  await page.goto('/#/registers/qmsdocs')
  await page.getByRole('button', { name: 'Добавить документ' }).click()
  const title = page.getByRole('dialog').getByLabel('Наименование документа')
  await page.getByLabel('Добавить еще').check()
  await title.fill('Инструкция')
  await page.keyboard.down('Enter')
  await expect(title).toHaveValue('')
  // A second down without an up in between is a key repeat. The form has just been cleared for
  // another record, and the repeat must not send that one.
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await page.getByRole('button', { name: 'Отменить' }).click()
  expect(await door.requests('registers/qmsdocs/add')).toHaveLength(1)
})

test('a dialog starts at its top, and the focus follows it and comes back', async ({ page }) => {
  // The low window makes the dialogs scroll.
  await page.setViewportSize({ width: 1280, height: 200 })
  const main = page.locator('#MWindow')
  const opener = page.locator('.header-back')
  // Buttons are disabled like this while their request is running.
  await opener.focus()
  // The opener no longer has the focus when the dialog opens, but it must still get it back at the
  // end.
  await opener.blur()
  await page.evaluate(`ZURizi.modal('system', 'FormAddComment')`)
  await expect(main.locator('#FormAddComment')).toBeVisible()
  await main.evaluate((container) => container.scrollTo(0, 40))
  // The scroll position belongs to the form: the next one starts at 0, and 40 returns with the
  // first when the second is closed.
  await expect(main).toHaveJSProperty('scrollTop', 40)

  await page.evaluate(`ZURizi.modal('system', 'FormAboutKorvim')`)
  await expect(main.locator('#FormAboutKorvim')).toBeVisible()
  await expect(main).toHaveJSProperty('scrollTop', 0)
  await expect(main).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(main.locator('#FormAddComment')).toBeVisible()
  await expect(main).toHaveJSProperty('scrollTop', 40)
  await page.keyboard.press('Escape')
  await expect(opener).toBeFocused()
})

test('a covered field gets the focus only once nothing covers it, whatever closes first', async ({
  page,
  door,
}) => {
  const opener = page.getByRole('button', { name: 'Отчет' })
  const title = page.getByLabel('Наименование документа')
  const reason = page.getByLabel('Причина')
  const stay = page.getByRole('button', { name: 'Остаться' })
  // The button lies under a dialog, where an ordinary click would be refused, so the event is sent
  // to it directly.
  const ask = () => page.getByRole('button', { name: 'Вопрос' }).dispatchEvent('click')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect(title).toBeFocused()
  await page.evaluate(() => window.ShowMess({ div: 'Звонок' }))
  const notice = page.locator('.notice .noty_close')
  await notice.focus()
  await ask()
  // The notice had the focus when the question opened, but closing the question leads back to the
  // form.
  await page.keyboard.press('Escape')
  await expect(title).toBeFocused()
  await ask()
  await reason.fill('Ошибка')
  // Escape on a question with changed fields brings up a second one, whose stay button takes the
  // focus.
  await reason.press('Escape')
  await expect(stay).toBeFocused()
  for (const covered of [title, opener]) {
    // Focus is first moved to the notice, otherwise the stay button would hold it already and the
    // check would prove nothing.
    await notice.focus()
    await covered.focus()
    await expect(stay).toBeFocused()
  }
  // With its button disabled the top question has nothing there to take the focus, and the covered
  // field must still not receive it.
  await stay.evaluate((button: HTMLButtonElement) => {
    button.disabled = true
    document.querySelector<HTMLElement>('#MWindow [name=title]')!.focus()
  })
  await expect(title).not.toBeFocused()
  await page.keyboard.press('Escape')
  await expect(reason).toBeFocused()

  await door.reply({ path: 'gallery/requests/cancel', body: {} })
  // The cancelling is held so that another failure can be shown over the question. When the answer
  // comes, the lower layer closes first and the failure stays.
  const cancelled = await holdReplies(page, 'gallery/requests/cancel')
  await door.reply({ path: 'gallery/other', status: 500, body: { title: 'Сбой' } })
  await page.getByRole('button', { name: 'Отменить заявку' }).click()
  await page.evaluate(`void ZURizi.post('gallery/other')`)
  const failure = page.getByRole('alertdialog', { name: 'Сбой' })
  await expect(failure).toBeVisible()
  await cancelled()
  await expect(reason).toBeHidden()
  await ask()
  await reason.click()
  // Escape closes the untouched question and Enter the failure below it; the form's field gets the
  // focus once both are gone.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Enter')
  await expect(title).toBeFocused()
  await title.press('Escape')
  await expect(opener).toBeFocused()
})

test('a form that has come over questions can ask its own', async ({ page }) => {
  const title = page.getByLabel('Наименование документа')
  const reason = page.getByLabel('Причина')
  const stay = page.getByRole('button', { name: 'Остаться' })
  const press = (name: string) =>
    page.getByRole('button', { name, exact: true }).first().dispatchEvent('click')
  await press('Вопрос')
  await reason.fill('Дубль')
  await reason.press('Escape')
  await expect(stay).toBeFocused()
  // The form opens over a question and its confirmation, and its own unsaved text then calls for a
  // second confirmation, hence the count of 2.
  await press('Добавить')
  await title.fill('Акт')
  await title.press('Escape')
  await expect(stay).toHaveCount(2)
  await stay.last().click()
  await press('Вопрос')
  await reason.click()
  await page.keyboard.press('Escape')
  await expect(title).toBeFocused()
  // Nothing is clicked before typing: the letter lands after Акт, so both the focus and the caret
  // have come back.
  await page.keyboard.type('ы')
  await expect(title).toHaveValue('Акты')
})

// The number tells how many alerts with this failure lie below the form: 1 when it was shown, 0
// when an earlier failure is still in front and it waits behind.
for (const [state, below] of [
  ['was told', 1],
  ['waits its turn', 0],
] as const)
  test(`a failure that ${state} below a form is told again over it`, async ({ page, door }) => {
    await door.reply({ path: 'gallery/other', status: 500, body: { title: 'База занята' }, times: 0 })
    await door.reply({ path: 'gallery/first', status: 500, body: { title: 'Прежний' } })
    const failure = page.getByRole('alertdialog').filter({ hasText: 'База занята' })
    const title = page.getByLabel('Наименование документа')
    const fail = async (path: string) => {
      // The wait starts before the request. The post itself is not awaited in the page; finished
      // makes sure that its answer has arrived in full.
      const answered = page.waitForResponse(`**/${path}`)
      await page.evaluate(`void ZURizi.post('${path}')`)
      await (await answered).finished()
    }
    for (const path of below ? ['gallery/other'] : ['gallery/first', 'gallery/other']) {
      await fail(path)
      // In the second case the text is still Прежний after both failures, as the later one is
      // queued and not stacked.
      await expect(page.getByRole('alertdialog')).toContainText(below ? 'База занята' : 'Прежний')
    }
    await page.getByRole('button', { name: 'Добавить', exact: true }).dispatchEvent('click')
    await expect(title).toBeFocused()
    await fail('gallery/other')
    // The repeat adds one over the form, giving 2 or 1, and Enter takes that one away without
    // touching what lies below.
    await expect(failure).toHaveCount(below + 1)
    await page.keyboard.press('Enter')
    await expect(failure).toHaveCount(below)
    await expect(title).toBeFocused()
  })
