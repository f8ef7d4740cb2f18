/*
 * Browser tests of the protocol journal: its filters, search, keyboard use, ticked rows, group
 * actions and editing in cells. Most tests open the list, act on rows by their place and compare
 * the requests recorded by `door` with the ids read from the grid. The session and the grid's
 * state are carried from step to step within a test, so the order of steps matters, above all
 * where a test leaves the journal and comes back.
 */
import { expect, signIn, test, unlock } from '../korvim.ts'
import { button, cell, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import {
  answerLater,
  fromMenu,
  item,
  journal,
  shownRows,
  showPreset,
  tick,
  tickFirst,
  told,
} from './journal-helpers.ts'
import { edit, prompt, protocols } from './page-helpers.ts'

const list = `${protocols}/list`
/**
 * The name under which the status filter is sent as a form field; it is missing from `fields` when
 * no such filter is set.
 */
const statuses = 'filterModel[status][values][]'

// The statuses that each user's first list is filtered by.
for (const [who, first] of [
  ['engineer', ['0', '3', '6']],
  ['admin', ['9', '15']],
] as const)
  test(`only the first journal of a window is filtered for the ${who}; a saved filter wins`, async ({
    page,
    door,
  }) => {
    // Gives the status filter of each list request so far, so the final comparison checks their
    // number and order as well.
    const asked = async () => (await door.requests(list)).map(({ fields }) => fields[statuses])
    await signIn(page, who, journal)
    await shownRows(page)
    await page.reload()
    await shownRows(page)
    // Without the session entry the next load counts as the first of a window again, which would
    // bring back the default filter. The filter saved in localStorage has to win over it.
    await page.evaluate(() => {
      sessionStorage.removeItem('ProtocolsListCLX')
      localStorage.setItem('saveFilter_ProtocolsList', '{"status":{"filterType":"set","values":["20","21"]}}')
    })
    await page.reload()
    await shownRows(page)
    // One entry for each load: the user's default, no filter after the reload, then the saved
    // filter.
    expect(await asked()).toEqual([first, undefined, ['20', '21']])
  })

test('the tiles of the start page lead to their protocols, once', async ({ page, door }) => {
  await signIn(page, 'engineer')
  await page.locator('a[href$="action=noAct"]').click()
  await shownRows(page)
  expect(await lastFields(door, list)).toMatchObject({
    [statuses]: ['15', '20', '21'],
    'filterModel[has_act][values][]': '0',
  })
  // The action is gone from the address after use, so a reload or a return does not apply it a
  // second time.
  await expect(page).toHaveURL(/#\/laboratory\/protocols$/)

  // Opens a protocol from a searched list and leaves from there, so the next tile meets a journal
  // that already has a state of its own.
  await page.getByRole('searchbox', { name: 'Быстрый поиск' }).fill('горького')
  await expect(cell(page, 0, 'address')).toContainText('Горького')
  await cell(page, 0, 'status').getByRole('link').click()
  await expect(page.locator('.protocol-bar')).toBeVisible()
  await open(page, '/dashboard')
  await page.locator('a[href$="action=sign"]').click()
  // The number in the button's caption must match the number of protocols listed in the signing
  // dialog.
  const waiting = Number.parseInt(await page.locator('#ForEtpBtn').innerText(), 10)
  await expect(page.locator('#ESignForm li')).toHaveCount(waiting)
  expect((await lastFields(door, list))['filterModel[etp][values][]']).toEqual(['0', '1', '60', '99'])
  await button(page, 'Отменить').click()

  // With the filter lifted, the button must still offer just the waiting protocols, not the whole
  // list.
  await showPreset(page, 'Показать все')
  await page.locator('#ForEtpBtn').click()
  await expect(page.locator('#ESignForm li')).toHaveCount(waiting)
  await button(page, 'Отменить').click()
  // Opening and cancelling the dialog must leave no rows ticked.
  await expect(page.locator('.grid-status-selected')).toBeEmpty()
  // Changing the preset drops the ticks, so none stay on rows that are no longer shown.
  await tick(page, 1)
  await showPreset(page, 'Черновики')
  await expect(page.locator('.grid-status-selected')).toBeEmpty()

  // A pushed count of 0 hides the button without a reload.
  await door.push({ cmd: 'ProtForSign', c: 0 })
  await expect(page.locator('#ForEtpBtn')).toBeHidden()
  // With nothing left to sign, the same link has to end in a list without a status filter.
  await open(page, `${journal}?action=sign`)
  await expect.poll(async () => (await lastFields(door, list))[statuses]).toBeUndefined()
})

test('two Tabs lead from the search to the rows and back; Enter on a status opens its protocol, which leads back', async ({
  page,
}) => {
  await signIn(page, 'admin', journal)
  await shownRows(page)
  // Presses the keys one after another, as each one depends on where the last left the focus.
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  const search = page.getByRole('searchbox', { name: 'Быстрый поиск' })
  await search.fill('горького')
  await expect(cell(page, 0, 'address')).toContainText('Горького')
  // Two Tabs enter the rows, the arrows move within them, and two Shift+Tabs must reach the search
  // from the moved position too.
  await press('Tab', 'Tab', 'ArrowDown', 'ArrowRight', 'Shift+Tab', 'Shift+Tab')
  await expect(search).toBeFocused()
  // On the second entry a single ArrowRight has to land on the status of row 0, wherever the
  // arrows had moved the focus before.
  await press('Tab', 'Tab', 'ArrowRight')
  await expect(cell(page, 0, 'status')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.locator('.protocol-bar')).toBeVisible()
  await page.goBack()
  await expect(cell(page, 0, 'address')).toContainText('Горького')
  // Going back restores the search text together with the rows found by it.
  await expect(search).toHaveValue('горького')
})

test('only the ticked protocols look selected while others are searched', async ({ page }) => {
  await signIn(page, 'admin', journal)
  const search = page.getByRole('searchbox', { name: 'Быстрый поиск' })
  const selected = page.locator('.ag-row-selected')
  const find = async (number: string) => {
    await search.fill(number)
    // Waits until one row is left and it shows the number. This needs a number that matches a
    // single protocol.
    await expect(row(page, 1)).toHaveCount(0)
    await expect(cell(page, 0, 'idnum')).toHaveText(number)
  }
  await shownRows(page)
  // Both numbers are read before the first search, while rows 2 and 3 are still in the list.
  const [one, other] = [await cell(page, 2, 'idnum').innerText(), await cell(page, 3, 'idnum').innerText()]
  await find(one)
  await tick(page, 1)
  await find(other)
  // Both searches show their result in row 0, so a selection kept by place would wrongly appear on
  // the other protocol.
  await expect(selected).toHaveCount(0)
  await find(one)
  await expect(selected).toHaveCount(1)
})

test('a look at a protocol leaves the ticks as they were', async ({ page, context }) => {
  const ids = await tickFirst(page, 2, 'На утверждении')
  // Places count from 0 and the first two rows are ticked, so row 4 is not one of them.
  const third = row(page, 4)
  const id = await third.getAttribute('row-id')
  const link = cell(page, 4, 'status').getByRole('link')
  await link.click()
  await expect(page.locator('.protocol-bar')).toBeVisible()
  await page.goBack()
  // After going back, the same protocol must be at the same place, as the later steps address rows
  // by place.
  await expect(third).toHaveAttribute('row-id', id!)
  await expect(page.locator('.grid-status-selected')).toHaveText('Выделено: 2')
  for (const id of ids) await expect(page.locator(`.ag-row-selected[row-id="${id}"]`)).toBeVisible()

  // Control opens the protocol in another page and the journal stays. A row is unticked after
  // that, so the count of 1 at the end shows the ticks as they were on leaving, not those at the
  // time of the click.
  await Promise.all([context.waitForEvent('page'), link.click({ modifiers: ['Control'] })])
  await row(page, 0).getByRole('checkbox').uncheck()
  await open(page, '/laboratory/requests')
  await page.goBack()
  await expect(page.locator('.grid-status-selected')).toHaveText('Выделено: 1')
})

test('approving is one request; what was refused is marked and counted', async ({ page, door }) => {
  const ids = await tickFirst(page, 3, 'На утверждении')
  // The ticked protocols do not have the status this command needs, so it stops with a message and
  // sends nothing.
  await fromMenu(page, 'Меню', 'Отправить на утверждение')
  await told(page, 'Не выбраны протоколы со статусом "В работе"')
  // Somebody else takes one back meanwhile.
  await page.evaluate(
    ([path, id]) =>
      new Promise((success) => window.ZURizi.post(path!, { data: { id, BackStatus: 6 }, success })),
    [edit, ids[1]],
  )
  await fromMenu(page, 'Меню', 'Утвердить протоколы')
  await expect(prompt(page)).toContainText('Утвердить протоколы? (3 шт)')
  await button(prompt(page), 'Утвердить').click()
  await told(page, 'Выполнено 2 из 3')
  // The slice skips the post made above for `ids[1]`. Approval sends the three ids in one request,
  // and the refusal of one shows in the reply, not in what was sent.
  expect((await door.requests(edit)).slice(1).map(({ fields }) => fields)).toEqual([
    { 'groupApproved[]': ids, status: '15', pdate: expect.stringMatching(/^\d{4}-\d\d-\d\d$/) },
  ])
  await expect(cell(page, 0, 'status').getByLabel('Утвержден')).toBeVisible()
  await expect(cell(page, 1, 'status').getByLabel('Не удалось утвердить')).toBeVisible()
  // The ticks are cleared from the refused row as well, leaving its mark to tell it apart.
  await expect(page.locator('.grid-tick:checked')).toHaveCount(0)

  await row(page, 3).getByRole('checkbox').check()
  // A session that runs out breaks the approval off. Unlocking does not resume it: the message
  // reports 0 of 1 done and 1 left.
  await door.reply({ path: edit, status: 401, body: {} })
  await fromMenu(page, 'Меню', 'Утвердить протоколы')
  await button(prompt(page), 'Утвердить').click()
  await unlock(page)
  await told(page, /Выполнено 0 из 1.*прервано, осталось 1/s)
})

test('returning and sending go row by row from the last; failures are counted', async ({ page, door }) => {
  const ids = await tickFirst(page, 3, 'На утверждении')
  // The first request is refused inside the browser and so never reaches `door`. As the work goes
  // from the last row up, it is the one for `ids[2]`.
  await answerLater(page, edit, 0, { json: { ok: false, mess: 'Протокол занят' } })
  await fromMenu(page, 'Меню', 'Вернуть на дороботку')
  await button(prompt(page), 'Вернуть').click()
  await told(page, /Выполнено 2 из 3.*Протокол занят/s)
  // What `door` saw is therefore `ids[1]` and then `ids[0]`: the refusal did not stop the rest.
  expect((await door.requests(edit)).map(({ fields }) => fields)).toEqual(
    [ids[1], ids[0]].map((id) => ({ id, revision: 'true' })),
  )
  // The two returned protocols have left the list, which moves the refused one to the top.
  await expect(row(page, 0)).toHaveAttribute('row-id', ids[2]!)
  await expect(page.locator('.grid-tick:checked')).toHaveCount(0)

  await showPreset(page, 'В работе')
  const [id] = await tick(page, 1)
  await fromMenu(page, 'Меню', 'Отправить на утверждение')
  await page.locator('#LabProtInpNewDate').fill('2040-01-02')
  await button(prompt(page), 'Отправить').click()
  // A run without failures ends in a toast; one with failures needs a dialog to be closed.
  await expect(toast(page, 'Выполнено 1 из 1')).toBeVisible()
  expect(await lastFields(door, edit)).toEqual({ id, status: '9', pdate: '2040-01-02' })
})

test('more than 40 protocols are not opened in windows', async ({ page, context }) => {
  await signIn(page, 'admin', journal)
  // The right click opens the grid's menu. It is needed twice, as choosing an item closes it.
  await cell(page, 0, 'tp').click({ button: 'right' })
  await item(page, 'Выделить все').click()
  await cell(page, 0, 'tp').click({ button: 'right' })
  await item(page, 'Выделенные').click()
  await item(page, 'Открыть в новом окне').click()
  await expect(question(page)).toContainText('Открыть можно до 40 протоколов одновременно')
  // The limit has to hold before the first window opens, so the journal's page is still the only
  // one.
  expect(context.pages()).toHaveLength(1)
})

test('the address card lists its own protocols, and a cell is edited in place', async ({ page, door }) => {
  // The listener is set before signing in, as the list is requested while the journal opens.
  const listed = page.waitForResponse(`**/${list}`)
  await signIn(page, 'admin', journal)
  const { rows } = await (await listed).json()
  const { address } = rows[0]
  await open(page, `/system/kladr/${address}`)
  // The second list request is the card's own, and it has to carry the address.
  expect(await lastFields(door, list, 2)).toMatchObject({ address })
  await cell(page, 0, 'front').dblclick()
  await page.keyboard.type('12а')
  await page.keyboard.press('Enter')
  expect(await lastFields(door, edit)).toMatchObject({ field: 'front', val: '12а' })
  await expect(cell(page, 0, 'front')).toHaveText('12а')
  // The card is about one address, so its list has no address column.
  await expect(cell(page, 0, 'address')).toHaveCount(0)
})

test('a foreman is copied down to the lifts of his own firm only', async ({ page, door }) => {
  // The grid draws just the columns in view, so a wide window is needed for the `prorab` cells to
  // exist.
  await page.setViewportSize({ width: 2000, height: 900 })
  // Gives rows 1 and 2 the firm 7 and row 3 the firm 8, with foremen 5, 6 and 7.
  const rows = [7, 7, 8].map((scid, place) => ({
    id: place + 1,
    scid,
    prorab: place + 5,
    prorab_txt: `Иванов ${place}`,
  }))
  await door.reply({ path: list, body: { rows, records: 3, recordsFiltered: 3 } })
  await signIn(page, 'admin', journal)
  // Dragging selects the range whose top value Control+D copies down.
  await cell(page, 0, 'prorab').dragTo(cell(page, 2, 'prorab'))
  await page.keyboard.press('Control+d')
  await expect(toast(page, 'Не подошло значений: 1')).toBeVisible()
  // Foreman 5 goes to row 2, which shares firm 7. Row 3 belongs to firm 8, so it is counted as not
  // fitting and no request is sent for it.
  await expect
    .poll(async () => (await door.requests(edit)).map(({ fields }) => fields))
    .toMatchObject([{ id: '2', field: 'prorab', val: '5' }])
})

test("the editors' buttons add an owner and a representative of the row's own firm", async ({
  page,
  door,
}) => {
  await page.setViewportSize({ width: 2000, height: 900 })
  const listed = page.waitForResponse(`**/${list}`)
  await signIn(page, 'admin', journal)
  const { rows } = await (await listed).json()
  await cell(page, 0, 'prorab').dblclick()
  await page.getByTitle('Добавить представителя спец.организации').click()
  // The form for a new representative must start with the firm of the row being edited.
  await expect(dialog(page).locator('[name=cid]')).toHaveValue(rows[0].scid)
  // The first dialog has to be closed before the next cell can be edited.
  await button(dialog(page), 'Закрыть').first().click()

  await cell(page, 0, 'owner').dblclick()
  await page.getByTitle('Добавить владельца').click()
  // The new counterparty is already marked as an owner, as the form was opened from the owner's
  // editor.
  await expect(dialog(page).locator('[type=checkbox][name=tp_ow]')).toBeChecked()
  // Opening the editors and their forms must not save anything to the protocol.
  expect(await door.requests(edit)).toEqual([])
})
