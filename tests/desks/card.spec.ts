/*
 * Tests of the request card: releasing, closing and returning a request, its rights, messages,
 * contacts, copying and search, and the warning about a colleague's change. Most open a sample
 * request by its id in the address or by clicking its row, act in the dialog, and compare the
 * fields sent or the row behind it. Races are built from a prepared reply, a hold on it and a wait
 * for the request, in that order. The number given to lastFields is that of the request to wait
 * for.
 */
import { expect, holdReplies, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, question, row } from '../locators.ts'
import { field, liftDesk, markup, openDesk, pushedRequest, requests, select, tab } from './desk.ts'

const edit = 'maintenance/requests/edit'

test('passengers are released, the request is closed, and an administrator returns it to work', async ({
  page,
  door,
}) => {
  await openDesk(page)
  await cell(page, 0, 'num').click()
  const card = dialog(page)
  await expect(card.getByLabel('Другой механик:')).toBeVisible()
  await choose(select(card, 'mechanic'), /Отсутствует по/)
  await card.locator('.vocationInfo button').click()
  await expect(card.locator('.vocationInfo')).toBeEmpty()
  await expect(card.locator('.executor-contacts')).toContainText('+7 9')
  await card.getByLabel('Пассажиры освобождены').check()
  await expect(field(card, 'outtime')).toHaveValue(/T\d\d:\d\d$/)
  // Closing with unsaved changes asks first, and staying must keep them for the save that follows.
  await button(card, 'Закрыть').last().click()
  await button(question(page), 'Остаться').click()
  await button(card, 'Сохранить').click()
  await expect(page.locator('.alarm-bar')).toHaveCount(0)
  // Still the one reading from the start: the saved request left the alarm without the list being
  // loaded again.
  expect(await door.requests('maintenance/requests/list')).toHaveLength(1)

  // The closed request is looked for again below, so the test moves to the tab that shows every
  // request.
  await tab(page, 'Все').click()
  await cell(page, 0, 'num').click()
  await card.getByRole('checkbox', { name: 'Лифт не работает' }).check()
  await card.getByLabel('Заявка закрыта').check()
  await choose(select(card, 'stopcode'), 'Вандализм')
  await field(card, 'comments').fill(markup)
  await button(card, 'Сохранить').click()
  // The second save, after the one for the release. Ticked boxes go out as 1, the chosen stop
  // reason as its code, and the tab is the one the card was opened from.
  expect(await lastFields(door, edit, 2)).toMatchObject({
    id: String(requests.stuck.id),
    tab_name: 'AllRequestList',
    isOut: '1',
    isWork: '1',
    isClose: '1',
    stopcode: '9',
  })
  await expect(cell(page, 0, 'enddat')).toHaveText(/\d\d:\d\d /)

  await cell(page, 0, 'num').click()
  // The comment comes back as the very text that was typed, so its markup was not turned into
  // elements.
  await expect(card.locator('.oldComment')).toHaveText(markup)
  await expect(card.locator('.whoadd')).toContainText('Закрыл: Орлова')
  await expect(button(card, 'Сохранить')).toHaveCount(0)
  await expect(field(card, 'answer')).toBeDisabled()
  await button(card, 'Вернуть в работу').click()
  await button(question(page), 'Да').click()
  await expect(question(page)).toContainText('Заявка возвращена')
  await button(question(page), 'ОК').click()
  await expect(button(card, 'Сохранить')).toBeVisible()
  // The card was drawn anew after the return to work and must still know its tab.
  await expect(field(card, 'tab_name')).toHaveValue('AllRequestList')
  await expect(cell(page, 0, 'enddat')).toBeEmpty()
  await page.keyboard.press('Escape')
  await expect(dialog(page)).toHaveCount(0)
})

