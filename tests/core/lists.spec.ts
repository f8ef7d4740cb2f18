/*
 * Drives a gallery page with lists in a browser and checks actions on ticked rows, embedded lists,
 * editing in cells and what counts as unsaved work. Replies are arranged on the door before the
 * step that asks for them, and the same door later tells which requests arrived and with which
 * fields. Each test calls openLifts, so the expected texts follow from its four rows, ids 4 to 1,
 * and their pstat. Requests add up over a whole test, so a new step that loads the list changes
 * the counts expected further down.
 */
import type { Page } from '@playwright/test'
import { visitGallery } from '../gallery.ts'
import { type Door, expect, holdReplies, test, unlock } from '../korvim.ts'
import { button, dialog, question } from '../locators.ts'

const list = 'samples/lifts/list'
const edit = 'samples/lifts/edit'
/**
 * Rows are found by their place in the list, counted from 0, not by id: index 0 is lift 4 and
 * index 3 is lift 1. The id picks the list, as several can be on one page.
 */
const row = (page: Page, index: number, id = 'SampleLifts') =>
  page.locator(`#${id} .ag-row[row-index="${index}"]`)
const cell = (page: Page, index: number, column: string, id?: string) =>
  row(page, index, id).locator(`[col-id="${column}"]`)
/**
 * Ids come back as strings in the order of sending, so expectations say '4', not 4.
 */
const sentIds = async (door: Door) => (await door.requests(edit)).map(({ fields }) => fields.id)

/** Lifts 4 to 1, of which the second one is not in work. */
async function openLifts(page: Page, door: Door, ticked: number[] = []) {
  // The idnum is 70 followed by the id, so id 4 reads 704. Id 3, at index 1, gets pstat 15 and the
  // rest 6, which later decides whether the date action takes a row.
  const rows = [4, 3, 2, 1].map((id) => ({ id, idnum: `70${id}`, pstat: id === 3 ? 15 : 6 }))
  await door.reply({ path: list, body: { rows, records: 4, recordsFiltered: 4 }, times: 0 })
  await visitGallery(page, 'grid-actions')
  // Rows must be drawn before they can be ticked. Waiting here also means the first list request
  // is already among those counted later.
  await expect(cell(page, 0, 'idnum')).toHaveText('704')
  for (const index of ticked) await row(page, index).getByRole('checkbox').check()
}

async function choose(page: Page, name: string) {
  await page.locator('.top-panel-tab').getByRole('button', { name: 'Меню' }).click()
  await page.getByRole('menuitem', { name }).click()
}

test('an action takes the rows that qualify in the order of the list, and reports those that failed', async ({
  page,
  door,
}) => {
  // Index 1 is lift 3 with pstat 15, so the only ticked row does not qualify and the action ends
  // with a message.
  await openLifts(page, door, [1])
  await choose(page, 'Назначить дату')
  await expect(question(page)).toContainText('Не выбраны лифты в работе')
  await button(page, 'ОК').click()

  // The ticks are set in the order 1, 4, 2, and lift 3 is still ticked from before. Three of the
  // four qualify, hence 3 in the dialog, and they are sent as 4, 2, 1, the order of the list.
  for (const index of [3, 0, 2]) await row(page, index).getByRole('checkbox').check()
  // These replies meet the first two requests: lift 4 is refused with a text of its own, lift 2
  // ends in a 504. Neither stops the action, and lift 1 is the one counted as done.
  await door.reply({ path: edit, body: { error: true, mess: 'Лифт остановлен' } })
  await door.reply({ path: edit, status: 504, body: {} })
  await choose(page, 'Назначить дату')
  await expect(page.getByText('Назначить дату? (3 шт)')).toBeVisible()
  await page.locator('[name=plandat]').fill('2027-03-01')
  await page.getByRole('button', { name: 'Назначить', exact: true }).click()

  await expect(question(page)).toContainText(
    /Выполнено 1 из 3.*Лифт 704: Лифт остановлен.*Лифт 702: Сервер не ответил/s,
  )
  expect(await sentIds(door)).toEqual(['4', '2', '1'])
  expect((await door.requests(edit))[2]?.fields.val).toBe('2027-03-01')
  // The second request is the reload after the action. It comes in its own time, so it is polled
  // for.
  await expect.poll(async () => (await door.requests(list)).length).toBe(2)
  // Four rows were ticked and one was done, which leaves three.
  await expect(page.locator('.grid-status-selected')).toHaveText(/Выделено: 3/)
})

