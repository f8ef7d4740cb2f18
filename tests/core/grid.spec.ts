import { readFileSync } from 'node:fs'
import { inflateRawSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { type Door, expect, test } from '../korvim.ts'
import { cell } from '../locators.ts'

const list = 'samples/lifts/list'
const count = (page: Page) => page.locator('.TabRowCount')

async function openLifts(page: Page) {
  await addGalleryPage(page, 'plain', { path: '/gallery/record/:id' })
  await visitGallery(page, 'grid')
  await expect(cell(page, 0, 'city')).toHaveText(/./)
}

test('a list asks for its first block, and says how many records there are', async ({ page, door }) => {
  await openLifts(page)
  await expect(page.locator('#btn-top-panel-SampleLifts + #SampleLifts')).toBeVisible()
  await expect(count(page)).toHaveText('5000')
  const requests = await door.requests(list)
  expect(requests).toHaveLength(1)
  expect(requests[0]?.fields).toMatchObject({ startRow: '0', endRow: '500', pivotMode: 'false' })
  expect(requests[0]?.fields).toMatchObject({ 'sortModel[0][colId]': 'id', 'sortModel[0][sort]': 'desc' })
})

test('five quick letters make one request, and an emptied field sends none of them', async ({
  page,
  door,
}) => {
  await openLifts(page)
  const search = page.locator('#TGlobalSearch_SampleLifts')
  await search.pressSequentially('Химки', { delay: 40 })
  await expect(count(page)).toHaveText(/^\d+ из 5000$/)
  const searches = async () => (await door.requests(list)).map(({ fields }) => fields._GlobalSearch)
  expect(await searches()).toEqual([undefined, 'Химки'])

  await search.fill('')
  await expect(count(page)).toHaveText('5000')
  expect(await searches()).toEqual([undefined, 'Химки', undefined])
})

test('a filter over codes sends what is ticked, keeps unknown values, and with nothing ticked asks nothing', async ({
  page,
  door,
}) => {
  await openLifts(page)
  await page.evaluate(() =>
    window.JT.SampleLifts?.tab.api.setFilterModel({ tp: { filterType: 'set', values: ['4', '77'] } }),
  )
  await expect(count(page)).toHaveText(/ из 5000$/)
  const sent = (await door.requests(list)).at(-1)?.fields
  expect(sent).toMatchObject({
    'filterModel[tp][filterType]': 'set',
    'filterModel[tp][values][]': ['4', '77'],
  })

  await page.getByRole('button', { name: 'Фильтр: Тип оценки' }).click()
  const choices = page.locator('.grid-set-filter')
  await expect(choices.getByRole('checkbox', { name: '77' })).toBeChecked()
  const before = (await door.requests(list)).length
  await choices.getByRole('checkbox', { name: 'Обследование' }).uncheck()
  await choices.getByRole('checkbox', { name: '77' }).uncheck()
  await expect(count(page)).toHaveText('0 из 5000')
  await expect(page.locator('span', { hasText: 'Нет записей' })).toBeVisible()
  expect((await door.requests(list)).length).toBeLessThanOrEqual(before + 1)
})

test('a record opened from a list leads back to the list as it was', async ({ page, context, door }) => {
  await openLifts(page)
  await page.getByRole('textbox', { name: 'Город фильтр' }).fill('Химки')
  await expect(count(page)).toHaveText(/ из 5000$/)
  await page.locator('.ag-grid-viewport').evaluate((viewport) => viewport.scrollTo(0, 28 * 200))
  const opened = cell(page, 205, 'idnum')
  await expect(opened).toHaveText(/./)
  const number = await opened.textContent()
  await cell(page, 205, 'street').click()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()

  const before = (await door.requests(list)).length
  await page.goBack()
  await expect(page.locator('.ag-row-selected .ag-cell[col-id=idnum]')).toHaveText(number ?? '')
  await expect(page.locator('.ag-row-selected')).toBeInViewport()
  await expect(page.getByRole('textbox', { name: 'Город фильтр' })).toHaveValue('Химки')
  expect(await door.requests(list)).toHaveLength(before + 1)

  const [other] = await Promise.all([
    context.waitForEvent('page'),
    cell(page, 205, 'street').click({ modifiers: ['Control'] }),
  ])
  await expect(other).toHaveURL(/#\/gallery\/record\/\d+$/)
  await other.close()
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
  await cell(page, 205, 'street').click()
  await expect(page).toHaveURL(/#\/gallery\/grid$/)
})

test('a record opened from a group leads back to the opened group', async ({ page }) => {
  await openLifts(page)
  await page.evaluate(() => window.JT.SampleLifts?.tab.api.setRowGroupColumns(['city']))
  const group = page.locator('.grid-group-row').filter({ hasText: 'Химки' })
  await group.getByRole('button', { name: 'Развернуть' }).click()
  const record = page.locator('.ag-row:not(.grid-group-row) .ag-cell[col-id=idnum]').nth(3)
  const number = await record.textContent()
  await record.click()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await page.goBack()
  await expect(page.locator('.ag-row-selected .ag-cell[col-id=idnum]')).toHaveText(number ?? '')
  await expect(group.getByRole('button', { name: 'Свернуть' })).toBeVisible()
})

test('a column of numbers is filtered by equal numbers unless said otherwise', async ({ page, door }) => {
  await openLifts(page)
  await page.getByRole('spinbutton', { name: 'Скор фильтр' }).fill('1.6')
  await expect(count(page)).toHaveText(/ из 5000$/)
  expect((await door.requests(list)).at(-1)?.fields).toMatchObject({ 'filterModel[speed][type]': 'equals' })
})

const edit = 'samples/lifts/edit'
async function openTable(page: Page) {
  await openLifts(page)
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
}

const edits = async (door: Door) => (await door.requests(edit)).map(({ fields }) => fields)

test('an edited cell is saved, what changed lights up, and undo saves the earlier value', async ({
  page,
  door,
}) => {
  await openTable(page)
  const capacity = cell(page, 0, 'gp')
  const before = await capacity.textContent()
  const id = await page.locator('.ag-row[row-index="0"]').first().getAttribute('row-id')
  await capacity.dblclick()
  await page.keyboard.type('1250')
  await page.keyboard.press('Enter')
  await expect(capacity).toHaveClass(/ag-cell-api-ok/)
  await expect(capacity).toHaveText('1250')
  await expect(page.locator('.ag-cell-api-ok')).toHaveCount(1)
  expect(await edits(door)).toEqual([{ field: 'gp', id, val: '1250' }])

  await page.keyboard.press('Control+z')
  await expect(capacity).toHaveText(before ?? '')
  await expect.poll(() => edits(door)).toHaveLength(2)
  expect((await edits(door))[1]).toEqual({ field: 'gp', id, val: before })

  await capacity.dblclick()
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Enter')
  await expect(capacity).toHaveText(before ?? '')
  expect(await edits(door)).toHaveLength(2)

  await door.reply({ path: edit, status: 500, body: { title: 'Нельзя', mess: 'Лифт списан' } })
  await capacity.dblclick()
  await page.keyboard.type('1')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toContainText('Лифт списан')
  await expect(capacity).toContainText('Ошибка!')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('alertdialog')).toBeHidden()
  const number = cell(page, 0, 'idnum')
  await number.dblclick()
  await page.keyboard.type('Новый')
  await page.keyboard.press('Enter')
  await expect(number).toHaveClass(/ag-cell-api-ok/)
  await page.getByRole('button', { name: 'Обновить данные' }).click()
  await expect(capacity).toContainText('Ошибка!')
  const leave = () =>
    page.evaluate(() => {
      location.hash = '#/404'
    })
  await leave()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Остаться' }).click()
  await capacity.dblclick()
  await page.keyboard.press('Enter')
  await expect(capacity).toHaveText('1')
  expect((await edits(door)).slice(2).map(({ val }) => val)).toEqual(['1', 'Новый', '1'])
  await leave()
  await expect(page.getByText('Ошибка 404')).toBeVisible()
})

test('a cell that the server refuses is not shown as saved, and one that waits for an answer holds the page', async ({
  page,
  door,
}) => {
  await openTable(page)
  const capacity = cell(page, 0, 'gp')
  const type = async (column: string, value: string) => {
    await cell(page, 0, column).dblclick()
    await page.keyboard.type(value)
    await page.keyboard.press('Enter')
  }
  for (const [value, body] of [{ ok: false, error: 'Лифт списан' }, { ok: 0 }, false, null].entries()) {
    await door.reply({ path: edit, body })
    await type('gp', `${value + 1}`)
    await expect(page.getByRole('alertdialog')).toContainText(value ? 'Сервер отклонил' : 'Лифт списан')
    await expect(capacity).toContainText('Ошибка!')
    await page.keyboard.press('Escape')
  }
  await door.reply({ path: edit, body: {} })
  await type('gp', '900')
  await expect(capacity).toHaveText('900')

  await page.route(`**/${edit}`, () => {}, { times: 1 })
  await type('gp', '1000')
  await type('idnum', 'Новый')
  await page.evaluate(() => {
    location.hash = '#/404'
  })
  await expect(page.getByRole('alertdialog')).toContainText('не сохраненные изменения')
})

test('quick edits of one row follow one another, and none brings back an earlier value', async ({
  page,
  door,
}) => {
  await openTable(page)
  await door.reply({ path: edit, body: { rows: [] }, delay: 600 })
  for (const [column, value] of [
    ['gp', '777'],
    ['plandat', ''],
  ] as const) {
    await cell(page, 1, column).dblclick()
    if (value) await page.keyboard.type(value)
    else await page.locator('.ag-cell input[type=date]').fill('2030-01-02')
    await page.keyboard.press('Enter')
  }
  expect(await edits(door)).toHaveLength(1)
  await expect.poll(() => edits(door)).toHaveLength(2)
  await expect(cell(page, 1, 'plandat')).toHaveText('02.01.2030')
  expect((await edits(door))[1]).toMatchObject({ field: 'plandat', val: '2030-01-02' })
})

test('group edit gives one value to the selected rows of a column, and to one column only', async ({
  page,
  door,
}) => {
  await openTable(page)
  const [first, last] = [cell(page, 2, 'gp'), cell(page, 6, 'gp')]
  await page.getByRole('button', { name: 'Групповое изменение Отключено' }).click()
  await first.dragTo(last)
  await expect(page.locator('.ag-cell-range-selected')).toHaveCount(5)
  await page.keyboard.press('F2')
  await page.keyboard.type('640')
  await page.keyboard.press('Enter')
  await expect.poll(() => edits(door)).toHaveLength(5)
  expect((await edits(door)).every(({ val, NoErr }) => val === '640' && NoErr === 'true')).toBe(true)
  await expect(last).toHaveText('640')

  const before = await cell(page, 3, 'gp').textContent()
  await cell(page, 3, 'gp').dragTo(cell(page, 4, 'speed'))
  await page.keyboard.press('F2')
  await page.keyboard.type('5')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toContainText('Выделены разные столбцы')
  await expect(cell(page, 3, 'gp')).toHaveText(before ?? '')
  expect(await edits(door)).toHaveLength(5)
})

test('a reference is chosen from a list that the server finds', async ({ page, door }) => {
  await openTable(page)
  const engineer = cell(page, 0, 'sip')
  await engineer.dblclick()
  await page.keyboard.type('Орлов')
  const found = () => door.requests('samples/lifts/helper')
  await expect
    .poll(async () => (await found()).at(-1)?.fields)
    .toMatchObject({ q: 'Орлов', 'd[input]': 'sip' })
  const choice = page.getByRole('option').first()
  await expect(choice).toContainText('Орлов')
  await choice.click()
  await expect(engineer).toContainText('Орлов')
  expect((await edits(door))[0]).toMatchObject({ field: 'sip', val: expect.stringMatching(/^\d+$/) })

  await engineer.dblclick()
  await page.keyboard.press('Escape')
  await expect(page.locator('.grid-choice-editor')).toBeHidden()
  expect(await edits(door)).toHaveLength(1)
})

test('groups open, close and are open again after a reload', async ({ page, door }) => {
  await openLifts(page)
  await page.getByRole('button', { name: 'Столбцы' }).click()
  await page.getByRole('button', { name: 'Группировать по Город' }).click()
  await page.getByRole('button', { name: 'Группировать по Тип оценки' }).click()
  const group = (name: string) => page.locator('.grid-group-row').filter({ hasText: name })
  await expect(page.locator('.grid-group-row')).toHaveCount(8)
  await expect(count(page)).toHaveText('8')

  await group('Химки').getByRole('button', { name: 'Развернуть' }).click()
  await group('Полное').getByRole('button', { name: 'Развернуть' }).click()
  await expect(page.locator('.ag-row:not(.grid-group-row) .ag-cell[col-id=street]').first()).toHaveText(/./)
  const opened = (await door.requests(list)).at(-1)?.fields
  expect(opened).toMatchObject({ startRow: '0', endRow: '500', 'groupKeys[]': ['Химки', '3'] })
  expect(opened).toMatchObject({
    'rowGroupCols[0][id]': 'city',
    'rowGroupCols[1][field]': 'tp',
    'rowGroupCols[1][aggFunc]': '',
  })
  await expect(page.locator('.grid-status')).toContainText('Всего групп: 8')

  await page.getByRole('checkbox', { name: 'ID', exact: true }).check()
  await expect(cell(page, 0, 'id')).toHaveText('')
  await page.locator('.ag-header-cell[col-id=street]').getByRole('button', { name: 'Меню столбца' }).click()
  await page.getByRole('menuitem', { name: 'Экспорт', exact: true }).click()
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('menuitem', { name: 'Экспорт в CSV' }).click(),
  ])
  expect(readFileSync(await download.path(), 'utf8')).toMatch(/^"Химки",""(,"")+\r$/m)
  await expect(page.getByText('Выгружено групп: 8 из 8')).toBeVisible()

  await page.getByRole('button', { name: 'Обновить данные' }).click()
  await expect(group('Полное').getByRole('button', { name: 'Свернуть' })).toBeVisible()
  await group('Химки').getByRole('button', { name: 'Свернуть' }).click()
  await expect(page.locator('.ag-row')).toHaveCount(8)

  await page.setViewportSize({ width: 390, height: 800 })
  await expect(page.locator('[role=columnheader][col-id=groups]')).toHaveCSS('width', '24px')
})

