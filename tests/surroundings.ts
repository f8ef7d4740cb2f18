import type { Page } from '@playwright/test'

/** Adds a line to the deployment's `config.js`. */
export const configure = (page: Page, line: string) =>
  page.route('**/config.js', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: `${await response.text()}\n;${line}` })
  })

/** Runs in the page: from now on the browser has no room for what has this in its name. */
export function refuseToStore(part: string) {
  const { setItem } = Storage.prototype
  Storage.prototype.setItem = function (name, value) {
    if (name.includes(part)) throw new DOMException('', 'QuotaExceededError')
    setItem.call(this, name, value)
  }
}

/** Whether the window closes without a question. */
export const mayClose = (page: Page) =>
  page.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true })))
