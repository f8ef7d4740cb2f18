/*
 * Checks the life of a dialog on the gallery's forms page: opening, dragging, loading a record,
 * saving it, and adding several in a row. Each test starts from a fresh sign-in and drives either
 * the buttons of that page or the ZURizi global. Results are read from the GalleryList output and
 * from the requests kept by the door. A delayed or empty reply stands for a record that is late or
 * missing.
 */
import { visitGallery } from './gallery.ts'
import { expect, test } from './korvim.ts'

test.beforeEach(({ page }) => visitGallery(page, 'forms'))

test('a dialog opens by area and id, stays when clicked beside and moves by its header', async ({ page }) => {
  const main = page.locator('#MWindow')
  // The id is accepted with a leading # here and without one further down.
  await page.evaluate(`ZURizi.modal('system', '#FormAboutKorvim')`)
  const dialog = main.locator('#FormAboutKorvim')
  await expect(dialog).toBeVisible()
  await page.mouse.click(5, 400)
  await expect(dialog).toBeVisible()

  const header = dialog.locator('.modal-header')
  // The box is measured before the drag. The pointer grabs the header 40 pixels from its left edge
  // and is released 140 pixels from the old edge, so the dialog must have moved by 100.
  const before = (await header.boundingBox())!
  await header.hover({ position: { x: 40, y: 10 } })
  await page.mouse.down()
  await page.mouse.move(before.x + 140, before.y + 60, { steps: 4 })
  await page.mouse.up()
  await expect.poll(async () => Math.round((await header.boundingBox())!.x - before.x)).toBe(100)

  await page.evaluate(`ZURizi.modalF.hide(); ZURizi.modal('system', 'FormAddComment')`)
  await expect(main.locator('#FormAddComment')).toBeVisible()
  // This dialog must land in MDWindow although MWindow is passed as the last argument.
  await page.evaluate(`ZURizi.modal('auth', 'FormAuthETP', undefined, false, 'MWindow')`)
  await expect(page.locator('#MDWindow #FormAuthETP')).toBeVisible()
})

test('a record is loaded, changed and saved, and its list shows it', async ({ page, door }) => {
  await page.getByRole('button', { name: 'Открыть' }).click()
  const dialog = page.getByRole('dialog', { name: 'Редактирование записи' })
  const title = dialog.getByLabel('Наименование документа')
  await expect(title).not.toHaveValue('')
  await expect(dialog.getByLabel('Дата выполнения')).toBeVisible()
  await expect(dialog.getByLabel('Добавить еще')).toHaveCount(0)
  await title.fill('Журнал лифтёра')
  // Escape must neither close a form with changes nor undo them.
  await page.keyboard.press('Escape')
  await expect(title).toHaveValue('Журнал лифтёра')

  await dialog.getByRole('button', { name: 'Сохранить' }).click()
  await expect(dialog).toBeHidden()
  await expect(page.locator('#GalleryList')).toHaveText('Журнал лифтёра')
  const [saved] = await door.requests('registers/quality_records/edit')
  expect(saved?.fields).toMatchObject({ id: '7', title: 'Журнал лифтёра' })
})

test('another new record follows when asked for', async ({ page, door }) => {
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Новая запись' })
  const title = dialog.getByLabel('Наименование документа')
  await title.fill('Первый')
  await dialog.getByLabel('Добавить еще').check()
  // Enter submits the form. With the box ticked an empty form follows, but the tick isn't carried
  // over, so the second Enter closes the dialog. The list puts the newest record first.
  await title.press('Enter')
  await expect(title).toHaveValue('')
  await expect(dialog.getByLabel('Дата выполнения')).toHaveCount(0)
  await title.fill('Второй')
  await title.press('Enter')
  await expect(dialog).toBeHidden()
  await expect(page.locator('#GalleryList')).toHaveText('Второй, Первый')
  expect(await door.requests('registers/quality_records/add')).toHaveLength(2)
})

test('a record that comes late or not at all touches no other dialog', async ({ page, door }) => {
  const path = 'registers/quality_records/info'
  await door.reply({ path, body: { res: { id: 7, title: 'Поздняя' } }, delay: 600 })
  await page.getByRole('button', { name: 'Открыть' }).click()
  await expect(page.getByRole('dialog')).toContainText('Пожалуйста, подождите...')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  const title = page.getByLabel('Наименование документа')
  await title.fill('Новая')
  // Nothing visible marks the late reply, so a fixed wait is used: 800 ms outlasts the 600 ms
  // delay, and the typed title must survive.
  await page.waitForTimeout(800)
  await expect(title).toHaveValue('Новая')
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить' }).click()

  // A reply without a record brings an alert, and the form's window stays hidden.
  await door.reply({ path, body: {} })
  await page.getByRole('button', { name: 'Открыть' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('Информация не найдена')
  await expect(page.locator('#MWindow')).toBeHidden()
})