test('a block that fails is told once, and the list can be loaded again', async ({ page, door }) => {
  await door.reply({ path: list, status: 500, body: { title: 'Сбой', mess: 'База недоступна' }, times: 3 })
  await visitGallery(page, 'grid')
  for (const _ of [1, 2, 3]) {
    await expect(page.getByRole('alertdialog')).toContainText('База недоступна')
    await page.keyboard.press('Escape')
    await expect(page.getByRole('alertdialog')).toBeHidden()
    await page.getByRole('button', { name: 'Повторить' }).click()
  }
  await expect(cell(page, 0, 'city')).toHaveText(/./)
})

test('a saved record changes its row, or comes on top', async ({ page, door }) => {
  await openLifts(page)
  const row = await page.evaluate(() => ({
    ...window.JT.SampleLifts!.tab.api.getDisplayedRowAtIndex(4)!.data,
  }))
  await page.evaluate(
    (rows) => window.TabJS.updateRow('SampleLifts', { rows }),
    [
      { ...row, house: 'Изменено' },
      { ...row, id: 900_001, house: 'Новое' },
    ],
  )
  await expect(cell(page, 0, 'house')).toHaveText('Новое')
  await expect(cell(page, 5, 'house')).toHaveText('Изменено')
  await expect(count(page)).toHaveText('5001')

  await page.evaluate(
    (id) => window.TabJS.updateRow('SampleLifts', 'samples/lifts/list', id, 'remove'),
    row.id,
  )
  await expect(count(page)).toHaveText('5000')
  await expect(cell(page, 5, 'house')).not.toHaveText('Изменено')
  expect((await door.requests(list)).at(-1)?.fields).toMatchObject({
    endRow: '1',
    'filterModel[id][filter]': String(row.id),
  })
})

