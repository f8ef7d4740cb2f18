import type { Page, Request } from '@playwright/test'
import { type Door, expect } from '../korvim.ts'
import { button, dialog } from '../locators.ts'

export const protocols = 'laboratory/requests/protocols'
export const edit = `${protocols}/edit`

/** The sample engineer's periodic inspections. The ids for the other kinds are higher by 10, 20 and 30. */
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

/** Polls the test document as it was last sent. */
export const saved = (door: Door) => expect.poll(async () => (await saves(door)).at(-1) ?? {})

/** Saves a test document as another page would. */
export const store = (page: Page, id: number | string, document: object) =>
  page.evaluate(([path, data]) => new Promise((success) => window.ZURizi.post(path, { data, success })), [
    edit,
    { id, pdata: JSON.stringify(document) },
  ] as const)

/** Waits until the tables are there, and what they have changed themselves is saved. */
export async function settled(page: Page) {
  await expect(page.locator('#list-tab-2')).toBeAttached()
  await expect(page.locator('#UseListSI input').first()).toBeAttached()
  await expect(page.locator('#savePData')).toBeHidden()
}

/** The fields of a request, which dialogs send as multipart. */
function fieldsOf(request: Request): URLSearchParams {
  const body = request.postData() ?? ''
  const parts = [...body.matchAll(/ name="([^"]+)"\r\n\r\n(.*?)\r\n--/gs)]
  return new URLSearchParams(parts.length ? parts.map(([, name = '', value = '']) => [name, value]) : body)
}

/**
 * Until the page is closed, the first protocol that is read has these fields over its own (or only these), and what
 * is saved of it. The protocol `but` may be read before it.
 */
export async function withRecord(page: Page, fields: object, isWhole = false, but?: number | string) {
  const record: Record<string, unknown> = { ...fields }
  let own: string | null
  let answered: Promise<unknown> = Promise.resolve()
  page.on('response', (response) => {
    const sent = fieldsOf(response.request())
    if (!response.url().endsWith(edit) || sent.get('id') !== own) return
    const keep = ({ ok, upd }: { ok?: boolean; upd?: object }) =>
      Object.assign(record, upd, ok && sent.has('pdata') && { pdata: JSON.parse(sent.get('pdata')!) })
    answered = response.json().then(keep, () => {})
  })
  await page.route(`**/${protocols}/info`, async (route) => {
    const id = fieldsOf(route.request()).get('id')
    if (id !== String(but)) own ??= id
    if (id !== own) return route.fallback()
    await answered
    if (isWhole) return route.fulfill({ json: { res: record } })
    const response = await route.fetch()
    if (!response.ok()) return route.fulfill({ response })
    const { res } = await response.json()
    await route.fulfill({ json: { res: { ...res, ...record } } })
  })
}

export async function step(page: Page, yes = 'Да') {
  await page.locator('#NextStatus').click()
  await button(prompt(page), yes).click()
}

/** Deletes a finding of the act. */
export async function removeFinding(page: Page, text: string) {
  await page.locator('.act-entries').getByText(text).click()
  await dialog(page).getByTitle('Удалить запись').click()
  await button(prompt(page), 'Да, удалить!').click()
}

export async function type(page: Page, caption: string, value: string) {
  await expect(prompt(page)).toContainText(caption)
  await page.locator('#LabProtInpVal').fill(value)
  await page.keyboard.press('Enter')
}
