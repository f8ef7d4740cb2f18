import type { Page } from '@playwright/test'
import { input, menuItem, submit } from '../customers/steps.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, question, row, toast } from '../locators.ts'
import { chooseInMenu, openList, tick, typeInto } from './steps.ts'

const listNames = (fields: object) => Object.keys(fields).filter((name) => name.startsWith('list'))

/** Opens a new document for the first customer's first contract. */
async function openNew(page: Page, name: string) {
  await button(page, name).click()
  for (const entry of [/ИНН/, /№/]) await page.getByRole('option', { name: entry }).first().click()
}

const openLines = (page: Page) => dialog(page).getByRole('button', { name: 'Позиции' }).click()

test('acts are formed for a period, and a save sends the protocols that are left', async ({ page, door }) => {
  // Each of the customer's four requests has one that is approved, one that is sent and one that is published.
  const count = 12
  await openList(page, 'acts', '/system/customers/info/1')
  expect(await lastFields(door, 'customers/acts/list')).toMatchObject({ cid: '1' })
  await button(page, 'Быстрое формирование новых актов').click()
  await choose(dialog(page).getByRole('combobox', { name: 'Период' }), 'За период')
  await input(page, 'from').fill('2000-01-01')
  await input(page, 'to').fill('2100-01-01')
  await choose(dialog(page).getByLabel('Заказчик'), /ИНН/)
  expect(await lastFields(door, 'customers/helper')).toMatchObject({
    'd[input]': 'cidForActs',
    'd[period]': 'range',
    'd[from]': '2000-01-01',
    'd[status]': '15',
  })
  await submit(page)
  await expect(cell(page, 0, 'c_list')).toHaveText(String(count))

  await cell(page, 0, 'i_price').dblclick()
  await input(page, 'comment').fill('Проверен')
  await submit(page)
  await expect(cell(page, 0, 'comment')).toHaveText('Проверен')
  expect(listNames(await lastFields(door, 'customers/acts/edit'))).toEqual([])

  await cell(page, 0, 'i_price').dblclick()
  await button(dialog(page), `Протоколы (${count})`).click()
  await typeInto(cell(dialog(page), 0, 'price'), '1234')
  await cell(dialog(page), 1, 'address').click({ button: 'right' })
  await chooseInMenu(page, 'Удалить выделенные')
  await expect(dialog(page)).toContainText(`Всего записей: ${count - 1}`)
  await expect(cell(dialog(page), 0, 'price')).toHaveText('1234')
  await button(dialog(page), 'Обновить данные').click()
  await expect(dialog(page)).toContainText(`Всего записей: ${count}`)
  await expect(cell(dialog(page), 0, 'price')).toHaveText('1234')
  await cell(dialog(page), 0, 'address').click()
  await cell(dialog(page), 1, 'address').click({ modifiers: ['Control'] })
  await cell(dialog(page), 1, 'address').click({ button: 'right' })
  await chooseInMenu(page, 'Удалить выделенные')
  await dialog(page).getByRole('searchbox').fill('16/')
  await expect(row(dialog(page), /\d/)).toHaveCount(1)
  await typeInto(cell(dialog(page), 0, 'price'), '99.5')
  await submit(page)
  await expect(cell(page, 0, 'c_list')).toHaveText(String(count - 2))
  const saved = await lastFields(door, 'customers/acts/edit', 2)
  expect(saved).toMatchObject({ tp: 'laboratory', 'list[16]': '99.5' })
  expect(listNames(saved)).toHaveLength(count - 2)
})