test('rows changed or removed while the list loads stay so when its reply comes', async ({ page }) => {
  await openLifts(page)
  const [first, second] = await page.evaluate(() =>
    [0, 1].map((index) => ({ ...window.JT.SampleLifts!.tab.api.getDisplayedRowAtIndex(index)!.data })),
  )
  await page.route(`**/${list}`, async (route) => {
    await page.evaluate((change) => window.JT.SampleLifts!.tab.api.applyTransaction(change), {
      remove: [first!],
      update: [{ ...second!, house: 'Изменено' }],
    })
    await route.continue()
  })
  await page.evaluate(() => window.TabJS.updata('SampleLifts'))
  await expect(cell(page, 0, 'house')).toHaveText('Изменено')
  await expect(count(page)).toHaveText('4999')
})

test('a heading that does not fit tells its name on hover', async ({ page }) => {
  await openLifts(page)
  const heading = page.locator('.ag-header-row-column .ag-header-cell[col-id="city"]')
  const name = (await heading.innerText()).trim()
  const { x, y, width, height } = (await heading.boundingBox())!
  await page.mouse.move(x + width - 2, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + 40, y + height / 2)
  await page.mouse.up()
  await heading.hover({ position: { x: 12, y: 10 } })
  await expect(page.getByRole('tooltip')).toHaveText(name)
})

