/*
 * Drives tables in a browser page and compares what the page shows with the requests that went out
 * for the list and for edited cells. Most tests begin in `openLifts`, or in `openTable`, which
 * builds on it and switches to the mode where a click selects a cell. Canned replies are queued
 * per path and used up in order, so they have to be set before the action that asks for them.
 * Timing is controlled by holding replies or leaving routes unanswered. The tests near the end use
 * a second page whose rows live in the browser, and a table built by hand.
 */
import { readFileSync } from 'node:fs'
import type { Page, Route } from '@playwright/test'
import readWorkbook from 'read-excel-file/node'
import { addGalleryPage, visitGallery } from '../gallery.ts'
import { type Door, expect, holdReplies, test, unlock } from '../korvim.ts'
import { cell, open, question, row, toast, typeQuickly } from '../locators.ts'
import { mayClose } from '../surroundings.ts'

/**
 * Serves both as the key for recorded and canned requests and as the tail of the route globs, so
 * the two ways of interfering with the list stay on one path.
 */
const list = 'samples/lifts/list'
const count = (page: Page) => page.locator('.TabRowCount')
const totals = (page: Page) => page.locator('.grid-status-totals')

/**
 * The wait for text in the first row means that the first block has arrived. A test that starts
 * here already has one list request on record, and its own requests count from the second. A
 * canned first reply must give its first row a city, or this wait runs out of time. The extra
 * gallery page gives an opened record somewhere to go.
 */
async function openLifts(page: Page) {
  await addGalleryPage(page, 'plain', { path: '/gallery/record/:id' })
  await visitGallery(page, 'grid')
  await expect(cell(page, 0, 'city')).toHaveText(/./)
}

test('a list asks for its first block, and says how many records there are once it knows', async ({
  page,
  door,
}) => {
  // The hold has to be in place before the visit, otherwise the reply could arrive before the
  // loading row and the absent count have been looked at.
  const release = await holdReplies(page, list)
  await visitGallery(page, 'grid')
  await expect(row(page, 'Загрузка...')).toBeVisible()
  await expect(count(page)).toHaveCount(0)
  await release()
  await expect(page.locator('#btn-top-panel-SampleLifts + #SampleLifts')).toBeVisible()
  await expect(count(page)).toHaveText('5000')
  const requests = await door.requests(list)
  expect(requests).toHaveLength(1)
  // Without any user action the list asks for rows 0 to 500, newest id first. Field values are
  // compared as strings because they are read from the form that was sent.
  expect(requests[0]?.fields).toMatchObject({ startRow: '0', endRow: '500', pivotMode: 'false' })
  expect(requests[0]?.fields).toMatchObject({ 'sortModel[0][colId]': 'id', 'sortModel[0][sort]': 'desc' })
})

test('five quick letters make one request, and an emptied field sends none of them', async ({
  page,
  door,
}) => {
  await openLifts(page)
  const search = page.locator('#TGlobalSearch_SampleLifts')
  await typeQuickly(search, 'Химки')
  await expect(count(page)).toHaveText(/^\d+ из 5000$/)
  const searches = async () => (await door.requests(list)).map(({ fields }) => fields._GlobalSearch)
  // The first entry is the opening request, which carries no search field. A request for a shorter
  // piece of the word, such as its first letter, would show up as an additional entry between the
  // two.
  expect(await searches()).toEqual([undefined, 'Химки'])

  await search.fill('')
  await expect(count(page)).toHaveText('5000')
  // An emptied search leaves the field out instead of sending an empty text, so the third entry is
  // undefined and not ''.
  expect(await searches()).toEqual([undefined, 'Химки', undefined])

  // Until the quick search was sent, further blocks belong to the old list.
  await search.evaluate((field: HTMLInputElement) => {
    // Input and scroll happen in one browser task, so no timer of the quick search can fire
    // between them. At 28 px a row, 28 * 600 = 16800 px shows row 600, which belongs to the block
    // from 500. That block is still asked for without a search, which gives the fourth undefined,
    // and only then comes the new word.
    field.value = 'Мира'
    field.dispatchEvent(new Event('input'))
    document.querySelector('.ag-grid-viewport')!.scrollTo(0, 28 * 600)
  })
  await expect.poll(searches).toEqual([undefined, 'Химки', undefined, undefined, 'Мира'])
})

