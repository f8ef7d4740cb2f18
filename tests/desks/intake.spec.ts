/*
 * Tests the form in which a dispatcher takes a request, above all when calls, look-ups and savings
 * overlap. Calls come as messages from another window through `call` or as pushes from the server
 * through `tell`, and forms pile up, with an earlier one returning when a later one is closed.
 * Many tests hold a reply back with `holdReplies`, act while it is missing, and then release it to
 * see what it may still change. Focus is checked often, because dispatchers type on without
 * looking where a late reply has put the cursor.
 */
import type { Page } from '@playwright/test'
import { sampleLifts } from '#server/modules/desks/served/samples.ts'
import { type Door, expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, cell, choose, dialog, lastFields, open, question, row, toast } from '../locators.ts'
import {
  call,
  field,
  intercomDesk,
  liftDesk,
  markup,
  nextNumber,
  openDesk,
  requests,
  select,
} from './desk.ts'

const add = 'maintenance/requests/add'
const phone = 'maintenance/requests/phone'

/** The last request from the caller's number came from this house. */
const knowCaller = (door: Door, times?: number) =>
  door.reply({ path: phone, body: { rtype: 2, address: 3, address_txt: 'Прежний дом' }, times })

/**
 * Returns with the list of houses still open. Tests that need other parts of the form first close
 * it with Escape.
 */
async function openForm(page: Page) {
  await button(page, 'Добавить заявку, заявка').click()
  await expect(page.getByRole('option').first()).toBeVisible()
  return dialog(page)
}

/**
 * `details` is spread last, so a caller can replace the default action, as `takeCall` does to make
 * the telephone ring.
 */
const tell = (door: Door, id: number, details: object) =>
  door.push({ cmd: 'atsAction', id, action: 'incoming_text', ...details })

const callCard = (page: Page, id: number) => page.locator(`.call-notice[data-uid="${id}"]`)

/** The telephone rings, and the dispatcher opens the form before the caller's details have arrived. */
async function takeCall(page: Page, door: Door, id: number, from = `7916000000${id}`) {
  // The default number ends in the call's id: 1 gives 79160000001. That makes a proper number just
  // for ids of one digit.
  await tell(door, id, { action: 'incoming_call', from, btn: ['newMRequest'] })
  await callCard(page, id).getByTitle('Новая заявка').click()
}

test('a stuck passenger is entered with the keyboard alone, and every window hears of it', async ({
  page,
  context,
  door,
}) => {
  await openDesk(page)
  // A page of the same context shares the session, so the second window needs no sign-in.
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(other.locator('.alarm-bar .alarm-row')).toHaveCount(1)
  await expect(row(other, 0)).toBeVisible()
  // Read from the table before the form covers it, so that an address which surely exists can be
  // typed.
  const address = (await cell(page, 1, 'address_txt').textContent())!

  await button(page, 'Добавить заявку, заявка').press('Enter')
  const form = dialog(page)
  await expect(select(form, 'address_id')).toBeFocused()
  // Types faster than the server answers: each Enter comes before the entries of its list.
  const steps = [
    [address, select(form, 'front')],
    ['1', select(form, 'lift')],
    ['', field(form, 'complaint')],
  ] as const
  // Each entry pairs what is typed with the field that must have the focus afterwards. The empty
  // text takes the first lift by Enter alone.
  for (const [typed, next] of steps) {
    await page.keyboard.type(typed)
    await page.keyboard.press('Enter')
    await expect(next).toBeFocused()
  }
  await expect(select(form, 'address_id')).toHaveValue(address)
  // One mark for the house and one for the lift.
  await expect(form.locator('.is-served')).toHaveCount(2)
  await page.keyboard.type('Застрял ребёнок')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')

  await expect(page.locator('#FormEditDispRequest')).toContainText(`Заявка № ${nextNumber}`)
  const sent = await door.requests(add)
  // Comparing the joined names fixes three things: that there was one request, which fields it
  // had, and in what order.
  expect(sent.map(({ fields }) => Object.keys(fields).join())).toEqual([
    'rtype,rrname,rphone,address_id,front,lift,begindat,complaint',
  ])
  await expect(cell(other, 0, 'complaint')).toHaveText('Застрял ребёнок')
  // One row was there from the samples, and the new passenger adds the second without a reload of
  // this window.
  await expect(other.locator('.alarm-bar .alarm-row')).toHaveCount(2)
})