test('a view is saved, renamed, opened and removed', async ({ page, door }) => {
  await openLifts(page)
  const tools = page.getByRole('toolbar')
  const views = page.getByRole('menu')
  await page.evaluate(() => {
    const { api } = window.JT.SampleLifts!.tab
    api.setFilterModel({ city: { filterType: 'text', type: 'contains', filter: 'Химки' } })
    api.setRowGroupColumns(['tp', 'maker', 'street'])
  })
  await tools.getByRole('button', { name: 'Мои фильтры' }).click()
  await expect(views.getByRole('menuitem')).toHaveText([/Создать/])
  await views.getByRole('menuitem', { name: 'Создать' }).click()
  await page.getByLabel('Название').fill('Химки по типам')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect.poll(() => door.requests('system/myTables/list')).toHaveLength(2)
  const { fields } = (await door.requests('system/myTables/add'))[0]!
  expect(fields).toMatchObject({ TableName: 'SampleLifts', Pivot: '0', GroupState: 'tp,street' })
  expect(JSON.parse(String(fields.FilterModel))).toHaveProperty('city.filter', 'Химки')
  expect(JSON.parse(String(fields.ColumnState))).toContainEqual(
    expect.objectContaining({ colId: 'tp', rowGroupIndex: 0 }),
  )

  await page.evaluate(() => {
    const { api } = window.JT.SampleLifts!.tab
    api.setFilterModel(null)
    api.setRowGroupColumns(['stops'])
  })
  await tools.getByRole('button', { name: 'Мои фильтры' }).click()
  await views.getByRole('menuitem', { name: 'Химки по типам' }).click()
  await expect
    .poll(() => page.evaluate(() => window.JT.SampleLifts!.tab.api.getRowGroupColumns()))
    .toEqual(['tp', 'street'])
  await expect(page.getByRole('textbox', { name: 'Город фильтр' })).toHaveValue('Химки')

  await tools.getByRole('button', { name: 'Мои фильтры' }).click()
  await views.getByRole('button', { name: 'Переименовать список Химки по типам' }).click()
  await expect(page.getByLabel('Название')).toHaveValue('Химки по типам')
  await page.getByRole('button', { name: 'Удалить', exact: true }).click()
  await page.getByRole('button', { name: 'Да, удалить' }).click()
  await expect.poll(() => door.requests('system/myTables/list')).toHaveLength(3)
  await tools.getByRole('button', { name: 'Мои фильтры' }).click()
  await expect(views.getByRole('menuitem')).toHaveText([/Создать/])
})

