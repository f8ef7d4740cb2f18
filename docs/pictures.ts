import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { startStandin } from '../server/standin.ts'

// Makes the README's pictures from the sample firm: `npm run pictures`.
const standin = await startStandin()
/**
 * Playwright hides scroll bars in headless mode by default; leaving out that argument shows them
 * in the pictures.
 */
const browser = await chromium.launch({
  executablePath: process.env.KORVIM_CHROMIUM,
  ignoreDefaultArgs: ['--hide-scrollbars'],
})
const page = await browser.newPage({ viewport: { width: 1440, height: 860 }, locale: 'ru-RU' })

async function take(name: string, loaded: string): Promise<void> {
  await page.locator(loaded).first().waitFor()
  // dispatchEvent gives false when a listener cancels the event, as pages do while they hold
  // unsaved changes. The picture waits until none objects and nothing in the page is marked busy.
  await page.waitForFunction(
    () =>
      window.dispatchEvent(new Event('beforeunload', { cancelable: true })) &&
      !document.querySelector('.page [aria-busy=true]'),
  )
  // Moves the pointer into the corner, so that the element clicked last isn't drawn as hovered.
  await page.mouse.move(0, 0)
  await page.screenshot({
    path: fileURLToPath(new URL(`${name}.png`, import.meta.url)),
    animations: 'disabled',
  })
}

await page.goto(standin.url)
await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
await page.getByLabel('Пароль', { exact: true }).fill('admin')
await page.getByRole('button', { name: 'Войти', exact: true }).click()
await page.locator('.counter-tile').first().waitFor()
await page.locator('.loader-overlay').waitFor({ state: 'hidden' })
await take('start-page', '.list-panel tbody tr')

await page.goto(`${standin.url}#/laboratory/protocols/4`)
await page.getByRole('tab', { name: 'Таб.2' }).click()
await take('protocol', '#list-tab-2 input[type=radio]')

// Clicked after the second picture, so the switched mode shows only in the desk's.
await page.locator('#nightmodeCtrlBtn').click()
await page.goto(`${standin.url}#/maintenance/dispatcher`)
await page.locator('.alarm-bar').waitFor()
await take('desk', '.ag-cell')

await browser.close()
await standin.close()
