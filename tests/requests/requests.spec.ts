/*
 * Drives the dialog, the page and the lists of laboratory requests in a browser, and checks both
 * what the user sees and which fields reach the server. After signing in, a test acts through the
 * locators and reads the sent fields back with lastFields or door.requests. Where it needs a
 * refusal, a gap or a fixed entry, it queues a reply with door.reply before the action that asks
 * for it. Such a reply serves one request, and the next one gets the server's own answer.
 */
import type { Page } from '@playwright/test'
import { today } from '#server/authoring.ts'
import { sampleLifts } from '#server/modules/laboratory/requests/samples.ts'
import { partyNamed } from '../customers/steps.ts'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row, toast } from '../locators.ts'

const path = 'laboratory/requests'

const box = (page: Page, label: string) => dialog(page).getByRole('combobox', { name: label })
const openLists = (page: Page) => dialog(page).locator('.select-box.open')
const entries = (page: Page) => page.getByRole('option').filter({ visible: true })

/**
 * Takes an entry from a list that has to be open already. It doesn't click the box itself, so it
 * fails as soon as one list stops leading to the next. Exactly one open list is demanded because
 * entries() looks at the whole page. Without an entry hasText is undefined, the filter lets every
 * option through, and the first one is taken.
 */
async function pickFrom(page: Page, label: string, entry?: string) {
  await expect(box(page, label)).toHaveAttribute('aria-expanded', 'true')
  await expect(openLists(page)).toHaveCount(1)
  await entries(page).filter({ hasText: entry }).first().click()
}

async function rowMenu(page: Page, column: string, item: string) {
  await expect(cell(page, 0, column)).not.toBeEmpty()
  await cell(page, 0, column).click({ button: 'right' })
  await page.getByRole('menuitem', { name: item }).click()
}

test('a new request leads from list to list, and opens its page, where it is agreed', async ({
  page,
  door,
}) => {
  await signIn(page, 'admin', '/laboratory/list')
  await button(page, 'Добавить заявку').click()
  await expect(dialog(page).getByLabel('Дата направления')).toHaveValue(today())
  await pickFrom(page, 'Тип заявки', 'Частичка')
  await pickFrom(page, 'От:', 'Управдом Север')
  await pickFrom(page, 'Договор №')
  await pickFrom(page, 'Доп.соглашение')

  // A new type empties what depends on it. Escape closes the list that the choice has opened, and
  // Сохранить then moves the focus to От: instead of sending anything.
  await choose(box(page, 'Тип заявки'), 'Периодика')
  for (const label of ['Договор №', 'Доп.соглашение']) await expect(box(page, label)).toHaveValue('')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Сохранить').click()
  await expect(box(page, 'От:')).toBeFocused()
  expect(await door.requests(`${path}/add`)).toEqual([])

  await choose(box(page, 'От:'), 'Управдом Север')
  // The entries of the contract list must have arrived before the next reply is queued. Otherwise
  // the request that fills this list could use up the reply with Д-77.
  await expect(entries(page).first()).toBeVisible()
  await door.reply({ path: `${path}/helper`, body: { items: [{ id: 77, title: 'Д-77' }] } })
  await page.keyboard.press('Escape')
  await choose(box(page, 'Договор №'), 'Д-77')
  // The latest helper request may still be the one for the contracts, hence the poll. Here cid
  // carries the contract, 77; in the add request below the contract goes as aid and cid is the
  // customer.
  await expect
    .poll(() => lastFields(door, `${path}/helper`))
    .toMatchObject({ 'd[input]': 'agreeList', 'd[cid]': '77' })
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Сохранить').click()
  expect(await lastFields(door, `${path}/add`)).toMatchObject({
    dsing: today(),
    tp: '1',
    cid: '1',
    aid: '77',
  })

  await expect(page.getByRole('heading', { name: /Заявка №\d+/ })).toBeVisible()
  // An empty object is no confirmation, so the page reports a refusal. It is used up by the first
  // click, and the second one is answered by the server itself.
  await door.reply({ path: `${path}/action`, body: {} })
  await button(page, 'Согласовать').click()
  await expect(question(page)).toContainText('Сервер отклонил запрос')
  await button(question(page), 'ОК').click()
  await button(page, 'Согласовать').click()
  await expect(page.getByText('Согласовано')).toBeVisible()
  await page.reload()
  await expect(page.getByText('Согласовано')).toHaveAttribute('title', /^ID: \d+ от /)
})

