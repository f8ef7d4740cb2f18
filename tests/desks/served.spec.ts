/*
 * Walks through the desks for addresses, lifts, intercoms, contracts and settings, and checks what
 * each action sends as well as what the page then shows. Most steps follow one path: act on the
 * page, then read the recorded fields with lastFields, whose number says which request to that
 * path is meant. Those numbers run through a whole test, so an added or removed step that makes a
 * request shifts the later ones. Replies queued on the door must be in place before the click that
 * uses them.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test, unlock } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { field, requests, select, tab } from './desk.ts'

/**
 * Right-clicks the second cell of the first row and then clicks one menu item per name, so two
 * names go through a submenu. The pattern is tied to the start of the item's text but allows
 * leading spaces, and the last match in the document is taken.
 */
async function fromRowMenu(page: Page, ...names: string[]) {
  await row(page, 0).locator('.ag-cell').nth(1).click({ button: 'right' })
  for (const name of names)
    await page
      .getByRole('menuitem', { name: new RegExp(`^\\s*${name}`) })
      .last()
      .click()
}

test('addresses: served ones first, a picked address counts until its text changes, a stored one is locked', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/maintenance/address')
  expect(await lastFields(door, 'maintenance/address/list')).toMatchObject({ onlyActual: '1' })
  await button(page, 'Показывать даже не обслуживаемые').click()
  // The filter is dropped from the second request altogether, not sent as 0, and the choice is
  // kept in localStorage.
  expect(await lastFields(door, 'maintenance/address/list', 2)).not.toHaveProperty('onlyActual')
  expect(await page.evaluate(() => localStorage.showAllAddress)).toBe('1')

  const form = dialog(page)
  async function pickHouse() {
    // Typing key by key raises the keyboard events that a single fill would not, and the
    // suggestions appear as the text grows.
    await field(form, 'address').pressSequentially('Профсоюзная')
    await page.getByRole('option', { name: /д \d/ }).first().click()
    // Focus moves on once the suggestion is taken, so waiting for it keeps the next step from
    // running too early.
    await expect(field(form, 'front')).toBeFocused()
  }
  await button(page, 'Добавить адрес').click()
  await pickHouse()
  await field(form, 'add_more').check()
  await button(form, 'Добавить').click()
  // The name is given in an array because it contains brackets. As a plain string it would be read
  // as a path to a nested property.
  expect(await lastFields(door, 'maintenance/address/add')).toHaveProperty(['dd-address[house]'])
  await expect(field(form, 'address')).toHaveValue('')
  await expect(field(form, 'add_more')).toBeChecked()
  await field(form, 'add_more').uncheck()
  await pickHouse()
  // Changing the text after a pick drops the picked house, so the second request goes without it
  // and the new row is marked as unserved.
  await field(form, 'address').fill('г Москва, ул Новая, д 7')
  await button(form, 'Добавить').click()
  expect(await lastFields(door, 'maintenance/address/add', 2)).not.toHaveProperty(['dd-address[house]'])
  await expect(row(page, 0)).toContainText('ул Новая')
  await expect(row(page, 0)).toHaveClass(/row-unserved/)

  await fromRowMenu(page, 'Дом', 'Редактировать')
  await expect(field(form, 'address')).toHaveValue(/ул Новая/)
  await button(form, 'Сохранить').click()
  // A stored address is locked, and a locked field stays out of the request. Clicking the switch
  // for a served address further down brings it back into the next save.
  expect(await lastFields(door, 'maintenance/address/edit')).not.toHaveProperty('address')
  await fromRowMenu(page, 'Дом', 'Редактировать')
  await expect(field(form, 'address')).toBeDisabled()
  // The forced click skips Playwright's checks that the element can receive it.
  await form.getByText('Обслуживаемый адрес:').click({ force: true })
  await button(form, 'Сохранить').click()
  expect(await lastFields(door, 'maintenance/address/edit', 2)).toHaveProperty('address')
})

