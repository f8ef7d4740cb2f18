/*
 * Drives the staff pages as an administrator: the employee form, the staff list, absences,
 * departments and inventory. Each test signs in straight at the address it needs, works through
 * forms, menus and grid cells, and then compares two things: what the page shows and what fields
 * the server received, read with lastFields or door.requests. Steps within a test build on one
 * another, so a record added early is the one edited, ticked or printed later.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { dropPicture } from './pictures.ts'

/**
 * Searches the whole page rather than the open dialog, so a name must belong to one field at a
 * time or the strict locator fails.
 */
const input = (page: Page, name: string) => page.locator(`[name="${name}"]`)
const item = (page: Page, name: string) => page.getByRole('menuitem', { name })

test('a new employee gets a login, an address, a password and a photo; the next form is empty', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/users/add')
  await expect(input(page, 'pwd')).toHaveValue(/^\w{9}$/)
  // The generated password is read before sending, because the form is emptied afterwards and the
  // value is needed to check the request.
  const password = await input(page, 'pwd').inputValue()
  await choose(input(page, 'fullname'), 'Щукин Пётр', 'Щукин Пётр')
  // The login is the first letter of the given name followed by the surname in Latin letters:
  // Щукин Пётр gives p and shchukin. The address puts the same login before the domain.
  await expect(input(page, 'login')).toHaveValue('pshchukin')
  await expect(input(page, 'email')).toHaveValue('pshchukin@lift-expert.example')
  await input(page, 'snils').pressSequentially('11223344595')
  await choose(input(page, 'passport_k'), 'области', '770')
  const area = page.locator('#userava')
  // A width of 200 is below the minimum of 255, so this picture is refused, and the area must
  // still accept the next one.
  await dropPicture(area, 200, 300)
  await expect(area).toContainText('Минимальный размер: 255 × 255 pixels.')
  await dropPicture(area, 600, 400)
  await expect(area.locator('.cropper-crop-box')).toBeVisible()
  await button(page, 'Добавить').click()

  // Eleven digits typed without separators must leave as 112-233-445 95, and the full name must be
  // split into its parts.
  const sent = await lastFields(door, 'system/users/add')
  expect(sent).toMatchObject({
    fname: 'Щукин',
    name: 'Пётр',
    pwd: password,
    snils: '112-233-445 95',
    passport_k: '770-002',
  })
  // The largest square in a 600 by 400 picture has a side of 400, and centring it leaves (600 -
  // 400) / 2 = 100 on the left, hence x: 100. It is then scaled to 256 by 256.
  expect(JSON.parse(String(sent['slim[]']))).toMatchObject({
    input: { width: 600 },
    output: { width: 256, height: 256, type: 'image/jpeg' },
    actions: { crop: { x: 100, width: 400 } },
  })
  for (const name of ['login', 'pwd']) await expect(input(page, name)).toHaveValue('')
  // The address is typed before the login here. Entering a login must bring a new password but
  // leave an address the user wrote alone, even after the field loses focus.
  await input(page, 'email').fill('own@mail.example')
  await input(page, 'login').fill('s')
  await expect(input(page, 'pwd')).toHaveValue(/^\w{9}$/)
  await input(page, 'login').blur()
  await expect(input(page, 'email')).toHaveValue('own@mail.example')
})

test('an edit waits for its record, and rewrites neither login nor address', async ({ page, door }) => {
  // The server keeps the digits of an insurance number.
  await page.route('**/system/users/info?*', async (route) => {
    // The real reply is passed on with only the snils value changed: removing every non-digit
    // turns 112-233-445 95 into 11223344595.
    const response = await route.fetch()
    await route.fulfill({
      response,
      body: (await response.text()).replace(/(?<="snils":")[^"]+/, (text) => text.replace(/\D/g, '')),
    })
  })
  await signIn(page, 'admin', '/system/users/edit/2')
  await expect(input(page, 'login')).toHaveValue('engineer')
  // The array has to match in length as well, so the record may be asked for only once.
  expect(await door.requests('system/users/info')).toMatchObject([{ method: 'GET', query: { id: '2' } }])
  await expect(input(page, 'pwd')).not.toBeEditable()
  // On the form for a new employee a chosen name fills in login and address. Here both must stay,
  // because the account already exists.
  await choose(input(page, 'fullname'), 'Щукина Анна Петровна', 'Щукина Анна Петровна')
  await button(page, 'Сохранить').click()
  const sent = await lastFields(door, 'system/users/edit')
  expect(sent).toMatchObject({
    id: '2',
    fname: 'Щукина',
    gender: '2',
    login: 'engineer',
    pwd: '',
    email: 'sokolov@lift-expert.example',
  })
  // No picture was dropped, so none may be sent. The name is wrapped in an array because its
  // brackets would otherwise be read as a property path.
  expect(sent).not.toHaveProperty(['slim[]'])

  await door.reply({ path: 'system/users/info', status: 500 })
  // The failing reply is held back so that the waiting form can be seen: its submit button exists
  // but lies in an inert part. Once the reply is let through, the form must go, since there is no
  // record to edit.
  const refuse = await holdReplies(page, 'system/users/info?*')
  await open(page, '/system/users/edit/3')
  await expect(page.locator('#EditUserForm > [inert] [type=submit]')).toBeAttached()
  await refuse()
  await expect(question(page)).toBeVisible()
  await expect(page.locator('#EditUserForm')).toHaveCount(0)
})

