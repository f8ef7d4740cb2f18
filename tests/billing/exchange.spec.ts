/*
 * Plays the СБИС exchange of billing documents in the browser, from linking the account to
 * sending, refreshing and downloading. Answers are prepared on the door fixture, or bent by a page
 * route, before the click that asks for them; afterwards the recorded requests are compared with
 * what the page shows. Every test calls connect before its exchange steps, because those need a
 * linked account.
 */
import type { Page } from '@playwright/test'
import { sampleActs, sampleInvoices } from '#server/modules/billing/samples.ts'
import { input, menuItem, submit, tab } from '../customers/steps.ts'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, cell, dialog, lastFields, open, question } from '../locators.ts'
import { chooseInMenu, openList, tick } from './steps.ts'

const path = 'customers/sbis'

/**
 * Needs the customers page to be open. The dialog stays up after the save to show the account, so
 * it is closed here and the caller goes on from the settings tab.
 */
async function connect(page: Page) {
  await tab(page, 'Настройки').click()
  await button(page, 'Подключить СБИС').click()
  await input(page, 'login').fill('buh')
  await input(page, 'pwd').fill('secret')
  await submit(page)
  await expect(dialog(page).locator('.account-info')).toContainText('(buh)')
  await button(dialog(page), 'Отменить').click()
}

test('the account is connected, changed and removed, and no password comes from the server', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/customers')
  await connect(page)
  // The prepared settings carry a password, yet the field must come up empty and the save must
  // leave pwd out, which is the undefined expected below.
  await door.reply({ path: 'customers/settings', body: { login: 'buh', pwd: 'stored', account: 'Мы' } })
  await button(page, 'Настройка СБИС').click()
  await expect(input(page, 'pwd')).toHaveValue('')
  await submit(page)
  await expect(dialog(page)).toBeHidden()
  const changed = await lastFields(door, 'customers/settings')
  expect([changed.action, changed.pwd]).toEqual(['sbis_change', undefined])

  // This answer fails the opening of the dialog, not a save. Once the message is closed, the form
  // falls back to sbis_connect.
  await door.reply({
    path: 'customers/settings',
    status: 400,
    body: { code: '-32000', mess: 'Пароль устарел' },
  })
  await button(page, 'Настройка СБИС').click()
  await expect(question(page)).toContainText('Пароль устарел')
  await button(question(page), 'ОК').click()
  await expect(input(page, 'action')).toHaveValue('sbis_connect')
  await button(dialog(page), 'Отменить').click()

  await button(page, 'Настройка СБИС').click()
  await button(dialog(page), 'Отключить').click()
  await button(question(page), 'Да').click()
  await expect(question(page)).toContainText('Сбис отключен')
  await expect(page.locator('.sbisBtn')).toHaveText('Подключить СБИС')
})

