/*
 * Opens the second tab of a gallery page, leaves for the dashboard and comes back with the
 * browser's Back button, reading the counters in the tabs.
 */
import { addGalleryPage } from './gallery.ts'
import { expect, signIn, test } from './korvim.ts'

test('a second tab is open again after leaving the page and returning, and its handler runs once a showing', async ({
  page,
}) => {
  await addGalleryPage(page, 'plain')
  await signIn(page)
  await page.goto('/#/gallery/plain')
  await expect(page.locator('[data-shown=first]')).toHaveText('1')
  await page.getByRole('tab', { name: 'second' }).click()
  await page.goto('/#/dashboard')
  await expect(page.getByText('Здравствуйте')).toBeVisible()
  await page.goBack()

  await expect(page.locator('[data-shown=second]')).toBeVisible()
  await expect(page.locator('[data-shown=second]')).toHaveText('1')
  // A zero here means that the return did not pass through the first tab.
  await expect(page.locator('[data-shown=first]')).toHaveText('0')
})
