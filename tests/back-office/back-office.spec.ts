import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row } from '../locators.ts'
import { tick } from '../protocols/journal-helpers.ts'

const field = (page: Page, name: string) => dialog(page).locator(`[name="${name}"]`)
const mark = (page: Page, place: number) => cell(page, place, 'status').getByRole('img')
const menuItem = (page: Page, name: string) => page.getByRole('menuitem', { name })

test('a site user is seen once opened, and is added and deleted in place', async ({ page, door }) => {
  await signIn(page, 'admin', '/LicenseView/site_users')
  await expect(mark(page, 0)).toHaveAccessibleName('Новый')
  await expect(page.locator('.badge_lic_users')).toHaveText('3')
  const id = await row(page, 0).getAttribute('row-id')
  const user = { id, email: 'a@lab.example', pwd: 'hash' }
  await door.reply({ path: 'LicenseView/users/info', body: user })
  await cell(page, 0, 'user_txt').dblclick()
  await expect(field(page, 'email')).toHaveValue(user.email)
  await expect(field(page, 'pwd')).toHaveValue('')
  await expect(field(page, 'is_verified_phone')).toHaveValue('0')
  await button(dialog(page), 'Отменить').click()
  await expect(mark(page, 0)).toHaveCount(0)

  await button(page, 'Добавить').click()
  const typed = { email: 'user1@lab.example', fname: '<i>Котов</i>', name: 'Лев', phone: '79001112233' }
  for (const [name, value] of Object.entries(typed)) await field(page, name).fill(value)
  await button(dialog(page), 'Сгенерировать новый пароль').click()
  await expect(field(page, 'pwd')).toHaveAttribute('type', 'text')
  await choose(dialog(page).getByRole('combobox', { name: 'Компания' }), /«/)
  await button(dialog(page), 'Добавить').click()
  await expect(question(page)).toContainText('Этот адрес уже зарегистрирован')
  await page.keyboard.press('Escape')
  await field(page, 'email').fill('kotov@lab.example')
  await button(dialog(page), 'Добавить').click()
  await expect(cell(page, 0, 'user_txt')).toHaveText('<i>Котов</i> Лев')
  await expect(cell(page, 0, 'company')).toContainText('«')
  expect(await lastFields(door, 'LicenseView/users/add')).toMatchObject({
    is_verified_email: '0',
    pwd: expect.stringMatching(/^\w{9}$/),
  })

  await cell(page, 0, 'email').click({ button: 'right' })
  await menuItem(page, 'Удалить').click()
  await expect(question(page)).toContainText('Удалить пользователя kotov@lab.example?')
  await door.reply({ path: 'LicenseView/users/remove', body: { ok: false, mess: 'Занят' } })
  await button(question(page), 'Удалить').click()
  await expect(question(page)).toContainText('Занят')
  await expect(row(page, 'kotov')).toHaveCount(1)
  await button(question(page), 'Удалить').click()
  await expect(question(page)).toContainText('Пользователь kotov@lab.example удален')
  await expect(row(page, 'kotov')).toHaveCount(0)
  expect(await door.requests('LicenseView/users/list')).toHaveLength(1)

  await page.keyboard.press('Escape')
  await page.getByPlaceholder('Быстрый поиск').fill('user47@')
  await page.keyboard.press('Enter')
  await expect(row(page, 1)).toHaveCount(0)
  await page.locator('#LicenseViewUsers').click({ button: 'right', position: { x: 200, y: 300 } })
  await expect(page.getByRole('menuitem')).toHaveCount(0)
})

test('invitations go out last first, and a failed one is told', async ({ page, door }) => {
  const path = 'LicenseView/invitation/fn/sendInfo'
  async function send() {
    await button(page.locator('.list'), 'Меню').click()
    await menuItem(page, 'Отправить приглашение').click()
  }
  await signIn(page, 'admin', '/LicenseView/invitation')
  await send()
  await expect(question(page)).toContainText('Не выбраны организации')
  await page.keyboard.press('Escape')

  const ids = await tick(page, 3)
  await door.reply({ path, body: { ok: false, mess: 'Ящик переполнен' } })
  await send()
  await expect(question(page)).toContainText('Отправить приглашения? (3 шт)')
  await button(question(page), 'Отправить').click()
  await expect(question(page)).toContainText('Выполнено 2 из 3')
  await expect(question(page)).toContainText('Ящик переполнен')
  expect((await door.requests(path)).map(({ fields }) => fields.id)).toEqual(ids.toReversed())
  await page.keyboard.press('Escape')
  await expect(mark(page, 0)).toHaveAccessibleName('Отправлено')
  await expect(mark(page, 2)).toHaveAccessibleName('Новый')
})