test('an unserved address is red and can be saved; the next request keeps the caller', async ({
  page,
  door,
}) => {
  // A house is found through a lift that is no longer served.
  const { address_id: house } = sampleLifts().find(({ actual }) => !actual)!
  await openDesk(page)
  const form = await openForm(page)
  // The list follows the ids of the houses, and `nth` counts from 0, so house 3 is at index 2.
  await page
    .getByRole('option')
    .nth(house - 1)
    .click()
  await expect(form.locator('#StatusAddress')).toHaveText('Адрес снят с обслуживания')
  await page.getByRole('option', { name: '1', exact: true }).click()
  await page.getByRole('option', { name: 'кг' }).click()
  await expect(form.locator('#StatusElevator')).toHaveText('Лифт снят с обслуживания')
  await expect(form.locator('.is-unserved')).toHaveCount(2)
  await field(form, 'rrname').fill('Анна')
  await field(form, 'complaint').fill('Шум')
  await form.getByLabel('Добавить еще').check()

  await door.reply({ path: add, body: { error: 1, mess: 'База занята' } })
  await button(form, 'Добавить').click()
  await button(question(page), 'ОК').click()
  await door.reply({ path: add, body: { id: 5, was: true } })
  // Holding the reply keeps the first click's saving unfinished when the second click of the pair
  // arrives.
  const save = await holdReplies(page, add)
  await button(form, 'Добавить').dblclick()
  await save()
  await expect(question(page)).toContainText('Данная заявка уже была принята другим диспетчером!')
  // One request was refused by the server and one came from the double click; a third would mean
  // that the second click was sent too.
  expect((await door.requests(add)).map(({ fields }) => [fields.address_id, fields.complaint])).toEqual([
    [String(house), 'Шум'],
    [String(house), 'Шум'],
  ])
  await expect(field(form, 'rrname')).toHaveValue('Анна')
  // The place and the problem belong to the saved request, so they are emptied, while the caller's
  // name stays for the next one.
  for (const name of ['address_id', 'front', 'lift', 'complaint'])
    await expect(field(form, name)).toHaveValue('')
  await expect(form.locator('.is-unserved, .place-status:visible')).toHaveCount(0)
})

test('each call opens its form once, with its lift and the requests that it has', async ({ page, door }) => {
  await signIn(page)
  // Both calls come before the desk's page is there. They must wait for it and open in order, so
  // the second lies on top and 'Анна' shows once it is cancelled.
  await call(page, { rrname: 'Анна' })
  await call(page, { elevator: 1, complaint: markup })
  // The desk's page is loaded first, which takes long on a busy machine.
  await expect(row(page, 0)).toContainText(/\d/, { timeout: 25_000 })
  const form = dialog(page)
  await expect(select(form, 'rtype')).toHaveValue('Жителя')
  await expect(select(form, 'lift')).toHaveValue(/^1\) .* кг\)$/)
  await expect(field(form, 'complaint')).toHaveValue(markup)
  await expect(form.locator('.bd-red li')).toHaveText([
    new RegExp(`№${requests.stuck.num} от .*\\s+\\(Застревание\\): Застрял`),
  ])
  await expect(form.locator('.bd-green ol li')).toHaveCount(1)
  await expect(form.locator('.bd-green ul li')).toHaveCount(2)
  await button(form, 'Показать еще').click()
  // Two earlier requests are listed at first; the button brings the third and goes, as there are
  // no more.
  await expect(form.locator('.bd-green ul li')).toHaveCount(3)
  await expect(button(form, 'Показать еще')).toHaveCount(0)

  await form.locator('.bd-red button').click()
  await expect(dialog(page)).toContainText(`Заявка № ${requests.stuck.num}`)
  // Closes the stuck passenger's request and not the form beneath, whose text must be untouched.
  await page.keyboard.press('Escape')
  await expect(field(form, 'complaint')).toHaveValue(markup)
  await button(form, 'Отменить').click()
  await expect(field(form, 'rrname')).toHaveValue('Анна')
  await button(form, 'Отменить').click()
  await expect(dialog(page)).toHaveCount(0)
  // Only one of the two calls named a lift, so a second look-up would mean that its form was
  // opened again.
  expect(
    (await door.requests('maintenance/helper')).filter(({ fields }) => fields.type === 'selectElevator'),
  ).toHaveLength(1)
})