test('a running action can be stopped, and no other starts meanwhile, even after the page was left', async ({
  page,
  door,
}) => {
  await openLifts(page, door, [0, 2, 3])
  // Holding the replies keeps the action at its first row until reply() is called.
  const reply = await holdReplies(page, edit)
  await choose(page, 'Назначить дату')
  await page.getByRole('button', { name: 'Назначить', exact: true }).click()
  await expect(page.locator('.list > .wait-overlay')).toBeVisible()
  await expect(page.locator('.progress-notice')).toContainText('Готово 0 из 3')

  // Changing only the hash keeps the document and its scripts alive, so the action goes on while
  // its list is gone. A full page load would end it.
  await page.evaluate(() => location.assign('#/dashboard'))
  await expect(page.locator('#SampleLifts')).toHaveCount(0)
  await page.goBack()
  await row(page, 0).getByRole('checkbox').check()
  await choose(page, 'Утвердить')
  await expect(page.getByText('Дождитесь окончания начатого действия')).toBeVisible()

  // The stop comes while the request for lift 4 is still out. Its reply is let through afterwards
  // and still counts, so 1 is done and 2 are left. Letting it through first could send lift 2 as
  // well.
  await page.getByRole('button', { name: 'Прервать' }).click()
  await reply()
  await expect(question(page)).toContainText(/Выполнено 1 из 3.*прервано, осталось 2/s)
  expect(await sentIds(door)).toEqual(['4'])
})

test('an action ends with its sign-in, and its own user hears what is left', async ({ page, door }) => {
  await openLifts(page, door, [0, 2, 3])
  await door.reply({ path: edit, status: 401 })
  const refuse = await holdReplies(page, edit)
  await choose(page, 'Назначить дату')
  await page.getByRole('button', { name: 'Назначить', exact: true }).click()
  await expect(page.locator('.progress-notice')).toContainText('Готово 0 из 3')
  // The lock falls while the first request is out, so the 401 arrives when the screen is already
  // locked. The report is looked for only after unlock.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await refuse()
  await unlock(page)
  await expect(question(page)).toContainText(/Выполнено 0 из 3.*прервано, осталось 3/s)
  // The refused request is not repeated after the new sign-in. Lift 4 therefore counts among the 3
  // left, together with lifts 2 and 1.
  expect(await door.requests(edit)).toHaveLength(1)
})

test('one request serves all rows or the row of a menu, and refused rows are not counted as done', async ({
  page,
  door,
}) => {
  const approve = 'samples/lifts/approve'
  await openLifts(page, door, [0, 2])
  await expect(row(page, 0)).toHaveClass(/fw-bold/)
  // Lifts 4 and 2 go out in one request, and the reply splits them: 4 comes back as a changed row,
  // 2 as an error, which gives 1 of 2. The new pstat 15 is what takes the bold type off row 0.
  await door.reply({ path: approve, body: { rows: [{ id: 4, idnum: '704', pstat: 15 }], errors: [2] } })
  await choose(page, 'Утвердить')
  await expect(question(page)).toContainText(/Выполнено 1 из 2.*ID 2/s)
  await button(page, 'ОК').click()
  await expect(row(page, 0)).not.toHaveClass(/fw-bold/)

  // Both lists are empty, yet the result is 1 of 1: a row counts as done unless it is named in
  // errors, not because it came back in rows.
  await door.reply({ path: approve, body: { rows: [], errors: [] } })
  await cell(page, 1, 'idnum').click({ button: 'right' })
  // The row menu works on lift 3 alone. Its pstat 15 rules out the date action but not the
  // approval.
  await expect(page.getByRole('menuitem', { name: 'Назначить дату' })).toBeDisabled()
  await page.getByRole('menuitem', { name: 'Утвердить' }).click()
  await expect(page.getByText('Выполнено 1 из 1')).toBeVisible()
  // A single id arrives as a plain string, several as an array.
  expect((await door.requests(approve)).map(({ fields }) => fields['list[]'])).toEqual([['4', '2'], '3'])
  // Still only the first load: the changed row was taken from the reply without asking for the
  // list again.
  expect(await door.requests(list)).toHaveLength(1)

  // After a 504 nobody knows whether the server has written the change, so the message says it may
  // be there and the list is loaded a second time.
  await door.reply({ path: approve, status: 504, body: {} })
  await cell(page, 1, 'idnum').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Утвердить' }).click()
  await expect(question(page)).toContainText('уже записаны')
  await expect.poll(() => door.requests(list), 'the list shows whether they were').toHaveLength(2)
  await button(page, 'ОК').click()

  await door.reply({ path: approve, status: 401, body: {} })
  await cell(page, 1, 'idnum').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Утвердить' }).click()
  await unlock(page)
  await expect(question(page)).toContainText(/Выполнено 0 из 1.*прервано, осталось 1/s)
})

