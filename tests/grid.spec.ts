/*
 * Opens the lift list on a gallery page and checks the rows and the counter on screen against the
 * requests that door recorded. Each test starts with openLifts, which returns only when row 0 has
 * text, so the opening request is already among those counted. The tests then mostly wait for the
 * counter or a row to change before they read the requests, because that shows the reply has
 * arrived and been drawn.
 */
import type { Page } from '@playwright/test'
import { addGalleryPage, visitGallery } from './gallery.ts'
import { expect, test } from './korvim.ts'

const list = 'samples/lifts/list'
const cell = (page: Page, row: number, column: string) =>
  page.locator(`.ag-row[row-index="${row}"] .ag-cell[col-id="${column}"]`)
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
  // One block is 500 rows, so opening a list of 5000 must ask for rows 0 to 500 and nothing more.
  expect(requests[0]?.fields).toMatchObject({ startRow: '0', endRow: '500', pivotMode: 'false' })
  expect(requests[0]?.fields).toMatchObject({ 'sortModel[0][colId]': 'id', 'sortModel[0][sort]': 'desc' })
})

test('five quick letters make one request, and an emptied field sends none of them', async ({
  page,
  door,
}) => {
  await openLifts(page)
  const search = page.locator('#TGlobalSearch_SampleLifts')
  // Five letters with 40 ms between them must end in one request, so the list has to wait longer
  // than one such gap before it asks.
  await search.pressSequentially('Химки', { delay: 40 })
  await expect(count(page)).toHaveText(/^\d+ из 5000$/)
  const searches = async () => (await door.requests(list)).map(({ fields }) => fields._GlobalSearch)
  expect(await searches()).toEqual([undefined, 'Химки'])

  await search.fill('')
  await expect(count(page)).toHaveText('5000')
  // An emptied search leaves the field out altogether: the third entry is undefined, as in the
  // opening request, not an empty string.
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
  // Unticking the first box still leaves 77 ticked and may send one request. Unticking the second
  // leaves no values and must send nothing, hence at most one more.
  const before = (await door.requests(list)).length
  await choices.getByRole('checkbox', { name: 'Обследование' }).uncheck()
  await choices.getByRole('checkbox', { name: '77' }).uncheck()
  await expect(count(page)).toHaveText('0 из 5000')
  await expect(page.getByText('Нет записей')).toBeVisible()
  expect((await door.requests(list)).length).toBeLessThanOrEqual(before + 1)
})

test('a record opened from a list leads back to the list as it was', async ({ page, context, door }) => {
  await openLifts(page)
  await page.locator('.ag-floating-filter input').nth(1).fill('Химки')
  await expect(count(page)).toHaveText(/ из 5000$/)
  // This scrolls 5600 pixels down, which brings row 205 into view. The grid renders only rows near
  // the viewport, so the cell could not be found without it.
  await page.locator('.ag-body-viewport').evaluate((viewport) => viewport.scrollTo(0, 28 * 200))
  const opened = cell(page, 205, 'idnum')
  await expect(opened).toHaveText(/./)
  const number = await opened.textContent()
  await cell(page, 205, 'street').click()
  await expect(page).toHaveURL(/#\/gallery\/record\/\d+$/)

  // Coming back may cost exactly one request. A list that loaded unfiltered and then applied its
  // filter would make two.
  const before = (await door.requests(list)).length
  await page.goBack()
  await expect(page.locator('.ag-row-selected .ag-cell[col-id=idnum]')).toHaveText(number ?? '')
  await expect(page.locator('.ag-row-selected')).toBeInViewport()
  await expect(page.locator('.ag-floating-filter input').nth(1)).toHaveValue('Химки')
  expect(await door.requests(list)).toHaveLength(before + 1)

  // The wait for the new tab starts together with the click; started after it, the event could
  // already have passed.
  const [other] = await Promise.all([
    context.waitForEvent('page'),
    cell(page, 205, 'street').click({ modifiers: ['Control'] }),
  ])
  await expect(other).toHaveURL(/#\/gallery\/record\/\d+$/)
  await other.close()
  // Once this button is pressed, the same plain click must stay on the list address instead of
  // opening the record.
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
  await cell(page, 205, 'street').click()
  await expect(page).toHaveURL(/#\/gallery\/grid$/)
})
