/*
 * Tests two calendars: the duties of emergency groups and the shifts of dispatchers. Entries are
 * dragged with real mouse movements from cards onto days, or between days, and the test then
 * checks both the request and the calendar. The clock stands still in March 2024, on which the
 * `day` helper relies; one test goes back to the present date.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, choose, dialog, lastFields, question, row } from '../locators.ts'
import { field, tab } from './desk.ts'

// Mouse coordinates count from the edge of the window, so it is made tall enough to hold the cards
// and the calendar together.
test.use({ viewport: { width: 1280, height: 1200 } })

const day = (page: Page, date: string) => page.locator(`[data-date="2024-03-${date}"]:visible`)

async function drag(page: Page, what: Locator, to: Locator) {
  await what.hover()
  await page.mouse.down()
  // `hover` has scrolled the card into view by now, so the box is measured afterwards. The target
  // itself is not scrolled to and must be in the window.
  const { x, y, width, height } = (await to.boundingBox())!
  // Moves in eight steps, since a drag is recognised by movement and one jump might not count as
  // such.
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 8 })
  await page.mouse.up()
}

// Months count from 0, so this is 12 March 2024, 10:00 local time.
test.beforeEach(({ page }) => page.clock.setFixedTime(new Date(2024, 2, 12, 10)))

test('a duty is added, moved and removed; what the server refuses is not shown', async ({ page, door }) => {
  const path = 'maintenance/emergency/record'
  await signIn(page, 'admin', '/maintenance/address?action=calendarEmergency&id=2')
  await expect(page.locator('#external-events')).toContainText('Группа: Аварийная служба «Юг»')
  const mechanic = page.locator('.duty-badge').first()
  const duties = page.locator('#emergencyCalendar .fc-event-draggable')

  await drag(page, mechanic, day(page, '04'))
  expect(await lastFields(door, path)).toMatchObject({ action: 'add', eid: '2', dat: '2024-03-04' })
  await drag(page, duties, day(page, '05'))
  // A moved duty is sent as local midnight in UTC, unlike the plain date of a new one: at UTC+3 it
  // is 2024-03-04T21:00:00.000Z.
  expect(await lastFields(door, path, 2)).toMatchObject({
    action: 'edit',
    dat: new Date(2024, 2, 5).toISOString(),
  })

  // Moving a duty and adding one are both refused, and neither may leave an entry on the 7th.
  for (const dragged of [duties, mechanic]) {
    await door.reply({ path, body: { error: 1, mess: 'Занято' } })
    await drag(page, dragged, day(page, '07'))
    await expect(page.getByText('Занято')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(day(page, '07').locator('.fc-event')).toHaveCount(0)
  }
  await day(page, '05').locator('.fc-event').click()
  await button(page, 'Удалить').click()
  await expect(duties).toHaveCount(0)

  // The way without a mouse. The day lies outside the weeks shown for March, so the calendar has
  // to turn to April to show the duty.
  await mechanic.press('Enter')
  await question(page).getByLabel('День').fill('2024-04-20')
  await page.keyboard.press('Enter')
  await expect(page.locator('[data-date="2024-04-20"] .fc-event-draggable')).toHaveCount(1)

  await button(page, 'Добавить группу').click()
  await field(dialog(page), 'sname').fill('Запад')
  await button(dialog(page), 'Добавить').click()
  await row(page, 'Запад').click()
  await expect(page.locator('#external-events')).toContainText('Группа: Запад')

  await row(page, 'Запад').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Редактировать группу' }).click()
  await expect(field(dialog(page), 'sname')).toHaveValue('Запад')
})

test('a shift is sent with its length', async ({ page, door }) => {
  await signIn(page, 'admin', '/maintenance/address')
  await tab(page, 'Смены диспетчеров').click()
  await page.getByLabel('12 часов').check()
  await page.getByLabel('Подмена').check()
  await choose(page.getByLabel('Диспетчер'), 'Орлов М.И.')
  await drag(page, page.locator('.duty-card').first(), day(page, '04'))
  await expect(day(page, '04')).toContainText('(12 ч, подмена)')
  await expect(day(page, '04').locator('.fc-event')).toHaveAttribute('style', /linear-gradient/)
  expect(await door.requests('maintenance/dispatcherCalendar')).toHaveLength(5)
})

test('the page stays where it is when a shift is dropped', async ({ page }) => {
  await page.clock.setFixedTime(new Date())
  await page.setViewportSize({ width: 1280, height: 900 })
  await signIn(page, 'admin', '/maintenance/address')
  await tab(page, 'Смены диспетчеров').click()
  await page.locator('.fc-event').first().waitFor()
  // `scrollY` must still be 100 after the drop, so the window is low enough for the page to
  // scroll.
  await page.evaluate(() => scrollTo(0, 100))
  await drag(page, page.locator('.duty-card', { hasText: 'Орлов М.И.' }), page.locator('.fc-day').nth(20))
  await expect(page.locator('.fc-event', { hasText: 'Орлов М.И. (24 ч)' })).toBeVisible()
  expect(await page.evaluate(() => scrollY)).toBe(100)
})

test('without the sub-rights the shifts can only be read', async ({ page, door }) => {
  for (const method of ['maintenance/address/list', 'maintenance/dispatcherCalendar'])
    await door.grant({ method, access: 0 })
  // Two replies for one path are used in turn: first the dispatchers, then the shifts.
  await door.reply({ path: 'maintenance/dispatcherCalendar', body: { users: [{ id: 5, short: 'Орлова' }] } })
  await door.reply({
    path: 'maintenance/dispatcherCalendar',
    body: [{ id: 1, title: 'Орлова', start: '2024-03-04' }],
  })
  await signIn(page, 'engineer', '/maintenance/address')
  await tab(page, 'Смены диспетчеров').click()
  await page.locator('.fc-event').click()
  // The three locators are joined, so a single card, movable shift or delete button would fail the
  // test.
  await expect(page.locator('.duty-card, .fc-event-draggable').or(button(page, 'Удалить'))).toHaveCount(0)
})
