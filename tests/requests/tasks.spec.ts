/*
 * Checks the table of tasks: which filter the list is asked with, and what its menu does with the
 * ticked rows, from creating protocols to the map and the QR codes. Where a test needs particular
 * rows, showTasks replaces the list with a few made for the case; otherwise the server's own data
 * is used. Protocols, map and QR codes work on ticks, so rows are ticked before fromMenu is called
 * for them.
 */
import type { Page } from '@playwright/test'
import { type Door, expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, cell, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import { mayClose } from '../surroundings.ts'

const list = 'laboratory/requests/tasks/list'

// AG Grid draws only the columns in view; the wide window keeps the cells that the tests address
// by column in the DOM.
test.use({ viewport: { width: 2400, height: 900 } })

async function lastFilter(door: Door, count: number) {
  // Keeps the filter values and drops the rest of the request. The closing bracket matters:
  // [filter] passes while [filterType] doesn't.
  const fields = Object.entries(await lastFields(door, list, count))
  return Object.fromEntries(fields.filter(([name]) => /^filterModel.*\[(filter|values)\]/.test(name)))
}

/**
 * The menu argument is the label shown at the moment, so a switch of scope has to be called with
 * the scope that is active.
 */
async function fromMenu(page: Page, menu: string, item: string) {
  await page.locator('.grid-own-tools').getByText(menu).click()
  await page.getByRole('menuitem', { name: item }).click()
}

async function showTasks(page: Page, door: Door, rows: object[]) {
  // With times at 0 the reply isn't used up, so a later reload gets the same rows. It has to be
  // queued before signIn opens the list.
  await door.reply({
    path: list,
    times: 0,
    body: { rows, records: rows.length, recordsFiltered: rows.length },
  })
  await signIn(page, 'admin', '/laboratory/tasks')
  await expect(row(page, 0).getByRole('checkbox')).toBeVisible()
}

async function tickAll(page: Page) {
  await cell(page, 0, 'front').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Выделить все' }).click()
}

test('a link goes before a saved filter, and that before the scope', async ({ page, door }) => {
  const scope = { 'filterModel[pstat][values][]': ['-5', '0', '3', '6'] }
  await signIn(page, 'engineer', '/laboratory/tasks')
  await expect(cell(page, 0, 'idnum')).toHaveText(/\d/)
  expect(await door.requests(list)).toHaveLength(1)
  expect(await lastFilter(door, 1)).toEqual(scope)
  await fromMenu(page, 'В работе', 'Показать все')
  expect(await lastFilter(door, 2)).toEqual({})
  await fromMenu(page, 'Показать все', 'В работе')
  expect(await lastFilter(door, 3)).toEqual(scope)

  // The saved filter is written while the page is open and counts from the next opening. The link
  // displaces it entirely: idnum is missing from request 4, and each null in the address becomes a
  // mark of its own, - for sip and -- for plandat. Without the link, request 5 has the saved
  // filter but not the scope.
  await page.evaluate(() => {
    const saved = { idnum: { filterType: 'text', type: 'contains', filter: '10' } }
    localStorage.setItem('saveFilter_RequestsTask', JSON.stringify(saved))
  })
  await open(page, '/laboratory/tasks?action=filter&mtn=2024-03&sip=null&plandat=null')
  expect(await lastFilter(door, 4)).toEqual({
    'filterModel[mtn][filter]': '2024-03',
    'filterModel[sip][filter]': '-',
    'filterModel[plandat][filter]': '--',
  })
  await open(page, '/laboratory/tasks')
  expect(await lastFilter(door, 5)).toEqual({ 'filterModel[idnum][filter]': '10' })
})

test('protocols are created one after the other for rows without one, and failures are counted', async ({
  page,
  door,
}) => {
  const add = 'laboratory/requests/protocols/add'
  // The rows with id 1 and 11 get protocols, 4 and 2 don't. A pstat of 0 is a value and not a gap,
  // so a plain test for falsiness would wrongly pick up id 2.
  await showTasks(page, door, [
    { id: 1, pstat: '-5', plandat: '2024-03-05', address_txt: '<b>ул Мира</b>', idnum: '7' },
    { id: 11, pstat: null, plandat: null },
    { id: 4, pstat: 6 },
    { id: 2, pstat: 0 },
  ])
  await fromMenu(page, 'Меню', 'Создать протоколы')
  await expect(question(page)).toContainText('Не выбраны заявки для создания протоколов')
  await button(question(page), 'ОК').click()

  // If the server has refused a date, the protocol doesn't get it. A date that is being saved is waited for.
  const plan = async (place: number, date: string) => {
    await cell(page, place, 'plandat').dblclick()
    await page.locator('.ag-cell [type=date]').fill(date)
    await page.keyboard.press('Enter')
  }
  await door.reply({ path: 'laboratory/requests/tasks/edit', status: 400, body: { mess: 'Дата занята' } })
  await plan(0, '2024-03-09')
  await button(question(page), 'ОК').click()
  await door.reply({ path: 'laboratory/requests/tasks/edit', body: { ok: true, rows: null } })
  // The first date was refused, so row 0 keeps 2024-03-05. The second save is held until after the
  // menu click, and the protocol of row 1 still carries 2024-03-10.
  const save = await holdReplies(page, 'laboratory/requests/tasks/edit')
  await plan(1, '2024-03-10')

  await tickAll(page)
  await door.reply({ path: add, body: { error: true, mess: 'Нет карты' } })
  await door.reply({ path: add, body: { ok: true } })
  await fromMenu(page, 'Меню', 'Создать протоколы')
  await save()
  await expect(question(page)).toContainText(/Выполнено 1 из 2.*<b>ул Мира<\/b>, лифт 7: Нет карты/s)
  expect((await door.requests(add)).map(({ fields }) => fields)).toEqual([
    { id: '1', tdate: '2024-03-05' },
    { id: '11', tdate: '2024-03-10' },
  ])
  await lastFields(door, list, 2)
})

test('a created protocol shows in its row', async ({ page }) => {
  await signIn(page, 'engineer', '/laboratory/tasks')
  await page.locator('#TGlobalSearch_RequestsTask').fill('Днепропетровская д 61 Соколов')
  // The locator is evaluated anew at each use, so the last check finds the row again even if the
  // table has been redrawn.
  const task = row(page, /д 61/).filter({ has: page.locator('[href="#/laboratory/protocols/1"]') })
  await task.getByRole('checkbox').check()
  await fromMenu(page, 'Меню', 'Создать протоколы')
  await expect(toast(page, 'Выполнено 1 из 1')).toBeVisible()
  await expect(task.locator('[href="#/laboratory/protocols/1"]')).toHaveText('0')
})

test('ticked tasks show on a map and come as QR codes', async ({ page, door }) => {
  await showTasks(page, door, [
    { id: 1, geo_lat: '55.7', geo_lon: '37.6', address_txt: '<b>ул Мира</b>' },
    { id: 2, geo_lat: '0', geo_lon: '' },
  ])
  await tickAll(page)
  await fromMenu(page, 'Меню', 'Показать на карте')
  // Playwright clicks only if exactly one element matches, so this also shows that the row with 0
  // and an empty longitude gets no pin.
  await dialog(page).locator('.map-pin').click()
  await expect(dialog(page).locator('.leaflet-popup-content')).toHaveText('<b>ул Мира</b>')
  await expect(dialog(page).locator('.leaflet-tile').first()).toHaveAttribute('src', /z=13/)
  await dialog(page).locator('.modal-footer button').click()

  const saving = page.waitForEvent('download')
  await fromMenu(page, 'Меню', 'Список QR кодов')
  expect((await saving).suggestedFilename()).toBe('QR коды.html')
  expect((await door.requests('laboratory/requests/getQR'))[0]?.fields).toEqual({ 'list[]': ['1', '2'] })

  // Ticks are kept behind the lock screen.
  await door.reply({ path: 'laboratory/requests/getQR', status: 401, body: {} })
  // Meant for the attempt after unlocking. The message is then about the list and not about
  // missing ticks.
  await door.reply({ path: 'laboratory/requests/getQR', body: {} })
  await fromMenu(page, 'Меню', 'Список QR кодов')
  await unlock(page)
  await fromMenu(page, 'Меню', 'Список QR кодов')
  await expect(question(page)).toContainText('Список не сформирован')

  // Ticks don't count as unsaved work when another user signs in.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page.getByText('С возвращением')).toBeVisible()
  expect(await mayClose(page)).toBe(true)
})

test('a foreman needs his organisation, and a missing organisation can be added', async ({ page, door }) => {
  // A scid of 0 stands for no organisation, so the foreman's cell brings up a message instead of a
  // choice.
  await showTasks(page, door, [{ id: 1, scid: 0 }])
  await cell(page, 0, 'prorab').dblclick()
  await expect(question(page)).toContainText('Не указана спец.организация')
  await button(question(page), 'ОК').click()
  await cell(page, 0, 'scid').dblclick()
  await button(page, 'Добавить спец.организацию').click()
  await expect(dialog(page).locator('[name=tp_sc]')).toBeChecked()
})