test('a call opens its form also when the dispatcher goes elsewhere while the desk loads', async ({
  page,
}) => {
  await signIn(page)
  // Matches the script files that hold pages, by a name such as page-x.js, so the desk cannot
  // finish loading until `arrive` is called.
  const arrive = await holdReplies(page, /\/page-[^/]*\.js$/)
  // Waiting starts before the call, as the request could otherwise slip by unnoticed.
  const loading = page.waitForRequest(/\/page-[^/]*\.js$/)
  await call(page, { rrname: 'Анна' })
  await loading
  expect(page.url()).toContain(liftDesk)
  await open(page, '/registers/decree')
  await arrive()
  await expect(field(dialog(page), 'rrname')).toHaveValue('Анна')
  // The form opens over the page to which the dispatcher has gone and does not pull him back to
  // the desk.
  expect(page.url()).toContain('/registers/decree')
})

test('of several look-ups of a caller the latest counts, and what was told, typed or chosen stays', async ({
  page,
  door,
}) => {
  // One reply for each number dialled, in this order; the first is held back until the second has
  // been shown.
  const known = [
    { rtype: 2, title: 'Прежний', rrname: 'Прежний', address: 3, address_txt: 'Прежний дом' },
    { rtype: 1, title: markup, rrname: 'Диспетчер', address: 1, address_txt: 'Лесная, 1', front: 2 },
    { rtype: 3, rrname: 'Механик', address: 2, address_txt: 'Другой дом' },
    {},
    { rtype: 2, rrname: 'Заказчик', address: 3, address_txt: 'Прежний дом' },
  ]
  for (const body of known) await door.reply({ path: phone, body })
  await openDesk(page)
  const arrive = await holdReplies(page, phone, { times: 1 })
  await call(page, { rphone: '79160000001' })
  const form = dialog(page)
  // Leaving the field with Tab sets off the look-up; filling it in alone does not stand for a
  // finished number.
  const dial = async (phone: string) => {
    await field(form, 'rphone').fill(phone)
    await field(form, 'rphone').press('Tab')
  }
  const expectCaller = async (type: string, name: string, address: string | RegExp) => {
    await expect(select(form, 'rtype')).toHaveValue(type)
    await expect(field(form, 'rrname')).toHaveValue(name)
    await expect(select(form, 'address_id')).toHaveValue(address)
  }
  // The first look-up must have been sent before the next number is dialled, or the replies would
  // go to the wrong numbers.
  await lastFields(door, phone)
  await dial('79160000002')
  // The lifts of entrance 2 show that the second reply has taken effect. Only now does the first
  // arrive, and 'Прежний' must not replace 'Диспетчер'.
  await expect(page.getByRole('option', { name: /^2\)/ })).toBeVisible()
  await arrive()
  await expect(form.locator('[data-call=title]')).toHaveText(markup)
  await expectCaller('ОДС', 'Диспетчер', 'Лесная, 1')
  await dial('79160000003')
  await expectCaller('Сотрудника', 'Механик', 'Другой дом')
  await dial('79160000004')
  // An unknown number takes away what the previous look-up had filled in, since none of it was
  // entered by hand.
  await expectCaller('Не известно', '', '')

  await field(form, 'rrname').fill('Анна')
  await choose(select(form, 'address_id'), /Лётная/, 'Лётная')
  await dial('79160000005')
  // The type still follows the look-up, whereas the typed name and the chosen house stand against
  // 'Заказчик' and 'Прежний дом'.
  await expectCaller('Заказчика', 'Анна', /Лётная/)
})