test('a filter over codes sends what is ticked, keeps unknown values, and with nothing ticked asks nothing', async ({
  page,
  door,
}) => {
  await openLifts(page)
  // The code 77 has no name among the choices. It must still be sent as given and later appear as
  // a ticked box under its bare code, or opening the filter would silently drop it.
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
  // Two boxes are cleared one after the other. The first change may send a request of its own if
  // it is not overtaken, hence at most one more. The second leaves nothing ticked, so the empty
  // result has to be worked out in the page, which still remembers the total of 5000.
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
  // Row 205 is out of sight at the start. Scrolling to row 200 draws it, and coming back later has
  // to restore this position as well as the filter.
  await page.locator('.ag-grid-viewport').evaluate((viewport) => viewport.scrollTo(0, 28 * 200))
  const opened = cell(page, 205, 'idnum')
  await expect(opened).toHaveText(/./)
  // The number is read before the click, since the list is gone once the record is open. It
  // identifies the record on return independently of its place.
  const number = await opened.textContent()
  await cell(page, 205, 'street').click()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()

  const before = (await door.requests(list)).length
  await page.goBack()
  await expect(page.locator('.ag-row-selected .ag-cell[col-id=idnum]')).toHaveText(number ?? '')
  await expect(page.locator('.ag-row-selected')).toBeInViewport()
  await expect(page.getByRole('textbox', { name: 'Город фильтр' })).toHaveValue('Химки')
  // Exactly one request on return: the filter must be in place before the list is first asked. Row
  // 205 lies within the first 500, so no second block is needed to show it.
  expect(await door.requests(list)).toHaveLength(before + 1)

  // Meanwhile an edit has moved the record to the top.
  const id = await page.locator('.ag-row-selected').getAttribute('row-id')
  // `place || id` puts the opened record at place 0, where the index is falsy, and gives the
  // others the ids 1 to 299. The record has thus moved from row 205 to row 0, and a return that
  // went by position would show the wrong part of the list.
  const rows = Array.from({ length: 300 }, (_, place) => ({ id: place || id }))
  await cell(page, 205, 'street').click()
  // Queued after the record has been clicked and before going back, so that the request made by
  // the return is the one that takes it.
  await door.reply({ path: list, body: { rows, records: 300, recordsFiltered: 300 } })
  await page.goBack()
  await expect(page.locator('.ag-row-selected')).toBeInViewport()

  // The new page may appear while the click is still being carried out, so waiting for it has to
  // start first.
  const [other] = await Promise.all([
    context.waitForEvent('page'),
    cell(page, 0, 'street').click({ modifiers: ['Control'] }),
  ])
  await expect(other).toHaveURL(/#\/gallery\/record\/\d+$/)
  await other.close()
  // From here on the same plain click must leave the address alone. `openTable` rests on this.
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
  await cell(page, 0, 'street').click()
  await expect(page).toHaveURL(/#\/gallery\/grid$/)
})

test('a record opened from a group leads back to the opened group', async ({ page }) => {
  await openLifts(page)
  await page.evaluate(() => window.JT.SampleLifts?.tab.api.setRowGroupColumns(['city']))
  const group = page.locator('.grid-group-row').filter({ hasText: 'Химки' })
  await group.getByRole('button', { name: 'Развернуть' }).click()
  // Group rows carry the same row class and are excluded, so the index counts records only. Inside
  // the opened group a plain click opens the record as it does in a flat list.
  const record = page.locator('.ag-row:not(.grid-group-row) .ag-cell[col-id=idnum]').nth(3)
  const number = await record.textContent()
  await record.click()
  await expect(page.getByRole('heading', { name: 'Проба' })).toBeVisible()
  await page.goBack()
  await expect(page.locator('.ag-row-selected .ag-cell[col-id=idnum]')).toHaveText(number ?? '')
  // The record can only be selected again if its group was reopened first, and the button to close
  // the group shows that it was.
  await expect(group.getByRole('button', { name: 'Свернуть' })).toBeVisible()
})

test('a column of numbers is filtered by equal numbers unless said otherwise', async ({ page, door }) => {
  await openLifts(page)
  // Only a number is typed and no comparison is picked, so the `equals` in the request has to come
  // from the column's own default.
  await page.getByRole('spinbutton', { name: 'Скор фильтр' }).fill('1.6')
  await expect(count(page)).toHaveText(/ из 5000$/)
  expect((await door.requests(list)).at(-1)?.fields).toMatchObject({ 'filterModel[speed][type]': 'equals' })
})

const edit = 'samples/lifts/edit'
/**
 * Outside this mode a click on a cell opens the record and the table is gone. Tests that click,
 * drag or edit cells start here.
 */
async function openTable(page: Page) {
  await openLifts(page)
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
}

/**
 * The attribute is a string, or null if absent, whereas ids in row data are numbers in most
 * replies here. Comparisons with row data therefore convert one side first.
 */
const rowId = (page: Page, place: number) => row(page, place).getAttribute('row-id')

/**
 * Takes ids from the row data, so they keep the type they came with. It asks the table itself and
 * therefore also reports selected records that are not drawn at the moment.
 */
const selectedIds = (page: Page) =>
  page.evaluate(() => window.JT.SampleLifts!.tab.api.getSelectedRows().map(({ id }) => id))

/**
 * Without an index the new row goes to the top and the loaded rows move down by one: what stood at
 * place 3 is expected at place 4 afterwards. The row has nothing but an id.
 */
const addOnTop = (page: Page, id: number) =>
  page.evaluate((id) => window.JT.SampleLifts!.tab.api.applyTransaction({ add: [{ id }] }), id)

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
  // One lit cell in the whole table: the other cells of the saved row did not change and must not
  // be marked as if they had.
  await expect(page.locator('.ag-cell-api-ok')).toHaveCount(1)
  expect(await edits(door)).toEqual([{ field: 'gp', id, val: '1250' }])

  // Undo is a save like any other: it sends a second request with the earlier value. The cell
  // changes before that request is necessarily on record, which is why the count is polled.
  await page.keyboard.press('Control+z')
  await expect(capacity).toHaveText(before ?? '')
  await expect.poll(() => edits(door)).toHaveLength(2)
  expect((await edits(door))[1]).toEqual({ field: 'gp', id, val: before })

  // An emptied number falls back to the value it had. Since nothing has changed, the count of
  // requests stays at two.
  await capacity.dblclick()
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Enter')
  await expect(capacity).toHaveText(before ?? '')
  expect(await edits(door)).toHaveLength(2)

  // The failure is used up by the next edit only, so the edit of the other column further down
  // succeeds while this cell is still marked as failed.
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
  // Loading the list again brings the stored value from the server, but a refused value that the
  // user has not dealt with must survive that, or the typing would be lost unnoticed.
  await page.getByRole('button', { name: 'Обновить данные' }).click()
  await expect(capacity).toContainText('Ошибка!')
  // Changing the hash leaves the list without reloading the page. The first call meets a question
  // because a value is unsaved; the second, after the successful repeat, goes straight through.
  const leave = () =>
    page.evaluate(() => {
      location.hash = '#/404'
    })
  await leave()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Остаться' }).click()
  // The editor opens with the refused 1 in it, so Enter alone sends it again. That is why the last
  // three values are 1, the new number and 1 once more.
  await capacity.dblclick()
  await page.keyboard.press('Enter')
  await expect(capacity).toHaveText('1')
  expect((await edits(door)).slice(2).map(({ val }) => val)).toEqual(['1', 'Новый', '1'])
  await leave()
  await expect(page.getByText('Ошибка 404')).toBeVisible()
})

