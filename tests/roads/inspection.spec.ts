/*
 * Takes one lift through the whole business: counterparty, contract, request, import, task,
 * protocol, approval, signature, registry, public page, act and invoice, until a bank statement
 * marks the invoice as paid. The steps use what earlier ones left on the server, so their order is
 * fixed. Instrument, protocol number, public address and invoice number are returned by the steps
 * that learn them; the rest hangs on the constants at the top. The user changes twice: an engineer
 * fills in the protocol, and the first user comes back to approve it.
 */
import { writeFileSync } from 'node:fs'
import { Mark } from '#app/laboratory/protocols/document/marks.ts'
import { russianDate, sheet, today } from '#server/authoring.ts'
import { pagesOf, textOfPage } from '#server/documents/pdf.ts'
import { parties } from '#server/outside/suggestions/parties.ts'
import { importFile, typeInto } from '../billing/steps.ts'
import { input, menuItem, pick, submit, tab } from '../customers/steps.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, question, row } from '../locators.ts'
import { downloaded, startRun, told } from '../protocols/journal-helpers.ts'
import { line, openTab, input as reading, settled, step } from '../protocols/page-helpers.ts'
import { icon as syncButton, tick } from '../registry/program.ts'
import { upload } from '../requests/wizard.ts'
import { createProtocol, goTo, makeDraft, roadTime, search } from './steps.ts'

test.use({ viewport: { width: 1920, height: 1000 } })

/**
 * The ! signs rely on the samples: there is at least one party, and it has a management entry.
 * head is the first word of that name and later finds the same person in two lists.
 */
const { value: customer, data: party } = parties()[0]!
const head = party.management!.name.split(' ')[0]!
const contract = '77-ПО'
const price = 3400
/**
 * Both imported lifts share the house; the serial number singles out the one that is followed.
 */
const [house, serial] = ['ул Перерва, д 41', '990417']
const defect = 'Трещина в буфере кабины'

/**
 * Fills the eight columns from Тип лифта to Прораб, so its order has to follow the header row
 * below: 400 is Г/П, 1 is Скорость, 9 is Число остановок.
 */
const alike = ['Пассажирский', 'ЩЛЗ', 400, 1, 9, 2015, 'ООО «Лифтремонт Север»', 'Попов']
const workbook = sheet([
  [
    ...['Адрес', 'Подъезд', 'Зав. №', 'Тип лифта', 'Изготовитель', 'Г/П', 'Скорость', 'Число остановок'],
    ...['Год ввода в эксплуатацию', 'Спец. организация', 'Прораб'],
  ],
  [house, 1, serial, ...alike],
  [house, 2, '990418', ...alike],
])

/**
 * The invoice is named only in the purpose of payment. Lines stand flush left because a template
 * string would keep the indentation.
 */
const statementFor = (invoice: string) => `1CClientBankExchange
СекцияДокумент=Платежное поручение
Номер=501
Дата=${russianDate(today())}
Сумма=${price}.00
Плательщик=${customer}
ПлательщикИНН=${party.inn}
НазначениеПлатежа=Оплата по счету № ${invoice} за освидетельствование
КонецДокумента
`

