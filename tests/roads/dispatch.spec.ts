/*
 * Follows one call about a stuck passenger through the dispatcher's desk, from the ringing
 * telephone to a closed complaint, and looks for it in the problems report at the end. Two windows
 * of one browser context are open: page does most of the work, and other shows that requests and
 * alarms arrive there without a reload. The steps build on each other and can't be reordered:
 * address, before, caller, number and alarm pass from one to the next.
 */
import { sheetsOf } from '#server/modules/laboratory/requests/workbook.ts'
import { field, select, tab } from '../desks/desk.ts'
import { expect, signIn, test } from '../korvim.ts'
import { button, cell, choose, dialog, question, row } from '../locators.ts'
import { downloaded } from '../protocols/journal-helpers.ts'
import { card as callCard, connect, dial, withMicrophone } from '../staff/telephone.ts'
import { goTo, roadTime } from './steps.ts'

test.use(withMicrophone)

/**
 * dial is given no number, so this must equal the one it calls from.
 */
const callerNumber = '79161234567'
/**
 * Doubles as the key to the row: cell() and row() find the request by this text.
 */
const trouble = 'Застрял курьер между этажами'

test('a call about a stuck passenger ends in the problems report', async ({ page, context }) => {
  test.setTimeout(roadTime)
  // Stands for whichever dialog is open on the page when it is used.
  const form = dialog(page)
  const other = await context.newPage()
  const alarms = other.locator('.alarm-bar .alarm-row')

  async function pickLift(address: string) {
    await choose(select(form, 'address_id'), address, address)
    // exact keeps 2 from matching entries that merely contain it, such as 12.
    await page.getByRole('option', { name: '2', exact: true }).click()
    await page.getByRole('option', { name: /^2\)/ }).click()
  }

  /** How many requests the problems report counts for the lift. */
  async function reportedRequests(address: string) {
    await goTo(page, 'Обслуживание', 'Отчеты')
    await page.getByRole('button', { name: 'Проблемные лифты' }).click()
    await field(form, 'count').fill('1')
    const [report] = await sheetsOf(await downloaded(page, () => button(form, 'Сформировать').click()))
    await button(form, 'Закрыть').last().click()
    // The last column holds the count. A lift that isn't in the report counts as 0, so the
    // comparison at the end also works for its first request.
    const line = report!.row.find(([house, lift]) => house === address && String(lift).startsWith('2)'))
    return Number(line?.at(-1) ?? 0)
  }

  const { address, before } = await test.step('two windows show the desk', async () => {
    await signIn(other)
    await goTo(other, 'Обслуживание', 'Диспетчерская')
    await expect(alarms).toHaveCount(1)
    const address = await cell(other, 0, 'address_txt').innerText()
    await connect(page)
    // Taken before the call, as the report may already count earlier requests for this lift.
    const before = await reportedRequests(address)
    await goTo(page, 'Обслуживание', 'Диспетчерская')
    await expect(row(page, 0)).toContainText(address)
    return { address, before }
  })

  const caller = await test.step('an incoming call', async () => {
    const caller = await dial(page)
    await expect(callCard(page)).toContainText(callerNumber)
    await button(callCard(page), 'Ответить').click()
    await expect(caller.getByRole('status')).toHaveText('Идёт разговор')
    return caller
  })

  const number = await test.step('a request for a stuck passenger', async () => {
    await callCard(page).getByTitle('Новая заявка').click()
    await expect(field(form, 'rphone')).toHaveValue(callerNumber)
    await field(form, 'rrname').fill('Анна')
    await pickLift(address)
    await field(form, 'complaint').fill(trouble)
    await button(form, 'Добавить').click()
    await expect(select(form, 'typecomplaint')).toHaveValue('Застревание')
    await button(caller, 'Положить трубку').click()
    for (const window of [other, page]) await expect(callCard(window)).toHaveCount(0)
    return cell(page, trouble, 'num').innerText()
  })
  const alarm = alarms.filter({ hasText: `№ ${number}` })

  await test.step('the alarm in the other window', async () => {
    await expect(alarm).toContainText(address)
    await expect(other.locator('.request-stuck:visible', { hasText: trouble })).toHaveCount(1)
  })

  await test.step('a mechanic', async () => {
    // Any entry that begins with a capital Cyrillic letter will do. The surname is read from the
    // box before saving closes the form, and is then expected in the other window.
    await choose(select(form, 'mechanic'), /^[А-Я]/)
    await field(form, 'conveyed').check()
    const [surname] = (await select(form, 'mechanic').inputValue()).split(' ')
    await button(form, 'Сохранить').click()
    await expect(form).toHaveCount(0)
    await alarm.click()
    await expect(select(dialog(other), 'mechanic')).toHaveValue(new RegExp(`^${surname}`))
  })

  await test.step('released', async () => {
    await dialog(other).getByLabel('Пассажиры освобождены').check()
    await button(dialog(other), 'Сохранить').click()
    // Back to the one alarm that stood there at the start.
    for (const window of [other, page]) await expect(window.locator('.alarm-bar .alarm-row')).toHaveCount(1)
    await expect(alarm).toHaveCount(0)
  })

  await test.step('closed', async () => {
    await cell(page, trouble, 'num').click()
    // The test has typed no time here: it is there once the passengers are marked as released.
    await expect(field(form, 'outtime')).toHaveValue(/T\d\d:\d\d$/)
    await form.getByLabel('Заявка закрыта').check()
    await button(form, 'Сохранить').click()
    for (const window of [other, page]) await expect(row(window, trouble)).toHaveCount(0)
    await tab(other, 'Выполненные').click()
    await expect(cell(other, trouble, 'enddat')).toHaveText(/\d\d:\d\d /)
  })

  await test.step('a complaint about that address', async () => {
    // The caller's window stayed open after hanging up, so the same number rings again.
    await button(caller, 'Позвонить').click()
    await button(callCard(page), 'Ответить').click()
    await callCard(page).getByTitle('Новая жалоба').click()
    await expect(field(form, 'phone_o')).toHaveValue(callerNumber)
    await pickLift(address)
    await choose(select(form, 'agtp'), 'По телефону')
    await field(form, 'agname').fill('Анна')
    await field(form, 'complaint').fill('Лифт застревает каждую неделю')
    await button(form, 'Добавить').click()
    await expect(page.locator('.complaint')).toContainText(address)
    await expect(page.locator('.complaint')).toContainText('Лифт застревает каждую неделю')
    await button(caller, 'Положить трубку').click()
  })

  await test.step('its answer', async () => {
    const [answer, measures] = [page.locator('#FormComplaintAnswer'), page.locator('#FormComplaintWorked')]
    await expect(answer.locator('.jodit-wysiwyg')).toBeVisible()
    await button(answer, 'Начало').click()
    await button(answer, 'Кор.работы').click()
    await field(measures, 'cor_1').fill('Замена замка двери')
    await button(measures, 'Готово').click()
    await button(answer, 'Записать').click()
    // Typed with a capital letter, the measure appears in the answer with a small one;
    // toContainText minds the case of a string.
    await expect(page.locator('.complaint-answer')).toContainText('замена замка двери')
    await button(page, 'Готово').click()
    await button(question(page), 'Да').click()
    await expect(page.locator('.status-badge')).toContainText('Жалоба закрыта')
  })

  await test.step('the problems report', async () => {
    // The closed request counts once, and the complaint about the same lift adds nothing.
    expect(await reportedRequests(address)).toBe(before + 1)
  })
})