test('a release or a closing that is taken back leaves no time behind, unless it was typed or stored', async ({
  page,
  door,
}) => {
  // Stops the time at a full hour of 12 March, as months count from 0. Timers go on running.
  const passTo = (hour: number) => page.clock.setFixedTime(new Date(2024, 2, 12, hour))
  await openDesk(page, `${liftDesk}?id=${requests.stuck.id}`)
  const card = dialog(page)
  for (const [label, name] of [
    ['Заявка закрыта', 'enddat'],
    ['Пассажиры освобождены', 'outtime'],
  ] as const) {
    // Ticking at 10 stamps 10:00. After unticking, the tick at 11 must stamp 11:00, which fails if
    // the first time was left behind.
    for (const hour of [10, 11]) {
      await passTo(hour)
      await card.getByLabel(label).check()
      await expect(field(card, name)).toHaveValue(`2024-03-12T${hour}:00`)
      await card.getByLabel(label).uncheck()
    }
  }
  await card.getByLabel('Пассажиры освобождены').check()
  // Replaces the stamped 11:00 by hand. From here on the time is the user's, and ticking again
  // must not overwrite it.
  await field(card, 'outtime').fill('2024-03-12T10:45')
  // In the first round 10:45 is merely typed, in the second it comes from the stored request. Both
  // survive unticking and ticking, and the empty enddat shows that the closing tried above left
  // nothing.
  for (const saves of [1, 2]) {
    await expect(card.getByLabel('Пассажиры освобождены')).toBeChecked()
    await card.getByLabel('Пассажиры освобождены').uncheck()
    await card.getByLabel('Пассажиры освобождены').check()
    await button(card, 'Сохранить').click()
    expect(await lastFields(door, edit, saves)).toMatchObject({ outtime: '2024-03-12T10:45', enddat: '' })
    // Saving closed the card, so it is opened again from its row with what was stored.
    await cell(page, String(requests.stuck.num), 'num').click()
  }
})

test('without the rights there is no adding, searching, writing or returning', async ({ page, door }) => {
  for (const action of ['list', 'info'])
    await door.grant({ method: `maintenance/requests/${action}`, access: 0 })
  // A closed request is opened because its card offers an administrator the return to work. That
  // the button is missing here is then due to the rights.
  await openDesk(page, `${liftDesk}?id=${requests.closed.id}`, 'engineer')
  await expect(button(dialog(page), 'Написать в Телеграм').first()).toBeDisabled()
  await expect(button(page, 'Вернуть в работу')).toHaveCount(0)
  for (const name of ['Добавить заявку, заявка', 'Поиск заявки по номеру'])
    await expect(button(page, name)).toBeDisabled()
})

test('the robot writes to the person who was named, and only a sent message counts', async ({
  page,
  door,
}) => {
  const path = 'maintenance/requests/sendMess'
  await openDesk(page, `${liftDesk}?id=${requests.stuck.id}`)
  const card = dialog(page)
  const foreman = card.locator('.desk-person', { hasText: 'Прораб: ' })
  const name = (await foreman.locator('summary b').textContent())!
  const mark = button(card, 'Сообщения, отправленные через робота')
  await foreman.locator('summary').click()

  // This reply says ok but must not pass for a sent message: the box stays unticked and no mark
  // for sent messages appears.
  await door.reply({ path, body: { ok: true } })
  await button(foreman, 'Написать в Телеграм').click()
  await expect(question(page).getByRole('heading')).toHaveText(name)
  await button(question(page), 'Отправить').click()
  await button(question(page), 'ОК').click()
  await expect(field(card, 'conveyed')).not.toBeChecked()
  await expect(mark).toHaveCount(0)

  await card.locator('.desk-crew > div > button').click()
  await expect(question(page).getByRole('heading')).toHaveText('В группу аварийщиков')
  await button(question(page), 'Отправить').click()
  // Here the server answers itself, and the card ticks the box on its own.
  await expect(field(card, 'conveyed')).toBeChecked()
  expect(await lastFields(door, path)).toEqual({
    rid: String(requests.stuck.id),
    id: '1',
    grp: 'emergency',
    mess: 'toTG',
  })
  await mark.click()
  // The text of a row runs its cells together, so the leading 1 is followed directly by the date.
  // A single row means that the first attempt was not recorded.
  await expect(dialog(page).locator('tbody tr')).toHaveText([/^1\d\d\.\d\d\.\d{4} в .*Север/])
  await page.keyboard.press('Escape')

  await button(foreman, 'Назначить исполнителем').click()
  // The select takes the name as its value, the same one that headed the message.
  await expect(select(card, 'mechanic')).toHaveValue(name)
})

