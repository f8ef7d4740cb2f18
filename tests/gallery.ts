import { expect, type Page } from '@playwright/test'
import { signIn } from './korvim.ts'

/** Adds a page of `tests/gallery` to the client, as a deployment adds pages of its own. */
export async function addGalleryPage(
  page: Page,
  name: string,
  route: { forAll?: boolean; path?: string } = {},
) {
  await page.addInitScript(
    ([name, path, forAll]) => {
      const file = '/gallery.js'
      const load = async () => {
        const code = await (await import(file)).load(name)
        document.documentElement.dataset.gallery = name
        return code
      }
      window.GMods ??= [] as unknown as NonNullable<typeof window.GMods>
      window.GMods.push({ [path]: { load, forAll } })
    },
    [name, route.path ?? `/gallery/${name}`, route.forAll ?? false] as const,
  )
}

/** Signs in and opens a page of the gallery. */
export async function visitGallery(page: Page, name: string, who?: 'admin' | 'engineer') {
  await addGalleryPage(page, name)
  await signIn(page, who, `/gallery/${name}`)
  await expect(page.locator(`[data-gallery=${name}] .page-content .page`)).toBeVisible()
}

/** Replaces the page's content by markup, as in a deployment's own page. */
export const place = (page: Page, markup: string) =>
  page.evaluate((markup) => {
    const parsed = new DOMParser().parseFromString(markup, 'text/html')
    document.querySelector('.page')!.replaceChildren(...parsed.body.children)
    window.ZURizi.pageInit()
  }, markup)