test('editing empties and opens nothing until the date is changed', async ({ page, door }) => {
  await signIn(page, 'admin', '/laboratory/list')
  await rowMenu(page, 'cname', 'Редактировать заявку')
  await expect(box(page, 'От:')).not.toHaveValue('')
  const date = dialog(page).getByLabel('Дата направления')
  // Focus enters the date and leaves it again when the comment is filled. With the value unchanged
  // this must neither clear the boxes nor open a list.
  await date.focus()
  await dialog(page).getByLabel('Комментарий').fill('Срочно')
  await expect(openLists(page)).toHaveCount(0)
  await button(dialog(page), 'Сохранить').click()
  // Accepts text that starts with 1 to 9, so an empty field or a 0 fails.
  const id = expect.stringMatching(/^[1-9]/)
  expect(await lastFields(door, `${path}/edit`)).toMatchObject({
    id,
    tp: id,
    cid: id,
    aid: id,
    comment: 'Срочно',
  })
  await expect(dialog(page)).toBeHidden()
  // The one list request dates from opening the page: saving an edit doesn't load the list again.
  expect(await door.requests(`${path}/list`)).toHaveLength(1)

  await rowMenu(page, 'cname', 'Редактировать заявку')
  await expect(box(page, 'От:')).not.toHaveValue('')
  // Enter and leaving the field both complete a change of date. The second date differs from the
  // first, since returning to the same value would change nothing.
  await date.fill('2024-01-15')
  await date.press('Enter')
  await expect(box(page, 'От:')).toHaveValue('')
  await expect(box(page, 'Тип заявки')).toHaveAttribute('aria-expanded', 'true')
  await page.keyboard.press('Escape')
  await date.fill('2024-01-16')
  await date.blur()
  await expect(box(page, 'Тип заявки')).toHaveAttribute('aria-expanded', 'true')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Сохранить').click()
  await expect(box(page, 'От:')).toBeFocused()
  expect(await door.requests(`${path}/edit`)).toHaveLength(1)
})

test('a request that is missing leads back, one without a phone warns', async ({ page, door }) => {
  await signIn(page)
  await open(page, '/laboratory/list/id/99999')
  await expect(question(page)).toContainText('Заявка не найдена')
  await button(question(page), 'ОК').click()
  await expect(page).not.toHaveURL(/laboratory/)
  // The name holds markup and has to appear as plain characters. The s flag lets the dot in the
  // pattern run across line breaks between name and warning.
  await door.reply({ path: `${path}/info`, body: { res: { id: 1, cid: 1, cname: '<b>ТСЖ</b>', phone: '' } } })
  await open(page, '/laboratory/list/id/1')
  await expect(page.locator('.description')).toContainText(
    /<b>ТСЖ<\/b>.*Не указан контактный номер заказчика!/s,
  )
})

test('the lifts of a request are edited, duplicated, removed and copied', async ({ page, door }) => {
  await page.setViewportSize({ width: 2400, height: 900 })
  await signIn(page, 'admin', '/laboratory/list/id/1')
  await expect(cell(page, 9, 'pstat').getByRole('link')).toHaveAttribute('href', '#/laboratory/protocols/1')
  // A new protocol has no icon.
  await expect(cell(page, 8, 'pstat').getByRole('link', { name: '0' })).toHaveAttribute(
    'href',
    /protocols\/2$/,
  )
  await cell(page, 0, 'prorab').dblclick()
  await entries(page).filter({ hasText: 'Главный инженер' }).click()
  // Row 0 is the lift with id 10, found at index 9 of the samples. The request for the foremen
  // carries its organisation.
  expect(await lastFields(door, `${path}/data/helper`)).toMatchObject({
    'd[parm1]': String(sampleLifts()[9]!.scid),
  })
  expect(await lastFields(door, `${path}/data/edit`)).toMatchObject({ id: '10', field: 'prorab' })

  // The replaced reply adds no lift, so it is the second Дублировать that takes the table from 10
  // rows to 11. Replies are held before the click, which keeps the waiting notice on screen until
  // duplicate() lets them go.
  await door.reply({ path: `${path}/data/duplicate`, body: {} })
  const duplicate = await holdReplies(page, `${path}/data/duplicate`)
  await rowMenu(page, 'front', 'Дублировать')
  await expect(page.getByText('Пожалуйста, подождите...'), 'nobody repeats it meanwhile').toBeVisible()
  await duplicate()
  await expect(toast(page, 'Выполнено 1 из 1')).toBeVisible()
  await rowMenu(page, 'front', 'Дублировать')
  await expect(row(page, /./)).toHaveCount(11)
  await rowMenu(page, 'front', 'Удалить из заявки')
  await expect(question(page)).toBeVisible()
  // Enter picks the answer that deletes nothing. The single delete request counted below comes
  // from the button Да.
  await page.keyboard.press('Enter')
  await expect(question(page), 'a second Enter deletes nothing').toHaveCount(0)
  await rowMenu(page, 'front', 'Удалить из заявки')
  await button(question(page), 'Да').click()
  await expect(row(page, /./)).toHaveCount(10)
  expect(await door.requests(`${path}/delete`)).toHaveLength(1)

  // Copying first asks for the current request. This failure serves one click, and the second
  // click opens the dialog.
  await door.reply({ path: `${path}/info`, status: 500, body: '' })
  await button(page, 'Копировать из другой заявки').click()
  await expect(question(page)).toContainText('Текущая заявка не найдена!')
  await button(question(page), 'ОК').click()
  await button(page, 'Копировать из другой заявки').click()
  await choose(box(page, 'Заявка'), '№ 1 от')
  // Another customer empties the chosen request, so one has to be chosen again before copying.
  await box(page, 'От').click()
  await entries(page).nth(1).click()
  await expect(box(page, 'Заявка')).toHaveValue('')
  await choose(box(page, 'Заявка'), '№')
  await button(dialog(page), 'Скопировать').click()
  expect(await lastFields(door, `${path}/clone`)).toMatchObject({ id: '1', tp: '1', cid: '2', from: '0' })
  await expect(row(page, 10)).toBeVisible()
})

