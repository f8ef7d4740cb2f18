/*
 * Tests an employee's card, the user's own profile, the session list and working under an
 * employee's account. Actions start from the card's menu through act, and fields are looked up in
 * the open dialog. Results are checked on the page, in the requests the server received and, for
 * the switch of accounts, in the names kept in localStorage. Failures are arranged with door.reply
 * or by refusing a write to storage, and the page must then stay as it was.
 */
import type { Page } from '@playwright/test'
import { onLeave } from '#server/modules/staff/samples.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, open, question } from '../locators.ts'
import { refuseToStore } from '../surroundings.ts'
import { dropPicture } from './pictures.ts'

/**
 * Employee 2 is the one who signs in as engineer, so the card seen by the administrator and the
 * own profile belong to the same person.
 */
const engineerProfile = '/system/users/id/2'

/**
 * Limited to the dialog, so fields of the same name on the card behind it do not interfere.
 */
const input = (page: Page, name: string) => dialog(page).locator(`[name="${name}"]`)

/**
 * Opens the menu anew on each call, so no dialog may be covering the button at that moment.
 */
async function act(page: Page, name: string) {
  await button(page, 'Действия').click()
  await page.getByRole('menuitem', { name }).click()
}

test('documents, experience and signatures are kept on the card', async ({ page, door }) => {
  await signIn(page, 'admin', engineerProfile)
  const documents = page.locator('#UDocsList')
  await expect(documents.locator('tr', { hasText: 'Диплом' })).toContainText('--//--')
  await button(documents, 'Добавить документ').click()
  await page.getByRole('option', { name: 'Удостоверение' }).click()
  await expect(input(page, 'fname')).toHaveValue('Удостоверение')
  await input(page, 'noTimeLimit').check()
  await button(dialog(page), 'Добавить').click()
  // With no time limit the end date must be left out of the request altogether, not sent empty.
  const sent = await lastFields(door, 'system/users/docs/add')
  expect(sent).toMatchObject({ uid: '2', noTimeLimit: '1' })
  expect(sent).not.toHaveProperty('eday')
  await button(documents, 'Файла нет Удостоверение').click()
  await expect(input(page, 'noTimeLimit')).toBeChecked()
  await button(dialog(page), 'Отменить').click()

  await button(page, 'Добавить место работы').click()
  await dialog(page).getByLabel('Организация').fill('ООО «Прежнее»')
  await input(page, 'd_start').fill('2001-01-01')
  await input(page, 'd_end').fill('2002-02-05')
  // This box keeps the dialog open for another entry: the organisation is cleared after adding,
  // but the hidden uid must survive or the next entry would belong to nobody.
  await input(page, 'addmore').check()
  await button(dialog(page), 'Добавить').click()
  // From 2001-01-01 to 2002-02-05 is one year and one month; the days left over are not shown.
  await expect(page.locator('#UserExperience tr').first()).toHaveText(/Прежнее.*1 г\. 1 мес\./s)
  await expect(input(page, 'cname')).toHaveValue('')
  await expect(input(page, 'uid')).toHaveValue('2')
  await button(dialog(page), 'Отменить').click()

  await button(page, 'Добавить подпись или штамп').click()
  await dropPicture(page.locator('#signImg'), 1000, 700)
  // Cancelling the first picture leaves nothing behind, so the area asks for a file again.
  await button(page.locator('#signImg'), 'Отменить').click()
  await expect(page.locator('#signImg')).toContainText('Перетащите фото сюда')
  await dropPicture(page.locator('#signImg'), 804, 600)
  await button(dialog(page), 'Готово').click()
  // A picture has been confirmed by now, so cancelling a newer one must bring the confirmed one
  // back. The width of 804 in the request belongs to it, not to the dropped 1000.
  await dropPicture(page.locator('#signImg'), 1000, 700)
  await button(page.locator('#signImg'), 'Отменить').click()
  await button(dialog(page), 'Добавить').click()
  const { img } = await lastFields(door, 'system/users/signs/add')
  expect(JSON.parse(String(img))).toEqual({ output: expect.objectContaining({ width: 804, height: 300 }) })
  await button(page.locator('#SignsList'), 'подпись').click()
  // The guide belongs to a signature and must go as soon as the kind is changed to a stamp.
  await expect(page.locator('#signImg')).toHaveClass(/with-guide/)
  await dialog(page).getByLabel('штамп').check()
  await expect(page.locator('#signImg')).not.toHaveClass(/with-guide/)
  await button(dialog(page), 'Сохранить').click()
  await button(page.locator('#SignsList'), 'штамп').click()
  await button(dialog(page).locator('.modal-footer'), 'Удалить').click()
  await button(question(page), 'Удалить').click()
  await expect(page.locator('#SignsList')).toContainText('Изображений нет')

  await act(page, 'История действий')
  await expect(dialog(page)).toContainText('Действий пока не было')
  await page.keyboard.press('Escape')
  await act(page, 'Перемещения')
  await expect(page.locator('.track-count')).toHaveText(/Отметок: \d+/)
  // A day without marks must also clear the map, or the track of the previous day would stay on
  // it.
  await page.locator('#GeoDate').fill('2001-01-01')
  await expect(page.locator('.track-count')).toHaveText('Отметок за этот день нет')
  await expect(page.locator('#ReqMap').locator('.leaflet-marker-icon, path')).toHaveCount(0)
})

