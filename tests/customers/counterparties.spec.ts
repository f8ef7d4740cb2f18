/*
 * Checks the register of counterparties and the card of one: adding by suggestion or import,
 * roles, change entries, employees, bank details and contacts. The tests fill a form through the
 * page and then compare it with the fields the server was sent, since a form also carries hidden
 * parts with the prefix dd-. Many expected values come from the server's own sample and suggestion
 * modules. Requests are recorded per path in door, so the counts passed to lastFields grow within
 * a test.
 */
import { sampleCounterparties } from '#server/modules/customers/samples.ts'
import { parties } from '#server/outside/suggestions/parties.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import { input, partyNamed, pick, submit, tab } from './steps.ts'

const company = parties()[0]!
const entrepreneur = parties().find(({ data }) => data.type === 'INDIVIDUAL')!

test('a counterparty is added from a suggestion, one after another or with its card', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/customers')
  await button(page, 'Добавить заказчика').click()
  await pick(input(page, 'cname'), company.data.inn)
  // A second pick replaces the first in full: the entrepreneur has no KPP, so the firm's must not
  // stay behind. It is shown and sent as a dash.
  await pick(input(page, 'cname'), entrepreneur.data.inn)
  await expect(input(page, 'kpp')).toHaveValue('')
  await expect(dialog(page)).toContainText('КПП: -')
  await input(page, 'addmore').check()
  await submit(page)
  expect(await lastFields(door, 'customers/add')).toMatchObject({
    'dd-compinf[kpp]': '-',
    ceo: entrepreneur.data.name.full,
  })
  await expect(input(page, 'cname')).toHaveValue('')

  await input(page, 'addmore').uncheck()
  await pick(input(page, 'cname'), company.data.inn)
  await expect(dialog(page)).toContainText('Действующая')
  // After a firm is picked the focus moves to ceo, where its head is offered at once.
  await expect(input(page, 'ceo')).toBeFocused()
  await page.getByRole('option', { name: company.data.management!.name }).click()
  await pick(input(page, 'faddress'), 'Химки Молодёжная д', ', д ')
  await submit(page)
  await expect(page).toHaveURL(/customers\/info\/\d+$/)
  await expect(page.locator('.header-title')).toHaveText(company.value)
  const { inn, kpp, ogrn, management } = company.data
  const [surname] = management!.name.split(' ')
  expect(await lastFields(door, 'customers/add', 2)).toMatchObject({
    inn,
    kpp,
    ogrn,
    fname: surname,
    'dd-fio[surname]': surname,
    'dd-address[city]': 'Химки',
  })
})

test("a picked firm's register data goes with its INN, and a picked head's with their name", async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/customers')
  await button(page, 'Добавить заказчика').click()
  const pickCompany = async () => {
    await pick(input(page, 'cname'), company.data.inn)
    await page.getByRole('option', { name: company.data.management!.name }).click()
  }
  await pickCompany()
  // The name alone is changed, not the INN, so the register data still goes along.
  await input(page, 'cname').fill('Северный')
  await input(page, 'addmore').check()
  await submit(page)
  expect(await lastFields(door, 'customers/add')).toMatchObject({
    cname: 'Северный',
    'dd-compinf[inn]': company.data.inn,
    'dd-fio[surname]': expect.any(String),
  })
  await expect(input(page, 'cname')).toHaveValue('')

  await pickCompany()
  await expect(dialog(page)).toContainText('Действующая')
  // Now the INN, the address and the head are overtyped. The picked data no longer describes what
  // was typed, so no field with dd- may be sent.
  const typed = { cname: 'Совет дома', address: 'г Тверь', ceo: 'Петров Пётр', inn: '6900000000' }
  for (const [name, text] of Object.entries(typed)) await input(page, name).fill(text)
  await submit(page)
  const sent = await lastFields(door, 'customers/add', 2)
  expect(sent).toMatchObject(typed)
  expect(Object.keys(sent).filter((name) => name.startsWith('dd-'))).toEqual([])
})

test('the quick import sends a list of INNs and says who was left out', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/customers')
  await button(page, 'Быстрый импорт по ИНН').click()
  // 12345 is too short for an INN and is stopped in the page: one request is expected below. The
  // comma and the line break in the next text together make one separator.
  await input(page, 'inns').fill('12345')
  await submit(page)
  await input(page, 'inns').fill(`${company.data.inn},\n0000000000`)
  await submit(page)
  await expect(question(page)).toContainText('ИНН 0000000000 не найден')
  expect((await door.requests('customers/import')).map(({ fields }) => fields)).toEqual([
    { 'inns[]': [company.data.inn, '0000000000'], tp_zk: '1' },
  ])
})