test("a lift's card saves its characteristics and adds lifts to its own address", async ({ page, door }) => {
  // The failure is meant for the first load of the card. Until the retry there must be neither a
  // save button nor a question on the page.
  await door.reply({ path: 'maintenance/elevators/info', status: 500 })
  await signIn(page, 'admin', '/maintenance/elevator/30')
  await expect(button(page, 'Повторить')).toBeVisible()
  await expect(button(page, 'Сохранить').or(question(page))).toHaveCount(0)
  await button(page, 'Повторить').click()
  const card = page.locator('#ElevatorInfo')
  await choose(select(card, 'controlsystem'), 'УКЛ')
  await button(card, 'Сохранить').click()
  expect(await lastFields(door, 'maintenance/elevators/edit')).toMatchObject({ id: '30', controlsystem: '2' })

  // A saved cell of the list doesn't save the comment that was typed into the form above.
  await field(card, 'comment').fill('Ключ у консьержа')
  const path = 'maintenance/elevators/edit'
  // The card's own save was request 1, so this refusal meets request 2 and request 3 goes through.
  // In the loop the count is both the number typed into the cell and the number of the request to
  // wait for, and just the refused one leaves a question to close.
  await door.reply({ path, body: { error: true, mess: 'Занято' } })
  for (const count of [2, 3]) {
    await page.locator('.row-current [col-id=regnum]').dblclick()
    await page.keyboard.press('Control+A')
    await page.keyboard.type(String(count))
    await page.keyboard.press('Enter')
    await lastFields(door, path, count)
    if (count === 2) await button(question(page), 'ОК').click()
  }
  // The cell's save has to end before the page is left. The question that follows is then due to
  // the unsaved comment.
  await expect(page.locator('.ag-cell [class*=spin]')).toHaveCount(0)
  await open(page, '/maintenance/complaints')
  await button(question(page), 'Остаться').click()

  // The number in the route belongs to the lift, so the address that new lifts must get is read
  // from the list's own request.
  const { address } = (await door.requests('maintenance/elevators/list'))[0]!.fields
  expect(address).not.toBe('30')
  await button(page, 'Добавить лифты').click()
  const form = dialog(page)
  // The four rows get 10, 20, 30 and 40. Removing row 2 leaves 10, 30 and 40, which are sent
  // renumbered as 1, 2 and 3. Number 4 has no fields, and joining two undefined values gives a
  // lone comma.
  for (const n of [1, 2, 3, 4]) await field(form, `front[${n}]`).fill(`${n}0`)
  await button(form, 'Удалить строку 2').click()
  await button(form, 'Добавить').click()
  const sent = await lastFields(door, 'maintenance/elevators/add')
  expect(sent).toMatchObject({ address, elvs: '3' })
  expect([1, 2, 3, 4].map((n) => [sent[`ins[${n}]`], sent[`front[${n}]`]].join())).toEqual([
    '1,10',
    '2,30',
    '3,40',
    ',',
  ])
  await expect(row(page, 0)).toContainText(/10|40/)

  await button(page, 'Добавить лифты').click()
  // The form starts with four rows. Asking for 100 adds just one, which makes 5, and asking for 3
  // then makes 8.
  for (const [count, total] of [
    ['100', '5'],
    ['3', '8'],
  ] as const) {
    await form.locator('#addElevatorCount').fill(count)
    await page.keyboard.press('Enter')
    await expect(field(form, 'elvs')).toHaveValue(total)
  }
})

test('lifts need an address, an office opens its own dialog, and the register follows its date', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/maintenance/addresses')
  await tab(page, 'Лифты').click()
  await button(page, 'Добавить лифты').click()
  await button(dialog(page), 'Добавить').click()
  // The form doesn't stop an empty address itself: the request goes out, and the question comes
  // after it.
  expect(await lastFields(door, 'maintenance/elevators/add')).toMatchObject({ address: '', elvs: '4' })
  await expect(question(page)).toContainText('Не указан адрес')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Отменить').click()

  await tab(page, 'ОДС').click()
  await fromRowMenu(page, 'Открыть ОДС')
  await expect(field(dialog(page), 'ids')).toHaveValue('11')
  await button(dialog(page), 'Сохранить').click()
  expect(await lastFields(door, 'maintenance/ids/edit')).toMatchObject({
    id: '1',
    address: expect.stringMatching(/д \d/),
  })

  await tab(page, 'Реестр лифтов').click()
  await expect(row(page, 0)).toContainText(/\d/)
  // No lift is listed for such an early date, so an empty table shows that the new date was
  // applied.
  await page.locator('#MaintenanceHistoryDate').fill('2001-02-03')
  await expect(row(page, 0)).toHaveCount(0)
  await button(page, 'Очистить кеш').click()
  await button(question(page), 'Да').click()
  await lastFields(door, 'maintenance/history/clear')
  // The list is requested on opening, after the date change and after the cache is cleared. The
  // third request must still carry the chosen date.
  expect(await lastFields(door, 'maintenance/history/list', 3)).toMatchObject({ date: '2001-02-03' })
})