test('an empty instrument panel comes back with a handover, and offers only shared files', async ({
  page,
}) => {
  await signIn(page, 'admin', '/system/users/id/5')
  const panel = page.locator('#DashMeasVerif')
  // The panel is hidden while empty, so its loading must be over before the check. Otherwise it
  // could pass just because nothing had arrived yet.
  await expect(panel).toHaveAttribute('aria-busy', 'false')
  await expect(panel).toBeHidden()
  await act(page, 'Выдать средства измерения')
  await dialog(page).getByLabel('Все', { exact: true }).check()
  await choose(dialog(page).getByRole('combobox'), /./)
  await button(dialog(page), 'Выдать').click()
  await expect(page.locator('#DashMeasVerCount')).toHaveText('(1)')

  await open(page, engineerProfile)
  // Employee 5 now shows (1). Waiting for another count makes sure the panel opened next belongs
  // to the engineer.
  await expect(page.locator('#DashMeasVerCount')).not.toHaveText('(1)')
  await panel.locator('.row-opener').first().click()
  // The list must match completely, so a file that is not shared would fail the test by showing a
  // third button.
  await expect(dialog(page).locator('.modal-body button')).toHaveText(['Паспорт', 'Поверка'])
  await expect(dialog(page).getByRole('link', { name: 'Карточка СИ' })).toBeVisible()
  const saved = page.waitForEvent('download')
  await button(dialog(page), 'Паспорт').click()
  expect((await saved).suggestedFilename()).toBe('Паспорт.pdf')
})

test('the own profile: pay, settings, notices, the messenger; a colleague shows no forbidden panel', async ({
  page,
  door,
}) => {
  // With nothing for this month and 500 for the next, the line shows +500 and the month's label,
  // and a zero for the last month is not drawn.
  await door.reply({ path: 'laboratory/zp', body: { last: 0, this: 0, next: 500, tm: 'За март' } })
  await door.reply({ path: 'system/users/info', body: { id: 2, fname: 'Соколов', name: 'Илья', certid: 7 } })
  await signIn(page, 'engineer', '/system/my')
  await expect(page.locator('#ToggleMySign')).toHaveText('Сменить')
  await expect(page.locator('#zp_this')).toHaveText('+500За март')
  await expect(page.locator('#zp_last')).toHaveCount(0)
  expect(await lastFields(door, 'system/users/experience/list')).toMatchObject({
    'filterModel[uid][filter]': '2',
  })
  await page.locator('#UMesureList').click()
  await expect(page.locator('#DashMeasVerif tr').first()).toBeVisible()

  await button(page, 'Настроить').click()
  await input(page, '12__tg').check()
  expect(await lastFields(door, 'system/users/pusher', 3)).toEqual({ name: '12__tg', value: 'true' })
  await input(page, 'end').fill('21:30')
  // The dialog is closed straight after typing, and the new time must still be sent.
  await page.keyboard.press('Escape')
  expect(await lastFields(door, 'system/users/pusher', 4)).toEqual({ name: 'end', value: '21:30' })
  await button(page.locator('#Btn_Telegram'), 'Привязать').click()
  // The link gets its address some time after the button is pressed, so the attribute is awaited
  // before it is read.
  await expect(page.locator('#TgRobotHref')).toHaveAttribute('href')
  const link = await page.locator('#TgRobotHref').getAttribute('href')
  await page.keyboard.press('Escape')
  await button(page, 'Настроить').click()
  await expect(input(page, '12__tg')).toBeChecked()
  // Requesting the link plays the part of the messenger. The page is not touched, so it has to
  // learn of the binding from the server, and the settings must still be open under the question.
  await page.request.get(link!)
  await expect(question(page)).toContainText('Telegram успешно привязан')
  await button(question(page), 'ОК').click()
  await expect(page.locator('#PushSettings')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.locator('#Btn_Telegram')).toContainText('Изменить')

  await page.getByLabel('Скрывать начисления').check()
  await expect(page.locator('#zp_this')).toHaveCount(0)
  // Comparing the whole list shows that the setting was sent once.
  expect((await door.requests('system/users/MySettings')).map(({ fields }) => fields)).toEqual([
    { n: 'hide_pay', v: 'true' },
  ])

  await open(page, `/system/users/id/${onLeave[0]}`)
  await expect(page.locator('.header .status-badge')).toHaveText('В отпуске')
  await expect(page.locator('#UserExperience')).toContainText('Общий: ')
  // The engineer may open a colleague's card, but panels outside his rights must be absent and not
  // just empty.
  await expect(page.locator('#UDocsList, #SignsList')).toHaveCount(0)
})

