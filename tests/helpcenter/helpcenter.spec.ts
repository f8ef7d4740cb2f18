/*
 * Walks through the help center as an admin: the category tree, the page lists, the article editor
 * and the device lists. Most tests act on the page, wait for a visible result and then compare the
 * fields of the last request with what was entered. Replies set through door or held back with
 * holdReplies create the cases a normal run would not show, such as a failed reload, a late answer
 * or a refused field. They are set just before the action they are meant for, because an earlier
 * request to the same path could use them up.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row } from '../locators.ts'

const category = (page: Page, title: string) => page.locator('.help-category-title', { hasText: title })
const handle = (page: Page, title: string) => button(page, `Переместить: ${title}`)
/**
 * The form has more than one submit button, so callers pick the first or the last.
 */
const saveButtons = (page: Page) => page.locator('#EditHCPage [type=submit]')

test('categories are moved by pointer and keys, and the nested order is saved', async ({ page, door }) => {
  await signIn(page, 'admin', '/helpcenter/knowbase')
  const remember = button(page, 'Запомнить положение')
  await expect(category(page, 'Начало работы')).toHaveText(/Начало работы\s+2/)
  // An empty category shows no badge at all, not a zero.
  await expect(category(page, 'Диспетчерская').locator('.badge')).toHaveCount(0)
  // The first category cannot go higher, so this key press changes nothing and the button for
  // saving the order must not appear.
  await handle(page, 'Начало работы').press('ArrowUp')
  await expect(remember).toBeHidden()

  await handle(page, 'Диспетчерская').hover()
  await page.mouse.down()
  const top = (await handle(page, 'Начало работы').boundingBox())!
  // The list shifts under the pointer while dragging, so one movement may not land. The whole
  // approach, from 9 to 4 pixels below the top of the handle, is repeated until category 5 comes
  // first. The 300 ms limit keeps a failed attempt short.
  await expect(async () => {
    await page.mouse.move(top.x + 10, top.y + 9, { steps: 8 })
    await page.mouse.move(top.x + 10, top.y + 4, { steps: 2 })
    await expect(page.locator('.help-tree li').first()).toHaveAttribute('data-id', '5', { timeout: 300 })
  }).toPass()
  await page.mouse.up()
  await expect(remember).toBeVisible()
  await handle(page, 'Начало работы').press('ArrowRight')
  await handle(page, 'Заявки').press('ArrowDown')
  // This key goes to whatever has focus, so it works only if the moved handle kept the focus after
  // the previous move.
  await page.keyboard.press('ArrowLeft')
  await remember.click()
  // The nesting is spelled out in the field names: category 1 is the first child of 5, and 5 is
  // the first root. toEqual also rules out extra fields, so a category sent twice would fail here.
  expect(await lastFields(door, 'helpcenter/knowbase/cat/order')).toEqual({
    'p[0][id]': '5',
    'p[0][children][0][id]': '1',
    'p[1][id]': '2',
    'p[1][children][0][id]': '4',
    'p[2][id]': '3',
  })
  await expect(remember).toBeHidden()
  // The reload shows that the nesting came back from the server and was not just left on screen.
  await page.reload()
  await expect(page.locator('[data-id="5"] [data-id="1"]')).toBeVisible()
})

test('a saved category reloads its tree, and only a tree that loaded posts its order', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/helpcenter/faq')
  await button(page, 'Создайте новую').click()
  await dialog(page).getByLabel('Название').fill('Обмен <b>данными</b>')
  await choose(dialog(page).getByRole('combobox', { name: 'Родительская категория' }), 'Оплата')
  await button(dialog(page), 'Добавить').click()
  await expect(category(page, 'Обмен <b>данными</b>')).toBeVisible()
  // A parent category contains its child's text too, so several elements match. The last one in
  // document order is the innermost, the new category itself.
  const id = await page.locator('.help-category', { hasText: 'Обмен' }).last().getAttribute('data-id')
  expect(await lastFields(door, 'helpcenter/faq/cat/order')).toMatchObject({ 'p[2][children][0][id]': id })

  await button(page, 'Редактировать: Оплата').click()
  await expect(dialog(page).getByLabel('Название')).toHaveValue('Оплата')
  // The category itself is saved, but reloading the tree fails. The order count must stay at the
  // one request made by the adding above, since an order built from a tree that did not load would
  // be wrong.
  await door.reply({ path: 'helpcenter/faq/cat/list', status: 500 })
  await button(dialog(page), 'Сохранить').click()
  await expect(page.getByText('Не удалось загрузить категории')).toBeVisible()
  await expect(question(page)).toBeVisible()
  expect(await door.requests('helpcenter/faq/cat/order')).toHaveLength(1)
})