test('a cell that the server refuses is not shown as saved, and one on its way holds the window alone', async ({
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
  const stored = (await capacity.textContent()) ?? ''
  // Two refusals are needed: one for the edit and one for the undo, which is sent as well.
  // Although the undo is refused too, the cell ends with the stored value, because that is what
  // the server still has.
  await door.reply({ path: edit, body: { ok: false, error: 'Лифт списан' }, times: 2 })
  await type('gp', '1')
  await page.getByRole('alertdialog').getByRole('button').click()
  await expect(capacity).toContainText('Ошибка!')
  await capacity.click()
  await page.keyboard.press('Control+z')
  await page.getByRole('alertdialog').getByRole('button').click()
  await expect(capacity).toHaveText(stored)

  // `entries()` makes `value` the index of the body, not the value typed. Index 0 carries a reason
  // that must be shown, while 1 to 4 give none and get the general message. The cell receives
  // index plus one, so 1 to 5, a different text in each round.
  for (const [value, body] of [
    { ok: false, error: 'Лифт списан' },
    { ok: 0 },
    { res: false },
    false,
    null,
  ].entries()) {
    await door.reply({ path: edit, body })
    await type('gp', `${value + 1}`)
    await expect(page.getByRole('alertdialog')).toContainText(value ? 'Сервер отклонил' : 'Лифт списан')
    await expect(capacity).toContainText('Ошибка!')
    await page.keyboard.press('Escape')
  }
  await capacity.click()
  // Adding a cell that is already selected must not count it twice. The total shows one cell and
  // the stored number, although the cell displays a refused one.
  await capacity.click({ modifiers: ['Control'] })
  const sum = Number(stored).toLocaleString('ru-RU')
  await expect(totals(page), 'the stored value, once').toContainText(`Итого: 1 Сумма: ${sum}В среднем`)
  // An empty object says nothing about failure and counts as saved. This is the border to the
  // refusals above.
  await door.reply({ path: edit, body: {} })
  await type('gp', '900')
  await expect(capacity).toHaveText('900')

  // A handler that does nothing leaves the request without an answer, so the save stays under way.
  // Closing the window would cut it off and is held back, while moving to another page inside the
  // application keeps it alive and is allowed.
  await page.route(`**/${edit}`, () => {}, { times: 1 })
  await type('gp', '1000')
  expect(await mayClose(page)).toBe(false)
  await open(page, '/404')
  await expect(page.getByText('Ошибка 404')).toBeVisible()
})

test('an edit goes to the record in which it was begun, whatever becomes of the list', async ({
  page,
  door,
}) => {
  await openTable(page)
  const id = await rowId(page, 3)
  // The search result is set up before it is held. It contains record 77 alone, so the record
  // being edited is not in the new list.
  await door.reply({ path: list, body: { rows: [{ id: 77 }], records: 5000, recordsFiltered: 1 } })
  const find = await holdReplies(page, list)
  await page.locator('#TGlobalSearch_SampleLifts').fill('Химки')
  // The search must be on its way before the editor opens, or the replacement of the rows would
  // not fall in the middle of the typing.
  await expect.poll(() => door.requests(list)).toHaveLength(2)
  await cell(page, 3, 'idnum').dblclick()
  await page.keyboard.type('Перв')
  await addOnTop(page, 900_001)
  await find()
  await expect(count(page)).toHaveText('1 из 5000')
  // The second half of the word is typed after a row was added and the whole list was exchanged.
  // Both halves have to end up in one value, sent for the id read at the start.
  await page.keyboard.type('ый')
  await page.keyboard.press('Enter')
  await expect(page.locator('.ag-row')).toHaveCount(2)
  await cell(page, 1, 'idnum').dblclick()
  await page.keyboard.type('Второй')
  // The refusal may be queued only when the first edit has been received, otherwise that edit
  // would take it instead of the second.
  await expect.poll(() => edits(door)).toHaveLength(1)
  await door.reply({ path: edit, body: { error: true, mess: 'Номер занят' } })
  // The second value is typed but not confirmed. Leaving the page has to end the edit and send it,
  // and the refusal then arrives when the table is no longer there.
  await page.evaluate(() => {
    location.hash = '#/404'
  })
  await expect
    .poll(() => edits(door))
    .toEqual([
      { field: 'idnum', id, val: 'Первый' },
      { field: 'idnum', id: '77', val: 'Второй' },
    ])
  // `\S` after the colon demands that something names the record before the value, and the `s`
  // flag lets the pattern run across line breaks in the dialog.
  await expect(page.getByRole('alertdialog')).toContainText(/Не сохранено: \S.*Второй.*Номер занят/s)
})

test('what becomes of edits after their list has been left is told once, by record and value', async ({
  page,
}) => {
  await openTable(page)
  const number = (place: number) => cell(page, place, 'idnum')
  const type = async (place: number, value: string) => {
    await number(place).dblclick()
    await page.keyboard.press('Control+a')
    await page.keyboard.type(value)
    await page.keyboard.press('Enter')
  }
  // Read while the rows are still drawn, since the dialogs that must name these records appear
  // after the list has been left.
  const streets = await Promise.all([0, 1, 2].map((place) => cell(page, place, 'street').innerText()))
  const held: Route[] = []
  // Requests pile up in the order they were sent, and `answer` takes the oldest. With a message it
  // replies with an error itself, without one it passes the request on. `void` drops the number
  // that `push` returns.
  await page.route(`**/${edit}`, (route) => void held.push(route))
  const answer = (mess?: string, status = 200) =>
    mess ? held.shift()!.fulfill({ status, json: { error: true, mess } }) : held.shift()!.continue()

  await type(0, 'Раз')
  await type(1, 'Два')
  await type(2, 'Три')
  await type(2, 'Четыре')
  // Four values were typed but only three requests are out. The fourth is for the same row as the
  // third and waits until that one has been answered.
  await expect.poll(() => held.length).toBe(3)
  await open(page, '/404')
  await expect(page.getByText('Ошибка 404')).toBeVisible()
  await answer('Номер занят')
  await expect(question(page)).toContainText(`${streets[0]}`)
  await expect(question(page)).toContainText(/Не сохранено: Рег\/зав №.*Раз\s*Номер занят/s)
  // A 401 asks the user to unlock first. The notice about the first record is still open and must
  // come through that unharmed, with the second one shown after it is closed.
  await answer('Сеанс прервался', 401)
  await unlock(page)
  await expect(question(page)).toContainText('Раз')
  await page.keyboard.press('Escape')
  await expect(question(page)).toContainText(/Два\s*Сеанс прервался/)
  await expect(question(page)).toContainText(`${streets[1]}`)
  await page.keyboard.press('Escape')
  await expect(question(page)).toBeHidden()

  // The refused third value was already replaced by a fourth, so telling the user about it would
  // only mislead. The refusal does release the waiting value, which is the one request held now.
  await answer('Номер занят')
  await expect.poll(() => held.length).toBe(1)
  await expect(question(page), 'a value that another one has replaced').toBeHidden()
  await answer()
})

test('a cell that is opened before moved rows are drawn anew keeps its record', async ({ page, door }) => {
  await openTable(page)
  await cell(page, 3, 'idnum').click()
  const id = await rowId(page, 3)
  // Both steps run in one browser task, so the row is added but the cells are still drawn in their
  // old places when F2 arrives. The focused element still stands at place 3 while its record
  // belongs at 4. The edit has to follow the record.
  await page.evaluate(() => {
    window.JT.SampleLifts!.tab.api.applyTransaction({ add: [{ id: 900_001 }] })
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'F2', bubbles: true }))
  })
  await page.keyboard.type('Новый')
  await page.keyboard.press('Enter')
  await expect(row(page, 4)).toHaveAttribute('row-id', id!)
  await expect(cell(page, 4, 'idnum')).toContainText('Новый')
  await expect.poll(() => edits(door)).toMatchObject([{ id }])
})

test('selected cells end when rows move, and the focus goes with its record', async ({ page }) => {
  await openTable(page)
  const selected = page.locator('.ag-cell-range-selected')
  const id = await rowId(page, 3)
  // Places 3 to 6 make four cells. After the rows move these places hold other records, so keeping
  // the range would silently select cells the user never chose.
  await cell(page, 3, 'gp').dragTo(cell(page, 6, 'gp'))
  await expect(selected).toHaveCount(4)
  await addOnTop(page, 900_001)
  await expect(row(page, 4)).toHaveAttribute('row-id', id!)
  await expect(cell(page, 4, 'gp')).toBeFocused()
  await expect(selected).toHaveCount(0)
  // The new range starts from the focus, which has moved with its record to place 4. One step down
  // gives places 4 and 5, hence two cells.
  await page.keyboard.press('Shift+ArrowDown')
  await expect(selected).toHaveCount(2)
  await expect(cell(page, 4, 'gp')).toHaveClass(/ag-cell-range-selected/)
})

test('a paste does not reach the record that has taken the place of another', async ({ page, door }) => {
  const rows = Array.from({ length: 60 }, (_, place) => ({ id: place + 1, city: 'Химки' }))
  const whole = { records: 60, recordsFiltered: 60 }
  await door.reply({ path: list, body: { rows, ...whole } })
  // The second reply holds the same 60 records with the first one moved to the end: ids 2 to 60,
  // then 1. Place 0, where the user clicked, now shows record 2.
  await door.reply({ path: list, body: { rows: [...rows.slice(1), rows[0]], ...whole } })
  await openTable(page)
  await cell(page, 0, 'idnum').click()
  await page.evaluate(() => window.JT.SampleLifts!.tab.api.refreshServerSide())
  await expect(row(page, 0)).toHaveAttribute('row-id', '2')
  // The event is made by hand and carries its own text, so neither clipboard permission nor real
  // clipboard content is needed. It must end in a notice and in no request at all, because the
  // clicked record is no longer where the paste would go.
  await page.evaluate(() => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Новый')
    document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  })
  await expect(toast(page, 'Вставлено не всё')).toBeVisible()
  expect(await edits(door)).toEqual([])
})

