/*
 * Tests of the start page: which panels an account sees, how they cope with failing, empty and
 * late replies, and what clicking, filtering and dragging in them does. The small locators find a
 * panel by its element id, and its rows and reload button inside it. A test usually signs in,
 * waits until the panels have settled, then prepares a reply through door and triggers the request
 * that is to receive it. That order matters, because a reply prepared too early would go to the
 * first load. Request numbers passed to lastFields count from that first load.
 */
import type { Page } from '@playwright/test'
import { expect, holdReplies, signIn, test, unlock } from '../korvim.ts'
import { button, choose, dialog, lastFields, question } from '../locators.ts'

const panel = (page: Page, id: string) => page.locator(`#${id}`)
const rows = (page: Page, id: string) => panel(page, id).locator('tbody tr')
const reload = (page: Page, id: string) => button(panel(page, id), 'Обновить').click()
/**
 * The calendar is awaited first, since a page that has no panels yet has no busy ones either and
 * would pass the second check at once.
 */
const settled = async (page: Page) => {
  await expect(panel(page, 'req-calendar')).toBeAttached()
  await expect(page.locator('.list-panel[aria-busy=true]')).toHaveCount(0)
}
/**
 * Gives the ids in document order and leaves out panels that are attached but hidden, so comparing
 * with a list also checks the order of the panels.
 */
const shownPanels = (page: Page) =>
  page.locator('.portlets > .panel:visible').evaluateAll((panels) => panels.map(({ id }) => id))

test('an administrator sees all panels, and their rows lead to the records', async ({ page, door }) => {
  await signIn(page)
  await settled(page)
  expect(await shownPanels(page)).toHaveLength(11)
  // The fields arrive as strings and the nested sort model as flat keys with brackets. Index 0 is
  // the leading sort, so the deadline decides among tasks of equal priority.
  expect(await lastFields(door, 'system/tasks/list')).toEqual({
    startRow: '0',
    endRow: '30',
    pivotMode: 'false',
    list: 'main',
    'sortModel[0][sort]': 'desc',
    'sortModel[0][colId]': 'priority',
    'sortModel[1][sort]': 'asc',
    'sortModel[1][colId]': 'deadline',
  })

  // Panel id, the address its first row leads to, and something that appears there. The landmark
  // is needed because the address alone changes even if the target fails to draw.
  const targets = [
    ['DashboardMyTasks', /system\/tasks\/\d+$/, page.locator('.header .status-badge')],
    ['DashMeasMaintenance', /measuring\/\d+\?page=maintenance$/, page.locator('#list-maintenance.active')],
    ['DashUsersDocs', /users\/id\/\d+\?page=docs&doc=\d+$/, page.getByText('Допуск по электробезопасности')],
    ['DashEmergencyCalendar', /maintenance\/address/, page.locator('.fc')],
    ['DashMaintenanceRequests', /maintenance\/dispatcher/, dialog(page)],
  ] as const
  for (const [id, address, landmark] of targets) {
    await page.goto('/#/dashboard')
    await settled(page)
    await rows(page, id).first().click()
    await expect(page).toHaveURL(address)
    // The start page must be gone before the landmark is looked for, or something still standing
    // on it could be taken for the target.
    await expect(page.locator('.start-columns')).toHaveCount(0)
    await expect(landmark.first(), id).toBeVisible()
  }
})

test('what an engineer may not see is not there, and no dialog says so', async ({ page }) => {
  await signIn(page, 'engineer')
  await settled(page)
  expect(await shownPanels(page)).toEqual([
    'DashboardMyTasks',
    'DashboardNewsList',
    'DashReqPlanner',
    'req-calendar',
    'DashboardMyTime',
    'DashMeasMaintenance',
    'DashMeasVerif',
  ])
  await expect(page.locator('.counter-tile')).toHaveCount(5)
  // Settling comes first, so a dialog about a refused panel would have had its chance to open by
  // now.
  await expect(question(page)).toHaveCount(0)
})