test('an intercom address has its intercoms and requests, and a missing one leads away', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/intercom/address/2')
  await expect(page.locator('[cn=client]')).toContainText('договор №')
  await tab(page, 'Заявки').click()
  expect(await lastFields(door, 'intercom/requests/list')).toMatchObject({ address: '2' })
  await tab(page, 'Домофоны').click()
  await cell(page, 0, 'status').dblclick()
  await page.getByRole('option', { name: 'Снят' }).click()
  await expect(row(page, 0)).toHaveClass(/row-unserved/)

  await button(page, 'Добавить домофоны').click()
  await field(dialog(page), 'flatStart[1]').fill('901')
  await button(dialog(page), 'Добавить').click()
  await expect(row(page, '901')).toBeVisible()

  await open(page, '/intercom/address/9999')
  await expect(question(page)).toContainText('Адрес не найден')
  await expect(page).toHaveURL(/#\/intercom$/)
})

test('lifts are picked, thinned out and bound to a contract', async ({ page, door }) => {
  await signIn(page, 'admin', '/maintenance/contract/1/add/0/in')
  await button(page, 'Далее').click()
  await expect(question(page)).toContainText('Не выбраны лифты')
  await page.keyboard.press('Escape')
  // The first row is a group, and its lifts become rows 1 and 2 once it is expanded. Filtering by
  // a digit makes each click wait for a cell that has its number.
  await row(page, 0).locator('.grid-expander').click()
  for (const place of [1, 2]) await cell(page, place, 'regnum').filter({ hasText: /\d/ }).click()
  const [getList, edit] = ['maintenance/contracts/getList', 'maintenance/contracts/edit']
  /** The first request meets the end of the session, and the second an empty answer. */
  async function sendThrice(path: string, name: string, told: string) {
    // Both replies are queued before the first click and used in order. Unlocking doesn't repeat
    // the request, so the three clicks make exactly three requests, and the counts below rely on
    // that.
    await door.reply({ path, status: 401, body: {} })
    await door.reply({ path, body: {} })
    await button(page, name).click()
    await unlock(page)
    await button(page, name).click()
    await expect(question(page)).toContainText(told)
    await page.keyboard.press('Escape')
    await button(page, name).click()
  }
  await sendThrice(getList, 'Далее', 'Сервер не вернул отмеченные лифты')
  // Two lifts were picked, so this is a list of two. Ticking row 1 of the second step removes the
  // first of them, and the one at index 1 must remain. Wrapping and flattening lets the same
  // expression take a single value or a list.
  const picked = (await lastFields(door, getList, 3))['elevator[]']
  await row(page.locator('#RI_step_2'), 1).getByRole('checkbox').check()
  await button(page, 'Убрать отмеченные').click()
  await button(page, 'К выбору лифтов').click()
  await button(page, 'Далее').click()
  // Going back and forward again sends the thinned selection, not the original one.
  expect(await lastFields(door, getList, 4)).toEqual({ 'elevator[]': [picked].flat()[1] })

  await sendThrice(edit, 'Привязать лифты', 'Сервер не принял')
  await expect(question(page)).toContainText('Готово!')
  await expect(page).toHaveURL(/customers\/contract\/1$/)
  expect(await lastFields(door, edit, 3)).toEqual({
    cid: '1',
    action: 'add',
    aid: '0',
    to: 'in',
    'elevs[]': [picked].flat()[1],
  })
})

test('settings start from their defaults and are saved one by one', async ({ page, door }) => {
  await door.reply({ path: 'maintenance/settings', body: { res: {} } })
  await signIn(page, 'admin', '/maintenance/settings')
  await expect(page.locator('#lab_smtp_conf')).toHaveValue('-1')
  await page.getByLabel('Без звука').check()
  // Reading and saving share one path: request 1 loaded the page, and request 2 saves this single
  // setting without the others.
  expect(await lastFields(door, 'maintenance/settings', 2)).toEqual({
    save: 'true',
    name: 'TG_dayOff_prm',
    val: '5',
  })
  await tab(page, 'Оборудование').click()
  await expect(row(page, 0)).toContainText('Система управления')
})

test("a request's card leads to its address, which has a page for adding lifts", async ({ page }) => {
  await signIn(page, 'admin', `/maintenance/dispatcher?id=${requests.assigned.id}`)
  await dialog(page).locator('[data-name=address_short] a').click()
  await expect(page.locator('#list-address-info')).toContainText('Электромеханик:')
  // The address's number is known from the link alone, so the new route is built from the part of
  // the current URL after the hash.
  await open(page, `${page.url().split('#')[1]}/elevators/add`)
  await expect(button(page, 'Добавить лифты')).toBeVisible()
})