test('a ticked row goes when its whole list comes back without it, not with another search or block', async ({
  page,
  door,
}) => {
  // Queues one list reply. `found` is the size of the whole list and equals the number of rows
  // unless given, so a larger value turns the reply into one block of a longer list.
  const answer = (ids: number[], found = ids.length) =>
    door.reply({
      path: list,
      body: { rows: ids.map((id) => ({ id, city: 'Химки' })), records: found, recordsFiltered: found },
    })
  // Four replies for four requests in this order: opening, reload, search, reload under that
  // search.
  await answer([4, 3, 2])
  await answer([4, 2])
  await answer([1])
  await answer([1])
  await openLifts(page)
  // Places 0 and 1 are the records 4 and 3. The reload brings 4 and 2 as the complete list, which
  // proves that 3 is gone, and one selected row remains.
  for (const place of [0, 1]) await row(page, place).getByRole('checkbox').check()
  const reload = page.getByRole('button', { name: 'Обновить данные' })
  const selected = page.locator('.grid-status-selected')
  await reload.click()
  await expect(selected).toHaveText('Выделено: 1')
  await page.locator('#TGlobalSearch_SampleLifts').fill('1')
  await expect(row(page, 0)).toHaveAttribute('row-id', '1')
  // Record 4 is absent here because of the search, not because it was deleted. Neither the search
  // nor a reload under it may take its tick away.
  await reload.click()
  await expect.poll(() => door.requests(list)).toHaveLength(4)
  await row(page, 0).getByRole('checkbox').check()
  expect(await selectedIds(page)).toEqual([1, 4])

  const many = Array.from({ length: 500 }, (_, place) => place + 10)
  // 1 and the ids 11 to 509 make 500 rows out of 600. The next reply has 9 in place of 1, but as
  // 500 rows of 601 it is not the whole list. Record 1 may lie in a later block and stays ticked.
  await answer([1, ...many.slice(1)], 600)
  await answer([9, ...many.slice(1)], 601)
  await reload.click()
  await expect(count(page)).toHaveText('600')
  await reload.click()
  await expect(count(page)).toHaveText('601')
  expect(await selectedIds(page)).toEqual([4, 1])
  expect(await door.requests(list)).toHaveLength(6)
})

test('rows move, come and are sorted at once while the server leaves others unanswered', async ({ page }) => {
  // Returning nothing leaves a request open for good. Only blocks that start at 0 are passed on,
  // so later parts of the list stay empty throughout the test.
  await page.route(`**/${list}`, (route) =>
    /startRow=[1-9]/.test(route.request().postData() ?? '') ? undefined : route.fallback(),
  )
  await openTable(page)
  for (const place of [480, 1200, 2200, 480]) {
    // Waiting starts before the scroll, as the request may follow at once. Places 1200 and 2200
    // lead to the blocks from 1000 and 2000, which is `place - 200`. For 480 any request satisfies
    // the condition and nobody waits for it; there the text of row 485, from the first block, is
    // the proof.
    const asked = page.waitForRequest(
      (request) => place === 480 || Boolean(request.postData()?.includes(`startRow=${place - 200}&`)),
    )
    await page.locator('.ag-grid-viewport').evaluate((viewport, top) => viewport.scrollTo(0, top), 28 * place)
    await expect(page.locator(`.ag-row[row-index="${place + 5}"]`)).toBeVisible()
    if (place === 480) await expect(cell(page, 485, 'idnum')).toHaveText(/./)
    else await asked
  }
  const id = await rowId(page, 485)
  await page.evaluate(() => {
    const { api } = window.JT.SampleLifts!.tab
    // With row 0 taken out, the record at 485 must move to 484 right away, although requests for
    // later blocks are still open. Sorting afterwards needs only a new first block, which is
    // answered.
    api.applyTransaction({ remove: [{ id: api.getDisplayedRowAtIndex(0)!.id }] })
  })
  await expect(row(page, 484)).toHaveAttribute('row-id', id!)
  await page.getByRole('columnheader', { name: 'Улица' }).click()
  await expect(cell(page, 0, 'street')).toHaveText(/./)
})

test('a selection with Shift goes on from the row clicked or ticked last, and says when rows are missing', async ({
  page,
}) => {
  await openTable(page)
  const selected = page.locator('.grid-status-selected')
  const box = (place: number) => row(page, place).getByRole('checkbox')
  // Row 12 is clicked and then cleared, so it must not serve as the start of the range. Ticking
  // row 2 sets a new start: rows 2 to 5 make four, and going on to row 8 makes seven.
  await cell(page, 12, 'street').click()
  await box(12).uncheck()
  await box(2).check()
  await cell(page, 5, 'street').click({ modifiers: ['Shift'] })
  await expect(selected).toHaveText('Выделено: 4')
  await box(8).click({ modifiers: ['Shift'] })
  await expect(selected).toHaveText('Выделено: 7')

  await cell(page, 2, 'street').click()
  // The jump loads the block around row 1700 and skips those in between. The range from 2 to 1705
  // covers 1704 rows, of which 500 to 1499 were never loaded: 498 rows up to 499 and 206 from 1500
  // on give 704.
  await page.locator('.ag-grid-viewport').evaluate((viewport) => viewport.scrollTo(0, 28 * 1700))
  await cell(page, 1705, 'street').click({ modifiers: ['Shift'] })
  await expect(toast(page, 'Выделены только загруженные строки')).toBeVisible()
  await expect(selected).toHaveText('Выделено: 704')
})