test('kept filters go before those that a list was left with, and make one request', async ({
  page,
  door,
}) => {
  await openLifts(page)
  await page.getByRole('textbox', { name: 'Город фильтр' }).fill('Химки')
  await expect(count(page)).toHaveText(/ из /)
  await page.getByRole('button', { name: 'Сохранить фильтры' }).click()
  await page.reload()
  await expect(count(page)).toHaveText(/ из /)
  await expect(page.getByRole('button', { name: 'Сохранить фильтры' })).toHaveClass(/btn-danger/)
  const requests = await door.requests(list)
  expect(requests).toHaveLength(3)
  expect(requests.at(-1)?.fields).toMatchObject({ 'filterModel[city][filter]': 'Химки' })
})

test('the keyboard selects, copies and pastes as in a spreadsheet', async ({ page, context, door }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openTable(page)
  await cell(page, 1, 'city').click()
  await page.keyboard.press('ArrowDown')
  for (const key of ['Shift+ArrowDown', 'Shift+ArrowRight']) await page.keyboard.press(key)
  await expect(page.locator('.ag-cell-range-selected')).toHaveCount(4)
  await page.keyboard.press('Control+c')
  const texts = await Promise.all(
    [2, 3].map(async (row) =>
      (await Promise.all(['city', 'street'].map((name) => cell(page, row, name).textContent()))).join('\t'),
    ),
  )
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(texts.join('\n'))

  await page.evaluate(() => navigator.clipboard.writeText('900\n1 100,5\nне число'))
  await cell(page, 2, 'gp').click()
  await page.keyboard.press('Control+v')
  await expect.poll(() => edits(door)).toHaveLength(2)
  expect((await edits(door)).map(({ val }) => val)).toEqual(['900', '1100.5'])

  await page.evaluate(() => navigator.clipboard.writeText('450'))
  await cell(page, 6, 'gp').dragTo(cell(page, 8, 'gp'))
  await page.keyboard.press('Control+v')
  await expect
    .poll(async () => (await edits(door)).slice(2).map(({ val }) => val))
    .toEqual(['450', '450', '450'])

  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await cell(page, 2, 'gp').dragTo(cell(page, 4, 'gp'))
  await expect(page.locator('.grid-status-totals')).toContainText('Сумма')
  await page.getByRole('button', { name: 'Скопировать из первой ячейки' }).click()
  await expect(cell(page, 4, 'gp')).toHaveText('900')
})