test('a selection is split by status, and a failed send leaves its rows unsent', async ({ page, door }) => {
  // Ids run from 1 while grid places run from 0, so place 2 holds id 3 with status 5. Of the three
  // ticked rows, the two with status 0 can be sent.
  const rows = [0, 0, 5, 4].map((edo_status, index) => ({
    id: index + 1,
    a_num: `А-${index + 1}`,
    c_list: 1,
    edo_status,
    edo_connect: true,
  }))
  await door.reply({ path: 'customers/acts/list', body: { rows, records: 4, recordsFiltered: 4 }, times: 0 })
  await openList(page, 'acts')
  await connect(page)
  await tab(page, 'Акты').click()
  await expect(cell(page, 3, 'edo_status')).toHaveText('4')
  await tick(page, 0, 1, 2)
  // The right click lands on a ticked row, so the menu speaks for all three. Called without names,
  // it stops at the open ЭДО submenu, whose entries can then be looked at.
  const inSelection = async (...names: string[]) => {
    await cell(page, 0, 'c_list').click({ button: 'right' })
    await chooseInMenu(page, 'Выделенные (3)', 'ЭДО', ...names)
  }
  const waiting = page.getByRole('img', { name: 'Ожидание ответа ЭДО' })

  await door.reply({ path, status: 400, body: { mess: 'Оператор недоступен' }, times: 2 })
  // Each unsent row has its own request, hence the two refusals. Holding them keeps both rows
  // waiting until refuse is called, so the icons and the missing menu entry can be observed.
  const refuse = await holdReplies(page, path)
  await inSelection('Отправить')
  await expect(page.locator('#QWindow')).toContainText('Отправить акты по ЭДО? (2шт.)')
  await page.getByLabel('Прикрепить счет').check()
  await button(page, 'Отправить').click()
  await expect(waiting).toHaveCount(2)
  await inSelection()
  await expect(menuItem(page, 'Отправить')).toBeHidden()
  await page.keyboard.press('Escape')
  await refuse()
  await expect(question(page)).toContainText(/Не отправлено: 2 из 2\s*№ А-1: Оператор недоступен\s*№ А-2/)
  await button(question(page), 'ОК').click()
  await expect(waiting).toHaveCount(0)
  await expect(page.getByRole('img', { name: 'Не отправляли' })).toHaveCount(2)

  await door.reply({ path, body: { rows: [{ ...rows[2], edo_status: 8 }] } })
  await inSelection('Обновить статус')
  await expect(cell(page, 2, 'edo_status').getByRole('img', { name: 'Аннулирован' })).toBeVisible()
  const sent = (await door.requests(path)).map(({ fields }) => fields)
  // The two sends have no fixed order, so the requests are sorted by id first; form fields are
  // strings, hence the Number.
  expect(sent.toSorted((one, other) => Number(one.id) - Number(other.id))).toEqual([
    { action: 'sendDocument', id: '1', type: 'act', double: '1' },
    { action: 'sendDocument', id: '2', type: 'act', double: '1' },
    { action: 'statusDocument', id: '3', type: 'act', row: 'true' },
  ])

  await door.reply({ path, status: 400, body: { mess: 'Копии нет' } })
  await inSelection('Скачать')
  await expect(question(page)).toContainText('Копии нет')
  await button(question(page), 'ОК').click()
  await expect(waiting).toHaveCount(0)

  // This count is the base for the waits below: an answer without rows makes the page load the
  // list again, giving lists + 1, and the lost answer gives lists + 2.
  const lists = (await door.requests('customers/acts/list')).length
  await door.reply({ path, body: {} })
  await inSelection('Обновить статус')
  await lastFields(door, 'customers/acts/list', lists + 1)

  // The answer was lost: only the list can tell whether to send once more.
  await door.reply({ path, status: 504, body: {} })
  await inSelection('Обновить статус')
  await expect(question(page)).toContainText('Сервер не ответил')
  await button(question(page), 'ОК').click()
  await lastFields(door, 'customers/acts/list', lists + 2)

  // One send succeeds and the other meets a locked session. Which row gets which answer is left
  // open, so the message is matched with any digit after А-.
  await door.reply({ path, body: { rows: [{ ...rows[0], edo_status: 2 }] } })
  await door.reply({ path, status: 401, body: {} })
  await inSelection('Отправить')
  await button(page, 'Отправить').click()
  await unlock(page)
  await expect(question(page)).toContainText(/Не отправлено: 1 из 2\s*№ А-\d: прервано/)
  await button(question(page), 'ОК').click()
  // Finding the entry with (3) once more shows that the selection outlived the lock.
  await inSelection()
})

