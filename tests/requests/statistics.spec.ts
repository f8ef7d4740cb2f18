/*
 * Checks the chart panels of the statistics page: which period and filters a panel sends, which of
 * two replies it draws, and how panels are added and a month's salaries downloaded. A changed
 * period or filter sends one more request, so the tests address requests by their running number.
 * The clock is fixed where the default month is compared.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, question } from '../locators.ts'

const problems = 'laboratory/statistics/problemsStat'

const pick = (page: Page, entry: string | RegExp) =>
  page.getByRole('option', { name: entry }).filter({ visible: true }).first().click()

test('a panel asks for its period and its chips, and a contract leaves with its customer', async ({
  page,
  door,
}) => {
  // Months count from 0 here, so this is 4 March 2024 and the default period is the month before,
  // 2024-02. The clock has to be set before the page is loaded.
  await page.clock.setFixedTime(new Date(2024, 2, 4, 12))
  await signIn(page, 'admin', '/laboratory/statistics')
  const panel = page.locator('#problemsStat')
  const filter = question(page).getByRole('combobox', { name: 'Фильтр' })
  expect(await lastFields(door, problems)).toEqual({ date: '2024-02' })

  await button(panel, 'Добавить').click()
  await button(question(page), 'Добавить').click()
  await expect(question(page)).toContainText('Выберите фильтр и его значение')
  await filter.click()
  // A contract is offered only once the panel has a customer.
  await expect(page.getByRole('option', { name: 'Договор' })).toHaveCount(0)
  await door.reply({ path: 'laboratory/requests/helper', body: { items: [{ id: 1, title: 'ТСЖ' }] } })
  await pick(page, 'Заказчик')
  await pick(page, 'ТСЖ')
  await button(question(page), 'Добавить').click()
  await expect(panel.locator('.chart-chip')).toHaveText('Заказчик: ТСЖ')

  await button(panel, 'Добавить').click()
  await choose(filter, 'Договор')
  await pick(page, /\d/)
  await button(question(page), 'Добавить').click()
  // Request 1 came from opening the page, 2 from the customer, 3 from the contract. Removing the
  // customer takes the contract with it, as toEqual allows no other field.
  expect(await lastFields(door, problems, 3)).toEqual({ date: '2024-02', cid: '1', aid: '1' })
  await button(panel, 'Убрать фильтр Заказчик').click()
  expect(await lastFields(door, problems, 4)).toEqual({ date: '2024-02' })

  await button(panel, 'Февраль 2024').click()
  await question(page).getByRole('radio', { name: 'Период' }).check()
  // Only the end is filled in: the start is already the first day of the shown month, which gives
  // 2024-02-01 - 2024-03-05.
  await question(page).getByLabel('По:').fill('2024-03-05')
  await button(question(page), 'Показать').click()
  await expect(button(panel, 'с 01.02.2024 по 05.03.2024')).toBeVisible()
  expect(await lastFields(door, problems, 5)).toEqual({ date: '2024-02-01 - 2024-03-05' })
})

test('only the latest request draws, tips are text, and the chart fills a maximised panel', async ({
  page,
  door,
}) => {
  for (const name of ['Ранний', '<b>Поздний</b>']) {
    const data = [{ name, value: 23, text: '<img src=x>' }]
    await door.reply({ path: problems, body: { date: '2024-02', data } })
  }
  // Just the first reply is held. The second goes through at once, and arrive() then brings the
  // early one in last, where it must be ignored. Waiting for each request keeps the queued replies
  // in order.
  const arrive = await holdReplies(page, problems, { times: 1 })
  await signIn(page, 'admin', '/laboratory/statistics')
  const panel = page.locator('#problemsStat')
  await lastFields(door, problems)
  await panel.dispatchEvent('changeData')
  await lastFields(door, problems, 2)
  await arrive()
  const chart = panel.locator('canvas')
  const hoverSlice = async () => {
    const { width, height } = (await chart.boundingBox())!
    // Moving away first makes each attempt a fresh hover. The chart may not be drawn yet, so the
    // whole step is repeated, with 500 ms for the text.
    await page.mouse.move(0, 0)
    await chart.hover({ position: { x: width * 0.45, y: height / 2 + 20 } })
  }
  await expect(async () => {
    await hoverSlice()
    await expect(panel.locator('.chart-tip')).toHaveText(/23 лифта \(100%\)\s*<b>Поздний<\/b><img src=x>/, {
      timeout: 500,
    })
  }).toPass()

  await button(panel, 'Во весь экран').click()
  await expect.poll(async () => (await chart.boundingBox())!.height).toBeGreaterThan(500)
})

test('panels are added in front, and the salaries of a month are downloaded', async ({ page }) => {
  // In January the month before lies in the previous year, so the file is named 2023-12.
  await page.clock.setFixedTime(new Date(2024, 0, 14, 12))
  await signIn(page, 'admin', '/laboratory/statistics')
  await button(page.locator('.page-actions'), 'Добавить').click()
  await button(dialog(page), 'Ход работ').click()
  await expect(page.locator('.chart-panel').first()).toHaveId(/^workProgress_\d+$/)
  await expect(page.locator('.chart-panel canvas')).toHaveCount(4)

  await button(page, 'Расчет ЗП').click()
  const saving = page.waitForEvent('download')
  await button(dialog(page), 'Рассчитать').click()
  expect((await saving).suggestedFilename()).toBe('Расчет ЗП 2023-12.xlsx')
})