test('a text of two lines stays as it is when its cell is only opened', async ({ page, door }) => {
  await door.reply({
    path: list,
    body: { rows: [{ id: 1, city: 'Тверь', idnum: '12\nстарый 7' }], count: 1 },
  })
  await openTable(page)
  const number = cell(page, 0, 'idnum')
  // A one-line input drops line breaks from its value, so its content differs from the stored text
  // as soon as it opens. Comparing the two on Enter would save a text without its break, although
  // the user typed nothing.
  await number.dblclick()
  await expect(number.locator('input')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(number).toHaveText('12 старый 7')
  expect(await edits(door)).toEqual([])
})

test('quick edits of one row follow one another, and none brings back an earlier value', async ({
  page,
  door,
}) => {
  await openTable(page)
  // The reply confirms the save without returning a row, so the page gets no fresh values and has
  // to keep what was typed.
  await door.reply({ path: edit, body: { rows: [] } })
  const save = await holdReplies(page, edit)
  for (const [column, value] of [
    ['gp', '777'],
    ['plandat', ''],
  ] as const) {
    // An empty `value` stands for the date column, whose input is filled in ISO form instead of
    // being typed into. The cell later shows the same day as 02.01.2030.
    await cell(page, 1, column).dblclick()
    if (value) await page.keyboard.type(value)
    else await page.locator('.ag-cell input[type=date]').fill('2030-01-02')
    await page.keyboard.press('Enter')
  }
  // The second edit of the row is already finished but not sent while the first is unanswered.
  // Sent side by side, the replies could cross and an older row could overwrite a newer value.
  await expect.poll(() => edits(door)).toHaveLength(1)
  await save()
  await expect.poll(() => edits(door)).toHaveLength(2)
  await expect(cell(page, 1, 'plandat')).toHaveText('02.01.2030')
  expect((await edits(door))[1]).toMatchObject({ field: 'plandat', val: '2030-01-02' })

  // A colleague changes the cell while the user types its old value again.
  const number = (await cell(page, 1, 'idnum').textContent()) ?? ''
  await cell(page, 1, 'idnum').dblclick()
  await page.keyboard.type(number)
  await page.evaluate(() => {
    const { api } = window.JT.SampleLifts!.tab
    // The update comes while the editor is open. What is typed equals the value from the beginning
    // of the edit but no longer the current one, so it is a change and has to be sent.
    api.applyTransaction({ update: [{ ...api.getDisplayedRowAtIndex(1)!.data, idnum: 'Чужой' }] })
  })
  await page.keyboard.press('Enter')
  await expect.poll(async () => (await edits(door))[2]).toMatchObject({ field: 'idnum', val: number })
})

test('group edit gives one value to the selected rows of a column, and to one column only', async ({
  page,
  door,
}) => {
  await openTable(page)
  const [first, last] = [cell(page, 2, 'gp'), cell(page, 6, 'gp')]
  await first.click()
  await page.getByRole('button', { name: 'Групповое изменение Отключено' }).click()
  // Shift extends from the cell clicked first, giving places 2 to 6. The double click inside this
  // range must not dissolve it, and so one typed value makes five requests.
  await last.click({ modifiers: ['Shift'] })
  await expect(page.locator('.ag-cell-range-selected')).toHaveCount(5)
  await cell(page, 4, 'gp').dblclick()
  await page.keyboard.type('640')
  await page.keyboard.press('Enter')
  await expect.poll(() => edits(door)).toHaveLength(5)
  expect((await edits(door)).every(({ val, NoErr }) => val === '640' && NoErr === 'true')).toBe(true)
  await expect(last).toHaveText('640')

  // A plain click reduces the selection to one cell even though group edit is still on, so only
  // this row changes and the number of requests rises to six.
  await cell(page, 3, 'gp').click()
  await page.keyboard.press('F2')
  await page.keyboard.type('320')
  await page.keyboard.press('Enter')
  await expect(cell(page, 3, 'gp')).toHaveText('320')
  await expect(last, 'a click has selected one cell').toHaveText('640')

  const before = await cell(page, 3, 'gp').textContent()
  // The drag ends in another column, so one value would have to fit both. The edit is refused as a
  // whole: the cell keeps its text and the count stays at six.
  await cell(page, 3, 'gp').dragTo(cell(page, 4, 'speed'))
  await page.keyboard.press('F2')
  await page.keyboard.type('5')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toContainText('Выделены разные столбцы')
  await expect(cell(page, 3, 'gp')).toHaveText(before ?? '')
  expect(await edits(door)).toHaveLength(6)
})

test('group edit takes the rows of its beginning, and the value that the first of them has already', async ({
  page,
  door,
}) => {
  const rows = [4, 3, 2].map((id) => ({ id, city: 'Химки', gp: id === 4 ? '400' : '630' }))
  await door.reply({ path: list, body: { rows, records: 3, recordsFiltered: 3 } })
  await openTable(page)
  await page.getByRole('button', { name: 'Групповое изменение Отключено' }).click()
  await cell(page, 0, 'gp').dragTo(cell(page, 1, 'gp'))
  // One round types nothing and the other types the 400 that the first row already has. Between
  // them exactly one 400 must be sent for record 4 and one for record 3. The drag right after
  // Enter sets a new selection at once, and the finished edit must still go to its own rows.
  for (const typed of ['', '400']) {
    await page.keyboard.press('F2')
    await page.keyboard.type(typed)
    await page.keyboard.press('Enter')
    await cell(page, 0, 'gp').dragTo(cell(page, 1, 'gp'))
  }
  await cell(page, 1, 'idnum').dblclick()
  await page.keyboard.type('Новый')
  // The click elsewhere ends the edit and moves the selection to record 2 in one go. The value
  // belongs to record 3, where the edit began.
  await cell(page, 2, 'idnum').click()
  // Typed and ended before ag-grid tells that an edit has begun.
  await page.evaluate(() => {
    // Key press and end of editing share one browser task, so no event about the start of the edit
    // has been delivered when it stops. The 7 has to reach record 2 all the same.
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: '7', bubbles: true }))
    window.JT.SampleLifts!.tab.api.stopEditing()
  })
  const sent = async () => (await edits(door)).map(({ id, val }) => [id, val])
  await expect.poll(sent).toEqual([
    ['4', '400'],
    ['3', '400'],
    ['3', 'Новый'],
    ['2', '7'],
  ])
})

test('group edit says which rows it has not reached, and keeps what they were to get', async ({
  page,
  door,
}) => {
  // The block from 500 is never answered, so row 500 has a place on the screen but no record
  // behind it.
  await page.route(`**/${list}`, (route) =>
    route.request().postData()?.includes('startRow=500') ? undefined : route.fallback(),
  )
  await openTable(page)
  await page.getByRole('button', { name: 'Групповое изменение Отключено' }).click()
  await page.locator('.ag-grid-viewport').evaluate((viewport) => viewport.scrollTo(0, 28 * 485))
  await cell(page, 498, 'gp').click()
  // Two steps down extend the range to rows 498, 499 and 500. Row 498 is saved, row 499 is
  // refused, and row 500 cannot be reached, which is what the notice reports.
  for (let row = 0; row < 2; row++) await page.keyboard.press('Shift+ArrowDown')
  await door.reply({ path: edit, body: {} })
  await door.reply({ path: edit, body: { ok: false, error: 'Лифт списан' } })
  await page.keyboard.press('F2')
  await page.keyboard.type('640')
  await page.keyboard.press('Enter')
  await expect(toast(page, 'Изменено не всё')).toBeVisible()
  await page.getByRole('alertdialog').getByRole('button').click()
  const refused = cell(page, 499, 'gp')
  await refused.hover()
  await expect(page.getByRole('tooltip')).toHaveText('Не сохранено: 640')
  await refused.dblclick()
  // Nothing is typed this time. The editor brings up the refused 640 and Enter sends it again, the
  // third request after the two of the group edit.
  await page.keyboard.press('Enter')
  await expect.poll(async () => (await edits(door)).map(({ val }) => val)).toEqual(['640', '640', '640'])
})

test('a reference is chosen from a list that the server finds', async ({ page, door }) => {
  await openTable(page)
  const engineer = cell(page, 0, 'sip')
  await engineer.dblclick()
  await page.keyboard.type('Орлов')
  const found = () => door.requests('samples/lifts/helper')
  // The search goes out with what was typed and with the column it is for. Earlier requests for
  // parts of the name are tolerated, since only the latest one is looked at.
  await expect
    .poll(async () => (await found()).at(-1)?.fields)
    .toMatchObject({ q: 'Орлов', 'd[input]': 'sip' })
  const choice = page.getByRole('option').first()
  await expect(choice).toContainText('Орлов')
  await choice.click()
  await expect(engineer).toContainText('Орлов')
  // The cell shows a name, but what is saved is the number of the chosen entry, hence the
  // digits-only pattern.
  expect((await edits(door))[0]).toMatchObject({ field: 'sip', val: expect.stringMatching(/^\d+$/) })

  await engineer.dblclick()
  await page.keyboard.press('Escape')
  await expect(page.locator('.grid-choice-editor')).toBeHidden()
  expect(await edits(door)).toHaveLength(1)

  // Enter may come before the list.
  await engineer.dblclick()
  await page.keyboard.type('Новиков')
  // Enter is remembered until the choices arrive and then takes effect. The focus has to come back
  // to the cell so that the keyboard can go on from there.
  await page.keyboard.press('Enter')
  await expect(engineer).toContainText('Новиков')
  await expect(engineer).toBeFocused()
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
  // Opening the inner group asks for a block of its own, counted from 0 again. `groupKeys` gives
  // the path to it from the outside in, with the code 3 and not the displayed name.
  expect(opened).toMatchObject({ startRow: '0', endRow: '500', 'groupKeys[]': ['Химки', '3'] })
  expect(opened).toMatchObject({
    'rowGroupCols[0][id]': 'city',
    'rowGroupCols[1][field]': 'tp',
    'rowGroupCols[1][aggFunc]': '',
  })
  await expect(page.locator('.grid-status')).toContainText('Всего групп: 8')

  await page.getByRole('checkbox', { name: 'ID', exact: true }).check()
  // A group row is no record, so the id column stays empty for it instead of showing some internal
  // key.
  await expect(cell(page, 0, 'id')).toHaveText('')
  await page.locator('.ag-header-cell[col-id=street]').getByRole('button', { name: 'Меню столбца' }).click()
  await page.getByRole('menuitem', { name: 'Экспорт', exact: true }).click()
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('menuitem', { name: 'Экспорт в CSV' }).click(),
  ])
  // A group is exported as its name followed by empty cells. With the `m` flag `$` matches before
  // a line feed, so the pattern also checks that lines end in a carriage return and a line feed.
  expect(readFileSync(await download.path(), 'utf8')).toMatch(/^"Химки",""(,"")+\r$/m)
  await expect(page.getByText('Выгружено групп: 8 из 8')).toBeVisible()

  await page.getByRole('button', { name: 'Обновить данные' }).click()
  await expect(group('Полное').getByRole('button', { name: 'Свернуть' })).toBeVisible()
  await group('Химки').getByRole('button', { name: 'Свернуть' }).click()
  // Closing the outer group takes its inner groups and records with it, which leaves the eight
  // city rows.
  await expect(page.locator('.ag-row')).toHaveCount(8)

  await page.setViewportSize({ width: 390, height: 800 })
  await expect(page.locator('[role=columnheader][col-id=groups]')).toHaveCSS('width', '24px')
})

