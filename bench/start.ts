import type { Page, Request } from '@playwright/test'
import { build } from 'vite'
import { publicAddress } from '../server/modules/getinfo/codes.ts'
import { startStandin } from '../server/standin.ts'
import { type Figure, type Measurement, median, milliseconds } from './lib/measure.ts'

const folder = 'dist/bench-start'
const rounds = 5
const limits = { signIn: 95, firstScreen: 200, publicPage: 95 }

/** The stand-in's `config.js` includes scripts of its own, which a deployment doesn't have. */
const isClients = (request: Request) => !request.url().endsWith('/config.js')

/** Compressed kilobytes of the client's scripts and styles that a page asks for. */
function countBytes(page: Page): () => Promise<number> {
  const asked: Request[] = []
  page.on('requestfinished', (request) => {
    if (['script', 'stylesheet'].includes(request.resourceType()) && isClients(request)) asked.push(request)
  })
  // The returned function can be called repeatedly and gives the total so far, so the second
  // reading of a round includes the sign-in screen's files.
  return async () => {
    const sizes = await Promise.all(asked.map((request) => request.sizes()))
    return sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0) / 1024
  }
}

const size = (name: string, value: number, most: number): Figure => ({
  name,
  value: `${value.toFixed(0)} KB`,
  target: `≤ ${most} KB`,
  holds: value <= most,
})

/** Measures the build that is delivered, without the pages for tests. */
export default (async ({ browser }) => {
  // Must come before the build, which runs in this process and sees its environment.
  delete process.env.KORVIM_GALLERY
  await build({ logLevel: 'warn', build: { outDir: folder, emptyOutDir: true } })
  const standin = await startStandin({ dist: folder })
  const seen = { signInBytes: 0, allBytes: 0, signIn: [] as number[], firstScreen: [] as number[] }

  for (let round = 0; round < rounds; round++) {
    // A new context has an empty cache; a shared one would make the later rounds load less.
    const page = await (await browser.newContext()).newPage()
    const bytes = countBytes(page)
    const opened = performance.now()
    await page.goto(standin.url)
    // Filling waits until the field can be edited, so the time ends when a user could type.
    await page.getByRole('textbox', { name: 'Логин' }).fill('admin')
    seen.signIn.push(performance.now() - opened)
    // Each round overwrites the sizes, so the last one counts, while the times are gathered for a
    // median.
    seen.signInBytes = await bytes()

    await page.getByLabel('Пароль', { exact: true }).fill('admin')
    const sent = performance.now()
    await page.getByRole('button', { name: 'Войти', exact: true }).click()
    await page.getByRole('heading', { name: 'Главная панель' }).waitFor()
    seen.firstScreen.push(performance.now() - sent)
    await page.locator('#DashMeasVerif tbody tr').first().waitFor()
    // Files that load after the table appears belong to the total too, so it is read only when the
    // network is idle.
    await page.waitForLoadState('networkidle')
    seen.allBytes = await bytes()
    await page.context().close()
  }

  // A page opened directly from the browser gets its own context, so neither the cache nor the
  // sign-in of the rounds helps the public page.
  const page = await browser.newPage()
  const bytes = countBytes(page)
  await page.goto(publicAddress(new URL(standin.url).origin, 'si', 1), { waitUntil: 'networkidle' })
  await page.getByRole('heading', { name: 'Поверка:' }).waitFor()
  const publicBytes = await bytes()
  await page.close()
  await standin.close()

  return [
    size('Scripts and styles of the sign-in screen', seen.signInBytes, limits.signIn),
    size('Scripts and styles up to the first screen', seen.allBytes, limits.firstScreen),
    size('Scripts and styles of a public page', publicBytes, limits.publicPage),
    { name: 'Address to the sign-in screen', value: milliseconds(median(seen.signIn)) },
    { name: 'Password to the first screen', value: milliseconds(median(seen.firstScreen)) },
  ]
}) satisfies Measurement