test('a row menu leads to its submenus, and the table fills the window and comes back as high as the window allows', async ({
  page,
}) => {
  await openLifts(page)
  const grid = page.locator('#SampleLifts')
  await cell(page, 3, 'city').click({ button: 'right' })
  const menu = page.getByRole('menu').first()
  await expect(menu.getByRole('menuitem')).toContainText(['Открыть', 'Копировать', 'Во весь экран'])
  await menu.getByRole('menuitem', { name: 'Во весь экран' }).click()
  await expect(grid).toHaveCSS('position', 'fixed')
  await expect(page.locator('body')).toHaveClass(/fullscreenTable/)
  await cell(page, 3, 'city').click({ button: 'right' })
  await menu.getByRole('menuitem', { name: 'Уменьшить таблицу' }).click()
  await expect(grid).toHaveCSS('position', 'static')
  await expect(page.locator('body')).not.toHaveClass(/fullscreenTable/)
  await expect(page.locator('.grid-status')).toBeInViewport({ ratio: 1 })
  for (const [height, expected] of [
    [1200, '700px'],
    [400, '300px'],
  ] as const) {
    await page.setViewportSize({ width: 1280, height })
    await expect(grid).toHaveCSS('height', expected)
  }
})

test('the row menu opens from the keyboard and by a long press, which opens no record', async ({ page }) => {
  await openLifts(page)
  const open = page.getByRole('menuitem', { name: 'Открыть' })
  await cell(page, 2, 'city').focus()
  await page.keyboard.press('Shift+F10')
  await expect(open).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(cell(page, 2, 'city')).toBeFocused()

  const { x, y } = (await cell(page, 4, 'city').boundingBox())!
  const screen = await page.context().newCDPSession(page)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 9, y: y + 9 }] })
  await expect(open).toBeVisible()
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await expect(open).toBeFocused()
  await expect(page).toHaveURL(/grid$/)
})

/** The texts of a zip archive by their names, from its directory. */
function unzipped(archive: Buffer): Record<string, string> {
  const texts: Record<string, string> = {}
  const entry = Buffer.from('PK\x01\x02')
  for (let at = archive.indexOf(entry); at >= 0; at = archive.indexOf(entry, at + 4)) {
    const [packed, nameLength, start] = [
      archive.readUInt32LE(at + 20),
      archive.readUInt16LE(at + 28),
      archive.readUInt32LE(at + 42),
    ]
    const data = start + 30 + archive.readUInt16LE(start + 26) + archive.readUInt16LE(start + 28)
    const bytes = archive.subarray(data, data + packed)
    const name = archive.toString('utf8', at + 46, at + 46 + nameLength)
    texts[name] = (archive.readUInt16LE(at + 10) ? inflateRawSync(bytes) : bytes).toString('utf8')
  }
  return texts
}