test('a block that fails is told once, and the list can be loaded again', async ({ page, door }) => {
  // Three failures cover the first load and two repeats; the third repeat gets a normal reply.
  // Each round waits for the dialog to disappear after one Escape, so a second notice for the same
  // failure would break the test.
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
  // Copies the data, so the edited versions below are new objects and do not alter the row inside
  // the table.
  const row = await page.evaluate(() => ({
    ...window.JT.SampleLifts!.tab.api.getDisplayedRowAtIndex(4)!.data,
  }))
  // The known id updates its row and the new one goes on top. The changed record is therefore
  // looked for at place 5 instead of 4, and the total grows to 5001.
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
  // The last list request was limited to one row and filtered by the id of the record, so the rest
  // of the list is not loaded again for a single removal.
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
  // The changes are applied while the request is held and before it is passed on. The server knows
  // nothing of them, so its reply still has the removed row and the old text, and the page has to
  // apply both changes on top.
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

test('a saved value outlasts an older reply of the list, also in a row that has come twice', async ({
  page,
  door,
}) => {
  const lift = { id: 1, city: 'Химки', idnum: 'Старый' }
  // The same record comes twice, as two rows with one id. A saved value has to appear in both, not
  // just in the row that was edited.
  const body = { rows: [lift, lift], records: 1, recordsFiltered: 1 }
  await door.reply({ path: list, body })
  // The rows are unchanged, but the total of 2 makes it visible when this reply has been applied.
  // Without that sign the last check could pass before the old number had a chance to return.
  await door.reply({ path: list, body: { ...body, records: 2 } })
  await door.reply({ path: edit, body: {} })
  await openTable(page)
  // The list is asked before the edit and answered after it has been saved. The reply is therefore
  // older than the new number and must not overwrite it.
  const refresh = await holdReplies(page, list)
  await page.getByRole('button', { name: 'Обновить данные' }).click()
  await cell(page, 1, 'idnum').dblclick()
  await page.keyboard.type('Новый')
  await page.keyboard.press('Enter')
  for (const place of [0, 1]) await expect(cell(page, place, 'idnum')).toHaveText('Новый')
  await refresh()
  await expect(count(page)).toHaveText('1 из 2')
  for (const place of [0, 1]) await expect(cell(page, place, 'idnum')).toHaveText('Новый')
})

test('a hint stays the only one, and a heading that does not fit tells its name on hover', async ({
  page,
}) => {
  // The clock is replaced before the page loads so that the timers of the page run on it, and five
  // seconds can pass at once further down.
  await page.clock.install()
  await openLifts(page)
  await cell(page, 0, 'pstat').hover()
  await expect(page.getByRole('tooltip')).toHaveText(/./)
  await page.clock.fastForward(5000)
  await expect(page.getByRole('tooltip')).toHaveCount(1)
  const heading = page.locator('.ag-header-row-column .ag-header-cell[col-id="city"]')
  const name = (await heading.innerText()).trim()
  const { x, y, width, height } = (await heading.boundingBox())!
  // Two pixels inside the right edge lies the handle for the width. Pulling it to 25 px from the
  // left leaves too little room for the name, which was read before. The hover at 12 px then still
  // hits the narrowed heading.
  await page.mouse.move(x + width - 2, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + 25, y + height / 2)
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
    // Three columns are asked for, but only `tp` and `street` are expected to be kept, both in the
    // stored view and when it is opened again.
    api.setRowGroupColumns(['tp', 'maker', 'street'])
    api.applyColumnState({ state: [{ colId: 'stops', hide: true }] })
  })
  await tools.getByRole('button', { name: 'Мои фильтры' }).click()
  await expect(views.getByRole('menuitem')).toHaveText([/Создать/])
  await views.getByRole('menuitem', { name: 'Создать' }).click()
  await page.getByLabel('Название').fill('Химки по типам')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await expect.poll(() => door.requests('system/myTables/list')).toHaveLength(2)
  const { fields } = (await door.requests('system/myTables/add'))[0]!
  expect(fields).toMatchObject({ TableName: 'SampleLifts', Pivot: '0', GroupState: 'tp,street' })
  // Filters and column state travel as JSON texts inside the form, so they are parsed before
  // anything is compared.
  expect(JSON.parse(String(fields.FilterModel))).toHaveProperty('city.filter', 'Химки')
  expect(JSON.parse(String(fields.ColumnState))).toContainEqual(
    expect.objectContaining({ colId: 'tp', rowGroupIndex: 0 }),
  )

  await page.evaluate(() => {
    // Puts the table into a different state first. Otherwise opening the view could do nothing and
    // the checks below would still hold.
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
  const remove = page.getByRole('button', { name: 'Удалить', exact: true })
  // The question opens with the focus on the refusal, so a second Enter out of habit cancels. Only
  // the explicit click on the confirmation removes the view, after which the list of views is
  // loaded a third time.
  await remove.press('Enter')
  await expect(page.getByRole('button', { name: 'Нет, отменить' })).toBeFocused()
  await page.keyboard.press('Enter')
  await remove.click()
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
  // Recorded requests outlive the reload: one from opening, one from the filter, and a single one
  // after the reload that already contains the filter. Loading first and filtering afterwards
  // would make four.
  expect(requests).toHaveLength(3)
  expect(requests.at(-1)?.fields).toMatchObject({ 'filterModel[city][filter]': 'Химки' })

  // State that another version has left must not keep the list from opening.
  await page.evaluate(() => {
    // One entry names a column that does not exist, the other is valid JSON but no column state.
    // The list has to open unfiltered with its 5000 records and tell the user that something was
    // left out.
    localStorage.setItem('saveFilter_SampleLifts', '{"gone":{"filterType":"text","filter":"1"}}')
    localStorage.setItem('saveFilterCS_SampleLifts', '5')
  })
  await page.reload()
  await expect(count(page)).toHaveText('5000')
  await expect(toast(page, 'Отбор неполный')).toBeVisible()
})

test('the keyboard selects, copies and pastes as in a spreadsheet', async ({ page, context, door }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openTable(page)
  await cell(page, 1, 'city').click()
  await page.keyboard.press('ArrowDown')
  // One step down and one to the right span rows 2 and 3 across two columns, four cells in all.
  // They are copied with a tab between columns and a line feed between rows.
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
  // The space between thousands and the decimal comma are turned into 1100.5. The third line is no
  // number and is not sent, hence two requests for three lines.
  expect((await edits(door)).map(({ val }) => val)).toEqual(['900', '1100.5'])

  await page.evaluate(() => navigator.clipboard.writeText('450'))
  // One copied value fills the whole selected range, here places 6 to 8, so three more requests
  // with 450 follow.
  await cell(page, 6, 'gp').dragTo(cell(page, 8, 'gp'))
  await page.keyboard.press('Control+v')
  await expect
    .poll(async () => (await edits(door)).slice(2).map(({ val }) => val))
    .toEqual(['450', '450', '450'])

  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await cell(page, 2, 'gp').dragTo(cell(page, 4, 'gp'))
  await expect(totals(page)).toContainText('Сумма')
  await page.getByRole('button', { name: 'Скопировать из первой ячейки' }).click()
  await expect(cell(page, 4, 'gp')).toHaveText('900')
  // Three cells with 900 from the first one make 2700. The total has to follow the copied values
  // without a reload.
  await expect(totals(page)).toContainText('Сумма: 2 700')
})

test('a paste stores what was shown where that fits, says what found no place, and is one step back', async ({
  page,
  context,
  door,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const rows = [1, 2, 3].map((id) => ({
    id,
    city: 'Химки',
    idnum: `70${id}`,
    sip: 5,
    sip_txt: 'Орлов И. С.',
    price: 900.5,
    plandat: '2027-02-01',
    comment: '',
  }))
  await door.reply({ path: list, body: { rows, records: 3, recordsFiltered: 3 } })
  await door.reply({ path: edit, body: { rows: [] }, times: 0 })
  await page.setViewportSize({ width: 2000, height: 800 })
  await openTable(page)
  // Without `text` the clipboard stays as the preceding copy left it. An empty string is
  // different: it is written, and pasting it must do nothing.
  const paste = async (row: number, column: string, text?: string) => {
    if (text !== undefined) await page.evaluate((copied) => navigator.clipboard.writeText(copied), text)
    await cell(page, row, column).click()
    await page.keyboard.press('Control+v')
  }
  const sent = async (from = 0) =>
    (await edits(door)).slice(from).map(({ field, id, val }) => `${field} ${id}: ${val}`)
  const incomplete = page.locator('.notice', { hasText: 'Вставлено не всё' })

  await cell(page, 0, 'sip').click()
  await page.keyboard.press('Control+c')
  await paste(1, 'comment')
  await paste(1, 'price')
  await expect(incomplete).toContainText('Не подошло значений: 1')
  await cell(page, 0, 'price').click()
  await page.keyboard.press('Control+c')
  await paste(1, 'gp')
  await paste(2, 'comment')
  // A copied reference gives its name to a text column and is turned down by the price, which is
  // the one value that did not fit. The copied price arrives as 900.5 in a number column but as
  // 900,5, the way it was shown, in a text column.
  await expect.poll(() => sent()).toEqual(['comment 2: Орлов И. С.', 'gp 2: 900.5', 'comment 3: 900,5'])
  await paste(0, 'idnum', '')
  // The first cell is quoted, so its line break and doubled quotes belong to the text. In the
  // second line the quotes do not enclose the whole cell and stay as they are. 703 equals what row
  // 3 already has and is not sent; 704 and 705 find no row.
  await paste(0, 'idnum', '"Лифт\n""А"""\r\n"Б" 702\r\n703\r\n704\r\n705\r\n')
  await expect(incomplete.last()).toContainText('Не нашлось места для строк: 2')
  await expect.poll(() => sent(3)).toEqual(['idnum 1: Лифт\n"А"', 'idnum 2: "Б" 702'])
  await page.keyboard.press('Control+z')
  // One undo takes back both cells of the paste. The order in which they are sent is not fixed, so
  // the texts are sorted before they are compared.
  await expect.poll(async () => (await sent(5)).toSorted()).toEqual(['idnum 1: 701', 'idnum 2: 702'])
  await paste(0, 'plandat', '31.02.2027')
  await expect(incomplete).toHaveCount(3)
  await cell(page, 0, 'plandat').dblclick()
  // The browser accepts this date, so the page itself has to turn down the year 27. The count of
  // seven is made up of three, two and two from the steps above.
  await page.locator('.ag-cell input[type=date]').fill('0027-02-01')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Такой даты нет')).toBeVisible()
  expect(await edits(door)).toHaveLength(7)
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
  // The same entry of the menu changes its name once the table fills the window, so the way back
  // is found where the way in was.
  await menu.getByRole('menuitem', { name: 'Уменьшить таблицу' }).click()
  await expect(grid).toHaveCSS('position', 'static')
  await expect(page.locator('body')).not.toHaveClass(/fullscreenTable/)
  await expect(page.locator('.grid-status')).toBeInViewport({ ratio: 1 })
  // The table gets 700 of 1200 px but 300 of 400, so its height is neither a fixed share of the
  // window nor the window less a fixed amount.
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
  // The touch is sent through the browser's protocol without an end, which is how a finger stays
  // down until the menu appears. Lifting it would count as a tap on the cell, and in this mode
  // that would open the record, so the address is checked as well.
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 9, y: y + 9 }] })
  await expect(open).toBeVisible()
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await expect(open).toBeFocused()
  await expect(page).toHaveURL(/grid$/)
  await page.keyboard.press('Escape')

  // Rows move under a finger that is down.
  const box = (await row(page, 4).getByRole('checkbox').boundingBox())!
  const touchPoints = [{ x: box.x + 5, y: box.y + 5 }]
  // The finger goes down on the box of one record, and the added row pushes another one under it
  // before it is lifted. The release may not tick the record that has arrived there; `check` then
  // makes sure the original one is ticked, and it must be the only one.
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  const id = Number(await rowId(page, 4))
  await addOnTop(page, 900_001)
  await expect(row(page, 5)).toHaveAttribute('row-id', String(id))
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await row(page, 5).getByRole('checkbox').check()
  expect(await selectedIds(page)).toEqual([id])
})