test('the contacts shown are those of the mechanic chosen last', async ({ page, door }) => {
  const path = 'maintenance/helper'
  await openDesk(page, `${liftDesk}?id=${requests.stuck.id}`)
  // The two replies are used in order: this one for the first person, the next for the second.
  await door.reply({ path, body: { id: 1, phone: '79160000001' } })
  await door.reply({
    path,
    body: { id: 2, phone: '79160000002', vocation: { bend: '2024-03-05', comment: markup } },
  })
  // Holds the first person's reply only, so the second one's is shown while the first is still on
  // its way.
  const arrive = await holdReplies(page, path, { times: 1 })
  for (const place of [0, 1]) {
    const person = dialog(page).locator('.desk-person').nth(place)
    await person.locator('summary').click()
    await button(person, 'Назначить исполнителем').click()
    // Waits until this person's request has gone out, or the two could change places and the hold
    // would catch the other one.
    await lastFields(door, path, place + 1)
  }
  await expect(page.locator('.vocationInfo')).toHaveText(`Отсутствует по 05.03.2024. (${markup})`)
  await arrive()
  // The late first reply has no absence and another phone number. Were it accepted, this note
  // would vanish.
  await expect(page.locator('.vocationInfo')).toHaveText(`Отсутствует по 05.03.2024. (${markup})`)
  await expect(page.locator('.executor-contacts')).toContainText('+7 916 000 0002')
})

test('the copied text has what is typed, and the copied link names the card', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const { id, num } = requests.assigned
  await openDesk(page, `${liftDesk}?id=${id}`)
  // The tick appears on the button when copying is done. Reading the clipboard earlier could give
  // the former content.
  const copied = async (name: string) => {
    await button(dialog(page), name).click()
    await expect(button(dialog(page), name).locator('.fa-check')).toBeVisible()
    return page.evaluate(() => navigator.clipboard.readText())
  }
  // The lift is filled in after the card opens, and the copied text has a line for it, so it is
  // awaited first.
  await expect(select(dialog(page), 'lift')).toHaveValue(/кг/)
  await field(dialog(page), 'complaint').fill('Шум')
  expect(await copied('Копировать')).toMatch(
    new RegExp(String.raw`^№${num} \(ID: ${id}\)\nАдрес: .+ \nОДС: .+\nЛифт: .+ кг\)\nЗаявка: Шум\n\n$`),
  )
  // The desk has dropped the id from its address by now, so it is added here to what the page
  // reports.
  expect(await copied('Ссылка')).toBe(`${page.url()}?id=${id}`)
})

test('the search lists several hits and opens a single one', async ({ page, door }) => {
  const path = 'maintenance/requests/searchByNum'
  await openDesk(page)
  await button(page, 'Поиск заявки по номеру').click()
  const form = dialog(page)
  const find = async (num: string) => {
    await field(form, 'num').fill(num)
    await field(form, 'num').press('Enter')
  }
  // An empty number is answered by a question on the spot instead of a search.
  await find('')
  await expect(question(page)).toContainText('Укажите номер заявки')
  await button(question(page), 'ОК').click()
  await find('7')
  await expect(form.locator('.results')).toHaveText('Не найдено!')
  expect(await lastFields(door, path)).toEqual({ num: '7', numIDS: '', num_id: '' })

  // The first hit is closed and names a second number, the other is of type 1 with neither a
  // release nor an end. So the results show both endings of the text.
  const hit = { id: 1, num: 7, begindat: '05.03.2024', address: markup, complaint: 'Шум', typecomplaint: 3 }
  await door.reply({
    path,
    body: [
      { ...hit, ids_num: '55', enddat: '06.03.2024' },
      { ...hit, typecomplaint: 1 },
    ],
  })
  await find('7')
  await expect(form.locator('.results li')).toHaveText([
    /\(в ОДС № 55\)Адрес: <img.*ШумЗаявка закрыта 06.03.2024/,
    /Пассажир не свобожденЗаявка не закрыта/,
  ])
  // A number with one hit skips the list and opens the card. One Escape then leaves no dialog, so
  // the search form is gone as well.
  await find(String(requests.closed.num))
  await expect(dialog(page)).toContainText(`ID: ${requests.closed.id}`)
  await page.keyboard.press('Escape')
  await expect(dialog(page)).toHaveCount(0)
})

