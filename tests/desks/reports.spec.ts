/*
 * Runs the reports desk as the admin and compares three things: the state of the form, the fields
 * recorded by the door, and the name of the downloaded file. A report's button opens a dialog, and
 * «Сформировать» there sends the order. The door can queue a reply or push a message, which lets a
 * test play a failed job or an unavailable server. The last test works on the chart's parameters,
 * which sit on the page and not in a dialog.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, question, toast } from '../locators.ts'
import { field, select } from './desk.ts'

async function openReport(page: Page, name: string) {
  await signIn(page, 'admin', '/maintenance/reports')
  await page.getByRole('button', { name }).click()
  return dialog(page)
}

async function order(page: Page) {
  // Waiting starts before the click, because a file that comes at once would otherwise be missed.
  const file = page.waitForEvent('download')
  await button(dialog(page), 'Сформировать').click()
  return (await file).suggestedFilename()
}

test("a report's job ends in a download, and its error stays in red", async ({ page, door }) => {
  const form = await openReport(page, 'График ТО')
  await choose(select(form, 'periodType'), 'месяц')
  // The period changes its format with the choices around it: a month such as 2026-02 here, then a
  // bare year such as 2026 once the plan is for the customer.
  await expect(field(form, 'period')).toHaveValue(/^\d{4}-\d\d$/)
  await choose(select(form, 'planeFor'), 'Заказчика')
  await expect(field(form, 'period')).toHaveValue(/^\d{4}$/)
  await button(form, 'Добавить фильтр').click()
  await page.getByRole('menuitem', { name: 'Прораб' }).click()
  await choose(select(form, 'foreman'), /[а-я]/)
  expect(await order(page)).toBe('Отчет График ТО.xlsx')
  expect(await lastFields(door, 'maintenance/reports/planeTR')).toMatchObject({
    periodType: '12',
    foreman: expect.stringMatching(/^[1-9]/),
  })

  await button(form, 'Убрать фильтр: Прораб').click()
  // This reply holds a job id and no file, so the outcome arrives later through the push for job
  // 7.
  await door.reply({ path: 'maintenance/reports/planeTR', body: { id: 7 } })
  await button(form, 'Сформировать').click()
  // A removed filter may be sent empty or left out, and both pass.
  expect((await lastFields(door, 'maintenance/reports/planeTR', 2)).foreman ?? '').toBe('')
  await door.push({ cmd: 'MaintenanceReport_7', id: 7, error: 1, title: 'Не вышло', mess: 'Нет шаблона' })
  await expect(toast(page, 'Нет шаблона').locator('.alert-danger')).toContainText('Не вышло')
})

test('a file that is ready comes at once, after a failure too; owners have no contract', async ({
  page,
  door,
}) => {
  const form = await openReport(page, 'Сводный отчет')
  await door.reply({ path: 'maintenance/reports/consolidated', status: 504, body: '' })
  await button(form, 'Сформировать').click()
  await expect(question(page)).toContainText('Сервер сейчас недоступен')
  await page.keyboard.press('Escape')
  expect(await order(page)).toBe('Сводный отчет.xlsx')
  await choose(select(form, 'ctype'), 'Владельца')
  await expect(select(form, 'contract')).toBeHidden()
  await select(form, 'client').click()
  const asked = await lastFields(door, 'customers/helper')
  expect(Object.keys(asked).filter((name) => name.startsWith('d['))).toEqual(['d[input]', 'd[tp_ow]'])
})

test('the chart is asked for by its parameters', async ({ page, door }) => {
  await signIn(page, 'admin', '/maintenance/reports')
  await choose(select(page.locator('#ReportStatParams'), 'grp'), 'Столбцы')
  await expect(button(page, 'Скрыть все ряды')).toBeVisible()
  // Comparing the whole list also proves that the chart was requested once.
  expect((await door.requests('maintenance/reports/stat/svod')).map(({ fields }) => fields)).toEqual([
    { tp: 'requests', chart: 'total', grp: 'bar', period: expect.stringMatching(/^\d{4}-\d\d$/) },
  ])
})