test('a pasted message fills the place and the problem', async ({ page, door }) => {
  await openDesk(page)
  const address = (await cell(page, 0, 'address_txt').textContent())!
  const form = await openForm(page)
  await page.keyboard.press('Escape')
  await button(form, 'Из сообщения').click()
  // Drops the building from the address, so 'д 1 к 2' becomes 'д 1', and yet the full address is
  // expected in the form. 'под.2' has to lead to entrance 2.
  await page.locator('#inputMessForRobot').fill(`${address.replace(/ к \d/, '')}, под.2: не едет вниз!`)
  // The first try fails. The question must stay open with its text, as 'Готово' is simply pressed
  // again.
  await door.reply({ path: 'maintenance/requests/robot', status: 504, body: '' })
  await button(question(page), 'Готово').click()
  await expect(question(page)).toContainText('Сервер сейчас недоступен')
  await button(question(page), 'Готово').click()
  await expect(field(form, 'complaint')).toHaveValue('не едет вниз!')
  await expect(select(form, 'address_id')).toHaveValue(address)
  await expect(select(form, 'lift')).toHaveValue(/^2\)/)
  await expect(page.getByRole('listbox')).toHaveCount(0)
  expect(await lastFields(door, 'maintenance/requests/robot')).toMatchObject({
    NotSendInfo: 'true',
    showMore: 'true',
    action: 'start',
  })

  await button(form, 'Отменить').click()
  await openForm(page)
  await page.keyboard.press('Escape')
  // This message yields a house without an entrance, a lift or a problem.
  const place = { info: { address: 1 }, more: { address: 'Лесная, 1' } }
  await door.reply({ path: 'maintenance/requests/robot', body: place })
  await button(form, 'Из сообщения').click()
  await page.locator('#inputMessForRobot').fill('Лесная 1')
  await button(question(page), 'Готово').click()
  await expect(select(form, 'address_id')).toHaveValue('Лесная, 1')
  // Even a place that came from a message counts as a change, so closing has to be asked about.
  await page.keyboard.press('Escape')
  await expect(question(page)).toContainText('не сохраненные изменения')
})

test('an open request gets another lift; a closed one does not', async ({ page, door }) => {
  await openDesk(page)
  const readdress = async () => {
    await cell(page, 0, 'num').click({ button: 'right' })
    await page.getByRole('menuitem', { name: 'Изменить адрес' }).click()
  }
  await readdress()
  const form = dialog(page)
  await expect(select(form, 'lift')).toHaveValue(/^1\)/)
  await choose(select(form, 'front'), '3')
  await page.getByRole('option', { name: /^3\)/ }).click()
  await button(form, 'Сохранить').click()
  // The comparison is exact: a change of place sends the request's id and the place, and no caller
  // or complaint.
  expect(await lastFields(door, add)).toEqual({
    edit: String(requests.stuck.id),
    address_id: '1',
    front: '3',
    lift: '3',
  })
  await expect(cell(page, 0, 'front_txt')).toHaveText('3')
  await expect(dialog(page)).toContainText(`Заявка № ${requests.stuck.num}`)
  await page.keyboard.press('Escape')

  // An empty reply stands for a request that is closed or gone, and the form must not open then.
  await door.reply({ path: 'maintenance/helper', body: {} })
  await readdress()
  await expect(question(page)).toContainText('Заявка не найдена или уже закрыта')
  await expect(dialog(page)).toHaveCount(0)
})