test('an order leaves a category under a parent that was not listed', async ({ page, door }) => {
  const res = [
    { id: 1, title: 'Первая', parent: 0 },
    { id: 3, title: 'Вложенная', parent: 2 },
    { id: 5, title: 'Последняя', parent: '' },
  ]
  await door.reply({ path: 'helpcenter/knowbase/cat/list', body: { res } })
  await signIn(page, 'admin', '/helpcenter/knowbase')
  await handle(page, 'Последняя').press('ArrowUp')
  await page.keyboard.press('ArrowUp')
  await button(page, 'Запомнить положение').click()
  expect(await lastFields(door, 'helpcenter/knowbase/cat/order')).toEqual({
    'p[0][id]': '5',
    'p[1][id]': '1',
  })
})

test('only the pages of the category chosen last are shown', async ({ page }) => {
  await signIn(page, 'admin', '/helpcenter/knowbase')
  // Only the first page list is held back. The second category is answered and drawn first, then
  // the older reply is released, and it must not replace the empty list.
  const arrive = await holdReplies(page, 'page/list', { times: 1 })
  await category(page, 'Начало работы').click()
  await category(page, 'Диспетчерская').click()
  await expect(page.getByText('Эта категория еще пустая')).toBeVisible()
  await arrive()
  await expect(page.locator('#TabPageList-knowbase')).toContainText('Статьи (0)')
})

test('a question is written, found in its category and changed', async ({ page, door }) => {
  await signIn(page, 'admin', '/helpcenter/faq')
  // No category is chosen yet, so the button must explain that instead of opening the editor.
  await button(page, 'Вопрос/Ответ').click()
  await expect(question(page)).toContainText('Не выбрана категория')
  await page.keyboard.press('Escape')
  await category(page, 'Оплата').click()
  await button(page, 'Создать вопрос & ответ').click()
  const body = page.locator('.jodit-wysiwyg')
  await expect(body).toHaveText('Напишите ответ')
  // The category clicked in the tree becomes the parent of the new question, and the same 3 is
  // expected again in the saved fields.
  await expect(page.locator('#ParentCat')).toHaveValue('3')
  await body.fill('По счёту')
  // The trailing comma only ends the tag: the request below carries the word without it.
  await page.getByLabel('Теги').fill('счёт,')
  await saveButtons(page).first().click()
  await expect(question(page)).toContainText('Укажите заголовок')
  await page.keyboard.press('Escape')
  await page.getByPlaceholder('Вопрос *').fill('Как оплатить?')
  await page.locator('.jodit-toolbar-button_save button').click()

  await expect(page.locator('#TabPageList-faq')).toContainText(
    /Как оплатить\?.*, \d\d\.\d\d\.\d{4} в \d\d:\d\d/s,
  )
  await page.getByRole('link', { name: 'Как оплатить?' }).click()
  await expect(body).toHaveText('По счёту')
  await page.getByText('Параметры страницы').click()
  await saveButtons(page).last().click()
  expect(await lastFields(door, 'helpcenter/faq/page/edit')).toMatchObject({
    id: page.url().split('/').at(-1),
    parent: '3',
    tags: 'счёт',
  })
  await expect(body).toBeVisible()
  // The text is saved straight from the source view, without switching back, so the save has to
  // take what was typed there.
  await page.locator('.jodit-toolbar-button_source button').click()
  await page.locator('.jodit-source__mirror').fill('<p>Картой</p>')
  await page.locator('.jodit-toolbar-button_save button').click()
  expect(await lastFields(door, 'helpcenter/faq/page/edit', 2)).toMatchObject({ html: '<p>Картой</p>' })

  // The answer is a success without a record. The page must say that nothing was found and offer
  // no save button, or an empty form could be saved over that id.
  await door.reply({ path: 'helpcenter/faq/page/info', body: { ok: true } })
  await open(page, '/helpcenter/faq/page/1')
  await expect(question(page)).toContainText('Запись не найдена')
  await expect(saveButtons(page)).toHaveCount(0)
  await page.keyboard.press('Escape')
  await open(page, '/helpcenter/faq/page/none')
  await expect(question(page)).toBeVisible()
  await expect(saveButtons(page)).toHaveCount(0)
})