test('failing panels leave the others, and one dialog speaks for them', async ({ page, door }) => {
  const failing = [
    'system/tasks/list',
    'maintenance/complaints/list',
    'system/news/list',
    'registers/myTime/list',
  ]
  // Prepared before signing in, so that the first load of these lists fails.
  for (const path of failing)
    await door.reply({ path, status: 500, body: { title: 'Сбой', mess: 'База недоступна' } })
  await signIn(page)
  await settled(page)
  // A single click must clear the page of dialogs. Had each of the four failures queued its own,
  // the check for none further down would find the next one.
  await button(question(page), 'ОК').click()
  // The failure was prepared for one request, so the retry gets the real news and the panel fills.
  await button(panel(page, 'DashboardNewsList'), 'Повторить').click()
  await expect(rows(page, 'DashboardNewsList').first()).toBeVisible()
  await expect(question(page)).toHaveCount(0)
  // A failed task list takes its panel away and failed complaints take their counter away, while
  // the news panel stayed to offer a retry. The counter of requests, whose list did not fail, is
  // the control.
  await expect(page.locator('#DashboardMyTasks, #maintenance_complaints')).toHaveCount(0)
  await expect(page.locator('#maintenance_request')).toBeVisible()
})

test('panels that could not be read again after the lock screen keep their rows', async ({ page, door }) => {
  const panels = [
    ['DashboardMyTasks', 'system/tasks/list'],
    ['DashMaintenanceRequests', 'maintenance/requests/list'],
  ] as const
  await signIn(page)
  await settled(page)
  // Passed as a string, the code is evaluated in the page, where these globals live, and
  // TypeScript doesn't check their names.
  await page.evaluate('GConf.ConfBack = true; ZURizi.funcs.lock()')
  // Two failures for each list: the first meets the reading after the unlock, the second the click
  // on retry. They are prepared while the page is locked, so nothing else uses them up.
  for (const [, path] of panels) await door.reply({ path, status: 500, body: {}, times: 2 })
  await unlock(page)
  for (const [id, path] of panels) {
    await button(panel(page, id), 'Повторить').click()
    // Request 1 is the first load, 2 the one after the unlock and 3 the retry. Waiting for the
    // third makes sure that the message is looked for after the retry was sent.
    await lastFields(door, path, 3)
    // The wording says that updating failed, because old rows are still there. A panel without
    // rows speaks of loading instead, as the next test shows.
    await expect(panel(page, id).getByRole('alert')).toContainText('Не удалось обновить список')
    await expect(rows(page, id).first()).toBeVisible()
  }
})

test('reloaded without records, each panel goes its own way', async ({ page, door }) => {
  await signIn(page)
  await settled(page)
  // The third entry is what an empty reply does to the panel: removed takes it out of the
  // document, hidden keeps it attached but unseen, shown leaves it standing without rows.
  const emptied = [
    ['DashboardMyTasks', 'system/tasks/list', 'removed'],
    ['DashboardNewsList', 'system/news/list', 'removed'],
    ['DashDispatcherCalendar', 'dashboard/maintenance/dispatcherCalendar', 'removed'],
    ['DashEmergencyCalendar', 'dashboard/maintenance/emergencyCalendar', 'removed'],
    ['DashMeasMaintenance', 'laboratory/measuring/maintenance/dashboard', 'hidden'],
    ['DashMeasVerif', 'dashboard/data/measverif', 'hidden'],
    ['DashUsersDocs', 'system/users/docs/list', 'shown'],
    ['DashboardMyTime', 'registers/myTime/list', 'shown'],
    ['DashMaintenanceRequests', 'maintenance/requests/list', 'shown'],
  ] as const
  await door.reply({ path: 'maintenance/complaints/list', body: {} })
  for (const [id, path, state] of emptied) {
    await door.reply({ path, body: { records: 0 } })
    await reload(page, id)
    await expect(rows(page, id), id).toHaveCount(0)
    // Counting tells removed from hidden. The visibility check below can't, since Playwright also
    // counts a missing element as not visible.
    await expect(panel(page, id), id).toHaveCount(state === 'removed' ? 0 : 1)
    await expect(panel(page, id), id).toBeVisible({ visible: state === 'shown' })
  }
  await expect(page.locator('#maintenance_request')).toHaveCount(0)
  // The complaints reply had no record count at all, which reads as 0 and keeps the counter. The
  // counter of requests, by contrast, goes away with its last record.
  await expect(page.locator('#maintenance_complaints .counter-value')).toHaveText('0')
  // The list is empty by now, so this failure has no rows to fall back on and the panel says that
  // loading failed.
  await door.reply({ path: 'maintenance/requests/list', status: 500, body: {} })
  await reload(page, 'DashMaintenanceRequests')
  await expect(panel(page, 'DashMaintenanceRequests')).toContainText('Не удалось загрузить список')
})