test('what a call has filled in is never lost unasked, and a second click on it opens no second form', async ({
  page,
}) => {
  await openDesk(page)
  const form = dialog(page)
  const caller = { rrname: 'Анна', rphone: '79160000001' }
  // The same caller twice stands for a double click and gives one form. The different caller
  // further down gets a form of his own on top, so two cancellations end with none.
  await call(page, caller)
  await call(page, caller)
  await expect(field(form, 'rrname')).toHaveValue('Анна')
  await page.keyboard.press('Escape')
  await button(question(page), 'Остаться').click()
  await call(page, { rrname: 'Борис' })
  await expect(field(form, 'rrname')).toHaveValue('Борис')
  await button(form, 'Отменить').click()
  await expect(field(form, 'rrname')).toHaveValue('Анна')
  await button(form, 'Отменить').click()
  await expect(form).toHaveCount(0)

  // The cabins of a house may have the same number, or none.
  for (const elevator of [1, 2]) {
    // Calls that differ only in the lift are different calls, so the form for lift 1 lies below
    // that for lift 2.
    await call(page, { elevator })
    await expect(field(form, 'lift')).toHaveValue(String(elevator))
  }
  await page.keyboard.press('Escape')
  await button(question(page), 'Закрыть без сохранения').click()
  await expect(field(form, 'lift')).toHaveValue('1')
})

test('a call that opens its form below a question takes nothing that is typed there', async ({ page }) => {
  await openDesk(page)
  const form = dialog(page)
  await openForm(page)
  await page.keyboard.press('Escape')
  await button(form, 'Из сообщения').click()
  await page.keyboard.type('Лесная')
  // The form opens under the question. Its look-up fills in the lift, but the cursor has to stay
  // in the message.
  await call(page, { elevator: 2, complaint: 'Застрял' })
  await expect(select(form, 'lift')).toHaveValue(/^2\)/)
  await page.keyboard.type(' улица')
  await expect(page.locator('#inputMessForRobot')).toHaveValue('Лесная улица')
  await button(page.locator('#QWindow'), 'Отмена').click()
  // Typed without a click: when the question closes, the focus goes to the complaint of the form
  // that the call has opened.
  await page.keyboard.type(' курьер')
  await expect(field(form, 'complaint')).toHaveValue(/курьер/)
})

test('a call that comes while the user is asked about leaving is asked about too', async ({ page }) => {
  await openDesk(page)
  const form = await openForm(page)
  await field(form, 'rrname').fill('Анна')
  await open(page, '/registers/decree')
  await expect(question(page)).toBeVisible()
  // The question on screen was raised for Анна's form alone; this one comes on top after it.
  await call(page, { rrname: 'Борис' })
  await expect(field(form, 'rrname')).toHaveValue('Борис')
  await button(question(page), 'Покинуть станицу').click()
  // Agreeing to leave settles the first question, and the new form raises its own. Staying then
  // keeps what the call has told.
  await expect(question(page)).toBeVisible()
  await button(question(page), 'Остаться').click()
  await expect(field(form, 'rrname')).toHaveValue('Борис')
})

test('after a call that came during a question the dispatcher types on where he was', async ({ page }) => {
  await openDesk(page)
  const form = await openForm(page)
  await field(form, 'complaint').fill('Шум')
  await page.keyboard.press('Escape')
  await expect(question(page)).toBeVisible()
  await call(page, { rrname: 'Борис' })
  await expect(field(form, 'rrname')).toHaveValue('Борис')
  await button(question(page), 'Остаться').click()
  await button(form, 'Отменить').click()
  // No click comes before the typing. The cursor has to be back in the first form's complaint,
  // behind 'Шум'.
  await page.keyboard.type(' в шахте')
  await expect(field(form, 'complaint')).toHaveValue('Шум в шахте')
})

test('a form that was handed over empty closes unasked', async ({ page }) => {
  await openDesk(page)
  const form = await openForm(page)
  await page.keyboard.press('Escape')
  await button(form, 'Заявка на домофон').click()
  await expect(select(form, 'address')).toHaveAttribute('aria-expanded', 'true')
  // The first Escape closes the open list and the second the form. No question may come, as
  // nothing was entered before the hand-over or after it.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await expect(form).toHaveCount(0)
})