test('an article waits for its picture and tells of a refused one; file names bring no markup', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/helpcenter/knowbase/page/1')
  const pictures = page.locator('.jodit-wysiwyg img')
  const pictureButton = page.locator('.jodit-toolbar-button_image button').first()
  // A real 40 by 40 PNG, so that a naturalWidth of 40 later shows the uploaded picture was
  // actually loaded and not merely linked.
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } })
  const upload = async () => {
    await pictureButton.click()
    await page
      .locator('.jodit-popup [type=file]')
      .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer })
  }
  const browse = async () => {
    await pictureButton.click()
    await page.locator('.jodit-popup .jodit-tabs__button').nth(1).click()
  }

  await door.reply({ path: 'helpcenter/files', body: { error: 1, mess: 'Файл слишком велик' } })
  await upload()
  await expect(question(page)).toContainText('Файл слишком велик')
  await button(question(page), 'ОК').click()

  const saving = page.locator('#EditHCPage.is-waiting')
  // The upload is held until the form is marked as waiting, so saving is pressed while the picture
  // is still on its way. If saving did not wait, that mark would never appear and the upload would
  // not go on.
  await page.route(/fileUpload/, (route) => saving.waitFor().then(() => route.continue()), { times: 1 })
  await upload()
  await saveButtons(page).last().click()
  expect((await lastFields(door, 'helpcenter/knowbase/page/edit')).html).toMatch(/<img.*логин|логин.*<img/s)
  await expect(pictures).toHaveJSProperty('naturalWidth', 40)
  const [request] = await door.requests('helpcenter/files')
  expect(request).toMatchObject({ query: { action: 'fileUpload' }, headers: { uid: '1' } })

  const listed = page.locator('.jodit-file-browser-files__item')
  await browse()
  await listed.dblclick()
  await expect(pictures).toHaveCount(2)
  await expect(pictures.last()).toHaveJSProperty('naturalWidth', 40)

  // Inserted as HTML, this name would close the surrounding attribute and tag and create an
  // element with the class injected. Shown as text, it creates none.
  const markup = '"><b class="injected">x</b>'
  const files = [{ file: `${markup}.pdf` }, { file: 'plain.pdf' }]
  const sources = [{ name: 'default', baseurl: '/', path: '', folders: [markup, 'Акты'], files }]
  await door.reply({ path: 'helpcenter/files', body: { success: true, data: { sources } }, times: 0 })
  await page.locator('.jodit-toolbar-button_file button').first().click()
  await page.locator('.jodit-popup .jodit-tabs__button').nth(1).click()
  // The ordinary file and folder are awaited first. Without them, finding no injected element
  // could just mean that nothing had been drawn yet.
  await expect(listed).toContainText(['plain.pdf'])
  await expect(page.getByText('Акты', { exact: true })).toBeVisible()
  await expect(page.locator('.injected')).toHaveCount(0)
})