test('crews stand under their own dates, and trapped passengers stand out', async ({ page, door }) => {
  // The crews differ on purpose. The first has an empty list on 6 March, the second has no entry
  // at all for 5 March, and the two cases are drawn differently.
  await door.reply({
    path: 'dashboard/maintenance/emergencyCalendar',
    body: [
      { id: 1, title: 'Север', foreman: 'Орлов', data: { '2025-03-05': ['Белов'], '2025-03-06': [] } },
      { id: 2, title: 'Юг', foreman: 'Зайцев', data: { '2025-03-06': ['Котов'] } },
    ],
  })
  // Shared by both requests below. The markup in the complaint has to come out as plain text.
  const request = {
    begindat: '2025-03-05 09:07:00',
    address_txt: 'Лесная, 1',
    complaint: '<b>Стоит</b>',
    typecomplaint: 1,
  }
  await door.reply({
    path: 'maintenance/requests/list',
    body: {
      records: 2,
      rows: [
        { ...request, id: 2, front_txt: '3' },
        { ...request, id: 1, outtime: '09:30' },
      ],
    },
    times: 0,
  })
  await signIn(page)
  // A list of texts fixes the number and order of the cells as well. The columns are the dates of
  // both crews together; an empty list gives two dashes and a missing date an empty cell.
  await expect(panel(page, 'DashEmergencyCalendar').locator('th, td')).toHaveText([
    ...['Группа', '05 Март', '06 Март'],
    ...['Север', 'Белов', '- -'],
    ...['Юг', '', 'Котов'],
  ])
  await expect(rows(page, 'DashMaintenanceRequests')).toHaveCount(2)
  await expect(rows(page, 'DashMaintenanceRequests').locator('.text-danger')).toHaveText([
    '05.03.2025 09:07: Лесная, 1, п.3 - <b>Стоит</b>',
  ])
})

test('a day of the calendar opens its plan; only the latest reply counts', async ({ page, door }) => {
  const path = 'dashboard/data/reqplan'
  await signIn(page)
  await settled(page)
  const [plan, calendar] = [panel(page, 'DashReqPlanner'), panel(page, 'req-calendar')]
  await expect(plan.getByRole('heading')).toHaveText('План на сегодня')
  // The plan for today is asked for without a date. A date is sent once a day has been clicked.
  expect(await lastFields(door, path)).toEqual({})

  await door.reply({ path, body: { count: 1, res: [{ id: 1, address: 'Запоздавший', st: 3 }] } })
  // Holds back one reply, the one to the first clicked day, which carries the late row. The next
  // request passes freely and so overtakes it.
  const arrive = await holdReplies(page, path, { times: 1 })
  await calendar.locator('.orange').first().click()
  // Request 2 must have gone out before the second day is clicked, or the hold could catch the
  // wrong reply.
  await lastFields(door, path, 2)
  // The rows of the former day are cleared as soon as another is asked for, not when its reply
  // comes.
  await expect(rows(page, 'DashReqPlanner')).toHaveCount(0)
  const day = calendar.locator('.orange').last()
  await day.click()
  await expect(plan.getByRole('heading')).toBeInViewport()
  expect(await lastFields(door, path, 3)).toEqual({ date: await day.getAttribute('data-date') })
  // One text in the list means exactly one pressed day, so the first click must have lost its
  // mark.
  await expect(calendar.locator('[aria-pressed=true]')).toHaveText([(await day.textContent()) ?? ''])
  // The number in the day's cell is its count of plans. Taking the expected count from there keeps
  // the test independent of the sample dates.
  await expect(rows(page, 'DashReqPlanner')).toHaveCount(Number(await day.locator('b').textContent()))
  // The reply to the first day lands now, after that of the second, and has to be dropped.
  await arrive()
  await expect(plan).not.toContainText('Запоздавший')

  await button(plan, 'Выбрать дату').click()
  await question(page).getByLabel('Дата').fill('2001-03-05')
  await button(page, 'Смотреть').click()
  await expect(plan.getByRole('heading')).toHaveText('План на 05.03.2001')
  await expect(plan).toContainText('Планов нет')
})