test('a new act outlives a refusal and is sent once, with the cell that is still in edit', async ({
  page,
  door,
}) => {
  await openList(page, 'acts')
  await openNew(page, 'Сформировать новые акты')
  await dialog(page).getByLabel('Выставить счет').check()
  await typeInto(cell(dialog(page), 0, 'count'), '3')
  await page.keyboard.press('Enter')
  // A step back also takes back the total.
  await typeInto(cell(dialog(page), 0, 'price'), '5')
  await page.keyboard.press('Enter')
  await expect(cell(dialog(page), 0, 'sum')).toHaveText('15')
  await page.keyboard.press('Control+z')
  await expect(cell(dialog(page), 0, 'sum')).toHaveText('0')
  await door.reply({ path: 'customers/acts/add', body: { ok: true } })
  await submit(page)
  await lastFields(door, 'customers/acts/add')
  await typeInto(cell(dialog(page), 0, 'price'), '150')
  await expect(toast(page, 'Выполнено')).toBeHidden()
  await dialog(page)
    .locator('form')
    .evaluate((form: HTMLFormElement) => {
      form.requestSubmit()
      form.requestSubmit()
    })
  await expect(dialog(page)).toBeHidden()
  await expect(cell(page, 0, 'i_price')).toHaveText('450')
  expect(await door.requests('customers/acts/add')).toHaveLength(2)
  expect(await lastFields(door, 'customers/acts/add')).toEqual({
    id: '',
    tp: '',
    action: 'create',
    cid: '1',
    aid: '1',
    a_num: '',
    a_date: expect.stringMatching(/^\d{4}-/),
    comment: '',
    add_invoce: 'true',
    'list[0][item]': 'Наименование',
    'list[0][count]': '3',
    'list[0][q]': '',
    'list[0][price]': '150',
    'list[0][sum]': '450',
  })
})

test('what a lost answer leaves in doubt is looked up', async ({ page }) => {
  await openList(page, 'invoices')
  await openNew(page, 'Создать счет')
  await input(page, 'i_num').fill('Новый')
  await page.route(
    '**/customers/invoice/add',
    async (route) => {
      await route.fetch()
      await route.fulfill({ status: 504 })
    },
    { times: 1 },
  )
  await submit(page)
  await expect(question(page)).toContainText('проверьте это, прежде чем повторять')
  await button(question(page), 'ОК').click()
  await expect(row(page, 'Новый')).toBeVisible()
})

test('selected acts are downloaded, recalculated and deleted by one request', async ({ page, door }) => {
  await openList(page, 'acts')
  await tick(page, 0)
  await cell(page, 0, 'cname').click({ button: 'right' })
  await expect(menuItem(page, 'Подробнее')).toBeVisible()
  await expect(menuItem(page, /Выделенные|ЭДО/)).toBeHidden()
  await expect(page.getByRole('columnheader', { name: 'ЭДО Статус' })).toBeHidden()
  const downloading = page.waitForEvent('download')
  await chooseInMenu(page, 'Скачать', 'Акт в PDF')
  expect((await downloading).suggestedFilename()).toMatch(/^Акт № .*\.pdf$/)

  await cell(page, 0, 'cname').click({ button: 'right' })
  await chooseInMenu(page, 'Пересчитать')
  await button(page, 'Да').click()
  await lastFields(door, 'customers/acts/remake')
  await lastFields(door, 'customers/acts/list', 2)

  await tick(page, 0, 1, 2)
  await cell(page, 0, 'cname').click({ button: 'right' })
  await chooseInMenu(page, 'Выделенные (3)', 'Удалить')
  await expect(page.locator('#QWindow')).toContainText('Вы действительно хотите удалить акты? (3 шт.)')
  await button(page, 'Да').click()
  await expect(toast(page, 'Выполнено 3 из 3')).toBeVisible()
  expect(
    (await door.requests('customers/acts/delete')).map(({ fields }) => [fields['list[]']].flat().length),
  ).toEqual([3])
})

test('an invoice is marked paid, downloaded with the signature and given a file', async ({ page, door }) => {
  await openList(page, 'invoices')
  const id = await row(page, 0).getAttribute('row-id')
  await typeInto(cell(page, 0, 'paid'), '2024-03-05')
  await page.keyboard.press('Enter')
  expect(await lastFields(door, 'customers/invoice/edit')).toEqual({ field: 'paid', id, val: '2024-03-05' })
  await expect(cell(page, 0, 'paid')).toHaveText('05.03.2024')

  await tick(page, 0)
  await cell(page, 0, 'cname').click({ button: 'right' })
  const downloading = page.waitForEvent('download')
  await chooseInMenu(page, 'Выделенные (1)', 'Скачать', 'Счета в PDF с подписью')
  await downloading
  expect((await door.requests('customers/invoice/download'))[0]?.fields).toEqual({
    'list[]': id,
    sign: '1',
    pdf: '0',
  })

  await cell(page, 0, 'tp').dblclick()
  const choosing = page.waitForEvent('filechooser')
  await dialog(page).locator('[data-part=ufiles] button').first().click()
  await (await choosing).setFiles({
    name: 'Платежка.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.alloc(9),
  })
  await submit(page)
  expect(Object.keys(await lastFields(door, 'customers/invoice/edit', 2)).join()).toContain('tmpFile[')
})