test('the exported spreadsheet holds what the server has: texts as they are, numbers as numbers, dates as dates', async ({
  page,
  door,
}) => {
  // Chosen for what an export can spoil: a number with a leading zero that must remain text, a
  // price that comes as text but must become a number, and a date that must become a real date.
  const lift = { id: 7, city: 'Химки', idnum: '0274051582', gp: 400, price: '1500.10', plandat: '2027-02-01' }
  await door.reply({ path: list, body: { rows: [lift], records: 2, recordsFiltered: 2 } })
  await door.reply({ path: edit, status: 500, body: { title: 'Нельзя', mess: 'Лифт списан' } })
  await openTable(page)
  await cell(page, 0, 'gp').dblclick()
  // This edit is refused, so the cell shows a 1 that the server does not have. The file has to
  // contain 400.
  await page.keyboard.type('1')
  await page.keyboard.press('Enter')
  await page.getByRole('alertdialog').getByRole('button', { name: 'ОК' }).click()

  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Экспорт в Excel' }).click(),
  ])
  await expect(page.getByText('Выгружено записей: 1 из 2')).toBeVisible()
  // The defaults stand in for a missing sheet or row, so an empty file fails in the checks below
  // and not while it is taken apart.
  const [
    {
      sheet,
      data: [headings = [], values = []],
    } = { sheet: '', data: [] },
  ] = await readWorkbook(await download.path())
  expect(sheet).toBe('Korvim')
  expect(Object.fromEntries(headings.map((heading, index) => [heading, values[index]]))).toMatchObject({
    'Рег/зав №': '0274051582',
    'Г/П': 400,
    Цена: 1500.1,
    'Плановая дата': new Date('2027-02-01'),
  })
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
    // This table belongs to the page that was just left. A call that comes late must do no harm,
    // and its selection reads as empty.
    left.refreshServerSide({ purge: true })
    // The element is claimed here already, before `init`, which is why a second attempt on the
    // same id further down returns false. A single space counts as content, and a missing element
    // gives false too.
    const own = window.JTabCreat('Own')
    if (!own) return undefined
    own.tab.api.setRowData([{ id: 99 }])
    // The settings are read by `init`, so they are assigned before it. Row data may be given
    // earlier, as above, or later; what is set last is what the page shows.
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
  // The placeholder in the link is replaced by the id of the row. A reference without its text
  // stays blank instead of showing the bare 7, while a state with no icon of its own shows its
  // code 5.
  await expect(own.locator('[row-id="42"] a')).toHaveAttribute('href', '#/lifts/42')
  await expect(own.locator('[row-id="42"] [col-id=sip]')).toHaveText('')
  await expect(own.locator('[row-id="43"] .ag-cell')).toHaveText(['5', 'Орлов И. С.'])
  await expect(page.locator('#btn-top-panel-Own .Tab2Tab')).toHaveClass(/btn-success/)
})