test('another organisation keeps nothing of the laboratory before it', async ({ page, door }) => {
  const path = 'LicenseView/checkRAL'
  const pick = (typed: string) => choose(field(page, 'orgname'), new RegExp(typed), typed)
  await signIn(page, 'admin', '/LicenseView/invitation')
  await button(page, 'Добавить').click()
  await pick('ООО')
  await expect(field(page, 'headmen')).not.toHaveValue('')
  await expect(field(page, 'fio')).toBeFocused()
  await expect(page.locator('#compinfo')).toContainText(`ИНН: ${await field(page, 'inn').inputValue()}`)

  await door.reply({ path, body: { res: [{ regNumber: 'чужой', hpFIO: 'чужой' }] } })
  await door.reply({ path, body: { res: [{ regNumber: 'RA.1', site: 'lab.example' }] } })
  const arrive = await holdReplies(page, path)
  await pick('ТСЖ')
  await expect(field(page, 'headpost')).toHaveValue('')
  await pick('ООО')
  await field(page, 'site').fill('typed.example')
  await arrive()
  await expect(field(page, 'nral')).toHaveValue('RA.1')
  await dialog(page).getByLabel('Добавить еще').check()
  await button(dialog(page), 'Добавить').click()
  expect(await lastFields(door, 'LicenseView/invitation/add')).toMatchObject({
    inn: (await lastFields(door, path)).inn,
    status: '0',
    nral: 'RA.1',
    headmen: '',
    site: 'typed.example',
  })
  await expect(cell(page, 0, 'nral')).toHaveText('RA.1')
  await expect(field(page, 'orgname')).toHaveValue('')
  await button(dialog(page), 'Отменить').click()
})

test('feedback arrives, is shown cleaned, and is archived in place', async ({ page, door }) => {
  const unread = page.locator('.badge_lic_feedback')
  await signIn(page, 'admin', '/LicenseView')
  await expect(unread).toHaveText(/\d/)
  const before = Number(await unread.textContent())
  await page.locator('.user-toggle').click()
  await page.getByText('Предложить улучшение').click()
  await dialog(page).locator('[contenteditable="true"]').fill('Нужен отчёт')
  await button(dialog(page), 'Отправить').click()
  await expect(unread).toHaveText(String(before + 1))
  await expect(dialog(page)).toHaveCount(0)
  await open(page, '/LicenseView/feedback')
  await expect(cell(page, 0, 'html')).toHaveText('Нужен отчёт')
  const id = await row(page, 0).getAttribute('row-id')

  await door.reply({ path: 'LicenseView/feedback/info', body: { ok: false } })
  await cell(page, 0, 'name').dblclick()
  await expect(question(page)).toContainText('Информация не найдена')
  await expect(dialog(page)).toHaveCount(0)
  await page.keyboard.press('Escape')

  const html = '<b>Важно</b><img src="/none" onerror="document.title=1"><input name="id" value="1">'
  await door.reply({ path: 'LicenseView/feedback/info', body: { id, status: 0, name: '<u>Я</u>', html } })
  await cell(page, 0, 'name').dblclick()
  await expect(dialog(page).locator('b')).toHaveText('Важно')
  await expect(dialog(page).getByText('<u>Я</u>')).toBeVisible()
  await expect(dialog(page).locator('[onerror]')).toHaveCount(0)
  await choose(dialog(page).getByRole('combobox', { name: 'Статус' }), 'В архив')
  await button(dialog(page), 'Сохранить').click()
  await expect(mark(page, 0)).toHaveAccessibleName('В архиве')
  expect(await lastFields(door, 'LicenseView/feedback/edit')).toEqual({ id, status: '3', comment: '' })
})