test('an action passes over a value that the server has refused, also when its row has changed since', async ({
  page,
  door,
}) => {
  await openLifts(page, door, [1])
  await page.getByRole('button', { name: 'Режим таблицы' }).click()
  // The refusal leaves lift 3 at pstat 15 on the server, although the value for lifts in work was
  // chosen in its cell.
  await door.reply({ path: edit, body: { ok: false, error: 'Лифт списан' } })
  await cell(page, 1, 'pstat').dblclick()
  await page.getByRole('option', { name: 'В работе' }).click()
  await expect(question(page)).toContainText('Лифт списан')
  await button(page, 'ОК').click()
  // The approval fails for the same lift, so it reports 0 of 1. The date action after it must
  // still judge the row by 15 and find nothing to do.
  await door.reply({ path: 'samples/lifts/approve', body: { rows: [], errors: [3] } })
  await choose(page, 'Утвердить')
  await expect(question(page)).toContainText('Выполнено 0 из 1')
  await button(page, 'ОК').click()
  await choose(page, 'Назначить дату')
  await expect(question(page)).toContainText('Не выбраны лифты в работе')
})

test('an embedded list has its own filter, columns and row action, and not the filters kept for the whole list', async ({
  page,
  door,
}) => {
  // An init script runs before the page's own scripts, so the kept filter is in place when the
  // list first looks for it. It has to be added before openLifts opens the page.
  await page.addInitScript(() => {
    localStorage.saveFilter_SampleLifts = '{"idnum":{"filterType":"text","type":"contains","filter":"9"}}'
  })
  await openLifts(page, door)
  const [first] = await door.requests(list)
  expect(first?.fields.city).toBe('Химки')
  // The key is wrapped in an array because a plain string would be read as a path, and its
  // brackets as steps into nested objects.
  expect(first?.fields).not.toHaveProperty(['filterModel[idnum][filter]'])
  await expect(cell(page, 0, 'city')).toHaveCount(0)

  await page.getByRole('button', { name: 'Найти лифт' }).click()
  await expect(cell(page, 0, 'front', 'FoundLifts')).toBeVisible()
  expect((await door.requests(list)).at(-1)?.fields['filterModel[pstat][values][]']).toBe('6')
  await page.locator('#TGlobalSearch_FoundLifts').press('Enter')
  // Lift 704 stands first until the click; 703 in its place shows that the row action took it out
  // of the list. The address stays the same, so the click opened no other page.
  await cell(page, 0, 'idnum', 'FoundLifts').click()
  await expect(cell(page, 0, 'idnum', 'FoundLifts')).toHaveText('703')
  await expect(page).toHaveURL(/grid-actions$/)
})

