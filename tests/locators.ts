import { expect, type Locator, type Page } from '@playwright/test'
import type { Door } from './korvim.ts'

/** Goes to a route such as `/registers/decree` without reloading the client. */
export const open = (page: Page, route: string) =>
  page.evaluate((hash) => {
    location.hash = hash
  }, `#${route}`)

/** The open dialog; if there are two, the upper one. */
export const dialog = (page: Page) => page.locator('#MWindow.show, #MDWindow.show').last()

export const question = (page: Page) => page.getByRole('alertdialog')

export const toast = (page: Page, text?: string | RegExp) => page.locator('.notice', { hasText: text })

export const button = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true })

/**
 * A loaded row of the visible grid, by its place or by a text in it. If there are several grids, pass the element of
 * one.
 */
export const row = (within: Page | Locator, which: number | string | RegExp) =>
  typeof which === 'number'
    ? within.locator(`.ag-row[row-index="${which}"]:has(.ag-cell):visible`)
    : within.locator('.ag-row:visible', { hasText: which })

export const cell = (within: Page | Locator, which: number | string | RegExp, column: string) =>
  row(within, which).locator(`.ag-cell[col-id="${column}"]`)

/** Opens a select box and picks the first entry with this text; `typed` searches for it first. */
export async function choose(select: Locator, entry: string | RegExp, typed?: string) {
  await select.click()
  if (typed) await select.fill(typed)
  await select.page().getByRole('option', { name: entry }).filter({ visible: true }).first().click()
}

/** How far the page scrolls sideways. */
export const widthBeyond = (page: Page) =>
  page.evaluate(() => document.documentElement.scrollWidth - document.body.clientWidth)

/** Types letter by letter, and no timer of the page runs out between two of them. */
export async function typeQuickly(field: Locator, text: string) {
  await field.focus()
  await field.evaluate((_, letters) => {
    for (const letter of letters) document.execCommand('insertText', false, letter)
  }, text)
}

/** Waits until the push channel is open. */
export const connected = (page: Page) =>
  expect(page.locator('.korvim-connection-ico > span')).toHaveCSS('color', 'rgb(76, 175, 80)')

/** The fields of the last request to a path, once there have been `count` of them. */
export async function lastFields(door: Door, path: string, count = 1) {
  await expect
    .poll(async () => (await door.requests(path)).length, { message: `requests to ${path}` })
    .toBeGreaterThanOrEqual(count)
  return (await door.requests(path)).at(-1)!.fields
}
