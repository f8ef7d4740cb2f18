import type { Page } from '@playwright/test'
import { type Door, expect } from '../korvim.ts'
import { button } from '../locators.ts'

export const protocols = 'laboratory/requests/protocols'
export const edit = `${protocols}/edit`

/** The sample engineer's periodic inspections; those of the other kinds are 10, 20 and 30 further. */
export const sample = {
  none: 1,
  new: 2,
  draft: 3,
  inWork: 4,
  onApproval: 5,
  approved: 6,
  sent: 7,
  cancelled: 10,
}

export const route = (id: number) => `/laboratory/protocols/${id}`

export const line = (page: Page, name: string) => page.locator(`[nm="${name}"]`)

export const prompt = (page: Page) => page.locator('#QWindow.show')

export const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()

export const input = (page: Page, did: number, dt: string) =>
  page.locator(`.tab-pane.active :is(input, select)[did="${did}"][dt="${dt}"]`)

/** The test documents that were sent so far, with the ids of their protocols. */
export const saves = async (door: Door) =>
  (await door.requests(edit)).flatMap(({ fields }) =>
    fields.pdata ? { id: Number(fields.id), ...JSON.parse(String(fields.pdata)) } : [],
  )

/** Waits until the tables are there and what they wrote at their start is saved. */
export async function settled(page: Page) {
  await expect(page.locator('#list-tab-2')).toBeAttached()
  await expect(page.locator('#UseListSI input').first()).toBeAttached()
  await expect(page.locator('#savePData')).toBeHidden()
}

/** The next `info` of a protocol comes with these fields over its own. */
export const withRecord = (page: Page, fields: object) =>
  page.route(
    `**/${protocols}/info`,
    async (request) => {
      const { res } = await (await request.fetch()).json()
      await request.fulfill({ json: { res: { ...res, ...fields } } })
    },
    { times: 1 },
  )

export async function step(page: Page, yes = 'Да') {
  await page.locator('#NextStatus').click()
  await button(prompt(page), yes).click()
}

export async function type(page: Page, caption: string, value: string) {
  await expect(prompt(page)).toContainText(caption)
  await page.locator('#LabProtInpVal').fill(value)
  await page.keyboard.press('Enter')
}
