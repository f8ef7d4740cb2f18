/*
 * Checks how a bank statement gets into the invoices: by drop, by file choice, or as the result of
 * an import that the server reports by a push. The tests share one request path, which serves both
 * the upload and the fetching of a finished result. Several of them hold a dialog open or lock the
 * session, because a result must neither break such a form nor get lost behind it.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { input, submit, tab } from '../customers/steps.ts'
import { expect, signIn, test, unlock } from '../korvim.ts'
import { button, choose, dialog, lastFields, question, toast } from '../locators.ts'
import { importFile, openList } from './steps.ts'

const path = 'customers/invoice/importBank'

test('the sample statement settles invoices, and the rest is matched by hand', async ({ page, door }) => {
  await openList(page, 'invoices')
  // A DataTransfer can be built only in the browser, so the text is read here, passed in, and the
  // object kept as a handle for the drop event.
  const dataTransfer = await page.evaluateHandle(
    (statement) => {
      const dragged = new DataTransfer()
      dragged.items.add(new File([statement], 'bank.txt'))
      return dragged
    },
    readFileSync('server/samples/bank-statement.txt', 'utf8'),
  )
  await page.dispatchEvent('#TTabInvoices', 'drop', { dataTransfer })
  await expect(dialog(page).getByRole('tab')).toHaveText([
    /Новые оплаты\s+3/,
    /ранее\s+1/,
    /сопоставлены\s+2/,
  ])
  await expect(tab(page, 'Не сопоставлены')).toHaveAttribute('aria-selected', 'true')
  await choose(dialog(page).getByRole('combobox', { name: 'Счет для платежа 2' }), /Счет №/)
  await submit(page)
  await expect(toast(page, 'Выполнено')).toContainText('Отмечено счетов: 1')
  // The index in the field names is the payment chosen above. The pattern wants an invoice value
  // that starts with a nonzero digit, so an empty choice would fail.
  expect(await lastFields(door, path)).toMatchObject({
    'invoice[2]': expect.stringMatching(/^[1-9]/),
    'num[2]': '931',
    'date[2]': '25.12.2026',
  })
})

test('a finished import waits for the open dialog, and shows what the bank wrote as text', async ({
  page,
  door,
}) => {
  await openList(page, 'invoices')
  await button(page, 'Создать счет').click()
  const info = {
    date: '01.03.2024',
    sum: 15000.5,
    cname: '<b>Маяк</b>',
    inn: '1',
    purpose: '<img src=x>',
    num: '1',
  }
  await door.reply({ path, body: { new: [{ info }], old: [], error: [] } })
  const loads = (await door.requests('customers/invoice/list')).length
  // Both states are pushed, but the list of requests below has one entry: work asks for nothing,
  // and finish fetches the result of import 7.
  for (const status of ['work', 'finish'])
    await door.push({ cmd: 'customers_invoice_importBank', data: { status, id: 7 } })
  await lastFields(door, 'customers/invoice/list', loads + 1)
  expect((await door.requests(path)).map(({ fields }) => fields)).toEqual([{ id: '7', action: 'result' }])
  await expect(page.locator('#FormRequestInvoiceCreate')).toBeVisible()
  await button(dialog(page), 'Отменить').click()
  await expect(dialog(page).getByRole('tab')).toHaveCount(1)
  // The sum 15000.5 is shown as 15 000,5; \s also accepts a non-breaking space, and the s flag
  // lets the dot run across line breaks.
  await expect(page.locator('#invoice-new')).toContainText(/15\s000,5 руб\.\s*<b>Маяк<\/b>.*<img src=x>/s)
})

test('a waiting result lets a locked form come back, and outlives the page that its save leaves', async ({
  page,
  door,
}) => {
  await openList(page, 'invoices')
  await tab(page, 'Контрагенты').click()
  await button(page, 'Добавить заказчика').click()
  await input(page, 'cname').fill('Маяк')
  await door.reply({ path, body: { new: [], old: [], error: [] } })
  await door.push({ cmd: 'customers_invoice_importBank', data: { status: 'finish', id: 7 } })
  // Makes sure the result has been asked for while the customer form is still open, so that it
  // really waits during the lock and the save.
  await lastFields(door, path)
  await door.reply({ path: 'customers/add', status: 401, body: {} })
  await submit(page)
  await page.locator('input[type=password]').fill('admin')
  await page.keyboard.press('Enter')
  // The form returns after the sign-in, and Enter in its field sends the save again. That save
  // leads to the new customer's page, where the waiting result must still open.
  await input(page, 'cname').press('Enter')
  await expect(page.locator('.header-title')).toHaveText('Маяк')
  await expect(page.locator('#FormImportBank1C')).toBeVisible()
})

test('a statement that is not taken is told', async ({ page, door }) => {
  await openList(page, 'invoices')
  const cases: [megabytes: number, reply: object | undefined, message: RegExp][] = [
    [31, undefined, /Что-то сломалось!/],
    [0, undefined, /Это не выписка/],
    [0, { busy: 1 }, /Ошибка на сервере!\s*\{"busy":1\}/],
  ]
  for (const [megabytes, body, message] of cases) {
    if (body) await door.reply({ path, body })
    const file = test.info().outputPath('bank.txt')
    // The added byte keeps the file from being empty: 0 gives one zero byte, and 31 gives 32505857
    // bytes, just over 31 MB.
    writeFileSync(file, Buffer.alloc(megabytes * 2 ** 20 + 1))
    await importFile(page, file)
    await expect(question(page)).toContainText(message)
    await button(question(page), 'ОК').click()
  }
  // Three files were chosen but two requests recorded, so one file was turned away before anything
  // was sent.
  expect(await door.requests(path)).toHaveLength(2)

  // Signing in again does not repeat the upload; the user has to choose the file once more.
  await door.reply({ path, status: 401, body: {} })
  await importFile(page, 'server/samples/bank-statement.txt')
  await unlock(page)
  await expect(question(page)).toContainText('Загрузите файл ещё раз')
})

test('the button of the automatic import follows its dialog', async ({ page }) => {
  await signIn(page, 'admin', '/system/customers?tab=list-tsettings')
  const opener = page.locator('.autoLoadInv')
  await opener.click()
  await choose(dialog(page).getByRole('combobox', { name: 'Источник' }), 'Из папки обмена')
  await expect(input(page, 'mailbox')).toBeHidden()
  await input(page, 'folder').fill('bank')
  await submit(page)
  await expect(opener).toHaveClass(/btn-success/)
  await opener.click()
  await expect(input(page, 'folder')).toHaveValue('bank')
  await choose(dialog(page).getByRole('combobox', { name: 'Источник' }), 'Выключен')
  await submit(page)
  await expect(opener).toHaveClass(/btn-primary/)
})