test('an invoice that goes with its act shows as sent on its own tab, also when the answer is lost', async ({
  page,
}) => {
  await openList(page, 'invoices')
  await connect(page)
  await tab(page, 'Акты').click()
  // Picks the last fitting act that has no status and whose invoice has none either; act id 5,
  // say, is paired with the invoice at index 4.
  const { a_num } = sampleActs().findLast(
    ({ id, cid, edo_status }) => cid % 3 === 1 && !edo_status && !sampleInvoices()[id - 1]!.edo_status,
  )!
  // The same number is looked up on both tabs, so :visible narrows the match to the list in front.
  const ownCell = (column: string) => page.locator(`.ag-row[row-id="${a_num}"]:visible [col-id=${column}]`)
  await ownCell('cname').click({ button: 'right' })
  await chooseInMenu(page, 'ЭДО', 'Отправить')
  await page.getByLabel('Прикрепить счет').check()
  await page.route(
    `**/api/${path}`,
    async (route) => {
      // The request does reach the server, but its real answer is replaced by a 504. The route
      // works once, so the list loaded afterwards can bring the true status.
      await route.fetch()
      await route.fulfill({ status: 504 })
    },
    { times: 1 },
  )
  await button(page, 'Отправить').click()
  await expect(question(page)).toContainText('Сервер не ответил')
  await button(question(page), 'ОК').click()
  await expect(ownCell('edo_status').getByRole('img')).toHaveAccessibleName('Отправлен')
  await tab(page, 'Счета').click()
  await expect(ownCell('edo_status').getByRole('img')).toHaveAccessibleName('Отправлен')
})

test('a counterparty gets its participant and its link; its contract is sent from the card', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/customers')
  await connect(page)
  await open(page, '/system/customers/info/1')
  const entry = {
    ИдентификаторУчастника: 'A1',
    Оператор: { Название: '<i>Почта</i>' },
    СостояниеПодключения: { Код: 0 },
  }
  // The answer names an edo that is not in its list, and the dialog starts on Отключен. The markup
  // in the operator's name has to appear as plain characters.
  await door.reply({ path, body: { Идентификатор: [entry], edo: 'other' } })
  await page.locator('.edo button').click()
  await expect(dialog(page).getByLabel('Отключен')).toBeChecked()
  await dialog(page)
    .getByLabel(/<i>Почта<\/i>\s+Не извествен/)
    .check()
  await submit(page)
  await expect(page.locator('.edo')).toHaveText('подключен к <i>Почта</i>')

  // Nothing is stored before the first save, and a record's own id is not its counterparty's.
  await door.reply({ path: 'customers/sync', body: { res: { id: 77 } } })
  await page.getByRole('button', { name: /подключена/ }).click()
  await input(page, 'sync_tp').check()
  await submit(page)
  const sent = async () => (await door.requests('customers/sync')).map(({ fields }) => fields)
  const saved = { id: '1', action: 'save', sync_tp: '1' }
  // The save may be recorded a little after the click, so the requests are read anew until one
  // fits. Its id must be the 1 of the opened card, not the 77 in the answer.
  await expect.poll(sent).toContainEqual(expect.objectContaining(saved))
  await expect(button(page, 'подключена к Korvim')).toBeVisible()

  await open(page, '/system/customers/contract/1')
  await button(page, 'ЭДО').click()
  await chooseInMenu(page, 'Отправить по ЭДО')
  await expect(page.locator('#QWindow .question-title')).toHaveText('Отправить договор по ЭДО?')
  await button(page, 'Отправить').click()
  await expect(page.locator('#ContrInfo')).toContainText('Отправлен')
  await button(page, 'ЭДО').click()
  await chooseInMenu(page, 'Обновить статус')
  await expect(page.locator('#ContrInfo')).toContainText(/Статус в ЭДО:\s*Подписан/)
  await button(page, 'ЭДО').click()
  await expect(menuItem(page, 'Отправить по ЭДО')).toBeHidden()
  // Listening starts before the click, as the event could otherwise pass unseen.
  const downloading = page.waitForEvent('download')
  await chooseInMenu(page, 'Скачать')
  expect((await downloading).suggestedFilename()).toBe('Документы ЭДО.pdf')
})
