import type { Locator, Page } from '@playwright/test'

/** Clicks what opens the file chooser, and gives it this file. */
export async function upload(page: Page, opener: Locator, name: string, buffer: Buffer) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), opener.click()])
  await chooser.setFiles({
    name,
    buffer,
    mimeType: name.endsWith('.png') ? 'image/png' : 'application/octet-stream',
  })
}