test('a session leaves the list only when the server has ended it', async ({ page, door }) => {
  await signIn(page, 'engineer', '/system/sessions')
  const rows = page.locator('.staff-sessions tbody tr')
  await expect(rows).toHaveText([/^\s*2.*Это устройство/s, /Химки/])
  // The server refuses the first attempt, so the row must stay until a second attempt succeeds.
  await door.reply({ path: 'system/sessions', status: 500 })
  await button(rows.last(), 'Завершить').click()
  await button(question(page), 'ОК').click()
  await expect(rows).toHaveCount(2)
  await button(rows.last(), 'Завершить').click()
  await expect(rows).toHaveCount(1)
  // The last row is this very device, so ending it leads back to the login page.
  await button(rows.last(), 'Завершить').click()
  await expect(page).toHaveURL(/auth\/login/)
})

test('an administrator acts as an employee and comes back; a failed switch changes nothing', async ({
  page,
  door,
}) => {
  const user = page.locator('.sidebar-top .user-name')
  // Returns names without values, sorted because the storage promises no useful order, so that
  // lists taken at different moments can be compared.
  const names = () =>
    page.evaluate(() =>
      Object.keys(localStorage)
        .filter((name) => /erm_|kept/.test(name))
        .sort(),
    )
  await signIn(page, 'admin', engineerProfile)
  await page.evaluate(() => localStorage.setItem('kept', 'mine'))
  const before = await names()

  // The answer claims success but carries no session, which must be told as a failure.
  await door.reply({ path: 'system/users/loginas', body: { ok: true } })
  await act(page, 'Войти как сотрудник')
  await expect(question(page)).toContainText('Сервер не открыл сеанс')
  await button(question(page), 'ОК').click()
  // Now the session is opened but a write to storage is refused halfway. The administrator must
  // remain signed in, and whatever was already stored must be taken back.
  await page.evaluate(refuseToStore, 'erm_admin_l')
  await act(page, 'Войти как сотрудник')
  await expect(question(page)).toContainText('Вы остались в своей учётной записи')
  await expect.poll(names).toEqual(before)
  // The reload starts the page from storage again, which shows that the administrator's session
  // there is still whole.
  await page.reload()
  await expect(user).toHaveText('Орлова Марина')

  await act(page, 'Войти как сотрудник')
  await expect(user).toHaveText('Соколов Илья')
  // While the employee's account is in use, the administrator's own data may not lie readable
  // anywhere in storage, yet they must be back after the return.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('mine')
  await page.locator('.user-toggle').click()
  await page.locator('.BackToHomeUser').click()
  await expect(user).toHaveText('Орлова Марина')
  expect(await names()).toEqual(before)
  // Two sessions of employee 2 had to be ended: the one whose storing failed and the one left on
  // the way back. The first attempt opened none, so it adds no logout.
  const ended = await door.requests('system/logout')
  expect(
    ended.map(({ headers }) => headers.uid),
    'the failed switch and the way back',
  ).toEqual(['2', '2'])
})
