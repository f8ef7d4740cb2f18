import type { Locator, Page } from '@playwright/test'
import { today } from '#server/authoring.ts'
import { expect } from '../korvim.ts'
import { button } from '../locators.ts'
import { line, prompt, step, type } from '../protocols/page-helpers.ts'

/** These tests are as long as a dozen others. */
export const roadTime = 300_000

/** Opens a page from the side bar, unfolding its section first. */
export async function goTo(page: Page, section: string, entry: string) {
  const named = (name: string) => page.locator('.menu-name').getByText(name, { exact: true })
  const head = page.locator('.nav-sidebar > li > a', { has: named(section) })
  if ((await head.getAttribute('aria-expanded')) !== 'true') await head.click()
  const link = head.locator('+ .children a', { has: named(entry) })
  const isThere = await link.evaluate(({ href }: HTMLAnchorElement) => href === location.href)
  const left = await page.locator('.page-content > .page').elementHandle()
  await link.click()
  // The page before stays for a moment, and may contain a list too.
  if (!isThere) await page.waitForFunction((old) => !old?.isConnected, left)
}

/** The quick search of the list on screen. */
export const search = (page: Page, text: string) =>
  page.locator('.list:visible').getByRole('searchbox').fill(text)

/** Follows the link of a task that has no protocol yet, and creates one for today. */
export async function createProtocol(link: Locator) {
  const page = link.page()
  await link.click()
  await prompt(page).getByLabel('Дата проведения измерений:').fill(today())
  await button(prompt(page), 'Создать').click()
  await expect(line(page, 'pstat')).toHaveText('Новый')
}

/** Types the conditions of the tests and what else a new protocol asks for, and saves it as a draft. */
export async function makeDraft(page: Page) {
  await line(page, 'temp').click()
  await type(page, 'Температура', '18')
  await type(page, 'Влажность', '45')
  await type(page, 'Давление', '101')
  await line(page, 'ex_date').click()
  await type(page, 'Срок эксплуатации до', '2099-01-01')
  await step(page, 'Сохранить')
  await expect(line(page, 'pstat')).toHaveText('Черновик')
}
