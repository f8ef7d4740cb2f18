/*
 * Locators and small actions with which tests fill the open dialog, pick suggestions and hand over
 * files. A locator made here is looked up afresh whenever it is used, so it may be created before
 * its element exists.
 */
import type { Locator, Page } from '@playwright/test'
import { sampleCounterparties } from '#server/modules/customers/samples.ts'
import { dialog } from '../locators.ts'

/** The sample counterparty with this in its name. */
export const partyNamed = (name: string) => sampleCounterparties().find(({ cname }) => cname.includes(name))!

export const input = (page: Page, name: string) => dialog(page).locator(`[name="${name}"]`)

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })

export const menuItem = (page: Page, name: string | RegExp) => page.getByRole('menuitem', { name })

export const submit = (page: Page) => dialog(page).locator('[type=submit]').click()

/** Types into an input and picks the first suggestion that holds this text. */
export async function pick(field: Locator, typed: string, entry: string | RegExp = typed) {
  await field.fill(typed)
  await field.page().getByRole('option').filter({ hasText: entry, visible: true }).first().click()
}

export async function chooseFile(opener: Locator, name: string, mimeType: string, size = 100) {
  // The wait has to begin before the click, or a chooser that opens at once would be missed. The
  // file is made in memory, of zero bytes.
  const choosing = opener.page().waitForEvent('filechooser')
  await opener.click()
  await (await choosing).setFiles({ name, mimeType, buffer: Buffer.alloc(size) })
}

export const wordType = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'