test('a card keeps what is typed, and warns when its save would undo the change of a colleague', async ({
  page,
  door,
}) => {
  const { id, num, typecomplaint, work } = requests.assigned
  const push = (data: object) => door.push({ cmd: 'dispatcher_edit', data: { id, ...data } })
  await openDesk(page)
  await row(page, String(num)).click()
  const card = dialog(page)
  // The card must be filled before the pushes come, as they are compared with what it holds.
  await expect(select(card, 'typecomplaint')).not.toHaveValue('')

  await field(card, 'answer').fill('Выехал')
  // A change to another request is no concern of this card.
  await door.push({ cmd: 'dispatcher_edit', data: pushedRequest(1, { typecomplaint: 1 }) })
  // The type is the same, though sent as a string, and null stands for an end that was empty
  // anyway. Neither is a change; the comment is new, but calls for no warning.
  await push({ typecomplaint: String(typecomplaint), enddat: null, comment: 'Ждёт ключа' })
  // The row shows that the push has been handled, so the missing warning below isn't just an early
  // look.
  await expect(row(page, 'Ждёт ключа')).toHaveCount(1)
  await expect(card.getByRole('alert')).toHaveCount(0)

  const path = 'maintenance/requests/edit'
  await door.reply({ path, body: { error: true, mess: 'Не сейчас' } })
  const refuse = await holdReplies(page, path)
  await button(card, 'Сохранить').click()
  await lastFields(door, path)
  // Comes while the save is under way, with work switched between 0 and 1. As the save is then
  // refused, the change is still a colleague's and the card has to warn.
  await push({ work: 1 - work })
  await refuse()
  await button(question(page), 'ОК').click()
  await expect(card.getByRole('alert')).toContainText('Заявку изменили')
  await expect(field(card, 'answer')).toHaveValue('Выехал')

  // Work is back at its old value and the answer equals what was typed, so saving would undo
  // nothing and the warning goes.
  await push({ work, answer: 'Выехал' })
  await expect(card.getByRole('alert')).toBeHidden()
})

test('a card and a staff reply that missed the change of a colleague warn once the channel is back', async ({
  page,
  door,
  context,
}) => {
  // Going offline and back makes the page catch up, which includes reading the open card again.
  const comeBack = async () => {
    await context.setOffline(true)
    await context.setOffline(false)
  }
  const { id } = requests.assigned
  await openDesk(page, `${liftDesk}?id=${id}`)
  const form = dialog(page)
  await expect(select(form, 'typecomplaint')).not.toHaveValue('')
  const reads = (await door.requests('maintenance/requests/info')).length
  await comeBack()
  await lastFields(door, 'maintenance/requests/info', reads + 1)
  // The card was read again and nothing differed, so coming back alone is no reason to warn.
  await expect(form.getByRole('alert')).toHaveCount(0)
  await door.reply({ path: 'maintenance/requests/info', body: { request: { id, typecomplaint: 1 } } })
  await comeBack()
  await expect(form.getByRole('alert')).toContainText('Заявку изменили')
  await button(form, 'Закрыть').last().click()

  await tab(page, 'Ответы сотрудников').click()
  await row(page, 'Нужна запчасть').click()
  // Reading the value below doesn't wait for it to be filled, so this line does.
  await expect(field(form, 'id')).toHaveValue(/\d/)
  const request = Number(await field(form, 'id').inputValue())
  // Pushed for the request that the reply belongs to, found through the form's own id, so the
  // warning holds for this form as it does for the card.
  await door.push({ cmd: 'dispatcher_edit', data: pushedRequest(request, { typecomplaint: 1 }) })
  await expect(form.getByRole('alert')).toContainText('Заявку изменили')
})
