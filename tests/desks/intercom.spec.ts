/*
 * Drives the intercom desk in a browser through creating, messaging, closing and finding a
 * request, then through table mode and a change of address. Expected numbers and counts are worked
 * out from the sample requests, so the tests rely on the desk starting with exactly those. The
 * desk is already open when a test body starts, so a reply scripted there serves a later call.
 */
import { sampleIntercomRequests } from '#server/modules/desks/requests/samples.ts'
import { expect, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields } from '../locators.ts'
import { field, intercomDesk, openDesk, select } from './desk.ts'

const requests = sampleIntercomRequests()
const newest = requests.at(-1)!

test.beforeEach(({ page }) => openDesk(page, intercomDesk))

test('a request is put together from phrases, sent to the foreman and closed', async ({ page, door }) => {
  const open = requests.filter(({ enddat }) => !enddat)
  // The last open sample for intercom 1 is the one the form must show at the end of its red list
  // once that intercom is picked, with its flat, phone and number.
  const known = open.findLast(({ intercom }) => intercom === 1)!
  const [id, num] = [newest.id + 1, newest.num + 1]
  await button(page, 'Добавить заявку, заявка').click()
  const form = dialog(page)
  await page.getByRole('option').first().click()
  await page.getByRole('option', { name: /^1 \(кв/ }).click()
  await expect(form.locator('.bd-red li').last()).toHaveText(
    new RegExp(String.raw`\(кв\.${known.flat} .+ \+7 [\d ]{12}\) №${known.num} от`),
  )
  await expect(field(form, 'flat')).toBeFocused()
  await field(form, 'flat').fill('5')
  await field(form, 'cod').fill('5К1')
  // The four clicks must end as "Нужен новый код " with its trailing space, and nothing of the
  // first two phrases may be left.
  for (const phrase of ['Не работает', 'домофон', 'Нужен', 'код']) await button(form, phrase).click()
  await button(form, 'Добавить').click()
  expect(await lastFields(door, 'intercom/requests/add')).toMatchObject({
    address: '1',
    intercom: '1',
    flat: '5',
    cod: '5К1',
    complaint: 'Нужен новый код ',
  })
  await expect(page.locator('.actualIntercomRequests')).toHaveText(String(open.length + 1))

  const foreman = form.locator('.desk-person', { hasText: 'Прораб: ' })
  await foreman.locator('summary').click()
  const name = await foreman.locator('summary b').textContent()
  await button(foreman, 'Написать в Телеграм').click()
  await expect(form.getByRole('heading')).toHaveText(`Для: ${name}`)
  // The complaint was stored with a trailing space, but the message has to end right after "код",
  // because $ without the m flag matches only at the very end.
  await expect(field(form, 'mess')).toHaveValue(
    new RegExp(
      String.raw`^№${num} \(ID: ${id}\)\nАдрес: .+, кв\. 5\nКод: 5К1 \nОДС: .+\nЗаявитель: .+\nЗаявка: Нужен новый код$`,
    ),
  )
  await door.reply({ path: 'intercom/requests/sendMess', body: {} })
  await button(form, 'Отправить').click()
  await expect(field(form, 'conveyed')).toBeChecked()
  expect(await lastFields(door, 'intercom/requests/sendMess')).toMatchObject({
    id: '7',
    to: 'tg',
    grp: '',
    rid: String(id),
  })

  await form.getByLabel('Заявка закрыта').check()
  await choose(select(form, 'stopcode'), 'Ремонт АУ')
  await button(form, 'Сохранить').click()
  // The new request stood above the newest sample, so seeing that sample's number in row 0 again
  // shows that the closed one has left the list.
  await expect(cell(page, 0, 'num')).toHaveText(String(newest.num))

  await button(page, 'Поиск заявки по номеру').click()
  await field(form, 'num').fill(String(num))
  await button(form, 'Найти').click()
  await expect(form.locator('.results li')).toContainText('Ремонт АУ')
  await form.locator('.results button').click()
  await expect(form).toContainText('Квартира: 5')
  await expect(form.locator('.modal-footer button')).toHaveText(['Копировать', 'Закрыть'])
})

test('a request is closed by its date alone', async ({ page, door }) => {
  // The reply carries an end date and no separate closed flag, so the ticked box can only come
  // from enddat. The date field needs a T where the reply has a space.
  const request = { id: 1, enddat: '2024-03-05 10:15:00', complaint: 'Шум' }
  await door.reply({ path: 'intercom/requests/info', body: { request } })
  await cell(page, 0, 'num').click()
  await expect(dialog(page).getByLabel('Заявка закрыта')).toBeChecked()
  await expect(field(dialog(page), 'enddat')).toHaveValue(/^2024-03-05T10:15/)
})

test('rows open in table mode too, and a new address keeps the caller and the flat', async ({
  page,
  door,
}) => {
  await button(page, 'Режим таблицы').click()
  await expect(page.locator('.grid.table-mode')).toBeVisible()
  await cell(page, 0, 'num').click()
  await expect(dialog(page)).toContainText(`Заявка № ${newest.num}`)
  await page.keyboard.press('Escape')

  await cell(page, 0, 'num').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Изменить адрес' }).click()
  await expect(select(dialog(page), 'intercom')).toHaveValue(/кв/)
  await button(dialog(page), 'Сохранить').click()
  const sent = await lastFields(door, 'intercom/requests/add')
  // Only filled fields are kept, in the order they were sent. The caller, flat and code must be
  // among them, and a filled complaint would break the match.
  expect(
    Object.keys(sent)
      .filter((name) => sent[name])
      .join(),
  ).toBe('edit,rtype,rrname,rphone,address,intercom,flat,cod')
})
