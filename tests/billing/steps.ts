/*
 * Steps shared by the billing tests: opening a list, walking a menu, ticking rows, editing a cell
 * and choosing a statement file. They act on the page and leave most checks to the caller;
 * openList alone waits for data, so a test can use the rows right after it.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, signIn } from '../korvim.ts'
import { row } from '../locators.ts'

export async function openList(page: Page, tab: 'acts' | 'invoices', route = '/system/customers') {
  await signIn(page, 'admin', `${route}?tab=${tab}`)
  // A filled first row is the sign that the list has loaded, so a list without rows would time out
  // here.
  await expect(row(page, 0).locator('[col-id=c_list]')).not.toBeEmpty()
}

/** Walks down the open menu. */
export async function chooseInMenu(page: Page, ...names: string[]) {
  let menu = page.getByRole('menu').first()
  for (const name of names) {
    // Each step looks at direct children only, because an item also contains its submenu. The name
    // must match in full: Отправить does not pick Отправить по ЭДО. With no names, nothing is
    // clicked.
    const entry = menu
      .locator(':scope > li')
      .filter({ has: page.locator(`:scope > [role=menuitem] :text-is("${name}")`) })
    await entry.getByRole('menuitem').first().click()
    menu = entry.getByRole('menu').first()
  }
}

export async function tick(page: Page, ...places: number[]) {
  for (const place of places) await row(page, place).getByRole('checkbox').check()
}

/** Ends the edit of a cell. */
export async function typeInto(cell: Locator, text: string) {
  await cell.dblclick()
  await cell.locator('input').fill(text)
}

export async function importFile(page: Page, file: string) {
  // The wait is set up before the click, or the chooser could open unnoticed.
  const choosing = page.waitForEvent('filechooser')
  await page.locator('#importFromBank1C').click()
  await (await choosing).setFiles(file)
}
