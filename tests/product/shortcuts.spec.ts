/*
 * Checks that the ways into a record or list lead where they should: the search, the tiles and
 * badges, and the card of an incoming call. The tests mostly start from `/404`, so that what they
 * find afterwards can't have been there before. `expectRecord` is the common check of arrival for
 * the search and the card.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, connected, dialog, open, question, row } from '../locators.ts'

async function expectRecord(page: Page, address: string, name: string | RegExp) {
  await expect(page).toHaveURL(`/${address}`)
  await expect(page.locator('.page-content .header')).toContainText(name)
  // A page can show the right heading and still raise a message, which counts as a failure here.
  await expect(question(page)).toHaveCount(0)
}

test('a hit of each group of the search opens its record', async ({ page }) => {
  const hits = [
    ['Адреса', 'Днепропетровская', 'Днепропетровская'],
    ['Контрагенты', 'Управдом Север', 'Управдом Север'],
    ['Договоры', 'ИЛ-101', 'ИЛ-101'],
    ['Сотрудники', 'Орлова', 'Орлова'],
    ['Средства измерения', 'Мегаомметр', 'Мегаомметр'],
    ['Протоколы', '101945', '101945'],
  ] as const
  await signIn(page, 'admin', '/404')
  for (const [group, typed, heading] of hits) {
    await page.locator('.morphsearch-input').click()
    await page.locator('.morphsearch-input').fill(typed)
    const found = page.locator('#morphsearch section', { has: page.getByRole('heading', { name: group }) })
    const hit = found.getByRole('link', { name: typed }).first()
    // The address is read before the click, while the hit is still on the page to be asked.
    const address = await hit.getAttribute('href')
    await hit.click()
    await expectRecord(page, address!, heading)
  }
})

test('every tile of the start page and every menu entry with a badge opens its list', async ({ page }) => {
  test.slow()
  await signIn(page, 'admin', '/dashboard')
  for (const tile of ['#indicators_forSign', '#maintenance_plane_request'])
    await expect(page.locator(tile)).toBeVisible()
  const addresses = await page
    .locator('.counter-tile[href], .nav-sidebar a[href^="#/"]:has(.menu-badge)')
    .evaluateAll((links: HTMLAnchorElement[]) => links.map(({ hash }) => hash.slice(1)))
  // A tile and a menu entry may share an address, so the set opens each one once.
  for (const address of new Set(addresses)) {
    await open(page, '/404')
    // The old rows must be gone first; otherwise the check below could pass on the rows of the
    // previous list.
    await expect(row(page, 0)).toHaveCount(0)
    await open(page, address)
    await expect(row(page, 0).first(), address).toContainText(/\S/)
    await expect(question(page), address).toHaveCount(0)
  }
})

test("a call's card leads to whoever calls, and to each kind of new record", async ({ page, door }) => {
  const card = page.locator('.call-notice')
  // Wraps one call: the card appears, `act` uses it, and the end of the call has to remove it.
  // Both events carry the same `id`, and waiting for the card to go keeps the next call from
  // meeting the old one.
  async function onCall(caller: object, act: () => Promise<unknown>) {
    const call = { cmd: 'atsAction', id: 'c1', from: '79161112233', phone: '74957654321' }
    const btn = ['newOffer', 'newMComplaints', 'newMRequest']
    // `caller` is spread last, so its `from_type` and `from_id` join the common fields; an empty
    // object stands for a caller without a record.
    await door.push({ ...call, action: 'incoming_call', btn, ...caller })
    await act()
    await door.push({ ...call, action: 'end_call' })
    await expect(card).toHaveCount(0)
  }
  await signIn(page, 'admin', '/404')
  await connected(page)

  for (const [from_type, address, heading] of [
    ['offer', '#/registers/offers/1', /предложение|КП/],
    ['client', '#/system/customers/info/1', 'Управдом Север'],
    ['sys_user', '#/system/users/id/1', 'Орлова'],
  ] as const)
    await onCall({ from_type, from_id: 1 }, async () => {
      await card.getByRole('link').click()
      await expectRecord(page, address, heading)
    })

  await onCall({}, async () => {
    await button(card, 'Новое КП').click()
    await expectRecord(page, '#/registers/offers/0', /предложение|КП/)
  })
  for (const name of ['Жалоба', 'заявка'])
    await onCall({}, async () => {
      await button(card, name).click()
      // The number of the call is carried over into the new record.
      await expect(dialog(page).getByRole('textbox', { name: /^Телефон/ })).toHaveValue('79161112233')
      await button(dialog(page), 'Отменить').click()
    })
})