test('an unknown counterparty leads to the register, where only an administrator has settings', async ({
  page,
  door,
}) => {
  await signIn(page, 'engineer', '/system/customers/info/99999')
  await expect(question(page)).toContainText('Контрагент не найден')
  // The row shows that the register has loaded, so the empty request lists below are not just
  // early.
  await expect(row(page, 0)).toBeVisible()
  await expect(tab(page, 'Настройки')).toHaveCount(0)
  expect([
    ...(await door.requests('customers/settings')),
    ...(await door.requests('customers/contracts/samples/get')),
  ]).toEqual([])
})

test("a refused role keeps the user's tick, a refused control mark doesn't", async ({ page, door }) => {
  await door.reply({
    path: 'customers/info',
    body: { res: { id: 1, cname: '<b>Маяк</b>', tp_zk: null, tp_sc: 0, track: null } },
  })
  await signIn(page, 'admin', '/system/customers/info/1')
  await expect(page.locator('.header-title')).toHaveText('<b>Маяк</b>')
  await expect(page.getByLabel('Заказчик', { exact: true })).toBeChecked()
  // The same refusal, naming the field, ends in two ways: the role stays ticked as the user left
  // it, the control mark goes back to unticked.
  for (const [label, fields, checked] of [
    ['Спец.Организация', 'tp_sc', true],
    ['Контроль', 'track', false],
  ] as const) {
    await door.reply({ path: 'customers/edit', status: 400, body: { error: 1, mess: 'Нельзя', fields } })
    await page.getByLabel(label).click()
    await button(question(page), 'ОК').click()
    await expect(page.getByLabel(label)).toBeChecked({ checked })
  }
  // The card is left while this save may still be running, and the title has to be the register's.
  await page.getByLabel('Спец.Организация').click()
  await open(page, '/system/customers')
  await expect(page.locator('.header-title')).toHaveText('Контрагенты')
})

test('a change entry never renames the firm to its INN, and the card follows it', async ({ page, door }) => {
  const firm = sampleCounterparties()[2]!
  await signIn(page, 'admin', '/system/customers/info/3?page=changes')
  await expect(page.locator('.newChange')).toHaveAttribute('title', 'руководитель')
  await button(page, 'Добавить изменения').click()
  // The field holds the INN, yet cname is sent with the firm's name. Sending what the field shows
  // would rename the firm.
  await expect(input(page, 'cname')).toHaveValue(firm.inn)
  await expect(input(page, 'ceo')).toHaveValue(`${firm.fname} ${firm.rname} ${firm.oname}`)
  await input(page, 'phone').fill('')
  await submit(page)
  expect(await lastFields(door, 'customers/changes/add')).toMatchObject({
    cid: '3',
    cname: firm.cname,
    fname: firm.fname,
  })
  await expect(page.locator('[cn=phone]')).toHaveText('–')

  await button(page, 'Изменить данные').click()
  await page.getByRole('option', { name: firm.inn }).click()
  // Picking the firm by its INN clears the head, so the next entry has an empty oname and gender
  // 0.
  await expect(input(page, 'fname')).toHaveValue('')
  await input(page, 'cname').fill('ООО «Новое имя»')
  await submit(page)
  expect(await lastFields(door, 'customers/changes/add', 2)).toMatchObject({
    cname: 'ООО «Новое имя»',
    oname: '',
    gender: '0',
  })
  await expect(page.locator('.newChange')).toHaveAttribute('title', 'название организации')

  await row(page, 'Новое имя').click()
  await choose(dialog(page).getByLabel('Руководитель'), firm.fname)
  await expect(input(page, 'inn')).toHaveCount(0)
  await submit(page)
  await expect(page.locator('.newChange')).toHaveAttribute('title', /^руководитель/)

  await expect(page.locator('[name=kv_ac]:checked')).toHaveValue(firm.kv_ac)
  await page.getByLabel('Поставщик').check()
  // Each mark is sent alone with the id. Waiting for this save keeps the two requests in order.
  await expect(page.getByRole('status', { name: 'Записано' })).toBeVisible()
  await page.getByLabel('Протоколы').check()
  await lastFields(door, 'customers/edit', 2)
  expect((await door.requests('customers/edit')).map(({ fields }) => fields)).toEqual([
    { id: '3', tp_sp: '1' },
    { id: '3', kv_ac: '2' },
  ])
})