test('the calendar follows its month and filters, and sums the month up', async ({ page, door }) => {
  const path = 'dashboard/data/reqCalendar'
  await signIn(page)
  await settled(page)
  const calendar = panel(page, 'req-calendar')
  await choose(calendar.getByRole('combobox', { name: 'Сотрудник' }), /Соколов/, 'Соколов')
  await choose(calendar.getByRole('combobox', { name: 'Состояние' }), 'Исполнено')
  // The first load and the two filters make three requests. The reply for March is prepared after
  // the third, or a filter's request would take it.
  await lastFields(door, path, 3)
  const vacations = [{ id: 2, name: 'Соколов И.', from: '2025-03-03', to: '2025-03-16' }]
  await door.reply({
    path,
    body: { dates: [], sip: 2, count: 0, notAllocated: 4, notPlanned: 0, cv: 1, vacations },
  })
  await calendar.getByTitle('Выбрать месяц').click()
  await question(page).getByLabel('Месяц', { exact: true }).fill('2025-03')
  await button(page, 'Смотреть').click()
  // The fourth request carries the new month together with both filters, so changing the month
  // must not reset them.
  expect(await lastFields(door, path, 4)).toEqual({ data: '2025-03', uid: '2', filter: '3' })
  await expect(calendar.getByRole('heading')).toHaveText('Март 2025')
  // A count of 0 still gets its link, yet notPlanned, also 0, gets none. The unallocated link asks
  // for sip=null, not for the person in the reply.
  await expect(calendar.getByRole('link')).toHaveText(['В плане или работе: 0', 'Не распределено: 4'])
  expect(
    await calendar.getByRole('link').evaluateAll((links) => links.map((link) => link.getAttribute('href'))),
  ).toEqual([
    '#/laboratory/tasks?action=filter&mtn=2025-03&sip=2',
    '#/laboratory/tasks?action=filter&sip=null&mtn=2025-03',
  ])

  await button(calendar, 'Отпусков: 1').click()
  await question(page).getByRole('link', { name: 'Соколов И. с 03.03.2025 по 16.03.2025' }).click()
  await expect(page).toHaveURL(/users\/id\/2$/)
  // Following a link inside the dialog must close it too, or it would cover the page it led to.
  await expect(question(page)).toHaveCount(0)
})

test('working time is entered from the start page; unreadable files are no files', async ({ page, door }) => {
  // The files text is cut off and can't be parsed as JSON. The panel must still draw its row, and
  // the dialog must treat it as a device without files.
  await door.reply({
    path: 'dashboard/data/measverif',
    body: { count: 1, res: [{ id: 1, invn: '001', title: 'Рулетка', files: '[{' }] },
  })
  await signIn(page, 'engineer')
  await settled(page)
  await button(panel(page, 'DashboardMyTime'), 'Новая задача').click()
  await dialog(page).getByLabel('Краткое описание').fill('Осмотр шахты')
  await dialog(page).locator('[type=submit]').click()
  await expect(panel(page, 'DashboardMyTime')).toContainText('Осмотр шахты')

  // Opening the new entry from its row shows that it was stored, not merely drawn.
  await rows(page, 'DashboardMyTime').filter({ hasText: 'Осмотр шахты' }).locator('[title]').first().click()
  await expect(dialog(page).getByLabel('Краткое описание')).toHaveValue('Осмотр шахты')
  await page.keyboard.press('Escape')

  // The number 001 is shown with a prefix, and a device without a date of verification says so in
  // the last cell.
  await expect(rows(page, 'DashMeasVerif').locator('td')).toHaveText(['СИ-001', 'Рулетка', 'Без поверки'])
  await rows(page, 'DashMeasVerif').click()
  await expect(dialog(page)).toContainText('Файлы пока отсутствуют')
  await expect(dialog(page).getByRole('link')).toHaveCount(0)
})

test('a panel is dragged into the other column and goes on working', async ({ page, door }) => {
  await signIn(page)
  await settled(page)
  await panel(page, 'DashboardMyTime').hover({ position: { x: 220, y: 20 } })
  // Both columns must have become sortable before the mouse button goes down, or the press would
  // not start a drag.
  await expect(page.locator('.is-sortable')).toHaveCount(2)
  await page.mouse.down()
  const { x, y } = (await panel(page, 'DashboardMyTasks').boundingBox())!
  // Eight steps send a series of mouse moves instead of one jump, as a real drag does.
  await page.mouse.move(x + 60, y + 20, { steps: 8 })
  // Checked with the button still down: the panel changes columns during the drag, not on release.
  await expect(page.locator('.portlets:first-child > #DashboardMyTime')).toBeAttached()
  await page.mouse.up()
  // Moving the element must not cost it its handlers, so its reload button has to send a second
  // request.
  await reload(page, 'DashboardMyTime')
  await lastFields(door, 'registers/myTime/list', 2)
})