test('the exported spreadsheet holds numbers as numbers and dates as dates', async ({ page }) => {
  await openLifts(page)
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Экспорт в Excel' }).click(),
  ])
  await expect(page.getByText('Выгружено записей: 500 из 5000')).toBeVisible()
  const parts = unzipped(readFileSync(await download.path()))
  expect(parts['xl/workbook.xml']).toContain('name="Korvim"')
  const [heading = '', first = ''] = parts['xl/worksheets/sheet1.xml']?.match(/<row .*?<\/row>/gs) ?? []
  expect(heading).toContain('r="O1"')
  expect(parts['xl/sharedStrings.xml']).toContain('Рег/зав №')
  const shown = await cell(page, 0, 'plandat').textContent()
  const [day, month, year] = (shown ?? '').split('.').map(Number)
  const days = Date.UTC(year!, month! - 1, day) / 86_400_000 + 25_569
  expect(first).toMatch(new RegExp(`<c [^>]*s="\\d+"[^>]*><v>${days}</v>`))
  expect(first).toContain(`<v>${await cell(page, 0, 'gp').textContent()}</v>`)
})

test('a grid takes an empty element only, and keeps what is asked of it before it stands', async ({
  page,
}) => {
  await openLifts(page)
  await page.evaluate(() => {
    location.hash = '#/gallery/record/1'
  })
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  const seen = await page.evaluate(() => {
    const place = (id: string, text = '') => {
      const element = Object.assign(document.createElement('div'), { id, textContent: text })
      document.querySelector('.page')!.append(element)
    }
    place('Own')
    place('Blank', ' ')
    const { api: left } = window.JT.SampleLifts!.tab
    left.refreshServerSide({ purge: true })
    const own = window.JTabCreat('Own')
    if (!own) return undefined
    own.tab.api.setRowData([{ id: 99 }])
    Object.assign(own.tab, {
      rowModelType: 'clientSide',
      context: { state: { ico: { 1: { ico: 'fas fa-check', name: 'Готов' } }, href: '#/lifts/___id___' } },
      columnDefs: [
        { field: 'state', headerName: 'Статус', type: 'ico' },
        { field: 'sip', headerName: 'Инженер', type: 'join' },
      ],
    })
    own.init()
    own.tab.api.setRowData([
      { id: 42, state: 1, sip: 7 },
      { id: 43, state: 5, sip: 7, sip_txt: 'Орлов И. С.' },
    ])
    return [
      window.JTabCreat('Blank'),
      window.JTabCreat('None'),
      window.JTabCreat('Own'),
      left.getSelectedRows(),
    ]
  })
  expect(seen).toEqual([false, false, false, []])
  const own = page.locator('#Own')
  await expect(own.locator('[row-id="42"] a')).toHaveAttribute('href', '#/lifts/42')
  await expect(own.locator('[row-id="42"] [col-id=sip]')).toHaveText('')
  await expect(own.locator('[row-id="43"] .ag-cell')).toHaveText(['5', 'Орлов И. С.'])
  await expect(page.locator('#btn-top-panel-Own .Tab2Tab')).toHaveClass(/btn-success/)
})

test('rows that the page holds are grouped, filtered, ticked by their group, and taken out', async ({
  page,
}) => {
  await visitGallery(page, 'grid-held')
  const rows = page.locator('.ag-row')
  await expect(rows).toHaveCount(9)
  const first = page.locator('.ag-row[row-index="0"]')
  await expect(first).toContainText('ул. Мира, д. 7')
  await expect(cell(page, 1, 'groups')).toHaveText('п. 1')
  await first.getByRole('checkbox').check()
  await expect(page.locator('.ag-row-selected')).toHaveCount(2)

  await page.getByRole('textbox', { name: 'Рег.№ фильтр' }).fill('69')
  await expect(count(page)).toHaveText('6')
  await page.getByRole('textbox', { name: 'Рег.№ фильтр' }).fill('699')
  await expect(rows).toHaveCount(2)
  await expect(count(page)).toHaveText('1 из 6')
  await page.getByRole('button', { name: 'Сбросить фильтры' }).click()
  await first.getByRole('button', { name: 'Свернуть' }).click()
  await expect(rows).toHaveCount(7)
  await expect(first.getByRole('button', { name: 'Развернуть' })).toBeVisible()

  await page.evaluate(() => {
    const { api } = window.JT.PickedLifts!.tab
    api.applyTransaction({ remove: api.getSelectedRows() })
  })
  await expect(count(page)).toHaveText('4')
  await expect(rows).toHaveCount(6)
  expect(await page.evaluate(() => window.JT.PickedLifts!.tab.api.getSelectedRows())).toEqual([])
})