test('a long article keeps its toolbars in sight, and a refused field is unfolded', async ({
  page,
  door,
}) => {
  // A narrow window and 80 paragraphs make the article much taller than the screen, so clicking
  // paragraph 51 scrolls far from where the toolbar started.
  await page.setViewportSize({ width: 390, height: 800 })
  const res = { id: 1, title: 'Длинная', html: '<p>Строка</p>'.repeat(80) }
  await door.reply({ path: 'helpcenter/knowbase/page/info', body: { res }, times: 0 })
  await signIn(page, 'admin', '/helpcenter/knowbase/page/1')
  await page.getByText('Параметры страницы').click()
  await page.locator('.jodit-wysiwyg p').nth(50).click()
  const save = page.locator('.jodit-toolbar-button_save button')
  await expect(save).toBeInViewport()
  await page.keyboard.press('Shift+Home')
  await page.locator('.jodit-popup .jodit-toolbar-button_bold button').click()
  await expect(page.locator('.jodit-wysiwyg strong')).toHaveText('Строка')

  // The refusal names its field by element id. That field belongs to the page parameters toggled
  // above, so a visible message means the section was opened for it.
  const refusal = { error: 1, item: { id: 'EditHCPage-url', mess: 'Адрес занят' } }
  await door.reply({ path: 'helpcenter/knowbase/page/edit', body: refusal })
  await save.click()
  await expect(page.getByText('Адрес занят')).toBeVisible()
})

test('a device with any status opens as hidden, and its box says whether it stays so', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/helpcenter/lists/')
  await cell(page, 'АП50Б', 'pname').click()
  await expect(dialog(page).getByLabel('Скрыт')).toBeChecked()
  await dialog(page).getByLabel('Название автомата').fill('АП50Б-3МТ')
  await button(dialog(page), 'Сохранить').click()
  expect(await lastFields(door, 'helpcenter/lists/pd/edit')).toMatchObject({ status: '1' })
  await expect(row(page, 'АП50Б-3МТ')).toBeVisible()

  await cell(page, 'АП50Б', 'pname').click()
  await expect(dialog(page).getByLabel('Скрыт')).toBeChecked()
  await dialog(page).getByLabel('Скрыт').uncheck()
  await button(dialog(page), 'Сохранить').click()
  // An unticked box sends no status at all, not a zero, so the absence of the field is what has to
  // be checked.
  expect(await lastFields(door, 'helpcenter/lists/pd/edit', 2)).not.toHaveProperty('status')
  await expect(row(page, 'АП50Б').getByLabel('Проверенный')).toBeVisible()

  // The certificates belong to another tab and must not be requested before it is opened.
  expect(await door.requests('helpcenter/lists/certs/list')).toEqual([])
  await page.getByRole('tab', { name: 'Сертификаты соответствия' }).click()
  await expect(row(page, 0)).toContainText('ЕАЭС')
})

test('an article keeps what its editor can’t show until its text is edited', async ({ page, door }) => {
  const html =
    '<h2 id="start">Начало</h2><p><i class="fas fa-star"></i> <a href="tg://resolve?domain=lift">Чат</a></p><iframe src="/film"></iframe>'
  const res = { id: 1, title: 'С видео', html }
  await door.reply({ path: 'helpcenter/knowbase/page/info', body: { res }, times: 0 })
  await signIn(page, 'admin', '/helpcenter/knowbase/page/1')
  await expect(page.getByRole('alert')).toContainText(
    'видео и другие вставки, метки для ссылок внутри текста, адреса некоторых ссылок',
  )
  const text = page.locator('.jodit-wysiwyg')
  // Clicking into the text and moving the caret is not an edit. With only the title changed, the
  // stored html must go back character for character, including the iframe the editor cannot show.
  await text.getByText('Чат').click()
  await page.keyboard.press('ArrowRight')
  await page.getByPlaceholder('Заголовок').fill('С фильмом')
  await saveButtons(page).first().click()
  expect(await lastFields(door, 'helpcenter/knowbase/page/edit')).toMatchObject({ title: 'С фильмом', html })

  await text.getByText('Начало').click()
  await page.keyboard.press('End')
  // One typed character makes it an edit, so now the html comes from the editor. The icon must
  // survive even then.
  await page.keyboard.type('!')
  await saveButtons(page).first().click()
  const edited = await lastFields(door, 'helpcenter/knowbase/page/edit', 2)
  expect(edited.html).toContain('Начало!')
  expect(edited.html).toContain('fa-star')
})
