/*
 * Tests of the counters above the panels, both fed by the reply to one path. The first gives them
 * full data, the second refuses them, and times: 0 keeps the prepared reply in force for repeated
 * requests.
 */
import { expect, signIn, test } from '../korvim.ts'
import { lastFields } from '../locators.ts'
import { refuseToStore } from '../surroundings.ts'

test('the start page counts and shows the message of the account, with a full storage too', async ({
  page,
  door,
}) => {
  // An init script runs before the page's own scripts, so storing is refused from the very start.
  await page.addInitScript(refuseToStore, 'dash')
  await door.reply({
    path: 'dashboard/data/indicators',
    body: {
      today: 5,
      month: 112,
      for_sign: 3,
      weather: { temp: 21, hum: 40, dd: 'Твери', wmain: 'clear' },
      dashboard_message: '<b>Оплатите</b> счёт',
    },
    times: 0,
  })
  await signIn(page)
  await expect(page.locator('#indicators_today')).toHaveText('5 / 112')
  await expect(page.locator('#indicators_wi')).toHaveAttribute('title', 'Ясно')
  await expect(page.locator('#indicators_weather')).toContainText('21°C, 40%')
  await expect(page.locator('#indicators_weather')).toContainText('Погода в Твери')
  // The message must appear with its tags as text, not as bold type.
  await expect(page.locator('#DashSysMess')).toHaveText('<b>Оплатите</b> счёт')
})

test('who may not see the counters has a page without them, and no dialog', async ({ page, door }) => {
  const path = 'dashboard/data/indicators'
  await door.reply({ path, status: 403, body: { title: 'Нет доступа' }, times: 0 })
  await signIn(page, 'engineer')
  // The start page sends the first request and the frame another one half a second later. By then a dialog would be
  // open.
  await lastFields(door, path, 2)
  // The heading proves that the page was drawn. On a blank page the two absences below would pass
  // as well.
  await expect(page.getByRole('heading', { name: 'Главная панель' })).toBeVisible()
  await expect(page.locator('.counter-tile')).toHaveCount(0)
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
})