test('the staff list dismisses, restores, and writes to the ticked', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/users')
  await expect(cell(page, 0, 'lastmeet').getByRole('img')).toHaveAccessibleName('В сети')
  const name = await cell(page, 1, 'fiovsfunct').locator('b').innerText()
  // The second action undoes the first: status 9 dismisses and 0 restores, so the employee ends up
  // working again.
  for (const [action, status, state] of [
    ['Пометить уволенным', '9', 'Уволен'],
    ['Пометить восстановленным', '0', 'Работает'],
  ] as const) {
    await cell(page, 1, 'phone').click({ button: 'right' })
    await item(page, action).click()
    // The question must name the person of the row that was clicked, read beforehand from the same
    // row.
    await expect(question(page)).toContainText(name)
    await button(question(page), 'Да').click()
    await expect(cell(page, 1, 'status')).toHaveText(state)
    expect(await lastFields(door, 'system/users/fired')).toMatchObject({ status })
  }

  const write = async () => {
    await button(page, 'Меню').click()
    await item(page, 'Отправить в Telegram').click()
  }
  // With nobody ticked the same menu item must end in a question instead of opening the message
  // form.
  await write()
  await expect(question(page)).toContainText('Не выбранны пользователи')
  await button(question(page), 'ОК').click()
  for (const place of [0, 1, 2]) await row(page, place).locator('.grid-tick').click()
  await write()
  await expect(dialog(page).locator('.counts')).toHaveText('3')
  await input(page, 'text').fill('Совещание в 10:00')
  await button(page, 'Отправить').click()
  // Three ticked rows give three ids joined by commas without spaces.
  expect(await lastFields(door, 'system/users/sendMess')).toMatchObject({
    users: expect.stringMatching(/^\d+,\d+,\d+$/),
    RobotTG: '0',
  })
})

test('absences and departments are added in their tabs', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/users?tab=vacation')
  await button(page, 'Добавить запись').click()
  await choose(dialog(page).getByRole('combobox', { name: 'Сотрудник' }), 'Соколов Илья', 'Соколов Илья')
  await input(page, 'bstart').fill('2020-03-02')
  await input(page, 'bend').fill('2020-03-15')
  await button(dialog(page), 'Добавить').click()
  await expect(row(page, 0)).toContainText(['02.03.2020'])
  // The reply comes without an error but holds no record beyond an empty comment, which must be
  // told as a missing entry and not opened as a blank form.
  await door.reply({ path: 'system/users/vacation/info', body: { res: { comment: '' } } })
  await cell(page, 0, 'funct').dblclick()
  await expect(question(page)).toContainText('Запись не найдена')
  await button(question(page), 'ОК').click()

  await page.getByRole('tab', { name: 'Отделы' }).click()
  await button(page, 'Добавить отдел').click()
  await input(page, 'name').fill('Склад')
  await button(dialog(page), 'Добавить').click()
  // A new department has no id yet, so the field must be absent and not merely empty.
  expect(await lastFields(door, 'system/departments/add')).not.toHaveProperty('id')
  // The row is found by its text, so the test does not depend on where the new department is
  // sorted.
  await cell(page, 'Склад', 'name').click({ button: 'right' })
  await item(page, 'Настройка прав').click()
  await expect(page.locator('#username')).toHaveText('Отдел: Склад')
  await expect(page.locator('#fullAccess')).toHaveCount(0)
})

test('inventory is added by the piece, keeps its organisation, and goes into an act', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/system/users?tab=funds')
  await button(page, 'Добавить инвентарь').click()
  await input(page, 'fname').fill('Каска')
  // A count of 2 must make two separate items, both in stock. Editing concerns a single item, so
  // the count field is missing there.
  await input(page, 'count').fill('2')
  await choose(dialog(page).getByRole('combobox', { name: 'Компания' }), 'Лифтсервис')
  await button(dialog(page), 'Добавить').click()
  await expect(cell(page, 'Каска', 'touser')).toHaveText(['На складе', 'На складе'])
  await cell(page, 0, 'ftype').click()
  await expect(input(page, 'fname')).toHaveValue('Каска')
  await expect(page.locator('#addCount')).toHaveCount(0)
  await button(dialog(page), 'Сохранить').click()
  // The company was not touched in this dialog. It must be sent back as it was chosen at adding,
  // or saving would lose it.
  expect(await lastFields(door, 'system/users/funds/edit')).toMatchObject({ compbuy: '2' })
  await expect(dialog(page)).toHaveCount(0)

  await button(page, 'Режим таблицы').click()
  await cell(page, 0, 'touser').dblclick()
  await page.keyboard.type('Соколов Илья')
  await page.getByRole('option', { name: 'Соколов Илья' }).first().click()
  await expect(cell(page, 0, 'touser')).toHaveText('Соколов И.А.')
  // The 2 tells this request from the edit saved through the dialog above. In table mode one field
  // and its value are sent instead of the whole form.
  expect(await lastFields(door, 'system/users/funds/edit', 2)).toMatchObject({ field: 'touser', val: '2' })

  for (const place of [1, 2]) await row(page, place).locator('.grid-tick').click()
  await button(page, 'Меню').click()
  await item(page, 'Печать акта передачи').click()
  // Waiting starts before the click; a download that began first would be missed.
  const saved = page.waitForEvent('download')
  await button(dialog(page), 'Скачать').click()
  expect((await saved).suggestedFilename()).toBe('Акт передачи.docx')
  expect((await door.requests('system/users/funds/act'))[0]?.fields).toMatchObject({
    from: '1',
    list: expect.stringMatching(/^\d+, \d+/),
  })
})