test("a click on the call's card brings its form back with all that it has told since", async ({
  page,
  door,
}) => {
  await openDesk(page)
  // `times: 0` keeps the reply for both calls, which look up their numbers separately.
  await knowCaller(door, 0)
  const form = dialog(page)
  const takeUp = (id: number) => callCard(page, id).getByTitle('Новая заявка').click()
  await takeCall(page, door, 1)
  await expect(field(form, 'address_id')).toHaveValue('3')
  await field(form, 'complaint').fill('Застрял ребёнок')
  await takeCall(page, door, 2)
  await expect(field(form, 'complaint')).toHaveValue('')

  // More details of the first call arrive while the second call's form is on top.
  await tell(door, 1, { elevator: 2, problem: 'Застревание', rrname: 'Анна', mess: 'Лифт 2' })
  await expect(callCard(page, 1)).toContainText('Лифт 2')
  await takeUp(1)
  await expect(select(form, 'lift')).toHaveValue(/^2\)/)
  // The lift told by the call outranks the house that was merely looked up: 3 becomes 1. The
  // complaint typed by hand stays, though the call has named a problem.
  await expect(field(form, 'address_id')).toHaveValue('1')
  await expect(field(form, 'rrname')).toHaveValue('Анна')
  await expect(field(form, 'complaint')).toHaveValue('Застрял ребёнок')
  await expect(field(form, 'complaint')).toBeFocused()

  await choose(select(form, 'address_id'), /Лётная/, 'Лётная')
  await takeUp(2)
  await expect(field(form, 'rphone')).toHaveValue('79160000002')
  // Taking the card up again brings back the form as it was left, so the house chosen by hand must
  // survive both clicks.
  await callCard(page, 1).getByTitle('Новая заявка').dblclick()
  await lastFields(door, 'maintenance/helper')
  await expect(select(form, 'address_id')).toHaveValue(/Лётная/)
  // The first call was taken up last and lies on top; the second is beneath it. Two cancellations
  // leave nothing, so no click has made an extra form.
  for (const phone of ['79160000001', '79160000002']) {
    await expect(field(form, 'rphone')).toHaveValue(phone)
    await button(form, 'Отменить').click()
  }
  await expect(form).toHaveCount(0)
})

test('a request goes with a place that comes late, and without one whose look-up has failed', async ({
  page,
  door,
}) => {
  await openDesk(page)
  const form = dialog(page)
  const placed = await holdReplies(page, 'maintenance/helper')
  await call(page, { elevator: 2, complaint: 'Скрип' })
  // Pressed while the lift is still being looked up. The request has to wait for the place and
  // take it along.
  await button(form, 'Добавить').click()
  await placed()
  expect(await lastFields(door, add)).toMatchObject({ complaint: 'Скрип', lift: '2' })
  await expect(form).toContainText('Заявка №')
  await page.keyboard.press('Escape')

  await door.reply({ path: 'maintenance/helper', status: 400, body: { mess: 'Лифт не найден' } })
  await call(page, { elevator: 2, complaint: 'Застрял' })
  await expect(question(page)).toContainText('Лифт не найден')
  await button(question(page), 'ОК').click()
  await button(form, 'Добавить').click()
  // After a failed look-up there is no place to wait for, so the complaint goes out without one.
  expect(await lastFields(door, add, 2)).toMatchObject({ complaint: 'Застрял', rtype: '9' })
})