test('an inspection goes from a new counterparty to a paid invoice', async ({
  page,
  secondPage: stranger,
}) => {
  test.setTimeout(roadTime)
  const status = line(page, 'pstat')
  // The place counts from 0 among the inputs with this value, not among all inputs of the table.
  const mark = (place: number, value: number) =>
    page.locator(`.requirement-table [value="${value}"]`).nth(place)
  const option = (name: string | RegExp) =>
    page.getByRole('option', { name }).filter({ visible: true }).first()

  /** Searches the list that has opened by itself. */
  async function find(typed: string, entry: string) {
    // Keys typed before the list is there could be lost, as keyboard.type writes to whatever has
    // the focus.
    await expect(option(/./)).toBeVisible()
    await page.keyboard.type(typed)
    await option(entry).click()
  }

  await test.step('a counterparty', async () => {
    await signIn(page)
    await goTo(page, 'Компания', 'Контрагенты')
    await button(page, 'Добавить заказчика').click()
    await pick(input(page, 'cname'), party.inn)
    await option(head).click()
    for (const role of ['tp_zk', 'tp_ow']) await input(page, role).check()
    await submit(page)
    await expect(page.locator('.header-title')).toHaveText(customer)
  })

  await test.step('a contract', async () => {
    await button(page, 'Добавить договор').click()
    await input(page, 'cnum').fill(contract)
    await input(page, 'dsing').fill(today())
    await input(page, 'price_per').fill(String(price))
    await submit(page)
    await expect(page.locator('.header-title')).toContainText(`Договор № ${contract}`)
  })

  await test.step('a request', async () => {
    await button(page, 'Заявки').click()
    await menuItem(page, 'Добавить заявку').click()
    // Nothing is chosen here: the request starts from the contract, and the dialog can be sent as
    // it opens.
    await submit(page)
    await expect(page.locator('.header-title')).toContainText('Заявка №')
    await expect(page.locator('.header .description')).toContainText(customer)
  })

  await test.step('lifts from a spreadsheet', async () => {
    await page.getByTitle('Импортировать заявку из Excel').click()
    await upload(page, workbook)
    await button(page, 'Продолжить').first().click()
    await button(page, 'Начать импорт').click()
    await told(page, 'Готово')
    await expect(row(page, house)).toHaveCount(2)
  })

  await test.step('a planned task', async () => {
    await goTo(page, 'Лаборатория', 'Задания')
    await search(page, serial)
    // An array with one pattern demands exactly one row, so this also waits until the search has
    // narrowed the table.
    await expect(row(page, /./)).toHaveText([new RegExp(serial)])
    await typeInto(cell(page, serial, 'plandat'), today())
    await page.keyboard.press('Enter')
    await expect(cell(page, serial, 'plandat')).toHaveText(russianDate(today()))
    // The sip column is folded away in its group, and its cell can't be reached until the group is
    // opened.
    await page
      .locator('.ag-header-group-cell', { hasText: 'Оценка' })
      .locator('.ag-header-expand-icon:visible')
      .click()
    await cell(page, serial, 'sip').dblclick()
    await find('Соколов Илья', 'Соколов И')
    await expect(cell(page, serial, 'sip')).toHaveText('Соколов И.А.')
  })

  await test.step('the engineer makes its protocol', async () => {
    await signIn(page, 'engineer')
    await goTo(page, 'Лаборатория', 'Задания')
    await search(page, serial)
    await expect(row(page, /./)).toHaveText([new RegExp(serial)])
    await createProtocol(cell(page, serial, 'pstat').getByRole('link'))
    await expect(line(page, 'address_txt')).toContainText(house)
    await expect(line(page, 'sip_txt')).toContainText('Соколов')
  })

  await test.step('the header', async () => {
    await line(page, 'owner_txt').click()
    await find(party.inn, customer)
    await button(dialog(page), 'Сохранить').click()
    // Saving the owner leads straight on to the next line, which is why a second choice and a
    // second save follow.
    await option(head).click()
    await button(dialog(page), 'Сохранить').click()
    await expect(line(page, 'uowner_txt')).toContainText(head)
    await line(page, 'mr_txt').click()
    await option('Верхнее').click()
    await button(dialog(page), 'Сохранить').click()
    await expect(line(page, 'mr_txt')).toContainText('Верхнее')
    await makeDraft(page)
  })

  const instrument = await test.step('instruments', async () => {
    await settled(page)
    const spare = page.locator('[name=pribors]:not(:checked)').first()
    // The id is read before the click: the locator is evaluated anew at each use, and once ticked
    // this instrument no longer matches :not(:checked).
    const id = await spare.getAttribute('value')
    await spare.click()
    await step(page)
    await expect(status).toHaveText('В работе')
    return id
  })

  await test.step('marks', async () => {
    await openTab(page, 'Таб.2')
    await mark(0, Mark.notApplicable).check()
  })

  await test.step('readings', async () => {
    await openTab(page, 'Таб.6')
    await reading(page, 1, 'to').fill('3P')
    await option('C16').click()
    await reading(page, 1, 'az').fill('0,40')
    await reading(page, 1, 'av').fill('220')
    // Computed from the two fields above: 220 / 0,40 = 550.
    await expect(reading(page, 1, 'ar')).toHaveValue('550')
  })

  await test.step('a defect', async () => {
    await openTab(page, 'Таб.2')
    // A failed requirement opens a list of defects, and Свой вариант in it leads to the form for
    // one's own wording.
    await mark(1, Mark.fails).click()
    await option('Свой вариант').click()
    await page.getByLabel('Несоответствие:').fill(defect)
    await page.getByLabel('Нормативный документ').fill('п.4.2')
    await page.getByLabel('Дней на устранение:').fill('30')
    await button(dialog(page), 'Записать').click()
    await openTab(page, 'Акт')
    await expect(page.locator('#list-act')).toContainText(defect)
    await step(page)
    await expect(status).toHaveText('На утверждении')
  })

  const number = await test.step('approval', async () => {
    await signIn(page)
    await goTo(page, 'Лаборатория', 'Протоколы')
    await search(page, serial)
    await expect(row(page, /./)).toHaveText([new RegExp(serial)])
    await cell(page, serial, 'status').getByRole('link').click()
    await openTab(page, 'Основное')
    // Another user now opens the protocol, so these checks show that the engineer's entries were
    // stored.
    await expect(page.locator(`[name=pribors][value="${instrument}"]`)).toBeChecked()
    await openTab(page, 'Таб.2')
    await expect(mark(0, Mark.notApplicable)).toBeChecked()
    await expect(mark(1, Mark.fails)).toBeChecked()
    await openTab(page, 'Таб.6')
    await expect(reading(page, 1, 'ar')).toHaveValue('550')
    await step(page)
    await expect(status).toHaveText('Утвержден')
    await openTab(page, 'Основное')
    return /\d+\/\d\d/.exec(await line(page, 'prnum').innerText())![0]
  })

  await test.step('signature', async () => {
    await page.locator('#ESignBTN').click()
    await startRun(page)
    await told(page, 'Протокол(ы) подписан(ы)')
    await expect(page.locator('[fn=Approved]')).toContainText('Подписано ЭЦП')
  })

  const publicPage = await test.step('print', async () => {
    await button(page, 'Печать документа').click()
    // exact is needed because a string label also matches longer labels that contain it.
    for (const choice of ['Протокол', 'PDF']) await dialog(page).getByLabel(choice, { exact: true }).check()
    const { bytes } = await downloaded(page, () => button(dialog(page), 'Печать').click())
    const printed = pagesOf(bytes).map(textOfPage).join('\n')
    for (const text of [number, house, serial, customer, defect, '550']) expect(printed).toContain(text)
    // The address of the public page is taken from the printed text, so visiting it later proves
    // that the printed link works.
    return /http\S+#\/gi\/pr\/\S+/.exec(printed)![0]
  })

  await test.step('the registry', async () => {
    await goTo(page, 'Лаборатория', 'Синхронизация')
    await syncButton(page).click()
    await told(page, 'Подключено!')
    // Each pass sends the protocol out of the open list and then opens the tab where it should
    // turn up: Черновики after the first, Опубликованные after the second.
    for (const next of ['Черновики', 'Опубликованные']) {
      await search(page, number)
      await expect(row(page, /./)).toHaveText([new RegExp(number)])
      await tick(page, number)
      await button(page, 'Отправить').click()
      await button(question(page), 'Да').click()
      await expect(row(page, number)).toHaveCount(0)
      await tab(page, next).click()
    }
    await search(page, number)
    await expect(row(page, number)).toContainText(house)
  })

  await test.step('the public page, without a session', async () => {
    await stranger.goto(publicPage)
    for (const text of [`Протокол № ${number}`, house, 'Статус: Опубликован'])
      await expect(stranger.locator('.public-page')).toContainText(text)
  })

  await test.step('an act by quick formation', async () => {
    await goTo(page, 'Компания', 'Контрагенты')
    await tab(page, 'Акты').click()
    await button(page, 'Быстрое формирование новых актов').click()
    // The first seven characters of the date are its month: 2024-03-05 gives 2024-03.
    await input(page, 'month').fill(today().slice(0, 7))
    await choose(dialog(page).getByLabel('Заказчик'), customer, party.inn)
    await submit(page)
    await expect(row(page, customer)).toContainText(contract)
    // Two lifts were imported but one has been inspected, so the act counts 1 and comes to 1 ×
    // 3400. The pattern allows a space between the thousands.
    await expect(cell(page, customer, 'c_list')).toHaveText('1')
    await expect(cell(page, customer, 'i_price')).toHaveText(/^3\s?400$/)
  })

  const invoice = await test.step('an invoice for its contract', async () => {
    await tab(page, 'Счета').click()
    await button(page, 'Создать счет').click()
    await find(party.inn, customer)
    await option(contract).click()
    await dialog(page).getByLabel('Окончательный расчет').check()
    // Enter ends the edit of one cell before the next one is typed into.
    for (const [column, value] of Object.entries({ count: 1, price })) {
      await typeInto(cell(dialog(page), 0, column), String(value))
      await page.keyboard.press('Enter')
    }
    await submit(page)
    await expect(row(page, customer)).toContainText(contract)
    await expect(cell(page, customer, 'paid').getByRole('img')).toHaveAccessibleName('Счет не оплачен')
    return cell(page, customer, 'i_num').innerText()
  })

  await test.step('paid by a bank statement', async () => {
    const statement = test.info().outputPath('statement.txt')
    // Written only now, because the statement has to name the number of the invoice just made. The
    // output folder belongs to this test run.
    writeFileSync(statement, statementFor(invoice))
    await importFile(page, statement)
    await expect(page.locator('#invoice-new')).toContainText(customer)
    await page.keyboard.press('Escape')
    // The cell showed an icon before; the payment puts the date of the statement there.
    await expect(cell(page, customer, 'paid')).toHaveText(russianDate(today()))
  })
})