test('a lift is added with what the dialog shows at the moment of sending', async ({ page, door }) => {
  const add = `${path}/data/add`
  await signIn(page, 'admin', '/laboratory/list/id/1')
  await button(page, 'Добавить лифт').click()
  const address = dialog(page).getByLabel('Адрес установки')
  await address.fill('Профсоюзная д')
  await entries(page).filter({ hasText: /д \d/ }).first().click()
  await expect(dialog(page).getByLabel('Подъезд')).toBeFocused()
  await dialog(page).getByLabel('Рег/Зав №').fill('777001')
  await choose(box(page, 'Тип лифта'), 'Грузовой')
  await pickFrom(page, 'Спец. организация', 'Лифтремонт Север')
  await pickFrom(page, 'Прораб')
  await pickFrom(page, 'Владелец')
  await pickFrom(page, 'Изготовитель')
  await expect(dialog(page).getByLabel('г/п')).toBeFocused()
  await dialog(page).getByLabel('Не проверять рег.№').check()
  // A refusal leaves the dialog open with its values, and the rest of the test goes on in the same
  // form.
  await door.reply({ path: add, body: { error: true, mess: 'Нет' } })
  await button(dialog(page), 'Добавить').click()
  expect(await lastFields(door, add)).toMatchObject({ zid: '1', ignorindn: '1', 'dd-address[qc_house]': '2' })
  await button(question(page), 'ОК').click()

  // The address is now typed by hand, so the data of the suggestion must not be sent along.
  // Unticking drops ignorindn altogether, and another organisation empties the foreman chosen for
  // the first.
  await address.fill('г Тверь, ул Советская, д 3')
  await dialog(page).getByLabel('Не проверять рег.№').uncheck()
  await choose(box(page, 'Спец. организация'), 'Вертикаль Юг')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Добавить').click()
  const sent = await lastFields(door, add, 2)
  expect(sent).toMatchObject({ scid: String(partyNamed('Вертикаль Юг').id), prorab: '' })
  expect(Object.keys(sent).join()).not.toMatch(/ignorindn|dd-address/)
  await expect(row(page, 0)).toContainText('ул Советская, д 3')
})

test("a counterparty's card lists only its requests and adds one for it", async ({ page, door }) => {
  await signIn(page, 'admin', '/system/customers/info/2?page=requests')
  expect(await lastFields(door, `${path}/list`)).toMatchObject({ cid: '2' })
  await button(page, 'Добавить заявку').click()
  await pickFrom(page, 'Тип заявки', 'Периодика')
  await expect(box(page, 'От:')).toBeHidden()
  await pickFrom(page, 'Договор №')
  await page.keyboard.press('Escape')
  await button(dialog(page), 'Сохранить').click()
  expect(await lastFields(door, `${path}/add`)).toMatchObject({ cid: '2', tp: '1' })
})

test('the lifts at an address are edited, but none is added there', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/kladr/1')
  await page.getByRole('tab', { name: 'Заявки' }).click()
  expect(await lastFields(door, `${path}/data/list`)).toMatchObject({ address: '1' })
  // A row is awaited first: the buttons checked next would also be absent from a page that hasn't
  // been drawn.
  await expect(cell(page, 0, 'front')).toHaveText(/\d/)
  await expect(page.getByTitle(/Добавить лифт|Импортировать|Копировать из|Согласовать/)).toHaveCount(0)
  await cell(page, 0, 'front').dblclick()
  await page.keyboard.type('7а')
  await page.keyboard.press('Enter')
  expect(await lastFields(door, `${path}/data/edit`)).toMatchObject({ field: 'front', val: '7а' })
})