test('a held list loads its rows, keeps them when a reload fails, and is searched and edited in the page', async ({
  page,
  door,
}) => {
  const path = 'samples/items/list'
  const at = (index: number, column: string) => cell(page, index, column, 'SampleItems')
  const rows = ['Канат', 'Шкив'].map((item, index) => ({ id: index + 1, item, count: 1, price: 50, sum: 50 }))
  // The three replies are used in order: the first load, the failing reload, then the retry, which
  // brings only the second item.
  await door.reply({ path, body: { rows } })
  await door.reply({ path, status: 500, body: { title: 'Сбой' } })
  await door.reply({ path, body: { rows: rows.slice(1) } })
  await openLifts(page, door)
  await page.getByRole('tab', { name: 'Позиции' }).click()
  // The sum is worked out from the row: 3 times the price of 50 gives 150.
  await at(0, 'count').dblclick()
  await page.keyboard.type('3')
  await page.keyboard.press('Enter')
  await expect(at(0, 'sum')).toHaveText('150')

  // The search ignores case, so "шк" finds "Шкив". It is emptied again before the reload, since
  // the count would otherwise read "1 из 2" and not "2".
  await page.locator('#TGlobalSearch_SampleItems').fill('шк')
  await expect(page.locator('#SampleItems .TabRowCount')).toHaveText('1 из 2')
  await page.locator('#TGlobalSearch_SampleItems').fill('')
  await page.locator('#btn-top-panel-SampleItems .Tab2ReSync').click()
  await button(page, 'ОК').click()
  await expect(page.locator('#SampleItems .TabRowCount')).toHaveText('2')
  // The retry button is there because the reload failed, while both rows stayed. One row
  // afterwards proves that the third reply replaced them.
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect(page.locator('#SampleItems .TabRowCount')).toHaveText('1')
})

test('an edited row is unsaved work of the dialog around its list, and a search is not', async ({
  page,
  door,
}) => {
  await openLifts(page, door)
  const close = () => dialog(page).locator('.btn-close').click()
  await button(page, 'Акт').click()
  // Typing into the search changes no row, so the dialog closes without a question.
  await page.locator('#TGlobalSearch_ActItems').fill('50')
  await close()
  await expect(dialog(page)).toHaveCount(0)

  await button(page, 'Акт').click()
  await cell(page, 0, 'count', 'ActItems').dblclick()
  await page.keyboard.type('3')
  await page.keyboard.press('Enter')
  await expect(cell(page, 0, 'sum', 'ActItems')).toHaveText('150')
  await close()
  await expect(question(page)).toContainText('Есть не сохраненные изменения')
  await button(page, 'Закрыть без сохранения').click()

  await button(page, 'Акт').click()
  await cell(page, 0, 'count', 'ActItems').dblclick()
  await page.keyboard.type('3')
  // Escape gives up the typed 3 and returns the cell to 1, and it neither closes the dialog nor
  // raises the question.
  await page.keyboard.press('Escape')
  await expect(cell(page, 0, 'count', 'ActItems')).toHaveText('1')
  await expect(question(page)).toHaveCount(0)
  // This time the editor is still open when the dialog is closed. A value typed but not yet
  // confirmed counts as unsaved too.
  await cell(page, 0, 'count', 'ActItems').dblclick()
  await page.keyboard.type('3')
  await close()
  await expect(question(page)).toContainText('Есть не сохраненные изменения')
  await button(page, 'Закрыть без сохранения').click()

  await button(page, 'Найти лифт').click()
  await dialog(page).getByRole('button', { name: 'Режим таблицы' }).click()
  await door.reply({ path: edit, body: { ok: false, error: 'Лифт списан' } })
  await cell(page, 0, 'idnum', 'FoundLifts').dblclick()
  await page.keyboard.type('Новый')
  await page.keyboard.press('Enter')
  await expect(question(page)).toContainText('Лифт списан')
  // Escape closes only the message about the refusal. The dialog stays, and the refused value in
  // it still counts as unsaved.
  await page.keyboard.press('Escape')
  await expect(question(page)).toHaveCount(0)
  await close()
  await expect(question(page)).toContainText('Есть не сохраненные изменения')
})

test('the editor of a coded cell shows the icons of its codes', async ({ page, door }) => {
  await openLifts(page, door)
  await button(page, 'Режим таблицы').click()
  await cell(page, 0, 'pstat').dblclick()
  await expect(page.getByRole('option', { name: 'В работе' }).locator('.fa-hourglass-half')).toBeVisible()
})
