/*
 * Changes rights on the access page of user 2 as the administrator and compares the inputs with
 * the POSTs that `door` recorded. Inputs are found by exact name, and the saves are boiled down to
 * short strings so that their order can be compared as one list. Routes hold saves back where
 * changes have to overlap with them, and queued replies play the refusals.
 */
import type { Page } from '@playwright/test'
import { type Door, expect, signIn, test } from '../korvim.ts'
import { button, open, question } from '../locators.ts'

const absences = 'system/users/vacation/list'
const blackList = 'system/ats/blacklist'

const box = (page: Page, name: string) => page.locator(`#AccessList [name="${name}"]`)
const settled = (page: Page) => expect(page.locator('.rights .fa-spinner')).toHaveCount(0)

/**
 * A field that was not sent joins as an empty string, and trim() removes the space it leaves at
 * the end: a save of 5 without `rx` reads `system/users/vacation/list 5`.
 */
const saves = async (door: Door) =>
  (await door.requests('system/users/access'))
    .filter(({ method }) => method === 'POST')
    .map(({ fields }) => [fields.method, fields.access, fields.rx].join(' ').trim())

test('every change is saved in its turn, and holds at once for the employee', async ({
  page,
  door,
  secondPage: engineer,
}) => {
  await signIn(engineer, 'engineer', '/system/my')
  const editLink = engineer.getByRole('link', { name: 'Редактировать' })
  await expect(editLink).toHaveClass(/nonUAccess/)

  await signIn(page, 'admin', '/system/users/access/u/2')
  await expect(page.locator('#username')).toHaveText('Сотрудник: Соколов Илья')
  // No save goes on before the last box of the first batch is ticked, so the changes below pile up
  // and the page itself has to keep their order.
  await page.route('**/api/system/users/access', async (route) => {
    await box(page, `acc-rx-${blackList}`).and(page.locator(':checked')).waitFor()
    await route.continue()
  })
  await box(page, absences).uncheck()
  await expect(box(page, absences).locator('..')).toHaveClass(/is-granted/)
  await box(page, absences).check()
  await box(page, `access-${absences}`).nth(1).check()
  await box(page, 'system/users/edit').check()
  await box(page, `acc-rx-${blackList}`).check()
  await settled(page)
  // The handler waits for a box that is unticked below, so left in place it could leave the next
  // saves hanging.
  await page.unrouteAll()
  await expect(box(page, blackList)).not.toBeChecked()
  await box(page, blackList).check()
  await box(page, `acc-rx-${blackList}`).uncheck()
  await settled(page)

  expect(await saves(door)).toEqual([
    `${absences} -1`,
    `${absences} 5`,
    `${absences} 2`,
    'system/users/edit 0',
    `${blackList} 0 add`,
    `${blackList} 1`,
    `${blackList} -1 add`,
  ])
  await expect(box(page, blackList)).toBeChecked()
  // The engineer's page has not been reloaded since the first check, so the change reached it
  // while it was open.
  await expect(editLink).not.toHaveClass(/nonUAccess/)
})

test('a branch opens with the click, and a page that is opened again waits for the saves of the last visit', async ({
  page,
}) => {
  await signIn(page, 'admin', '/system/users/access/u/2')
  const held = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/access'),
  )
  // The save stays on its way at least until the next `accesslist` response.
  await page.route('**/api/system/users/access', async (route) => {
    await page.waitForResponse('**/accesslist')
    await route.continue()
  })
  await box(page, 'customers/sbis').check()
  await held
  await expect(box(page, 'customers/sbis/changeEdo')).toBeVisible()
  await open(page, '/system')
  // With the old list gone, the box found below belongs to the second visit and is not the one
  // that was clicked.
  await expect(page.locator('#AccessList')).toHaveCount(0)
  await open(page, '/system/users/access/u/2')
  await expect(box(page, 'customers/sbis')).toBeChecked()
})

test('after a refusal the inputs show what the server has', async ({ page, door }) => {
  await signIn(page, 'admin', '/system/users/access/u/2')
  await expect(box(page, absences)).toBeChecked()
  await door.reply({ path: 'system/users/access', body: { error: 1, mess: 'Нельзя' } })
  await box(page, absences).click()
  await button(question(page), 'ОК').click()
  await expect(box(page, absences)).toBeChecked()
  await expect(page.getByRole('img', { name: 'Не сохранено' })).toBeVisible()
  // The queued refusal is used up, so the same click now reaches the server and holds.
  await box(page, absences).click()
  await settled(page)
  await expect(box(page, absences)).not.toBeChecked()

  const fullAccess = page.getByRole('switch', { name: 'Полный доступ' })
  await fullAccess.click()
  await expect(page.locator('#username')).toContainText('(полный доступ)')
  await door.reply({ path: 'system/users/admin', status: 500 })
  await fullAccess.click()
  await button(question(page), 'ОК').click()
  await expect(fullAccess).toBeChecked()
})