test('after a hand-off and back no house of an earlier request comes in, and a corrected number gets its own name', async ({
  page,
  door,
}) => {
  await openDesk(page)
  const known = { rtype: 2, title: 'Прежний', rrname: 'Анна', address: 3, address_txt: 'Дом' }
  await door.reply({ path: phone, body: known, times: 0 })
  // Covers the helpers of both desks. Hand-offs get an empty reply, so no place comes back from
  // them, while the ordinary lists are still served.
  await page.route('**/api/*/helper', (route) =>
    /toIntercom|toElevator/.test(route.request().postData() ?? '')
      ? route.fulfill({ json: {} })
      : route.continue(),
  )
  const form = await openForm(page)
  await page.getByRole('option').first().click()
  await expect(field(form, 'address_id')).toHaveValue('1')
  await field(form, 'rphone').fill('79160000001')
  await button(form, 'Заявка на домофон').click()
  await button(form, 'Заявка на лифт').click()
  await expect(form).toContainText('Прежний')
  // The known caller's earlier house is 3. After the hand-offs it must not fill the gap, although
  // the name may be taken over.
  await expect(field(form, 'address_id')).toHaveValue('')

  await expect(field(form, 'rrname')).toHaveValue('Анна')
  // This single reply is used ahead of the standing one, and it has a house too, which must again
  // stay out.
  await door.reply({ path: phone, body: { rtype: 1, rrname: 'Борис', address: 3, address_txt: 'Дом' } })
  await field(form, 'rphone').fill('79160000002')
  await field(form, 'rphone').press('Tab')
  await expect(field(form, 'rrname')).toHaveValue('Борис')
  await expect(field(form, 'address_id')).toHaveValue('')
})

test('an entrance may have the number 0', async ({ page, door }) => {
  await openDesk(page)
  const form = await openForm(page)
  await expect(page.getByRole('option').first()).toBeVisible()
  // In JavaScript 0 is falsy, so a plain truth test would take this entrance for none. The opened
  // list of lifts shows that it counts as chosen.
  const body = { ok: true, items: [{ id: 0, title: '0' }] }
  await door.reply({ path: 'maintenance/helper', body, times: 0 })
  await page.getByRole('option').first().click()
  await page.getByRole('option', { name: '0', exact: true }).click()
  await expect(select(form, 'front')).toHaveValue('0')
  await expect(select(form, 'lift')).toHaveAttribute('aria-expanded', 'true')
})