test('rows that the page holds are grouped, pasted into, filtered, ticked by their group, and taken out', async ({
  page,
}) => {
  await visitGallery(page, 'grid-held')
  const rows = page.locator('.ag-row')
  await expect(rows).toHaveCount(9)
  const first = page.locator('.ag-row[row-index="0"]')
  await expect(first).toContainText('ул. Мира, д. 7')
  await expect(cell(page, 1, 'groups')).toHaveText('п. 1')
  await cell(page, 2, 'regnum').click()
  // The pasted lines go to places 2 and 4, because place 3 is the heading of the next group and
  // takes no value.
  await cell(page, 2, 'regnum').evaluate((element) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', '691\r\n692\r\n')
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  })
  await expect(cell(page, 2, 'regnum')).toHaveText('691')
  await expect(cell(page, 4, 'regnum')).toHaveText('692')
  await page.keyboard.press('Control+z')

  await first.getByRole('checkbox').check()
  // Ticking a group ticks its two records. The later steps count on this number.
  await expect(page.locator('.ag-row-selected')).toHaveCount(2)

  await page.getByRole('textbox', { name: 'Рег.№ фильтр' }).fill('69')
  await expect(count(page)).toHaveText('6')
  await first.getByRole('checkbox').uncheck()
  await page.getByRole('textbox', { name: 'Рег.№ фильтр' }).fill('699')
  await expect(rows).toHaveCount(2)
  // One record is left together with the row of its group, so two rows are drawn but one record is
  // counted.
  await expect(count(page)).toHaveText('1 из 6')
  // What the filter hides is not selected with the rest.
  const selected = page.locator('.grid-status-selected')
  await first.getByRole('checkbox').check()
  await expect(selected).toHaveText('Выделено: 1')
  await first.getByRole('checkbox').uncheck()
  await page.evaluate(() => window.JT.PickedLifts!.tab.api.selectAll())
  await expect(selected).toHaveText('Выделено: 1')
  await page.getByRole('button', { name: 'Сбросить фильтры' }).click()
  await first.getByRole('checkbox').check()
  await first.getByRole('button', { name: 'Свернуть' }).click()
  // Nine rows less the two records of the closed group. Both are still selected, though no longer
  // drawn.
  await expect(rows).toHaveCount(7)
  await expect(first.getByRole('button', { name: 'Развернуть' })).toBeVisible()

  // Removes at most the given number of selected rows, first ones first. Two calls empty the
  // closed group step by step: after the first the number of drawn rows stays at seven, after the
  // second the group has no records and its own row goes, leaving six.
  const removeSelected = (most: number) =>
    page.evaluate((most) => {
      const { api } = window.JT.PickedLifts!.tab
      api.applyTransaction({ remove: api.getSelectedRows().slice(0, most) })
    }, most)
  await removeSelected(1)
  await expect(count(page)).toHaveText('5')
  await expect(rows, 'the closed group stays closed').toHaveCount(7)
  await removeSelected(1)
  await expect(count(page)).toHaveText('4')
  await expect(rows).toHaveCount(6)
  expect(await page.evaluate(() => window.JT.PickedLifts!.tab.api.getSelectedRows())).toEqual([])

  // ag-grid reports them a little later.
  await page.evaluate(() => {
    // Data and removal follow in one task, so whatever the table reports about the new rows
    // arrives when it no longer exists. That must neither fail nor draw anything.
    window.JT.PickedLifts!.tab.api.setRowData([{ id: 9 }])
    window.JT.PickedLifts!.destroy()
  })
  await expect(rows).toHaveCount(0)
})

test('where others come in between rows that the page holds, a selection ends and an edit goes on', async ({
  page,
}) => {
  await visitGallery(page, 'grid-held')
  await page.evaluate(() => window.JT.PickedLifts!.tab.api.setRowGroupColumns([]))
  await page.getByRole('columnheader', { name: 'Рег.№' }).click()
  await expect(row(page, 0)).toHaveAttribute('row-id', '6')
  await cell(page, 1, 'regnum').dragTo(cell(page, 3, 'regnum'))
  const selected = page.locator('.ag-cell-range-selected')
  await expect(selected).toHaveCount(3)
  await page.evaluate(() => {
    const { api } = window.JT.PickedLifts!.tab
    // Starts from the stored data and replaces the number only. An update with the id and number
    // alone could lose the remaining columns of the row.
    const numbered = (id: number, regnum: string) => ({ ...api.getRowNode(id)!.data!, regnum })
    api.applyTransaction({
      update: [numbered(4, '699'), numbered(1, '696')],
      add: [{ id: 7, regnum: '700' }],
    })
  })
  // The new numbers reorder the rows inside the selected places. Three cells would still be
  // selected by position but not the same three records, so the selection ends.
  await expect(row(page, 2)).toHaveAttribute('row-id', '1')
  await expect(selected).toHaveCount(0)

  await cell(page, 2, 'regnum').dblclick()
  await page.keyboard.type('1')
  // The added row sorts before the others and pushes the edited one down between two key strokes.
  // Editor and focus must survive the move, so that 1 and 2 arrive as 12 in record 1.
  await page.evaluate(() =>
    window.JT.PickedLifts!.tab.api.applyTransaction({ add: [{ id: 8, regnum: '0' }] }),
  )
  await page.keyboard.type('2')
  await page.keyboard.press('Enter')
  await expect(page.locator('.ag-row[row-id="1"] [col-id=regnum]')).toHaveText('12')
  await expect(row(page, 0)).toHaveAttribute('row-id', '8')

  await cell(page, 2, 'regnum').click()
  const next = await rowId(page, 3)
  await page.keyboard.press('ArrowDown')
  // The grid reports a new focus from a timer.
  await page.evaluate(() =>
    setTimeout(() => window.JT.PickedLifts!.tab.api.applyTransaction({ add: [{ id: 9, regnum: '1' }] })),
  )
  await expect(row(page, 4)).toHaveAttribute('row-id', next!)
  await expect(cell(page, 4, 'regnum')).toBeFocused()
})
