/*
 * Finds tabs by name and hands a file held in memory to the page through the file chooser that a
 * button opens.
 */
import type { Page } from '@playwright/test'

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })

export async function chooseFile(page: Page, opener: string, buffer: Buffer, name = 'Лифты.xlsx') {
  // The wait starts before the click, or the event could be missed.
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: opener }).click()
  await (await choosing).setFiles({ name, mimeType: 'application/octet-stream', buffer })
}

export async function upload(page: Page, buffer: Buffer) {
  await tab(page, 'загрузка файла').click()
  await chooseFile(page, 'Переместите файл сюда', buffer)
}
