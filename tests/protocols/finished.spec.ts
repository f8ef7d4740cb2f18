/*
 * Checks that opening a finished protocol, and changing a field beside it, neither completes nor
 * prunes its stored data. Each entry of `finished` gives one kind of document with deliberately
 * incomplete or odd `pdata`, and the loop at the end makes a test of each. The test puts the
 * record in place, edits a field whose reply also changes the lift's features, runs the entry's
 * `shows`, then saves one reading and compares what was sent with what was stored.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../korvim.ts'
import { button, dialog } from '../locators.ts'
import { edit, input, line, route, sample, saves, withRecord } from './page-helpers.ts'

/**
 * `rid` is a number in one entry and a string in another, so both forms have to survive a save
 * unchanged.
 */
const finding = (rid: number | string) => ({ text: 'Износ каната', gost: 'п. 5.1', rid, val: 0 })

async function openTable(page: Page, name: string) {
  const tab = page.getByRole('tab', { name, exact: true })
  // isVisible answers at once without waiting, so the document must already be drawn when this is
  // called. A tab that is not in sight is picked from the menu opened by the second child of
  // `.pages`.
  if (await tab.isVisible()) return tab.click()
  await page.locator('.pages > :nth-child(2)').click()
  await page.getByRole('menuitem', { name }).click()
}

async function showsNoMarks(page: Page) {
  await openTable(page, 'Таб.2')
  // Waits for a row first, since a count of zero checked inputs would also hold for a table not
  // drawn yet.
  await expect(page.locator('.requirement-table tbody tr').first()).toBeVisible()
  await expect(page.locator('.requirement-table :checked')).toHaveCount(0)
}

interface Finished {
  id: number
  /** Lacks much of what a new document has, and contains values that would be removed or changed in it. */
  pdata: Record<string, unknown>
  /** The tab of the insulation's readings. */
  readings: string
  /**
   * Checks what the reader sees for this `pdata`; it runs after the lift's features have changed
   * and before a reading is edited.
   */
  shows(page: Page): Promise<unknown>
}

/**
 * The key becomes part of the test's title. The ids lie 10 apart, one document for each kind.
 */
const finished: Record<string, Finished> = {
  periodic: {
    id: sample.onApproval,
    pdata: { tab2: {}, pribors: { 900: true }, act: { def: [finding(7)] }, zmt: [], overcurrent: null },
    readings: 'Таб.4',
    async shows(page) {
      await showsNoMarks(page)
      await openTable(page, 'Акт')
      await expect(page.locator('.act-results :checked')).toHaveCount(0)
    },
  },
  partial: {
    id: sample.onApproval + 10,
    pdata: {
      tab2: { 99999: 2 },
      act: { crit: { 4: finding('99999') }, recomend: { 1: true, 2: false, txt: '' } },
    },
    readings: 'Таб.4',
    // The mark stored for 99999 ticks nothing in the table, yet the finding that refers to it must
    // stay in the list of the act.
    async shows(page) {
      await showsNoMarks(page)
      await openTable(page, 'Акт')
      await expect(page.locator('#ProtActList')).toContainText('Износ каната')
      await expect(page.locator('[name=act_rec_1]')).toBeChecked()
    },
  },
  full: {
    id: sample.onApproval + 20,
    pdata: {
      devcheck: { 3: { i: 3, m: 'ОСП-1', n: 0 }, 8: { i: 8, n: 0 } },
      safety: { 2: { 1: 1 }, 4: null },
    },
    readings: 'Таб. №10',
    // Device 3 has a name and device 8 has none, but both have `n: 0`, so neither may be shown as
    // not applicable.
    async shows(page) {
      await openTable(page, 'Таб. №4')
      await expect(page.locator('[name="tab-4-m-3"]')).toHaveValue('ОСП-1')
      await expect(page.locator('.device-table .not-applicable')).toHaveCount(0)
    },
  },
  examination: {
    id: sample.onApproval + 30,
    pdata: { act: { res_visual: 'Результаты положительные.', res_assessment: 100 }, elv: [], metal: null },
    readings: 'Таб. №9',
    async shows(page) {
      await openTable(page, 'Заключение')
      await expect(page.locator('[name=res_visual]')).toHaveValue('Результаты положительные.')
      await expect(page.locator('#resAssessment')).toContainText('Лифт соответствует')
    },
  },
}

for (const [kind, { id, pdata, readings, shows }] of Object.entries(finished))
  test(`a finished protocol is shown as it is stored: ${kind}`, async ({ page, door }) => {
    // Each of these values differs from its counterpart in `upd` below, for example `ystart` 2020
    // against 1990 and `wparams` losing "1". A page that adapted its tables to the new values
    // would alter the stored data.
    const lift = { maindrive: 0, door: 0, ystart: 2020, has_lp: 1, wparams: ['1', '7'] }
    await withRecord(page, { ...lift, pdata })
    await signIn(page, 'admin', route(id))
    // Waits until the document's inputs exist, which the later steps rely on.
    await expect(page.locator('#UseListSI input').first()).toBeAttached()
    const upd = {
      sip: 3,
      maindrive: 1,
      door: 1,
      ystart: 1990,
      has_lp: 2,
      wparams: ['7'],
      pdate: '2026-01-01',
    }
    await door.reply({ path: edit, body: { ok: true, upd } })
    await line(page, 'sip_txt').click()
    await page.getByRole('option').nth(2).click()
    await button(dialog(page), 'Сохранить').click()
    await expect(dialog(page)).toHaveCount(0)
    await shows(page)
    // Neither the display nor the changed features may count as an edit, so no save is offered
    // yet.
    await expect(page.locator('#savePData')).toBeHidden()

    await openTable(page, readings)
    await input(page, 1, 'm').fill('ВВГ')
    await door.reply({ path: edit, body: { ok: true } })
    await page.locator('#savePData').click()
    // One real edit leads to one save; polling allows for the request being sent a little after
    // the click.
    await expect.poll(() => saves(door)).toHaveLength(1)
    // Takes off the id and `caeit`, the part that holds the edited reading. The rest must equal
    // `pdata`, so a dropped null, an added default or a removed key such as 99999 fails here.
    const [{ id: _, caeit, ...saved }] = await saves(door)
    expect(saved).toEqual(pdata)
    expect(caeit).toMatchObject({ 1: { m: 'ВВГ' } })
  })
