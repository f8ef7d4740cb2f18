/*
 * Runs the page's global fill tools and checks the records they send. The tests call them through
 * page.evaluate, so startWithDebug first turns debug on, signs in and waits until one of them,
 * xxs, exists on window. Where a tool depends on a particular answer, that answer is set up before
 * the tool starts.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { dialog, lastFields } from '../locators.ts'
import { configure } from '../surroundings.ts'

async function startWithDebug(page: Page, route: string) {
  await configure(page, 'GConf.debug = true')
  await signIn(page, 'admin', route)
  await page.waitForFunction(() => 'xxs' in window)
}

test('the fill tools are absent without debug', async ({ page }) => {
  await signIn(page, 'admin', '/helpcenter')
  // Absence means something only after loading has settled. Checked earlier, it would hold even if
  // the tools were about to appear.
  await page.waitForLoadState('networkidle')
  expect(await page.evaluate(() => 'xxs' in window)).toBe(false)
})

test('the fill tools add an employee, a request and counterparties', async ({ page, door }) => {
  await startWithDebug(page, '/system/users/add')
  await page.locator('#EditUserForm').waitFor()
  await page.evaluate('AddNewUser.count = 1; AddNewUser.start()')
  expect(await lastFields(door, 'system/users/add')).toMatchObject({
    fname: expect.stringMatching(/^[А-ЯЁ][а-яё]+$/),
  })

  // Start and end are both 1, so the run covers a single number, which arrives as aid.
  await page.evaluate('newReq.start = newReq.end = 1; newReq.run()')
  expect(await lastFields(door, 'laboratory/requests/add')).toMatchObject({ aid: '1' })

  await door.reply({ path: 'customers/import', body: { ok: true }, times: 0 })
  // Started twice, it still sends every chunk once.
  await page.evaluate(`chunks = [['7701000001'], ['7701000002']]; Promise.all([xxs(), xxs()])`)
  const sent = (await door.requests('customers/import')).map(({ fields }) => fields)
  expect(sent).toHaveLength(2)
  // Two runs share the chunks, so the order of the two requests is left open.
  for (const inn of ['7701000001', '7701000002'])
    expect(sent).toContainEqual({ tp_zk: '1', tp_ow: '1', 'inns[]': inn })
})

test('the fill tools add addresses and collect active companies', async ({ page, door }) => {
  await startWithDebug(page, '/system/customers')
  await door.reply({ path: 'system/kladr/add', body: { ok: true } })
  // The first address has no suggestion: the run goes on with the second.
  await page.route('**/suggest/address', (route) => route.fulfill({ json: { suggestions: [] } }), {
    times: 1,
  })
  await page.evaluate('newAddress(1)')
  expect(await lastFields(door, 'system/kladr/add')).toMatchObject({ 'address[street]': 'Дмитрия Ульянова' })
  await expect(dialog(page)).toBeHidden()

  // The index ends up in inn: ACTIVE gets 770 and LIQUIDATED gets 771, so only 770 may be
  // collected.
  const suggestions = ['ACTIVE', 'LIQUIDATED'].map((status, inn) => ({
    value: 'ООО',
    data: { inn: `77${inn}`, state: { status } },
  }))
  await page.route('**/suggest/party', (route) => route.fulfill({ json: { suggestions } }))
  await page
    .getByRole('button', { name: /Добавить/ })
    .first()
    .click()
  await page.locator('form [name=cname]').waitFor()
  expect(await page.evaluate('AddNewKont.start(1).then(() => AddNewKont.arr)')).toEqual(['770'])
})