test('an employee is added on top, renamed by hand and declined', async ({ page, door }) => {
  const { id } = partyNamed('Лифтремонт Север')
  await signIn(page, 'admin', `/system/customers/info/${id}?page=users`)
  await button(page, 'Добавить сотрудника').click()
  await pick(input(page, 'ceo'), 'Белова Анна Петровна')
  await pick(input(page, 'branch'), 'участок')
  // After this prepared answer the dialog is still open. The double click that follows may add one
  // employee, so two requests are expected and not three.
  await door.reply({ path: 'customers/users/add', body: { ok: true } })
  await Promise.all([page.waitForResponse(/users\/add/), submit(page)])
  await input(page, 'comment').click()
  await expect(toast(page, 'Выполнено')).toBeHidden({ timeout: 1000 })
  await dialog(page).locator('[type=submit]').dblclick()
  await expect(cell(page, 0, 'fullname')).toHaveText('Белова Анна Петровна')
  expect(await door.requests('customers/users/add')).toHaveLength(2)
  expect(await lastFields(door, 'customers/users/add')).toMatchObject({
    cid: String(id),
    gender: '2',
    'dd-fio[name]': 'Анна',
  })
  expect(await lastFields(door, 'customers/users/tips')).toMatchObject({ dt: String(id) })

  await row(page, 0).click()
  await expect(input(page, 'fname')).toHaveValue('Белова')
  await input(page, 'ceo').fill('Чернова Анна Петровна')
  await input(page, 'status').check()
  await submit(page)
  await expect(cell(page, 0, 'fullname')).toHaveText('Чернова Анна Петровна')

  await row(page, 0).click()
  await expect(input(page, 'fname')).toHaveValue('Чернова')
  await input(page, 'oname').fill('Павловна')
  await input(page, 'oname').blur()
  // The name works both ways: the full name typed above was split into its parts, and a changed
  // part rebuilds the full name.
  await expect(input(page, 'ceo')).toHaveValue('Чернова Анна Павловна')
  await button(page, 'Склонение').click()
  // The first index is the grammatical case, the second the part of the name, with 0 for the
  // surname and 1 for the first name. A form typed by hand has to be kept when the window opens
  // again.
  await expect(input(page, 'pad[1][0]')).toHaveValue('Черновой')
  await input(page, 'pad[2][1]').fill('Ане')
  await submit(page)
  await expect(page.locator('#MDWindow')).toBeHidden()
  await button(page, 'Склонение').click()
  await expect(input(page, 'pad[2][1]')).toHaveValue('Ане')
})

test('bank details come from a suggestion, and a wrong account only warns', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/customers/info/6')
  await tab(page, 'Банковские реквизиты').click()
  await button(page, 'Добавить изменения').click()
  await pick(input(page, 'bik'), '044525225')
  await expect(dialog(page).getByTitle('К/С корректный')).toBeVisible()
  // The account fails its check digit, but this gives a sign in the dialog and doesn't stop the
  // save.
  await input(page, 'rc').fill('30101810400000000225')
  await expect(dialog(page).getByTitle('Неправильное контрольное число')).toBeVisible()
  await submit(page)
  await expect(cell(page, 0, 'bank')).toHaveText('ПАО Сбербанк')
  expect(await lastFields(door, 'customers/banks_details/add')).toMatchObject({
    cid: '6',
    bik: '044525225',
    city: 'г. Москва',
  })

  await open(page, '/system/customers/info/2?page=bank')
  // A stored zero date has to appear as an empty field, and a BIK of 4 digits is marked on
  // opening, before anything is typed.
  await door.reply({
    path: 'customers/banks_details/info',
    body: { res: { id: 3, dchange: '0000-00-00', bik: '0445' } },
  })
  // Waiting for the title of the second firm keeps the click off a row of the card open before it.
  await expect(page.locator('.header-title')).toHaveText(sampleCounterparties()[1]!.cname)
  await row(page, 0).click()
  await expect(dialog(page).getByTitle('БИК может состоять только из 9 цифр')).toBeVisible()
  await expect(input(page, 'dchange')).toHaveValue('')
})

test('a contact is edited from a protocol, without the access block', async ({ page, door }) => {
  await signIn(page, 'admin', '/laboratory/protocols/4')
  await page.locator('#foremanInfo').getByRole('button', { name: 'Изменить контакты' }).click()
  // A filled fname shows that the contact has loaded; text typed earlier could be overwritten.
  await expect(input(page, 'fname')).not.toHaveValue('')
  await input(page, 'email').fill('new@firm.example')
  await submit(page)
  await expect(page.locator('#foremanInfo')).toContainText('new@firm.example')
  // The form opened here has no access block, so login must be absent from what is sent, not
  // empty.
  expect(await lastFields(door, 'customers/users/edit')).not.toHaveProperty('login')
})