test('lines that have not arrived are not sent; removed ones are, and a server that keeps them is told on', async ({
  page,
  door,
}) => {
  await openList(page, 'invoices')
  await cell(page, 0, 'tp').dblclick()
  await expect(input(page, 'i_num')).not.toHaveValue('')
  const arrive = await holdReplies(page, 'customers/invoice/info')
  await openLines(page)
  await lastFields(door, 'customers/invoice/info', 2)
  await submit(page)
  expect(listNames(await lastFields(door, 'customers/invoice/edit'))).toEqual([])
  await arrive()

  await cell(page, 0, 'tp').dblclick()
  await openLines(page)
  for (const item of ['Выделить все', 'Удалить выделенные']) {
    await cell(dialog(page), 0, 'item').click({ button: 'right' })
    await chooseInMenu(page, item)
  }
  await door.reply({ path: 'customers/invoice/edit', body: { rows: [{ id: 1, c_list: 2 }] } })
  await submit(page)
  expect(await lastFields(door, 'customers/invoice/edit', 2)).toMatchObject({ list: '' })
  await expect(question(page)).toContainText('Позиции не удалены')
})

test("a filter neither reorders a document's lines nor hides a new one", async ({ page, door }) => {
  await openList(page, 'invoices')
  await cell(page, 0, 'tp').dblclick()
  await openLines(page)
  const search = dialog(page).getByRole('searchbox')
  await search.fill('Диспетчерское')
  await expect(row(dialog(page), /\d/)).toHaveCount(1)
  await button(dialog(page), 'Добавить позицию').click()
  await expect(search).toHaveValue('')
  await typeInto(cell(dialog(page), 'Наименование', 'price'), '12 руб')
  await search.fill('Диспетчерское')
  await expect(toast(page, 'не число')).toHaveCount(1)
  await dialog(page).getByLabel('Комментарий').press('Enter')
  expect(await lastFields(door, 'customers/invoice/edit')).toMatchObject({
    'list[0][item]': 'Наименование',
    'list[1][item]': 'Техническое обслуживание лифтов',
    'list[2][item]': 'Диспетчерское обслуживание',
  })
})

test("an invoice made on another counterparty's card stays out of its list", async ({ page, door }) => {
  await openList(page, 'invoices', '/system/customers/info/5')
  const first = await cell(page, 0, 'i_num').innerText()
  await openNew(page, 'Создать счет')
  await dialog(page).getByLabel('Окончательный расчет').check()
  await submit(page)
  await expect(dialog(page)).toBeHidden()
  expect(await lastFields(door, 'customers/invoice/add')).toMatchObject({ action: 'add', cid: '1', tp: '1' })
  await expect(cell(page, 0, 'i_num')).toHaveText(first)
})

test('a contract paid in advance gets its prepayment invoice over the ticked requests', async ({
  page,
  door,
}) => {
  await signIn(page)
  await page.evaluate("ZURizi.post('customers/contracts/edit', { data: { id: 1, pay: 1 } })")
  await page.goto('/#/system/customers/contract/1')
  await page.getByTitle('Создать счет на предоплату').click()
  await expect(dialog(page).getByRole('checkbox', { checked: true })).toHaveCount(4)
  await dialog(page)
    .getByLabel(/№2 от .* - 10 шт\./)
    .uncheck()
  await submit(page)
  expect(await lastFields(door, 'customers/invoice/add')).toMatchObject({
    cid: '1',
    'requestN[]': ['1', '3', '4'],
  })
  await expect(page.getByTitle('Создать счет на предоплату')).toBeHidden()
  await page.locator('[nm=invoice-list]').getByRole('button').click()
  const downloading = page.waitForEvent('download')
  await chooseInMenu(page, 'Скачать в Word')
  expect((await downloading).suggestedFilename()).toMatch(/\.docx$/)
})