test('a caller is handed to the intercom desk and back with type, phone, name and place', async ({
  page,
  door,
}) => {
  await openDesk(page)
  await call(page, { rtype: 2, rrname: 'Анна', rphone: '79160000001', address: 1, front: 2 })
  const form = dialog(page)
  const expectCaller = async (title: string) => {
    await expect(form.getByRole('heading', { name: title, exact: true })).toBeVisible()
    await expect(select(form, 'rtype')).toHaveValue('Заказчика')
    await expect(field(form, 'rrname')).toHaveValue('Анна')
    await expect(field(form, 'rphone')).toHaveValue('79160000001')
    await expect(field(form, 'complaint')).toHaveValue('Не открывается дверь')
  }
  await expect(field(form, 'front')).toHaveValue('2')
  await field(form, 'complaint').fill('Не открывается дверь')
  // As after an update of the client, whose earlier files are gone.
  await page.route('**/*.js', (route) => route.abort())
  await button(form, 'Заявка на домофон').click()
  await expect(question(page)).toContainText('Не удалось загрузить часть программы')
  await button(question(page), 'ОК').click()
  await page.unrouteAll()
  // With the files available again, the same button works in the same form: the failed loading has
  // cost neither the text nor the chance to try again.
  await button(form, 'Заявка на домофон').click()
  await expectCaller('Добавление заявки на ДОМОФОН')
  await expect(select(form, 'intercom')).toHaveValue(/^2 \(кв/)
  expect(page.url()).toContain(intercomDesk)
  // The caller is handed over complete, so the other desk has no reason to look the number up.
  expect(await door.requests('intercom/requests/phone')).toEqual([])

  await button(form, 'Заявка на лифт').click()
  await expectCaller('Добавление заявки')
  await expect(field(form, 'front')).toHaveValue('2')
  const handOffs = (await door.requests('intercom/helper')).filter(
    ({ fields }) => fields.type === 'toElevator',
  )
  // The whole list is compared: one hand-off, with the values as strings, as form fields are sent.
  // The complaint is not among them, yet the form still shows it.
  expect(handOffs.map(({ fields }) => fields)).toEqual([
    {
      type: 'toElevator',
      id: '1',
      address: '1',
      front: '2',
      rtype: '2',
      rphone: '79160000001',
      rrname: 'Анна',
    },
  ])
})

test('a second call is taken over a half-written request of the other desk, which comes back', async ({
  page,
}) => {
  await openDesk(page, intercomDesk)
  const form = await openForm(page)
  await field(form, 'rrname').fill('Первый')
  // Locks the screen with a request half written. The call arrives behind the lock and must be
  // shown after the sign-in.
  await page.evaluate(() => window.ZURizi.funcs.lock())
  await expect(page).toHaveURL(/#\/auth\/lock/)
  await call(page, { elevator: 2, rrname: 'Второй' })
  await unlock(page)
  await expect(select(form, 'lift')).toHaveValue(/^2\)/)
  await expect(page.locator('#danger-request')).toHaveCount(1)

  // The second request is handed to the desk where the first one was begun, and it may not take
  // over that form.
  await button(form, 'Заявка на домофон').click()
  await expect(field(form, 'flat')).toBeVisible()
  await expect(field(form, 'rrname')).toHaveValue('Второй')
  await button(form, 'Отменить').click()
  await expect(field(form, 'rrname')).toHaveValue('Первый')
  await expect(question(page)).toHaveCount(0)
})

test('a place found late takes no keys from a text that is about to be written', async ({ page, door }) => {
  await knowCaller(door)
  await openDesk(page)
  const lookedUp = await holdReplies(page, phone)
  await call(page, { rphone: '79160000001' })
  const complaint = field(dialog(page), 'complaint')
  // The dispatcher has gone to the complaint but has typed nothing yet, so just the focus shows
  // what he is about to do.
  await complaint.click()
  await lookedUp()
  await expect(field(dialog(page), 'address_id')).toHaveValue('3')
  // Goes wherever the focus is. Had the found house moved it to another list, the text would land
  // there.
  await page.keyboard.type('Не едет')
  await expect(complaint).toHaveValue('Не едет')
})

test('late replies spare the address being typed and the form of the next call', async ({ page, door }) => {
  await knowCaller(door)
  await openDesk(page)
  // Both replies are held from the start: the look-up is released while the address is being
  // typed, the saving after the next call.
  const [lookedUp, saved] = [await holdReplies(page, phone), await holdReplies(page, add)]
  await call(page, { rphone: '79160000001' })
  const form = dialog(page)
  await expect(select(form, 'address_id')).toBeFocused()
  await page.keyboard.type('Лётная')
  await lookedUp()
  await expect(select(form, 'rtype')).toHaveValue('Заказчика')
  // The type shows that the reply has been applied, so 'Лётная' has held out against 'Прежний
  // дом'.
  await expect(select(form, 'address_id')).toHaveValue('Лётная')

  await page.getByRole('option', { name: 'Лётная' }).first().click()
  await button(form, 'Добавить').click()
  // Makes sure that the saving is under way before the next call opens its form.
  await lastFields(door, add)
  await call(page, { elevator: 2 })
  await expect(field(form, 'complaint')).toBeFocused()
  await page.keyboard.type('Застрял')
  // The first request is now reported as saved. That must not close, empty or replace the form in
  // which 'Застрял' is being typed.
  await saved()
  await expect(toast(page, 'принята')).toBeVisible()
  await page.keyboard.type(' курьер')
  await expect(field(form, 'complaint')).toHaveValue('Застрял курьер')
})

test("below a lift's earlier requests the complaint is still typed in sight", async ({ page }) => {
  // A low window, in which the list of earlier requests would push the complaint down behind the
  // footer.
  await page.setViewportSize({ width: 1366, height: 641 })
  await openDesk(page)
  const form = await openForm(page)
  for (const next of [select(form, 'front'), select(form, 'lift'), field(form, 'complaint')]) {
    await page.getByRole('option').first().click()
    await expect(next).toBeFocused()
  }
  await expect(form.locator('.activeRequests')).toBeVisible()
  const footer = (await form.locator('.modal-footer').boundingBox())!
  const { y, height } = (await field(form, 'complaint').boundingBox())!
  // Both boxes are measured from the top of the window: the lower edge of the complaint has to lie
  // above the upper edge of the footer.
  expect(y + height).toBeLessThan(footer.y)
})
